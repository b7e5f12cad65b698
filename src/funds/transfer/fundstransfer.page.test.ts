// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LoaderServicesProvider } from '@/core/dialogs'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { fakeFunds, lostReply, product, refusal, slowReply, success } from '../testing/fake-funds'
import { FundstransferPage } from './fundstransfer.page'

let funds: ReturnType<typeof fakeFunds>
let send: ReturnType<typeof funds.fake>
let targets: typeof send
beforeEach(() => {
  vi.useFakeTimers()
  funds = fakeFunds()
  send = funds.fake('transferFunds')
  targets = funds.fake('mappedProduct', [{ nToProductId: '9' }, { nToProductId: '2' }])
  vi.spyOn(LoaderServicesProvider, 'showLoader').mockResolvedValue()
  vi.spyOn(LoaderServicesProvider, 'hideLoader').mockResolvedValue()
})
afterEach(() => void vi.useRealTimers())

async function open(transferAmount: string) {
  const page = make(FundstransferPage)
  await page.onCreate()
  return Object.assign(page, { transferAmount })
}
const submit = (page: FundstransferPage) =>
  Promise.all([page.requestForTransfer(), vi.advanceTimersByTimeAsync(2000)])

test.each([
  ['301', { transfer: '500', dailytransferlimit: '300' }, '0', 'between 1 to 300'],
  ['501', { transfer: '500', dailytransferlimit: '1000' }, '0', 'between 1 to 500'],
  ['1', { dailytransferlimit: '900' }, '900', 'Your limit for transfer has been exceeded'],
  ['250', { dailytransferlimit: '900' }, '700.10', 'You can transfer Rs.199.90 only'],
  ['199.90', { dailytransferlimit: '900' }, '700.10', ''],
  ['.', {}, '0', 'cannot be 0'],
  ['1000.31', {}, '0', 'less than the available amount'],
  ['1000.30', {}, '0', ''],
])('%s under %j after %s today: "%s"', async (amount, limits, today, problem) => {
  g.User.maxFundAmount = limits
  funds.report.mockResolvedValue(
    success([
      { type: 'AL', nAmount: today },
      { type: 'A', nAmount: 5000 },
    ]),
  )
  await submit(await open(amount))
  expect(funds.toasts.join()).toContain(problem)
  expect(send.mock.calls).toEqual(problem ? [] : [['1', '2', amount]])
})

test("the broker's own text replaces a limit message", async () => {
  g.User.maxFundAmount = { transfer: '10' }
  g.dMsgMaster.Add('APP_FUND_ALLOCATION_DAILY_LIMIT_MSG', 'Too much')
  await submit(await open('11'))
  expect(funds.toasts).toEqual(['Too much'])
})

test("while the day's total is requested, a second tap or an edit changes nothing", async () => {
  g.User.maxFundAmount = { dailytransferlimit: '900' }
  const total = slowReply()
  funds.report.mockReturnValue(total.promise)
  const page = await open('100')
  const first = submit(page)
  page.transferAmount = '950'
  await page.requestForTransfer()
  total.arrive(success())
  await Promise.all([first, vi.advanceTimersByTimeAsync(4000)])
  expect(send.mock.calls).toEqual([['1', '2', '100']])
})

test('the result and the next transfer use the balance after the transfer', async () => {
  const page = await open('600')
  funds.products.mockResolvedValue(success([product('1', '400.30'), product('2', '1100')]))
  const transferred = page.requestForTransfer()
  await vi.advanceTimersByTimeAsync(1000)
  expect([page.outcome?.state, page.product.selected]).toEqual(['accepted', undefined])
  await Promise.all([transferred, vi.advanceTimersByTimeAsync(1000)])
  expect(page.product.balanceText('1')).toBe('400.30')
  page.closeResult()
  await submit(page)
  expect([funds.toasts, send.mock.calls.length]).toEqual([
    ['Transfer amount should be less than the available amount'],
    1,
  ])
})

test.each([
  [() => Promise.reject(lostReply), 'unknown', []],
  [() => Promise.resolve(refusal('No')), undefined, ['Fund Transfer Failed']],
])('a transfer that is not accepted ends the overlay (%#)', async (reply, state, toasts) => {
  send.mockImplementation(reply)
  const page = await open('5')
  await submit(page)
  expect([page.outcome?.state, funds.toasts]).toEqual([state, toasts])
  expect(LoaderServicesProvider.hideLoader).toHaveBeenCalledOnce()
})

test('another source starts over with its first target', async () => {
  funds.products.mockResolvedValue(success(['1', '2', '3'].map((id) => product(id, '1000'))))
  targets.mockImplementation(async (source) =>
    success(['1', '2', '3'].filter((id) => id !== source).map((nToProductId) => ({ nToProductId }))),
  )
  const page = await open('5')
  page.selectProductForFundTransfer('3')
  await page.setFundSelection('3')
  await page.setFundSelection('1')
  await submit(page)
  expect(send.mock.calls).toEqual([['1', '2', '5']])
})

test('balances that come only after a failure bring the targets with them', async () => {
  funds.products.mockRejectedValueOnce(lostReply)
  const page = await open('5')
  await page.onDidEnter()
  await submit(page)
  expect(send.mock.calls).toEqual([['1', '2', '5']])
})

test('the targets of an earlier source never show under the next', async () => {
  const page = await open('5')
  const late = slowReply()
  targets.mockReturnValueOnce(late.promise).mockResolvedValueOnce(success([]))
  const first = page.setFundSelection('2')
  expect(page.canSubmit).toBe(false)
  await page.setFundSelection('1')
  late.arrive(success([{ nToProductId: '1' }]))
  await first
  await submit(page)
  expect(funds.toasts).toEqual(['To Transfer not available.'])
})
