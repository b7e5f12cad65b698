// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { TransactionService, type MFHoldingRow } from '@/services'
import { fundHolding, fundOrder } from '@/services/records/mutual-funds/fund-orders'
import * as records from '@/services/records/mutual-funds/fund-schemes'
import { getUserProfileData } from '@/shell/public/user/user-profile'
import { openPaymentPage } from '../public/pay-order'
import type { SchemeOrder } from '../public/scheme-order'
import { limitObjection, limitsOf } from './limits'
import { MfOrderentryComponent } from './mf-orderentry.component'

vi.mock('@/core/dialogs')
vi.mock('@/ui/overlays', () => ({ modal: () => ({ result: Promise.resolve() }) }))
vi.mock('../public/pay-order')
vi.mock('@/shell/public/user/user-profile')

const scheme = records.fundScheme({
  scheme_code: 'S1',
  scheme_name: 'Bluechip',
  scheme_type: 'EQUITY',
  amc_code: 'A1',
  option_code: 'G',
  nav: 25,
  nav_date: '2025-06-26',
  purchase_allowed: 1,
  redemption_allowed: '1',
  sip_flag: 'Y',
  swp_flag: 'Y',
  stp_flag: 'Y',
  switch_flag: 'Y',
  purchase_transaction_mode: 'B',
  redemption_transaction_mode: 'B',
  minimum_purchase_amount: 500,
  maximum_purchase_amount: 100_000,
  purchase_amount_multiplier: 1,
  min_redeem_units: 0.001,
  maximum_redemption_qty: 1000,
  redeem_multiples_units: 0.001,
  purchase_cut_off_time: '2025-06-27T13:30:00.000Z',
  redeem_cut_off_time: '2025-06-27T15:00:00.000Z',
})
const target = { ...scheme, scheme_code: 'S2', scheme_name: 'Liquid', purchase_amount_multiplier: 1 }
const held = (fields = {}) =>
  fundHolding({
    scheme_code: 'S1',
    client_account_no: '11',
    transaction_mode: 'D',
    actual_units: 123.4567,
    demat_blocked_units: 0,
    physical_blocked_units: 0,
    nav: 25,
    ...fields,
  })
const paper = held({ transaction_mode: 'P', client_account_no: '77', actual_units: 40 })
const terms = (sip_freq: string, least: number, amount: number) =>
  records.planTerms({
    sip_freq,
    sip_start_date: '2025-07-05|2025-07-10',
    sip_min_dues: least,
    sip_max_dues: 12,
    sip_min_amount: amount,
    sip_max_amount: 10_000,
    multiplier_amount: 1,
    transaction_mode: ' ',
  })

const place = vi.spyOn(TransactionService, 'placeMFOrderEntry')
const planTerms = vi.spyOn(TransactionService, 'getSIPSchemeInfo')
const holdings = vi.spyOn(TransactionService, 'getSchemeHolding')
const pay = vi.spyOn(TransactionService, 'getExchangePgUrl')
const holds = (...rows: MFHoldingRow[]) =>
  holdings.mockResolvedValue({
    status: 'success',
    data: { SchemeWiseHolding: rows, SchemeWiseHoldingTotal: [] },
  })

const zone = process.env.TZ
beforeEach(() => {
  vi.clearAllMocks()
  process.env.TZ = 'America/New_York'
  g.User = new clsUser()
  g.User.profileMFDetails = { bseTransactionMode: 2 }
  holds(held())
  place.mockResolvedValue({ status: 'success', data: { gatewayOrderNo: '900' } })
  pay.mockResolvedValue({ status: 'success', data: { pg_url: 'https://pay/900' } })
  planTerms.mockResolvedValue({
    status: 'success',
    data: [terms('D', 20, 100), terms('M', 6, 500), terms('Q', 4, 1500)],
  })
  vi.spyOn(TransactionService, 'getFOLIOMaster').mockResolvedValue([])
  vi.spyOn(TransactionService, 'getMFMandateReport').mockResolvedValue({ status: 'success', data: [] })
  vi.spyOn(TransactionService, 'getSchemeMaster').mockResolvedValue({
    status: 'success',
    data: [scheme, target, { ...target, scheme_code: 'S3', switch_flag: 'N' }] as never,
  })
})
afterEach(() => {
  process.env.TZ = zone
  vi.useRealTimers()
})

const emit = vi.fn()
async function open(fields: Partial<SchemeOrder> = {}) {
  const form = make(MfOrderentryComponent, {
    props: { scripdata: { ...scheme, orderType: 'lumpsum', ...fields } },
    emit,
  })
  form.onCreate()
  form.onWillEnter()
  await vi.waitFor(() => expect(form.held.holdings.state).toBe('ready'))
  if (form.isPlan) await vi.waitFor(() => expect(form.plan.sipSchemeInfoData.state).toBe('ready'))
  if (form.needsDestination)
    await vi.waitFor(() => expect(form.destinations.destSchemeList.state).toBe('ready'))
  await Promise.resolve()
  return form
}
const told = () => vi.mocked(toastservice.showWithButton).mock.lastCall?.[0]
const sent = () => place.mock.lastCall?.[0] as Record<string, unknown>

const noMode = 'Transaction mode not allowed either at User or Scheme level'
test.each<[string, number, Partial<SchemeOrder>, object]>([
  ['demat for a purchase', 2, {}, { mode: 'D', obstacle: '' }],
  [
    'a demat client and a scheme on paper only',
    0,
    { purchase_transaction_mode: 'P' },
    { mode: '', obstacle: noMode },
  ],
  ['a client on paper only', 1, {}, { mode: '', obstacle: noMode }],
  [
    'the folio that was handed in',
    2,
    { orderType: 'redeem', transaction_mode: 'P', client_account_no: '77' },
    { mode: 'P', folio: '77', obstacle: '' },
  ],
  [
    'a folio of a client who may only hold demat',
    0,
    { orderType: 'redeem', transaction_mode: 'P', client_account_no: '77' },
    { mode: '', obstacle: noMode },
  ],
  [
    'demat for more of a fund on paper, of a client who may only hold demat',
    0,
    { transaction_mode: 'P', client_account_no: '77' },
    { mode: 'D', folio: '', obstacle: '' },
  ],
  [
    'a scheme that cannot be bought',
    2,
    { purchase_allowed: false },
    { obstacle: 'Purchase not allowed for lumpsum scheme.' },
  ],
])('the way of holding: %s', async (_, bseTransactionMode, fields, expected) => {
  g.User.profileMFDetails = { bseTransactionMode }
  holds(held(), paper)
  const form = await open(fields)
  const { mode, folio } = form.held
  expect({ mode, folio, obstacle: form.obstacle }).toMatchObject(expected)
  expect(form.placeOrderAllow).toBe(!form.obstacle)
})

test('units on paper are sold from their folio, also when only the scheme was handed in', async () => {
  holds(paper)
  const form = await open({ orderType: 'redeem' })
  expect(form.holdingLine).toEqual({ units: '40.0000', worth: '1000.0000' })
  form.qtyChange('12.5')
  form.submitOrder()
  await form.sending.onConfirmOrder()
  expect(sent()).toMatchObject({ TransactionMode: 'P', FolioNumber: '77', Unit: '12.5000', Amount: '' })
})

test('units on paper can also be sold when the login could not load the profile', async () => {
  delete g.User.profileMFDetails
  vi.mocked(getUserProfileData).mockImplementationOnce(async () => {
    g.User.profileMFDetails = { bseTransactionMode: 2 }
  })
  holds(paper)
  const form = await open({ orderType: 'redeem' })
  expect([form.held.mode, form.obstacle]).toEqual(['P', ''])
})

test('an order of all units shows them, also after it was refused, and sends only the flag', async () => {
  const form = await open({ orderType: 'redeem' })
  place.mockResolvedValue({ status: 'error', message: ['Market is closed'] })
  for (let attempt = 0; attempt < 2; attempt++) {
    form.onRedeemAllUnits(true)
    form.submitOrder()
    expect(form.sending.order?.lines).toEqual(
      expect.arrayContaining([
        ['Units', '123.4567'],
        ['Amount', '₹ 3,086.4175'],
      ]),
    )
    await form.sending.onConfirmOrder()
    expect(sent()).toMatchObject({ AllUnitRedeemFlag: 'Y', Unit: '', Amount: '' })
    expect(told()).toBe('Market is closed')
    expect(form.sending.stage).toBe('form')
  }
})

test('units that were entered for one holding are never sold from another', async () => {
  holds(held(), paper)
  const form = await open({ orderType: 'redeem' })
  form.onRedeemAllUnits(true)
  await form.held.load()
  expect([form.held.mode, form.redeemAllUnits]).toEqual(['D', true])
  holds(paper)
  await form.held.load()
  expect([form.held.mode, form.held.folio, form.redeemAllUnits]).toEqual(['P', '77', false])
})

test('a sale from paper draws on the chosen folio alone, with units that are entered anew', async () => {
  holds(paper, { ...paper, client_account_no: '88', actual_units: 5 })
  const form = await open({ orderType: 'redeem' })
  form.onRedeemAllUnits(true)
  form.held.onFolioChange('88')
  expect([form.redeemAllUnits, form.holdingLine?.units]).toEqual([false, '5.0000'])
})

test('who has chosen no folio is asked for one, and can choose that of the units', async () => {
  holds(paper)
  const form = await open({ orderType: 'redeem' })
  form.held.onFolioChange('')
  form.onRedeemAllUnits(true)
  expect([form.redeemAllUnits, told()]).toEqual([false, 'Kindly select a folio.'])
  form.qtyChange('1')
  form.submitOrder()
  expect([form.sending.stage, told()]).toEqual(['form', 'Kindly select a folio.'])
  expect(form.held.folioOptions.map(({ text }) => text)).toEqual(['select', '77'])
})

test('a sale from demat draws on every folio that is held there', async () => {
  holds(held(), held({ client_account_no: '12', actual_units: 10 }), paper)
  const form = await open({ orderType: 'redeem' })
  form.onRedeemAllUnits(true)
  expect([form.held.mode, form.holdingLine?.units, form.unitParts]).toEqual(['D', '133.4567', 1_334_567])
})

test('nothing is sold without a holding', async () => {
  holds()
  const form = await open({ orderType: 'redeem' })
  form.onRedeemAllUnits(true)
  expect([form.redeemAllUnits, told()]).toEqual([false, 'You hold no units of this scheme.'])
  form.qtyChange('1')
  form.submitOrder()
  expect(form.sending.stage).toBe('form')
})

const change = { transactionType: 'MOD', transaction_mode: 'D' } as const
const order = (fields: object) =>
  fundOrder({
    transaction_number: 501,
    transaction_type: 'R',
    transation_mode: 'D',
    order_status: 1,
    scheme_code: 'S1',
    term_all_units: 0,
    ...fields,
  })
test('a redemption that is changed may use the units that it has blocked itself', async () => {
  holds(held({ actual_units: 100, demat_blocked_units: 80 }))
  const form = await open({ ...change, orderType: 'redeem', orderFields: order({ app_units: 80 }) })
  expect(form.Unit).toBe('80')
  const isTaken = ['60', '100', '100.001'].map((units) => {
    form.qtyChange(units)
    form.submitOrder()
    const { stage } = form.sending
    form.sending.closeConfirmPopup()
    return stage === 'confirming'
  })
  expect(isTaken).toEqual([true, true, false])

  holds(held({ actual_units: 100, demat_blocked_units: 100 }))
  const all = await open({
    ...change,
    orderType: 'redeem',
    orderFields: order({ app_units: 0, term_all_units: 1 }),
  })
  vi.spyOn(TransactionService, 'getMFCurrentdayAndHistoric').mockResolvedValue({
    status: 'success',
    data: [all.schemeData.orderFields!],
  })
  all.submitOrder()
  await all.sending.onConfirmOrder()
  expect(sent()).toMatchObject({ TransactionType: 'MOD', GatewayOrderNumber: 501, AllUnitRedeemFlag: 'Y' })
})

test('a redemption that does not tell its size is changed to what the client enters', async () => {
  const { term_all_units, ...row } = order({ app_units: 80 })
  const form = await open({ ...change, orderType: 'redeem', orderFields: fundOrder(row) })
  expect([term_all_units, form.Unit, form.redeemAllUnits]).toEqual([0, '', false])
  form.submitOrder()
  expect(told()).toBe('Please enter the units.')
  form.qtyChange('12')
  form.submitOrder()
  expect(form.sending.order?.request).toMatchObject({ Unit: '12.0000', AllUnitRedeemFlag: 'N' })
})

test.each<[SchemeOrder['orderType'], string, string | undefined]>([
  ['lumpsum', '-500', 'Please enter the amount.'],
  ['lumpsum', '499.99', 'Please enter at least ₹ 500.00.'],
  ['lumpsum', '500.50', 'Please enter a multiple of ₹ 1.00.'],
  ['lumpsum', '100001', 'Please enter at most ₹ 1,00,000.00.'],
  ['lumpsum', '500', undefined],
  ['redeem', '12.345', undefined],
  ['redeem', '12.3456', 'Please enter a multiple of 0.0010 units.'],
  ['redeem', '124', 'Only 123.4567 units can be sold.'],
  ['sip', '499', 'Please enter at least ₹ 500.00.'],
  // 500 rupees at a NAV of 25.
  ['swp', '19.999', 'Please enter at least units worth ₹ 500.00.'],
  ['swp', '20', undefined],
  ['switch', '19.999', 'Please enter at least 20.0000 units.'],
  ['switch', '123.456', undefined],
])('the limits of %s: %s', async (orderType, text, refusal) => {
  const form = await open({ orderType })
  if (orderType === 'switch') {
    expect(form.destinations.offered.map(({ scheme_code }) => scheme_code)).toEqual(['S2'])
    form.qtyChange(text)
    form.submitOrder()
    expect(told()).toBe('Kindly select to scheme!')
    vi.mocked(toastservice.showWithButton).mockClear()
    form.destinations.onToSchemeChange('S2')
  }
  form.amountChange(text)
  form.qtyChange(text)
  form.submitOrder()
  expect([told(), form.sending.stage]).toEqual([refusal, refusal ? 'form' : 'confirming'])
})

test('the least number of units that a switch names is one that it takes', () => {
  const limits = limitsOf('switch', { ...scheme, nav: 38.0232 }, undefined, target)
  expect([limits.leastText, limitObjection(limits.least, limits)]).toEqual(['13.1500 units', ''])
})

test('the button waits for the terms of a plan, and a transfer is never enabled', async () => {
  let answer = (_: unknown) => {}
  planTerms.mockReturnValue(new Promise((resolve) => (answer = resolve)) as never)
  const form = await open()
  form.segmentChanged('sip')
  expect(form.placeOrderAllow).toBe(false)
  form.segmentChanged('stp')
  answer({ status: 'success', data: [terms('M', 6, 500)] })
  await vi.waitFor(() => expect(form.plan.selectedFreq).toBe('M'))
  expect(form.placeOrderAllow).toBe(false)
  expect(toastservice.showWithButton).toHaveBeenCalledExactlyOnceWith(
    'Demat Transaction Mode not allowed in STP orders',
    undefined,
    undefined,
    5000,
  )
  // The obstacle of one order type is not that of the next.
  form.onOEModeChanged('BUY')
  form.onOEModeChanged('SELL')
  expect([form.selOrderType, form.placeOrderAllow]).toEqual(['redeem', true])
})

test('each frequency has its own dates and limits, and the count stays within them', async () => {
  const form = await open({ orderType: 'sip' })
  const { plan } = form
  expect(plan.freqArr.map(({ text }) => text)).toEqual(['Monthly', 'Quarterly'])
  plan.bindData('Q')
  expect([plan.NOOfInstallment, form.limits.leastText, plan.displayStartDate]).toEqual([
    '4',
    '₹ 1,500.00',
    '05 Jul 2025',
  ])
  expect(plan.startDateOn(new Date(2025, 6, 10))).toBe('2025-07-10')
  plan.minusInstallment()
  expect(plan.NOOfInstallment).toBe('4')
  plan.NOOfInstallment = '13'
  plan.PriceOnLostFocus()
  expect(plan.NOOfInstallment).toBe('12')
  expect(vi.mocked(toastservice.showAtBottom).mock.calls.flat()).toEqual([
    'Number of Installment’s should be Greater than or equal to 4',
    'Number of Installment’s should be less than or equal to 12',
  ])
})

test('each choice of a frequency begins with its first date and its least count', async () => {
  const { plan } = await open({ orderType: 'sip' })
  plan.onSIPStartDateChange('2025-07-10')
  plan.NOOfInstallment = '9'
  for (const frequency of ['Q', 'M']) plan.bindData(frequency)
  expect(plan.draft).toMatchObject({ frequency: 'M', startDate: '2025-07-05', instalments: 6 })
})

test('a look at another mode leaves the folio of a SIP as it was', async () => {
  holds(paper, { ...paper, client_account_no: '88' })
  const { held } = await open({ orderType: 'sip', transaction_mode: 'P', client_account_no: '77' })
  held.onFolioChange('88')
  for (const mode of ['D', 'P']) held.onTranModeChange(mode)
  expect([held.mode, held.folio]).toEqual(['P', '88'])
})

test('on a new day the start dates are read again, and the other choices stay', async () => {
  const { plan } = await open({ orderType: 'sip' })
  plan.bindData('Q')
  plan.NOOfInstallment = '9'
  planTerms.mockResolvedValue({
    status: 'success',
    data: [terms('M', 6, 500), { ...terms('Q', 4, 1500), sip_start_date: '2025-07-10|2025-07-15' }],
  })
  await plan.renew()
  expect([plan.selectedFreq, plan.selectedStartDate, plan.NOOfInstallment]).toEqual(['Q', '2025-07-10', '9'])
  plan.onSIPStartDateChange('2025-07-15')
  planTerms.mockRejectedValueOnce(new Error('offline'))
  await plan.renew()
  expect(plan.sipSchemeInfoData.state).toBe('failed')
  await plan.getSIPSchemeInfo()
  expect([plan.selectedFreq, plan.selectedStartDate, plan.NOOfInstallment]).toEqual(['Q', '2025-07-15', '9'])
})

test('what was chosen for a SIP is not taken into an SWP, also when its terms come late', async () => {
  const form = await open({ orderType: 'sip' })
  const { plan } = form
  plan.bindData('Q')
  plan.sel1storder = true
  const renewal = plan.renew()
  form.segmentChanged('swp')
  await renewal
  expect([plan.selectedFreq, plan.sel1storder]).toEqual(['M', false])
})

test('a mandate that is approved while the form is open is offered, and replaces none', async () => {
  const mandate = (mandate_id: string) => records.mandate({ mandate_id, mandate_type: 'E' })
  const mandates = vi.spyOn(TransactionService, 'getMFMandateReport')
  const form = await open({ orderType: 'sip' })
  await vi.waitFor(() => expect(form.placeOrderAllow).toBe(true))
  await form.mandate.openMandateRegisterScreen()
  for (const [approved, chosen] of [
    [[], undefined],
    [['1'], '1'],
  ] as const) {
    mandates.mockResolvedValue({ status: 'success', data: approved.map(mandate) })
    await form.mandate.lookForNew()
    expect(form.mandate.selectedMandate?.mandate_id).toBe(chosen)
  }
  mandates.mockResolvedValue({ status: 'success', data: ['2', '1'].map(mandate) })
  await form.mandate.fetchMandateReport()
  expect(form.mandate.selectedMandate?.mandate_id).toBe('1')
})

test('the end of the session is not told as a refusal of the order', async () => {
  const form = await open({ orderType: 'redeem', transaction_mode: 'P', client_account_no: '77' })
  const before = vi.mocked(toastservice.showWithButton).mock.calls.length
  g.User = new clsUser()
  await vi.waitFor(() => expect(form.obstacle).toBe(noMode))
  await new Promise((resolve) => setTimeout(resolve))
  expect(vi.mocked(toastservice.showWithButton).mock.calls.length).toBe(before)
})

test('a SIP waits until the mandates have been loaded', async () => {
  const mandates = vi.spyOn(TransactionService, 'getMFMandateReport').mockRejectedValueOnce({ status: 0 })
  const form = await open({ orderType: 'sip' })
  await vi.waitFor(() => expect(form.loadFailure?.reason).toBe('Your mandates could not be loaded.'))
  expect([form.placeOrderAllow, mandates.mock.calls.length]).toEqual([false, 1])
  await form.loadFailure?.load()
  expect([form.placeOrderAllow, form.loadFailure]).toEqual([true, undefined])
})

test('a purchase is sent once, and paid on the page of the exchange', async () => {
  const form = await open({ page_name: 'nfo' })
  form.amountChange('5000')
  form.submitOrder()
  const sending = form.sending.onConfirmOrder()
  expect([form.sending.stage, form.canClose()]).toEqual(['sending', false])
  await Promise.all([sending, form.sending.onConfirmOrder()])
  expect(place).toHaveBeenCalledExactlyOnceWith(form.sending.order?.request, 'lumpsum')
  expect(sent()).toMatchObject({ Amount: '5000.00', TransactionType: 'NEW' })
  expect(pay).toHaveBeenCalledWith({ ClientRefNo: 0, GatewayOrderNumber: '900' })
  expect(openPaymentPage).toHaveBeenCalledWith('https://pay/900')
  expect(form.sending.outcome?.state).toBe('accepted')
  expect(form.sending.note).toMatch('only once it has been paid')
})

test.each<[string, () => unknown]>([
  ['cannot be loaded', () => pay.mockRejectedValue({ status: 0, msg: '', error: undefined })],
  ['cannot be asked for', () => place.mockResolvedValue({ status: 'success' })],
])('a purchase whose payment page %s is not told as complete', async (_, begin) => {
  begin()
  const form = await open()
  form.amountChange('5000')
  form.submitOrder()
  await form.sending.onConfirmOrder()
  expect(form.sending.outcome?.state).toBe('accepted')
  expect(form.sending.note).toMatch('payment page could not be loaded')
  expect(openPaymentPage).not.toHaveBeenCalled()
})

test.each<[string, status: number, stage: string, text: string | undefined]>([
  ['no answer', 0, 'result', undefined],
  [
    'an answer without a reason',
    400,
    'form',
    'Error occured while placing order; kindly place your order again or contact with broker.',
  ],
])('after %s', async (_, status, stage, text) => {
  place.mockRejectedValue({ status, msg: '', error: undefined })
  const form = await open()
  form.amountChange('5000')
  form.submitOrder()
  await form.sending.onConfirmOrder()
  expect([form.sending.stage, form.Amount, told()]).toEqual([stage, '5000', text])
  expect(form.sending.outcome?.state).toBe(stage === 'result' ? 'unknown' : undefined)
  expect(pay).not.toHaveBeenCalled()
})

test('the cut-off is told once it has passed in India, for the side of the order', async () => {
  vi.useFakeTimers({ now: new Date('2025-06-27T14:00:00+05:30'), toFake: ['Date'] })
  const form = await open()
  expect(form.cutOffMessage).toContain('The cut off time is 13:30:00 any order')
  form.onOEModeChanged('SELL')
  expect([form.cutOffMessage, form.navDate]).toEqual(['', '26 Jun 2025'])
  const other = await open({ purchase_cut_off_time: '13:30:00' })
  expect(other.cutOffMessage).toContain('The cut off time is 13:30:00 any order')
})
