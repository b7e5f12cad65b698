// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { changesOf } from '@/account/changes'
import { make } from '@/core/screen'
import { fundsTransaction } from '@/services/records/funds'
import { fakeFunds, lostReply, refusal, slowReply, success } from '../testing/fake-funds'
import { FundstransactionPage } from './fundstransaction.page'
import { canCancel, colourOf, signedAmountOf, statusOf, toRow } from './transaction'

const { ask } = vi.hoisted(() => ({ ask: vi.fn() }))
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: ask }))

let funds: ReturnType<typeof fakeFunds>
beforeEach(() => {
  funds = fakeFunds()
  vi.setSystemTime(new Date(2025, 5, 27, 12))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

const movement = (fields: object) =>
  fundsTransaction({
    type: 'W',
    Status: 'PENDING',
    sProductId: '1',
    nAmount: '2000',
    nTxnRefNo: 7,
    DateTime: '2025-06-27T09:00:00',
    ...fields,
  })
const lastRequest = () => funds.report.mock.lastCall![0]

test.each([
  [{ type: 'A', Status: '0' }, '+', 'Success', 'color-positive', false],
  [{ type: 'A', Status: 1 }, '+', 'Failed', 'color-text', false],
  [{ type: 'A', Status: '0', nResponseCode: 3 }, '+', 'Pending', 'color-positive', false],
  [{ type: 'A', Status: '1', nResponseCode: 3 }, '+', 'Pending', 'color-text', false],
  [{ type: 'AL', Status: '0' }, '+', undefined, 'color-positive', false],
  [{}, '-', 'Pending', 'color-negative', true],
  [{ DateTime: '2025-06-26T23:59:00' }, '-', 'Pending', 'color-negative', false],
  [{ type: 'AL', Status: '' }, '+', undefined, 'color-positive', false],
  [{ Status: 'CANCELLED' }, '-', 'Cancelled', 'color-text', false],
])('the row %j', (fields, ...shown) => {
  const row = toRow(movement(fields), 0)
  expect([signedAmountOf(row)[0], statusOf(row)?.text, colourOf(row), canCancel(row)]).toEqual(shown)
})

test.each([
  [[2025, 2, 31], 'FY 22-23', '04-01-2022', '03-31-2023'],
  [[2025, 3, 1], 'FY 25-26', '04-01-2025', '03-31-2026'],
  [[2025, 0, 15], 'Last Month', '12-01-2024', '12-31-2024'],
  [[2025, 4, 31], 'Last 3 Months', '03-03-2025', '05-31-2025'],
] as const)('on %j "%s" is %s to %s', async ([year, month, day], name, FromDate, ToDate) => {
  vi.setSystemTime(new Date(year, month, day, 12))
  const page = make(FundstransactionPage)
  page.setPeriod(page.periods.find((period) => period.name === name)!)
  await page.applyFilter()
  expect(lastRequest()).toMatchObject({ FromDate, ToDate })
})

test.each([
  ['This Month', '04-01-2025', '04-01-2025'],
  ['FY 22-23', '04-01-2022', '03-31-2023'],
])('"%s" stays what it says when the list is read again after a night', async (name, FromDate, ToDate) => {
  vi.setSystemTime(new Date(2025, 2, 31, 12))
  const page = make(FundstransactionPage)
  page.setPeriod(page.periods.find((period) => period.name === name)!)
  await page.applyFilter()
  vi.setSystemTime(new Date(2025, 3, 1, 12))
  await page.list.getTransactionReport()
  expect(lastRequest()).toMatchObject({ FromDate, ToDate })
})

test('a custom range has its own date form, one amount alone is dropped, and the chips describe the list', async () => {
  const page = make(FundstransactionPage)
  page.setCustomDate({ from: new Date(2024, 2, 5), to: new Date(2025, 5, 27) })
  page.setFundsType('T')
  page.draft.dblMinAmt = '100'
  await page.applyFilter()
  const rest = { Status: 2, bankId: '', minAmt: 0, maxAmt: 0, fund_type: 'T' }
  expect(lastRequest()).toEqual({ FromDate: '05-Mar-2024', ToDate: '27-Jun-2025', ...rest })

  page.showFilterPopup()
  page.setFundsType('A')
  expect(page.chips.map(({ text }) => text)).toEqual([
    "Transactions : 05 Mar'24 to 27 Jun'25",
    'Funds : Transferred',
  ])
  await page.chips[0]!.clear()
  expect(lastRequest()).toEqual({ FromDate: '06-27-2025', ToDate: '06-27-2025', ...rest })
})

test('a late response is dropped, and a refusal keeps the rows', async () => {
  const { list } = make(FundstransactionPage)
  const late = slowReply()
  funds.report.mockReturnValueOnce(late.promise).mockResolvedValueOnce(success([movement({})]))
  const first = list.getTransactionReport()
  await list.getTransactionReport()
  late.arrive(success([]))
  await first
  funds.report.mockResolvedValue({ status: 'error', errorString: 'Closed' })
  await list.getTransactionReport()
  expect([list.fundsTransactions.state, list.fundsTransactions.data?.length, funds.toasts]).toEqual([
    'failed',
    1,
    ['Closed'],
  ])
})

test.each([
  [() => Promise.resolve(success()), 1, /^$/],
  [() => Promise.resolve(refusal('Paid out')), 0, /Paid out/],
  [() => Promise.reject(lostReply), 1, /unknown/],
])('a cancellation reloads unless it was refused (%#)', async (reply, changes, toast) => {
  funds.fake('cancelWithdraw').mockImplementation(reply)
  ask.mockResolvedValue(true)
  const before = changesOf(['balances'])
  const [withdrawal] = [toRow(movement({}), 0)].filter(canCancel)
  await make(FundstransactionPage).list.cancelRequest(withdrawal!)
  expect([changesOf(['balances']) - before, funds.report.mock.calls.length]).toEqual([changes, changes])
  expect(funds.toasts.join()).toMatch(toast)
})

test('a "Yes" that comes after the screen has been left cancels nothing', async () => {
  const cancel = funds.fake('cancelWithdraw')
  const page = make(FundstransactionPage)
  ask.mockImplementation(async () => (page.lifespan.leave(), true))
  await page.list.cancelRequest([toRow(movement({}), 0)].find(canCancel)!)
  expect(cancel).not.toHaveBeenCalled()
})

test.each([
  ['America/Los_Angeles', '2025-06-27T04:00:00Z'],
  ['Pacific/Auckland', '2025-06-27T14:30:00Z'],
])('in %s "today" is the day in India', async (zone, now) => {
  vi.stubEnv('TZ', zone)
  vi.setSystemTime(now)
  await make(FundstransactionPage).list.getTransactionReport()
  expect(lastRequest()).toMatchObject({ FromDate: '06-27-2025', ToDate: '06-27-2025' })
  expect(canCancel(toRow(movement({}), 0))).toBe(true)
})
