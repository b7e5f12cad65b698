import { beforeEach, expect, test, vi } from 'vitest'
import { reloadAlerts } from '@/account/stored-alerts'
import { CommonMethods } from '@/core/common'
import { scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { AlertEngineService } from '@/services/alerts'
import type { AlertCondition, ScripAlert } from '@/services/records'
import { scripAlert } from '@/services/records/alerts'
import * as scrips from '@/services/scrips/look-up'
import { withGaps } from '@/services/testing/gaps'
import { AlertList } from '../public/alert-list'
import type { AlertRow } from '../public/alert-rows'
import { kindOf, wordsOf } from './alert-kinds'
import { ManageAlertsPage } from './managealerts.page'

vi.mock('@/core/log', async (real) => ({ ...(await real<object>()), logError: vi.fn() }))
const lookUp = vi.spyOn(scrips, 'lookUpScrips')
const load = vi.spyOn(AlertEngineService, 'getScripAlerts')
const update = vi.spyOn(AlertEngineService, 'updateScripAlert')
const remove = vi.spyOn(AlertEngineService, 'deleteAlert')
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: async () => true }))

interface Sample {
  operator?: AlertCondition['operator']
  reference?: string
  field?: string
  segment?: number
  triggered?: number
  createDate?: string
}

const alert = (
  id: number,
  { operator = '>=', reference = 'USE_VALUE', field = 'LASTTRADEDPRICE', segment = 1, ...more }: Sample = {},
): ScripAlert =>
  scripAlert({
    condition: [
      {
        operand1: { marketsegment: segment, token: 3045, field },
        operand2: { marketsegment: segment, token: 3045, field: reference, value: 295000 },
        operator,
      },
    ],
    data: { remarks: '', userid: 'U', tenantid: '1', symbol: 'SBIN', alertType: reference, category: 'EQ' },
    expiration: 'GTC',
    createDate: '2025-06-27T03:45:00.000Z',
    serverAlertId: id,
    UniqueId: id,
    triggered: 0,
    ...more,
  })

const reply = (...alerts: ScripAlert[]) => load.mockResolvedValue({ status: 'success', data: alerts })
const idsOf = (rows?: readonly AlertRow[]) => rows?.map(({ id }) => id).join()

beforeEach(() => {
  vi.clearAllMocks()
  g.User.isGuestUser = false
  g.scripAlertsList = []
  lookUp.mockResolvedValue([CommonMethods.getScripObject(scrip()).scripDetail])
})

async function open(...alerts: ScripAlert[]) {
  reply(...alerts)
  const page = make(ManageAlertsPage)
  page.onCreate()
  await page.alerts.load()
  return page
}

test.each<[Sample, string | undefined, string]>([
  [{ operator: '>=' }, 'PRICE', 'Price : Alert me when the price goes above 2,950.00'],
  [
    { operator: '<', field: 'LastTradedPrice' },
    'PRICE',
    'Price : Alert me when the price goes below 2,950.00',
  ],
  [{ reference: 'LIFETIMEHIGH' }, '52WH', '52 WH : 52 week high'],
  [{ operator: '=' }, undefined, 'Last Traded Price = 2,950.00'],
  [{ reference: 'PREVIOUSCLOSE' }, undefined, 'Last Traded Price >= Previous Close'],
])('the alert %o is of the kind %s and reads "%s"', async (sample, kind, words) => {
  const page = await open(alert(1, sample))
  const [row] = page.filterScripAlertData.data!
  expect([kindOf(row!), wordsOf(row!).join('')]).toEqual([kind, words])
})

test('a damaged alert takes no other one away, and a list of nothing else has failed', async () => {
  const page = await open(alert(1))
  const [whole] = page.alerts.pending.data!
  for (const [gap, damaged] of withGaps(alert(2))) {
    reply(alert(1), scripAlert(damaged))
    await page.alerts.load()
    const shown = [...(page.alerts.pending.data ?? []), ...(page.alerts.triggered.data ?? [])]
    expect(
      shown.find(({ id }) => id === '1'),
      gap,
    ).toEqual(whole)
    expect(shown.map(wordsOf).join(), gap).not.toMatch(/NaN|undefined|null|\b0\.00/)
  }
  reply(scripAlert({ serverAlertId: 3 }))
  await page.alerts.load()
  expect(page.alerts.pending.state).toBe('failed')
})

test('an unchanged direction keeps the stored operator, and the alert its expiry', async () => {
  const page = await open(alert(1))
  update.mockResolvedValue({ status: 'success' })
  const [row] = page.filterScripAlertData.data!
  void page.edit.open(row!)
  expect([page.edit.operator, page.edit.amount.selectedPrice]).toEqual(['above', '2950.00'])
  page.edit.amount.type('3000')
  await page.edit.setAlert()
  const sent = update.mock.lastCall![0]
  expect(sent).toMatchObject({
    condition: [{ operator: '>=', operand2: { value: 300000 } }],
    data: { remarks: 'SBIN alert', alertType: 'PRICE' },
    expiration: 'GTC',
    serverAlertId: 1,
  })
  expect(sent).not.toHaveProperty('UniqueId')

  void page.edit.open(row!)
  page.edit.direct('below')
  await page.edit.setAlert()
  expect(update.mock.lastCall![0].condition[0]!.operator).toBe('<')

  void page.edit.open(row!)
  page.edit.amount.type('')
  await page.edit.setAlert()
  expect(update).toHaveBeenCalledTimes(2)
  expect(page.edit.selectedAlert?.id).toBe('1')
})

test('a deleted alert is gone from every list, also when an older reply still has it', async () => {
  const page = await open(alert(1), alert(2))
  const other = new AlertList()
  await other.load()
  let answer = (_: { status: string; data: ScripAlert[] }) => {}
  load.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const late = other.load()
  remove.mockResolvedValue({ status: 'success' })
  void page.enableDisableAlert(page.filterScripAlertData.data![0]!)
  await vi.waitFor(() => expect(said).toHaveBeenLastCalledWith('Alert has been deleted'))
  answer({ status: 'success', data: [alert(1), alert(2)] })
  await late
  expect([idsOf(page.scripAlertData.data), idsOf(other.pending.data)]).toEqual(['2', '2'])
})

test("a late reply doesn't show one client's alerts to the next", async () => {
  let answer = (_: { status: string; data: ScripAlert[] }) => {}
  load.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const late = reloadAlerts()
  Object.assign(g, { User: new clsUser(), scripAlertsList: [] })
  answer({ status: 'success', data: [alert(1)] })
  await late
  expect(g.scripAlertsList).toEqual([])
})

test('an alert on a contract reads "expired" only if the scrip master is known to lack it', async () => {
  const contracts = () => page.scripAlertData.data?.map(({ contract }) => contract)
  lookUp.mockResolvedValue([])
  const page = await open(alert(1), alert(2, { segment: 2 }))
  expect(contracts()).toEqual(['', 'expired'])

  reply(alert(2, { segment: 2 }), alert(3, { segment: 4 }))
  lookUp.mockRejectedValueOnce(new Error('offline'))
  await page.alerts.load()
  expect(contracts()).toEqual(['expired', ''])
})

test('an alert that could not be deleted stays', async () => {
  const page = await open(alert(1))
  remove.mockResolvedValueOnce({ status: 'failure' }).mockRejectedValueOnce(new Error('offline'))
  for (const _ of [1, 2]) {
    said.mockClear()
    void page.enableDisableAlert(page.filterScripAlertData.data![0]!)
    await vi.waitFor(() => expect(said).toHaveBeenLastCalledWith('Alert has been not deleted'))
  }
  expect(idsOf(page.scripAlertData.data)).toBe('1')
})

test('an alert is called deleted when only the reply to its deletion was lost', async () => {
  const page = await open(alert(1), alert(2))
  remove.mockRejectedValueOnce(new Error('The reply was lost'))
  reply(alert(2))
  void page.enableDisableAlert(page.filterScripAlertData.data![0]!)
  await vi.waitFor(() => expect(said).toHaveBeenLastCalledWith('Alert has been deleted'))
  expect(idsOf(page.scripAlertData.data)).toBe('2')
})

test('after a lost connection a successful deletion also recovers the list', async () => {
  reply(alert(1), alert(2))
  const list = new AlertList()
  await list.load()
  remove.mockRejectedValueOnce(new Error('offline')).mockResolvedValue({ status: 'success' })
  load.mockRejectedValueOnce(new Error('offline'))
  const [row] = list.pending.data!
  await list.removeOne(row!)
  await vi.waitFor(() => expect(list.pending.state).toBe('failed'))
  reply(alert(2))
  await list.removeOne(row!)
  await vi.waitFor(() => expect([list.pending.state, idsOf(list.pending.data)]).toEqual(['ready', '2']))
})

test('the filter asks for both choices, and its chips take them back', async () => {
  const page = await open(alert(1), alert(2, { reference: 'LIFETIMELOW' }))
  const { filter } = page
  filter.choices.alertType = '52WL'
  expect([idsOf(page.filterScripAlertData.data), filter.chips]).toEqual(['1,2', []])
  filter.applyScripAlertFilter()
  expect(idsOf(page.filterScripAlertData.data)).toBe('2')
  filter.choices.category = 'FAO'
  filter.applyScripAlertFilter()
  expect([page.filterScripAlertData.data, filter.chips.map(({ text }) => text)]).toEqual([
    [],
    ['F&O', '52WL'],
  ])
  filter.chips[0]!.clear()
  filter.chips[0]!.clear()
  expect(idsOf(page.filterScripAlertData.data)).toBe('1,2')
})

test('lists with known scrips have the newest alert first; those of one scrip compare its segment too', async () => {
  reply(
    alert(1, { createDate: '2025-01-01T00:00:00.000Z' }),
    alert(2),
    alert(3, { segment: 8 }),
    alert(4, { triggered: 1 }),
  )
  const [all, ofScrip] = [
    new AlertList(),
    new AlertList(() => CommonMethods.getScripObject(scrip({ nMarketSegmentId: 8 })).scripDetail),
  ]
  await Promise.all([all.load(), ofScrip.load()])
  expect([idsOf(all.rows.data), idsOf(all.pending.data), idsOf(all.triggered.data)]).toEqual([
    '1,2,3,4',
    '2,1',
    '4',
  ])
  expect(idsOf(ofScrip.rows.data)).toBe('3')
})

test.each([
  ['refused', () => load.mockResolvedValue({ status: 'error' })],
  ['not sent', () => load.mockRejectedValue(new Error('offline'))],
])('a load that was %s is a failure, not an empty list', async (_, fail) => {
  fail()
  const list = new AlertList()
  await list.load()
  expect(list.pending).toEqual({
    state: 'failed',
    reason: 'Your alerts could not be loaded.',
    data: undefined,
  })
})
