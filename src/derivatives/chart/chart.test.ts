// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import type { clsTouchlineResponse } from '@/feed'
import { indexDetailsScreen } from '@/indices/indices.routes'
import { chartedIndex } from '@/scrips/public/charted-indices'
import { nonTransactionService } from '@/services'
import { chartScreen } from '../derivatives.routes'
import { openChart } from '../public/open-chart'
import { AdvanceChartIqPage } from './advance-chart-iq.page'
import { OutsideChart } from './outside-chart'

const scrip = (token: number, fields: Partial<clsScripDetail> = {}) =>
  Object.assign(new clsScripDetail(), { scripDet: new clsScripKey(1, token), symbol: `S${token}` }, fields)

const today = vi.spyOn(nonTransactionService, 'getChartData')
const past = vi.spyOn(nonTransactionService, 'getHistoricChartData')
const point = (close: number) => ({ time: close, open: close, high: close, low: close, close })

function configure(settings: Record<string, string>) {
  vi.spyOn(g.dConfigMaster, 'getItem').mockImplementation((key) => settings[key] ?? null)
}
beforeEach(() => {
  configure({})
  today.mockResolvedValue([point(1)])
  past.mockImplementation(async (_, days) => [point(days)])
})
afterEach(() => vi.clearAllMocks())

async function opened(record: clsScripDetail) {
  chartScreen.put(record)
  const page = make(AdvanceChartIqPage)
  await page.onWillEnter()
  return page
}

test('each period is loaded once, and anew for another scrip', async () => {
  const page = await opened(scrip(5))
  await page.drawn.tabSelection('HISTORIC')
  await page.drawn.chartTimeSelect(0)
  await page.drawn.tabSelection('INTRADAY')
  await page.drawn.tabSelection('HISTORIC')
  expect(page.drawn.points).toEqual({ state: 'ready', data: [point(5)] })
  expect(past.mock.calls.map(([key, days]) => [key.token, days])).toEqual([
    [5, 5],
    [5, 0],
  ])

  // The search for another scrip answers through the user's record.
  Object.assign(g.User, { searchScrip: true, selectedScrip: scrip(6) })
  await page.onWillEnter()
  expect(page.selectedScrip?.symbol).toBe('S6')
  await vi.waitFor(() => expect(page.drawn.points.state).toBe('ready'))
  expect(past.mock.lastCall?.[0].token).toBe(6)
  expect(g.User.searchScrip).toBe(false)
})

test('a late reply for the scrip before it is dropped, and a failure can be tried again', async () => {
  let answer = (_: ReturnType<typeof point>[]) => {}
  today.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const page = await opened(scrip(5))
  today.mockRejectedValueOnce(new Error())
  await page.drawn.start(scrip(6))
  answer([point(1)])
  await new Promise((resolve) => setTimeout(resolve))
  expect(page.drawn.points).toMatchObject({ state: 'failed', reason: 'Unable to show chart data' })
  await page.drawn.load()
  expect(page.drawn.points.state).toBe('ready')
})

test('a request that fails after another has brought the prices leaves them on show', async () => {
  let fail = () => {}
  today.mockReturnValueOnce(new Promise((_, reject) => (fail = () => reject(new Error()))))
  const { drawn } = make(AdvanceChartIqPage)
  const first = drawn.start(scrip(5))
  await drawn.refresh()
  fail()
  await first
  expect(drawn.points.data).toEqual([point(1)])
})

test("a phone that wakes up with a chart on show gets today's prices", async () => {
  const page = await opened(scrip(5))
  page.onCreate()
  page.lifespan.enter()
  expect(today).toHaveBeenCalledOnce()
  vi.useFakeTimers({ now: Date.now() + 24 * 3_600_000 })
  g.pubsub.publish('APPRESUME')
  await vi.advanceTimersByTimeAsync(2100)
  vi.useRealTimers()
  page.lifespan.finish()
  expect(today).toHaveBeenCalledTimes(2)
})

test('an index comes from the strip and opens its own options', async () => {
  const page = await opened(scrip(26000, { spotIndex: 1 }))
  expect([page.isIndex, page.selectedindiceidx]).toEqual([true, 0])
  page.showIndexDetails(1)
  expect(page.selectedindiceidx).toBe(1)
  const go = vi.spyOn(indexDetailsScreen, 'go').mockImplementation(() => {})
  page.optionschain()
  expect(JSON.parse(go.mock.lastCall![0])).toMatchObject({ nToken: 26009, nMarketSegmentId: 1 })
  expect(go.mock.lastCall![1]).toEqual({ optionfuture: 'OptionChain' })
})

test('a charted index keeps the name by which guests get its price', () => {
  const go = vi.spyOn(chartScreen, 'go').mockImplementation(() => {})
  const nifty = { nMarketSegmentId: 1, nToken: 26000, sIndexDesc: 'Nifty 50' }
  openChart(chartedIndex(nifty as never), { allowGuests: true })
  expect(go.mock.lastCall![0].scripDet).toMatchObject({ token: 26000, isIndex: true, sIndexDesc: 'Nifty 50' })
})

const tick = (LTT: string, LTP: string) => ({ LTT, LTP }) as clsTouchlineResponse

test("an outside chart gets each trade once, as soon as its page has loaded, and only its own page's requests count", () => {
  configure({
    APP_MULTI_CHART: JSON.stringify([
      { id: 1, name: 'A', endpoint: 'https://a.example/?' },
      { id: 2, name: 'B', endpoint: 'https://b.example/?' },
    ]),
  })
  g.User.chartEndpoint = '2'
  const chart = new OutsideChart()
  chart.start(scrip(5))
  expect(chart.chartUrl).toMatch(/^https:\/\/b\.example\/\?broadcastMode=n&.*&mktsegid=1&tkn=5&/)

  const postMessage = vi.fn()
  const frame = { contentWindow: { postMessage } } as unknown as HTMLIFrameElement
  chart.receiveTick(tick('10:00', '1'))
  chart.onLoad(frame)
  chart.receiveTick(tick('10:00', '1'))
  chart.receiveTick(tick('10:01', '2'))
  const prices = () => postMessage.mock.calls.map(([{ data }]) => data.LTP)
  expect(prices()).toEqual(['1', '2'])

  chart.start(scrip(6))
  const ask = (source: unknown) =>
    chart.receiveChartIQMessage({ data: { messageCode: 'chartiq-bCast' }, source } as MessageEvent)
  ask(frame.contentWindow)
  chart.receiveTick(tick('10:01', '9'))
  ask({})
  expect(prices()).toEqual(['1', '2', '9'])
})
