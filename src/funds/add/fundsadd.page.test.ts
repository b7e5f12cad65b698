// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { changesOf } from '@/account/changes'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { openAndPoll } from '@/depository/public/outside-page'
import { browser } from '@/platform/browser'
import { PlatformError } from '@/platform/error'
import { hasPayments, openCheckout, openUpiApp } from '@/platform/payments'
import { phone } from '@/platform/simulated/simulated-device'
import { addFundsScreen } from '../funds.routes'
import {
  account,
  configure,
  downAllDay,
  fakeFunds,
  httpRefusal,
  lostReply,
  refusal,
  sessionEnded,
  slowReply,
  success,
} from '../testing/fake-funds'
import { bankProfile } from './bank-profile'
import { FundsaddPage } from './fundsadd.page'

const { ask } = vi.hoisted(() => ({ ask: vi.fn() }))
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: ask }))
vi.mock('@/platform/payments')
vi.mock('@/depository/public/outside-page')

let funds: ReturnType<typeof fakeFunds>
let start: ReturnType<typeof funds.fake>
let routes: typeof start
let validate: typeof start
beforeEach(() => {
  vi.resetAllMocks()
  funds = fakeFunds()
  vi.mocked(hasPayments).mockReturnValue(true)
  g.User.maxFundAmount = { add: '1000.00', add_NB: '5000.00' }
  funds.fake(
    'getUPIList',
    ['U1', 'U2'].map((sMappedBankId) => ({ sProductId: '1', sMappedBankId })),
  )
  validate = funds.fake('validateUPIID', { valid: true })
  routes = funds.fake('getMappedBankList')
  routes.mockImplementation(async (_, bank) =>
    success([{ sBankId: `via ${String(bank)}`, nBlockThirdParty: '1' }]),
  )
  start = funds.fake('addFunds', { TxnRefNo: 7, url: 'https://pay.example' })
  vi.mocked(openAndPoll).mockResolvedValue({ state: 'value', value: 'SUCCESS' })
})

async function open(amount = '200', mode?: string) {
  addFundsScreen.put(amount)
  const page = make(FundsaddPage)
  await page.onCreate()
  if (mode) await page.selectMode(mode)
  return page
}

async function pay(page: FundsaddPage) {
  await page.addFunds()
  if (!page.upi.showUPIIdPopUp) return
  page.upi.getUPIIDvalue('asha@bank')
  await page.onProceed()
}

test.each([
  ['NB', '5,000.00', undefined],
  ['NB', '5000.01', 'Please enter Amount between 1 to 5000.00'],
  ['NB', '1', undefined],
  ['UP', '49.99', 'Minimum amount allowed for UPI is 50. Please try again.'],
  ['UP', '50', undefined],
  ['UP', '1000.01', 'Please enter Amount between 1 to 1000.00'],
])('%s with %s: %s', async (mode, amount, problem) => {
  await pay(await open(amount, mode))
  expect([funds.toasts[0], start.mock.calls.length]).toEqual([problem, problem ? 0 : 1])
})

test('only a number above 0 is sent, and whatever ends NEFT takes its dash away', async () => {
  configure('APP_NEFT_CONFIG', { active: true })
  configure('APP_BANKING_OPTION', 'UP')
  const page = await open('', 'NEFT')
  expect([page.addAmount, page.canSubmit]).toEqual(['-', true])
  await page.setFundSelection('1')
  expect([page.way.mode, page.addAmount]).toEqual(['UP', ''])
  page.addAmount = '.'
  expect(page.canSubmit).toBe(false)
})

test("the NEFT form gets the user's values encoded", async () => {
  const browse = vi.spyOn(browser, 'openOutside').mockResolvedValue(undefined)
  configure('APP_NEFT_CONFIG', { active: 1, title: 'NEFT', url: 'https://neft.example/form?a=1?b' })
  await (await open('', 'NEFT')).addFunds()
  expect(browse).toHaveBeenCalledWith(`https://neft.example/form?type=1&enct=${btoa('a=1')}`)
})

test('after a product switch the payment names only an account and a mode of that product', async () => {
  funds.accounts.mockResolvedValue(
    success([account('0001'), account('0002', { nProductCode: 1, sBankId: 'B2' })]),
  )
  const page = await open('200', 'UP')
  await page.way.onBankAccChanges('B2|0002')
  await page.setFundSelection('2')
  await pay(page)
  expect(start.mock.calls).toEqual([
    [
      {
        amount: '200.00',
        productId: '2',
        bankId: 'B1',
        accNo: '0001',
        mode: 'NB',
        route: 'via B1',
        upiId: '',
      },
    ],
  ])
})

test.each([
  ['U2', 'U2'],
  ['GONE', 'U1'],
])('the remembered UPI gateway %s selects %s', async (stored, selected) => {
  await LocalStorageService.setItem('UPI_PAYMENT_GATEWAY_U1', stored)
  expect((await open('200', 'UP')).way.route?.id).toBe(selected)
})

test('another product or mode takes the chosen route and bank back, but not the account', async () => {
  funds.accounts.mockResolvedValue(success([account('0001'), account('0002')]))
  const page = await open('200', 'UP')
  await page.way.onBankAccChanges('B1|0002')
  await page.way.onRouteChanges('U2')
  await page.selectMode('NB')
  await page.selectMode('UP')
  expect([page.way.route?.id, page.way.payer.accNo]).toEqual(['U1', '0002'])

  funds.accounts.mockResolvedValue(success([]))
  funds.fake('getBankListForselectedProduct', [[{ sMasterBankId: 'X' }, { sMasterBankId: 'Y' }]])
  g.User.BankAccList = []
  const next = await open()
  await next.way.onBankChanges('Y')
  await next.setFundSelection('2')
  await next.setFundSelection('1')
  expect([next.way.bank?.id, next.way.route?.id]).toEqual(['X', 'via X'])
})

test('a route that is chosen while the UPI gateways are loading stays', async () => {
  configure('APP_BANKING_OPTION', 'NB')
  routes.mockResolvedValue(success([{ sBankId: 'R1' }, { sBankId: 'R2' }]))
  const gateways = slowReply()
  funds.fake('getUPIList').mockReturnValue(gateways.promise)
  const page = make(FundsaddPage)
  const opening = page.onCreate()
  await vi.waitFor(() => expect(page.way.route?.id).toBe('R1'))
  await page.way.onRouteChanges('R2')
  gateways.arrive(success([]))
  await opening
  expect(page.way.route?.id).toBe('R2')
})

test("one bank's late routes are not used for another, and routes are requested once", async () => {
  funds.accounts.mockResolvedValue(success([account('0001'), account('0002', { sBankId: 'B2' })]))
  const page = await open()
  const late = slowReply()
  routes.mockReturnValueOnce(late.promise)
  const first = page.way.onBankAccChanges('B2|0002')
  await vi.waitFor(() => expect(routes).toHaveBeenCalledTimes(2))
  expect(page.canSubmit).toBe(false)
  await page.way.onBankAccChanges('B1|0001')
  late.arrive(success([{ sBankId: 'via B2' }]))
  await first
  expect([page.way.route?.id, routes.mock.calls.length]).toEqual(['via B1', 2])
})

test('the routes of one product are not used for another with the same bank', async () => {
  routes.mockImplementation(async (product) => success([{ sBankId: `for ${String(product)}` }]))
  const page = await open()
  await page.setFundSelection('2')
  expect(page.way.route?.id).toBe('for 2')
})

test("without a linked account, net banking offers the product's banks with the default one chosen", async () => {
  funds.accounts.mockResolvedValue(success([]))
  funds.fake('getBankListForselectedProduct', [
    [{ sMasterBankId: 'X' }, { sMasterBankId: 'Y' }],
    [{ PGDefaultBank: 'Y|42|c' }],
  ])
  const page = await open()
  expect(page.way.payer).toEqual({ bankId: 'Y', accNo: '42' })
  await page.way.onBankChanges('X')
  await pay(page)
  expect(funds.toasts).toEqual(['No linked bank account found.'])
})

test.each([
  [{ state: 'value', value: 'SUCCESS: 200' }, 'SUCCESS: 200', true],
  [{ state: 'value', value: 'Payment Failed' }, 'Payment Failed', false],
  [{ state: 'closed' }, '', false],
] as const)('the page ends with %j', async (end, trnResult, isRemembered) => {
  vi.mocked(openAndPoll).mockResolvedValue(end)
  const [page, before] = [await open('200', 'UP'), changesOf(['balances'])]
  await pay(page)
  expect([page.trnResult, changesOf(['balances']) > before]).toEqual([trnResult, true])
  const next = await open()
  expect([next.lastTransactionAmt, next.upi.UPIID]).toEqual(isRemembered ? [200, 'asha@bank'] : [0, ''])
})

test('a double tap starts one payment, and no page opens once the screen has gone', async () => {
  const reply = slowReply()
  start.mockReturnValue(reply.promise)
  const page = await open()
  const taps = [page.addFunds(), page.addFunds()]
  page.onDestroy()
  reply.arrive(success({ url: 'https://pay.example' }))
  await Promise.all(taps)
  expect([start.mock.calls.length, vi.mocked(openAndPoll).mock.calls.length]).toEqual([1, 0])
})

test.each(['covered', 'destroyed'])('a payment that ends after the screen was %s is told', async (by) => {
  const page = await open()
  vi.mocked(openAndPoll).mockImplementation(async () => {
    page.lifespan.leave()
    if (by === 'covered') return { state: 'value', value: 'SUCCESS' }
    page.lifespan.finish()
    page.onDestroy()
    return { state: 'closed' }
  })
  await page.addFunds()
  expect(funds.toasts).toEqual([expect.stringMatching(/recent transactions/)])
})

test('a UPI id that is not refused is taken, whatever the gateway calls a success', async () => {
  validate.mockResolvedValueOnce({ status: 1 })
  await pay(await open('200', 'UP'))
  expect(start).toHaveBeenCalledOnce()
})

test('a UPI id that is refused, or could not be checked, starts no payment', async () => {
  const page = await open('200', 'UP')
  validate.mockResolvedValueOnce(refusal('Unknown id')).mockRejectedValueOnce(lostReply)
  await pay(page)
  expect(page.upi.UPIValidationMessage).toBe('Unknown id')
  await pay(page)
  expect([page.upi.UPIValidationMessage, start.mock.calls]).toEqual([
    expect.stringMatching(/could not be checked/),
    [],
  ])
})

const clientRecord = Array.from({ length: 22 }, (_, at) => (at === 14 ? '' : `f&${at}`)).join('|')

test('the checkout gets whole paise and the fields of the client record', async () => {
  g.User.mobile = '98'
  start.mockResolvedValue(success({ orderId: 'O1', checkoutKey: 'K', clientRecord }))
  vi.mocked(openCheckout)
    .mockRejectedValueOnce(new Error('cancelled'))
    .mockResolvedValue({ pay_id: 'P1', signature: 'S' })
  const page = await open('19.99')
  await pay(page)
  expect([page.trnResult, funds.toasts]).toEqual(['', []])
  await pay(page)
  expect(page.trnResult).toBe('<strong>Transaction Success</strong>  pay_id:P1  ')
  expect(vi.mocked(openCheckout).mock.lastCall![0]).toMatchObject({
    order_id: 'O1',
    key: 'K',
    amount: 1999,
    prefill: { email: 'f&13', contact: '98' },
    notes: { 'IFSC Code': 'f&19', 'Client Id': 'f&11', 'Bank Account Number': 'f&4' },
  })
})

test('a checkout that ends without an answer sends the user to the transactions', async () => {
  start.mockResolvedValue(success({ orderId: 'O1', clientRecord }))
  vi.mocked(openCheckout).mockRejectedValueOnce(new PlatformError('timeout', 'The checkout gave no answer'))
  ask.mockClear()
  await pay(await open('200'))
  await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce())
  expect(ask.mock.lastCall![1]).toContain('recent transactions')
})

test('of a session that has ended the form says nothing itself', async () => {
  start.mockRejectedValue(httpRefusal('Invalid session'))
  await pay(await open())
  expect(funds.toasts).toEqual([sessionEnded])
})

test('a build without the checkout says so', async () => {
  vi.mocked(hasPayments).mockReturnValue(false)
  start.mockResolvedValue(success({ orderId: 'O1' }))
  const page = await open('200', 'UP')
  await pay(page)
  expect([funds.toasts, page.trnResult, page.isPaying]).toEqual([
    [expect.stringMatching(/not available/)],
    '',
    false,
  ])
})

const never = new Promise<never>(() => {})

test.each([
  ['a checkout', { orderId: 'O1' }, () => vi.mocked(openCheckout).mockClear().mockReturnValueOnce(never)],
  ['a payment page', { url: 'x' }, () => vi.mocked(openAndPoll).mockClear().mockReturnValueOnce(never)],
  [
    'a visit to a UPI app',
    { TxnRefNo: 7, payeeUpiId: 'broker@bank' },
    () => vi.mocked(openUpiApp).mockClear().mockResolvedValueOnce(true),
  ],
])('when the app has ended during %s, the next visitor is warned', async (_, payment, holdOpen) => {
  start.mockResolvedValue(success({ clientRecord, ...payment }))
  const opened = holdOpen()
  void pay(await open('200'))
  await vi.waitFor(() => expect(opened).toHaveBeenCalled())
  await open()
  await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce())
  expect(ask.mock.lastCall![1]).toContain('recent transactions')
  await open()
  expect(ask).toHaveBeenCalledOnce()
})

test.each(['accounts', 'routes'])(
  'nothing can be paid until the failed %s have been loaded',
  async (list) => {
    const request = list === 'routes' ? routes : funds.accounts
    request.mockRejectedValueOnce(lostReply)
    const page = await open()
    expect(page.canSubmit).toBe(false)
    await page.way.load()
    expect(page.canSubmit).toBe(true)
  },
)

test('a down-time blocks adding, whatever the amount', async () => {
  configure('APP_ZOLT_SETTING', downAllDay)
  const page = await open()
  await vi.waitFor(() => expect(page.pgDowntimeMsg).toBe('Closed 00:00-23:59'))
  await pay(page)
  expect([page.canSubmit, start.mock.calls]).toEqual([false, []])
})

test('a down-time that begins while the form is open holds the payment back', async () => {
  const page = await open()
  configure('APP_ZOLT_SETTING', downAllDay)
  await pay(page)
  expect([funds.toasts, start.mock.calls]).toEqual([['Closed 00:00-23:59'], []])
})

test('no UPI app opens for a payment that has no reference', async () => {
  start.mockResolvedValue(success({ payeeUpiId: 'broker@bank', clientRecord }))
  await pay(await open('150', 'UP'))
  expect(openUpiApp).not.toHaveBeenCalled()
  expect(funds.toasts).toHaveLength(1)
})

test.each([true, false])('the notice follows the return only if a UPI app has opened: %s', async (opens) => {
  start.mockResolvedValue(success({ TxnRefNo: 7, payeeUpiId: 'broker@bank', clientRecord }))
  vi.mocked(openUpiApp).mockResolvedValue(opens)
  const page = await open('150', 'UP')
  await pay(page)
  expect(openUpiApp).toHaveBeenCalledWith(
    'upi://pay?pa=broker@bank&pn=U1&mc=f%2613&tr=7&mode=04&am=150.00&cu=INR',
  )
  const before = changesOf(['balances'])
  phone.resume()
  expect([page.upiHdfcResult, changesOf(['balances']) > before, funds.toasts.length]).toEqual([
    opens,
    opens,
    opens ? 0 : 1,
  ])
})

test.each([
  ['the client', 'S1', 0],
  ['the end of the session', '', 1],
])('when %s closes that notice, the next visitor is warned or not', async (_, sessionId, warnings) => {
  start.mockResolvedValue(success({ TxnRefNo: 7, payeeUpiId: 'broker@bank', clientRecord }))
  vi.mocked(openUpiApp).mockResolvedValue(true)
  const page = await open('150', 'UP')
  await pay(page)
  phone.resume()
  await nextTick()
  g.User.sessionId = sessionId
  page.upiHdfcResult = false
  await nextTick()
  await open()
  await new Promise((resolve) => setTimeout(resolve))
  expect(ask).toHaveBeenCalledTimes(warnings)
})

test.each([
  ['bobhold', 'NB', { ModeSecVisible: true, CheckBalanceSecVisible: false, AccountNoSecVisible: false }],
  ['BOBHOLD', 'UP', { ModeSecVisible: false, LedgerBalanceSecVisible: false, AccountNoSecVisible: true }],
  ['bill', 'NB', { TransactionChrgSecVisible: false }],
  ['techview1', 'NB', { TransactionChrgSecVisible: true }],
  ['INGHOLD', 'NB', { ExpiryDateText: '(3/3/2025 to 3/15/2025)' }],
])('the profile of the route %s in mode %s', (id, mode, flags) => {
  const constants = { chargesTransactions: true, expiryDay: 15 }
  expect(
    bankProfile({ id, name: '', nBlockThirdParty: '' }, mode, constants, new Date(2025, 2, 3)),
  ).toMatchObject(flags)
})
