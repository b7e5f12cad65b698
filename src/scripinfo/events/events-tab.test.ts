import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import type { clsScripDetail } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { CDSServicesProvider } from '@/services/corporate-data'
import { future, indexFuture, onNse } from '../testing/sample-scrips'
import { EventsTab } from './events-tab'

vi.mock('@/services/corporate-data', async (original) => {
  const module = await original<{ CDSServicesProvider: object }>()
  const names = Object.keys(module.CDSServicesProvider)
  return { ...module, CDSServicesProvider: Object.fromEntries(names.map((name) => [name, vi.fn()])) }
})
const server = vi.mocked(CDSServicesProvider)
const reply = (...resultset: object[]) =>
  Promise.resolve({ ResponseObject: { type: 'success', recordcount: resultset.length, resultset } }) as never

beforeEach(() => {
  vi.resetAllMocks()
  for (const call of Object.values(server)) if (vi.isMockFunction(call)) call.mockReturnValue(reply())
  g.dConfigMaster.Clear()
  g.dConfigMaster.Add('APP_CMOT_MODE', '2')
})

async function open(scrip: clsScripDetail = onNse(), shown = true, state = shown ? 'ready' : 'loading') {
  const props = reactive({ scrip, shown })
  const tab = make(EventsTab, { props })
  tab.lifespan.enter()
  tab.onCreate()
  await vi.waitFor(() => expect(tab.list.state).toBe(state))
  return { tab, props }
}
const meeting = (day: string, Upcoming = false) => ({ BMDate: `${day}-Mar-2024`, Note: '', Upcoming })

test('the latest comes first, and what is ahead is counted once for each action', async () => {
  server.getBoardMeetings.mockReturnValue(reply(meeting('05'), meeting('12', true), meeting('19', true)))
  server.getDivident.mockReturnValue(reply({ Divper: '90', Divdate: '-', Upcoming: true }))
  const { tab } = await open()
  await vi.waitFor(() => expect(tab.count).toBe(3))
  expect(tab.list.data?.map(({ heading }) => heading)).toEqual(["19 Mar '24", "12 Mar '24", "05 Mar '24"])
  expect(tab.corpActionLable).toBe('Board Meeting, Dividend Declared')
})

test('the dates of a dividend', async () => {
  const [Recorddate, AnnouncementDate, Divdate] = ['05-Mar-2024', '01-Feb-2024', '04-Mar-2024']
  server.getDivident.mockReturnValue(reply({ Divper: '90', Recorddate, AnnouncementDate, Divdate }))
  const { tab } = await open()
  await tab.eventsActionChange('dividend')
  await vi.waitFor(() => expect(tab.list.data).toHaveLength(1))
  expect(tab.list.data![0]!.details).toEqual(
    expect.arrayContaining([
      ['Recorded Date', "05 Mar'24"],
      ['Announcement Date', "01 Feb'24"],
      ['Ex Date', "04 Mar '24"],
    ]),
  )
})

test('an empty list is asked for again when it is chosen, but not while its request runs', async () => {
  const { tab } = await open()
  let answer!: (reply: never) => void
  server.getSplits.mockReturnValue(new Promise<never>((resolve) => (answer = resolve)))
  server.getSplits.mockClear()
  void tab.eventsActionChange('split')
  void tab.eventsActionChange('split')
  expect(server.getSplits).toHaveBeenCalledOnce()
  answer(reply({ Splitratio: '1:5', Upcoming: false }))
  await vi.waitFor(() => expect(tab.list.data).toHaveLength(1))
  await tab.eventsActionChange('split')
  expect(server.getSplits).toHaveBeenCalledOnce()
})

test('what failed does not read as "none", and can be asked for again', async () => {
  server.getBoardMeetings.mockRejectedValueOnce('Unable to fetch data.')
  server.getScripNews.mockRejectedValueOnce('Unable to fetch data.')
  const { tab } = await open(onNse(), true, 'failed')
  await vi.waitFor(() => expect(tab.scripNews.state).toBe('failed'))
  await Promise.all([tab.eventsActionChange('boardmeeting'), tab.fetchScripNews()])
  expect([tab.list, tab.scripNews]).toEqual(Array(2).fill({ state: 'ready', data: [] }))
})

test('only shares have bonus issues', async () => {
  const { tab } = await open(future())
  expect(tab.kinds.map(({ value }) => value)).not.toContain('bonus')
  expect(server.getScripNews).toHaveBeenCalledWith('/NSE_EQ/2885/10')
})

test('a hidden tab and a scrip without a company request nothing; the lower level has no news', async () => {
  const asked = () => Object.values(server).some((call) => vi.isMockFunction(call) && call.mock.calls.length)
  await open(onNse(), false)
  await open(indexFuture())
  expect(asked()).toBe(false)
  g.dConfigMaster.Add('APP_CMOT_MODE', '1')
  const { tab } = await open()
  expect(tab.showsNews).toBe(false)
  expect(server.getScripNews).not.toHaveBeenCalled()
})
