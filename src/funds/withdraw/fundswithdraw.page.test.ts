// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { changesOf, reportSent } from '@/account/changes'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { plainAmount } from '@/market/figures/money'
import { withdrawScreen } from '../funds.routes'
import {
  account,
  configure,
  downAllDay,
  fakeFunds,
  httpRefusal,
  lostReply,
  product,
  refusal,
  sessionEnded,
  slowReply,
  success,
} from '../testing/fake-funds'
import { FundswithdrawPage } from './fundswithdraw.page'

let funds: ReturnType<typeof fakeFunds>
let send: ReturnType<typeof funds.fake>
beforeEach(() => {
  funds = fakeFunds()
  send = funds.fake('withdrawFunds')
  g.User.maxFundAmount = { withdraw: '1000.20', withdraw_min: '100.00' }
})

async function open(addAmount = '200') {
  const page = make(FundswithdrawPage)
  await page.onCreate()
  page.addAmount = addAmount
  return page
}

test.each([
  ['.', '0', 'Please enter amount.'],
  ['1000.21', '0.10', 'Withdrawal request is greater than the available funds.'],
  ['1000.21', '0', 'Please enter Amount between 1 to 1000.20'],
  ['99.99', '0', 'Minimum amount allowed for fund withdrawal is 100.00. Please try again.'],
  ['100', '0', undefined],
  ['200', '0', undefined],
  ['1000.20', '0.10', undefined],
])('%s with a reserve of %s: %s', async (amount, reserve, problem) => {
  configure('APP_RESERVE_BLOCK_FROM_ALLOCATION_FUND_SETTINGS_ABSOLUTE', reserve)
  await (await open(amount)).requestForWithdrawal()
  expect([funds.toasts[0], send.mock.calls.length]).toEqual([problem, problem ? 0 : 1])
})

test.each([
  ['', '1000.20'],
  ['0.20', '1000'],
  ['1000.20', '0'],
])('with a reserve of 0.10, typing "%s" leaves %s', async (amount, left) => {
  configure('APP_RESERVE_BLOCK_FROM_ALLOCATION_FUND_SETTINGS_ABSOLUTE', '0.10')
  expect(plainAmount((await open(amount)).pendingAmt)).toBe(left)
})

test('money that is spent elsewhere is no longer offered', async () => {
  vi.useFakeTimers()
  const page = await open()
  page.lifespan.enter()
  funds.products.mockResolvedValue(success([product('1', '150')]))
  reportSent()
  await vi.advanceTimersByTimeAsync(2500)
  vi.useRealTimers()
  expect([plainAmount(page.pendingAmt), page.addAmount]).toEqual(['-50', '200'])
  page.lifespan.finish()
})

test('a product that a later reply leaves out is still the one withdrawn from', async () => {
  vi.useFakeTimers()
  withdrawScreen.put(product('2', '500'))
  const page = await open()
  page.lifespan.enter()
  funds.products.mockResolvedValue(success([product('1', '1000')]))
  reportSent()
  await vi.advanceTimersByTimeAsync(2500)
  vi.useRealTimers()
  expect([page.product.selected?.sProductId, plainAmount(page.pendingAmt)]).toEqual(['2', '–'])
  page.lifespan.finish()
})

test('another product starts over with its default account', async () => {
  funds.accounts.mockResolvedValue(success([account('1111'), account('2222', { bDefault: true })]))
  const page = await open()
  const [first] = page.account.options
  page.account.onBankAccChanges(first!.value)
  page.setFundSelection('2')
  page.setFundSelection('1')
  await page.requestForWithdrawal()
  expect(send.mock.lastCall).toMatchObject([{ productId: '1', accNo: '2222' }])
})

test('a down-time blocks the request', async () => {
  configure('APP_ZOLT_SETTING', downAllDay)
  const page = await open()
  await vi.waitFor(() => expect(page.pgDowntimeMsg).toBe('Closed 00:00-23:59'))
  await page.requestForWithdrawal()
  expect([page.canSubmit, send.mock.calls]).toEqual([false, []])
})

test('so does one that begins while the form is open', async () => {
  const page = await open()
  configure('APP_ZOLT_SETTING', downAllDay)
  await page.requestForWithdrawal()
  expect([page.outcome, send.mock.calls]).toEqual([undefined, []])
})

test('a down-time setting that cannot be read holds nothing back', async () => {
  const page = await open()
  configure('APP_ZOLT_SETTING', '{')
  await page.requestForWithdrawal()
  expect(send).toHaveBeenCalledTimes(1)
})

test('the handed product is withdrawn from, into its own default account that allows withdrawals', async () => {
  funds.accounts.mockResolvedValue(
    success([
      account('0001', { bDefault: true }),
      account('0002', { bDefault: true, nProductCode: 2, bWithdrawAllowed: false }),
      account('0003', { bDefault: true, nProductCode: 2, sRef: 'R' }),
    ]),
  )
  withdrawScreen.put(product('2', '9999'))
  const page = await open()
  expect(page.pendingAmt).toBe(30000)
  await page.requestForWithdrawal()
  expect(send.mock.calls[0]![0]).toMatchObject({
    amount: '200',
    productId: '2',
    accNo: '0003',
    sRef: 'R',
    appWithdrawKey: '1',
  })
  page.setFundSelection('1')
  expect(page.account.BankAccList.map(({ sAccountNo }) => sAccountNo)).toEqual(['0001'])
})

test.each([
  ['TRUE', false],
  ['2', true],
])('without an account the key %s allows a request: %s', async (key, isAllowed) => {
  configure('APP_WITHDRAW_FUNDS', key)
  funds.accounts.mockResolvedValue(success([]))
  expect((await open()).canSubmit).toBe(isAllowed)
})

test('editing the amount during a slow request does not send a second one', async () => {
  const reply = slowReply()
  send.mockReturnValue(reply.promise)
  const page = await open()
  const first = page.requestForWithdrawal()
  page.addAmount = '300'
  await page.requestForWithdrawal()
  expect(page.onBack()).toBe(true)
  reply.arrive(success())
  await first
  expect([send.mock.calls.length, page.outcome?.state]).toEqual([1, 'accepted'])
})

test('a lost reply is an unknown outcome that makes the balances stale and allows no retry', async () => {
  send.mockRejectedValue(lostReply)
  const [page, before] = [await open(), changesOf(['balances'])]
  await page.requestForWithdrawal()
  await page.requestForWithdrawal()
  expect([page.outcome?.state, send.mock.calls.length, changesOf(['balances'])]).toEqual([
    'unknown',
    1,
    before + 1,
  ])
})

test.each([
  [() => Promise.resolve(refusal('Not today')), 'Not today'],
  [() => Promise.reject(httpRefusal('Withdrawal failed at the bank')), 'Withdrawal failed at the bank'],
  [() => Promise.reject(httpRefusal('Bad field')), 'Oops!! Please try again...'],
  [() => Promise.reject(httpRefusal('Invalid session')), sessionEnded],
])('a refusal keeps the form (%#)', async (reply, text) => {
  send.mockImplementation(reply)
  const page = await open()
  await page.requestForWithdrawal()
  expect([funds.toasts, page.outcome, page.isSending]).toEqual([[text], undefined, false])
})
