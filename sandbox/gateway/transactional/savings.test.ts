/*
 * Drives the practice broker through a phone, from the order to its outcome: fund orders and
 * plans, applications for new shares, and money paid in. The broker is reset and ZOLT02 signed in
 * again before each test, so the counts of rows expected here start from a known state. The tests
 * move the broker's clock and set up special cases through control calls, then read the result
 * back over the same calls a phone would use. Payments go through answerPage, which plays the
 * person in front of the payment page.
 */
import { beforeEach, expect, test } from 'vitest'
import type { PracticePhone } from '../../http/practice-phone'
import { brokerForTests } from '../../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone

beforeEach(async () => {
  phone = await broker.reset()
  await phone.signIn('ZOLT02')
})

type Row = Record<string, unknown>
const HOUR = 3_600_000
const get = <T = Row[]>(path: string) => phone.data<T>('GET', `transactional/v1/${path}`)
const post = (path: string, body: object) => phone.call('POST', `transactional/v1/${path}`, body)

/** What somebody does who pays, or does not. */
async function answerPage(address: string, outcome: string): Promise<string> {
  const form = await (await fetch(address)).text()
  // The same mark is looked for in the reply after paying, so a fresh page must not have it yet.
  expect(form).not.toContain('divTransactionStatus')
  // The form carries a reference that has to be sent back with the outcome. If it is not found, an
  // empty one is sent and the caller's expectation on the reply has to catch it.
  const ref = /name="ref" value="(\w+)"/.exec(form)?.[1] ?? ''
  const reply = await fetch(address, { method: 'POST', body: new URLSearchParams({ ref, outcome }) })
  return reply.text()
}

/**
 * The defaults buy for 5000.00; a caller turns this into a sale with OrderType 'R', an empty
 * Amount, and either a number of units or the flag for all of them.
 */
const purchase = (fields: object = {}) =>
  post('mutualfund/order', {
    OrderType: 'P',
    TransactionType: 'NEW',
    ExchangeCode: 3,
    SchemeCode: 'DECCAN-101G',
    TransactionMode: 'D',
    Amount: '5000.00',
    Unit: '',
    GatewayOrderNumber: '',
    ...fields,
  })
const orders = () => get('mutualfund/order?subOrderStatus=-1&pageNo=1&noOfRecordPerPage=10')
const holdings = async () =>
  (await get<{ SchemeWiseHolding: Row[] }>('mutualfund/scheme/holding?AMCCode=&SchemeType='))
    .SchemeWiseHolding

test('a fund order is paid, carried out the next day, held, and sold again', async () => {
  expect((await purchase({ Amount: '10.00' })).body).toMatchObject({ status: 'error' })
  const { gatewayOrderNo } = (await purchase()).body.data as { gatewayOrderNo: string }
  // An array in toMatchObject must also match in length, so this proves that the refused order of
  // 10.00 left no row behind.
  expect(await orders()).toMatchObject([
    { transaction_number: gatewayOrderNo, order_status: 10, app_amount: 5000 },
  ])
  const { pg_url } = await get<{ pg_url: string }>(
    `mutualfund/order/pgurl?cliRefNo=0&gateOrdNo=${gatewayOrderNo}`,
  )
  expect(await answerPage(pg_url, 'paid')).toMatch(/id="divTransactionStatus">SUCCESS/)
  // Once paid, the order has a new status and no longer offers a payment address.
  expect(await orders()).toMatchObject([{ order_status: 1, pg_exchange_url: '' }])

  await phone.control('clock', { advance: 24 * HOUR })
  const [held] = await holdings()
  expect(held).toMatchObject({ scheme_code: 'DECCAN-101G', investment_value: '5000.00' })
  // Units and price are rounded, so their product is compared loosely: it may differ from 5000 by
  // less than 0.05.
  expect(Number(held?.actual_units) * Number(held?.nav)).toBeCloseTo(5000, 1)

  await purchase({ OrderType: 'R', Amount: '', AllUnitRedeemFlag: 'Y' })
  // The sale blocks all units at once, though they stay in the holding until the next day.
  expect(await holdings()).toMatchObject([{ demat_blocked_units: held?.actual_units }])
  // With everything blocked, even a single unit is too much, and the message says how many are
  // free.
  const twice = await purchase({ OrderType: 'R', Amount: '', Unit: '1.0000' })
  expect(twice.body.message).toBe('Only 0.0000 units are free')
  await phone.control('clock', { advance: 24 * HOUR })
  expect(await holdings()).toEqual([])
  // With one row to a page, the purchase stands on page 2, which shows that the later sale comes
  // first and that the refused second sale is not listed.
  const past = await get(
    'mutualfund/order?OBType=H&fromDate=27-6-2025&toDate=29-6-2025&transactionType=A&noOfRecordPerPage=1&pageNo=2',
  )
  expect(past).toMatchObject([{ transaction_number: gatewayOrderNo, order_status: 3 }])
})

test('a plan buys on its days until it is stopped', async () => {
  const [terms] = await get<{ sip_start_date: string; sip_freq: string }[]>(
    'mutualfund/master/sip-scheme?schemecode=COAST-137G',
  ).then((rows) => rows.filter(({ sip_freq }) => sip_freq === 'M'))
  // The terms give the possible start dates in one text, parted by bars; the first of them is
  // taken.
  const start = terms?.sip_start_date.split('|')[0] ?? ''
  const plan = { SchemeCode: 'COAST-137G', Amount: '1000.00', Frequency: 'M', SIPStartDate: start }
  await post('mutualfund/order/sip', { ...plan, NOOfInstallment: 12, FirstOrderToday: 'N' })
  await phone.control('clock', { time: `${start} 11:00` })
  // The clock first stands on the start date and then moves 31 days, which reaches the same date
  // of the next month but not the one after. That makes two instalments, 2 x 1000 = 2000.00.
  await phone.control('clock', { advance: 31 * 24 * HOUR })
  const [running] = await get('mutualfund/order/systematic?orderBookType=C&subOrderStatus=1&pageNo=1')
  const detail = await get<{ SIPChildOrders: Row[] }>(
    `mutualfund/order/systematicdetails?SIPRegNo=${String(running?.sip_registration_number)}&pageNo=1`,
  )
  expect(detail.SIPChildOrders).toHaveLength(2)
  expect(await holdings()).toMatchObject([
    { investment_value: '2000.00', transaction_type: 'SIP', sip_flag: 'Y' },
  ])

  // The registration number is left empty on purpose: the order number alone must be enough to
  // find the plan.
  await post('mutualfund/order/cancel/SIP', {
    RegistrationNo: '',
    GatewayOrderNumber: running?.transaction_number,
  })
  // Two more monthly dates pass in 62 days, so a plan that was still running would hold more than
  // 2000.00.
  await phone.control('clock', { advance: 62 * 24 * HOUR })
  expect(await holdings()).toMatchObject([{ investment_value: '2000.00' }])
})

test('a plan is changed in place, and refused outside of its terms', async () => {
  const terms = await get<{ sip_start_date: string }[]>('mutualfund/master/sip-scheme?schemecode=COAST-137G')
  const start = terms[0]?.sip_start_date.split('|')[0]
  const plan = { SchemeCode: 'COAST-137G', Amount: '1000.00', Frequency: 'M', SIPStartDate: start }
  const sip = async (fields: object) =>
    (await post('mutualfund/order/sip', { ...plan, NOOfInstallment: 12, TransactionMode: 'D', ...fields }))
      .body
  const bank = { MandateType: 'E', BankId: 'B1', BankAccountNo: '50100087654321', UntilCancel: 'N' }
  await post('mutualfund/mandate/register', { ...bank, Amount: '1500', EndDate: '04-12-2056' })
  const [mandate] = await get('mutualfund/master/mandate?MandateStatus=0')
  // The mandate is registered with the day first and listed with the year first.
  expect(mandate?.end_date).toBe('2056-12-04')
  const MandateID = mandate?.mandate_id

  // Each entry spoils one thing in an otherwise good plan. The last names a mandate that has not
  // been confirmed yet; the same mandate is accepted further down, after the control call.
  const refused = [
    { NOOfInstallment: 3 },
    { SIPStartDate: '2025-07-03' },
    { Amount: '1000.50' },
    { Frequency: 'W' },
    { MandateID },
  ]
  for (const fields of refused) expect((await sip(fields)).status, JSON.stringify(fields)).toBe('error')

  await phone.control('mandate', { userId: 'ZOLT02' })
  // The mandate is for 1500, so a plan of 2000 exceeds it, while 1000 passes and the later change
  // to exactly 1500 is still allowed.
  expect((await sip({ MandateID, Amount: '2000.00' })).status).toBe('error')
  const { gatewayOrderNo } = (await sip({ MandateID })).data as { gatewayOrderNo: string }
  const change = { TransactionType: 'MOD', GatewayOrderNumber: gatewayOrderNo, MandateID, Amount: '1500.00' }
  expect((await sip(change)).status).toBe('success')
  const plans = await get('mutualfund/order/systematic?orderBookType=C')
  // One row under the same number shows that the change did not create a second plan.
  expect(plans).toMatchObject([{ transaction_number: gatewayOrderNo, installment_amount: 1500 }])
})

test('units on paper are sold from their own folio, and only where client and scheme allow it', async () => {
  await phone.control('scenario', { userId: 'ZOLT02', name: 'mutual-funds' })
  const redeem = async (fields: object) =>
    (await purchase({ OrderType: 'R', Amount: '', Unit: '1.0000', ...fields })).body.status
  const onPaper = { TransactionMode: 'P', FolioNumber: '771002/23' }
  // Scheme and units are the same in both sales; only the mode and the folio decide that the first
  // is refused and the second taken.
  expect(await redeem({})).toBe('error')
  expect(await redeem(onPaper)).toBe('success')
  const blocked = (await holdings()).map(({ physical_blocked_units }) => physical_blocked_units)
  // The one unit is blocked in the second holding and nowhere else.
  expect(blocked).toEqual([0, 1, 0, 0])
  // The sale that has just succeeded is refused once the client's fund mode is 0, so the setting
  // must be the cause.
  await phone.control('client', { userId: 'ZOLT02', fundMode: 0 })
  expect(await redeem(onPaper)).toBe('error')
  const [, , , closed] = await holdings()
  expect(await redeem({ SchemeCode: closed?.scheme_code })).toBe('error')

  const { orderNo } = await phone.control<{ orderNo: string }>('fund-order', {
    userId: 'ZOLT02',
    state: 'EXECUTED',
  })
  expect(await orders()).toContainEqual(
    expect.objectContaining({ transaction_number: orderNo, order_status: 3 }),
  )
})

test('a bid for new shares is checked, paid, changed, and allotted or not', async () => {
  const { CurrentIPOList } = await get<Record<string, Row[]>>('ipo/list?type=-1&offerName=&offerType=IPO')
  const issue = CurrentIPOList?.[0]
  const lot = Number(issue?.nMarketLotBIDQty)
  const bid = (price: unknown, lots = 1, more: object = {}) =>
    post('ipo/orders', {
      BidMode: 'N',
      IPOCode: issue?.IPOCode,
      AppCategoryCode: 'RETAIL',
      UpiId: 'vikram@practice',
      DPId: '12081600',
      BeneficiaryId: '07654321',
      Bids: [{ ActivityType: 'N', Cutoff: false, Price: price, Qty: lot * lots, BidNo: '' }],
      deviceinfo: { UDID: 'test' },
      ...more,
    })
  const book = async () =>
    (await get<{ data: Row[] }>('ipo/orders?startdate=2025-05-28&endDate=2025-07-27&applicationNo=')).data

  // A hundred lots keep the amount from being too small at a price of 1, so the exact match can
  // expect the fault of the band alone.
  expect((await bid(1, 100)).body.message).toEqual(['Bid 1: the price is outside of the band'])
  const { metadata } = (await bid(issue?.MaxPrice)).body
  // The amount to pay is listed in paise, hence the factor of 100: a price of 200 and a lot of 70
  // would give 1400000.
  const paise = Number(issue?.MaxPrice) * lot * 100
  expect(await book()).toMatchObject([
    { applicationNo: metadata, bidStatusName: 'PENDING', paymentStatus: 'P', amountToPay: paise, price2: '' },
  ])
  expect((await bid(issue?.MaxPrice, 1, { BeneficiaryId: '01234567' })).body.status).toBe('error')
  await phone.control('clock', { advance: 60_000 })
  // The line has no bid number and counts as new, yet the book shows one bid of 2 lots, because a
  // change replaces the old lines as a whole.
  await bid(issue?.MaxPrice, 2, { BidMode: 'M', ReferenceNo: Number(metadata) })
  expect(await book()).toMatchObject([
    { bidStatusName: 'MODIFIED', amountToPay: 2 * paise, bids: [{ lot: 2 }] },
  ])

  await phone.control('clock', { advance: 20 * 24 * HOUR })
  const [over] = await book()
  // The test does not fix whether shares are allotted; it only demands that one of the two
  // outcomes has been reached.
  expect(['ALLOCATED', 'REJECTED']).toContain(over?.bidStatusName)
  const late = await phone.call('DELETE', `transactional/v1/ipo/orders/${String(over?.transactionNo)}`)
  expect(late.body.status).toBe('error')
})

test('an application keeps to the rules of its issue, and goes to any of the client’s accounts', async () => {
  await phone.control('scenario', { userId: 'ZOLT02', name: 'applications' })
  const { dp_details } = await phone.data<{ dp_details: Row[] }>('GET', 'authentication/v1/user/profile')
  const { CurrentIPOList } = await get<Record<string, Row[]>>('ipo/list?type=-1&offerName=&offerType=IPO')
  const [issue] = CurrentIPOList ?? []
  const book = async () => (await get<{ data: Row[] }>('ipo/orders?applicationNo=')).data
  // The scenario brings two applications of its own, which are counted again at the end.
  expect(await book()).toMatchObject([{ ipoCode: issue?.IPOCode }, { ipoCode: issue?.IPOCode }])

  const lot = Number(issue?.MinOrderQty)
  // Twenty times the smallest quantity leaves room to go down to 19 and up to 21. The second
  // depository account is used to show that it need not be the first.
  const bid = async (lines: object, more: object = {}) =>
    (
      await post('ipo/orders', {
        BidMode: 'N',
        IPOCode: issue?.IPOCode,
        AppCategoryCode: 'NIB',
        UpiId: 'vikram@practice',
        DPId: dp_details[1]?.dpId,
        BeneficiaryId: dp_details[1]?.clientBeneficiaryId,
        Bids: [
          { ActivityType: 'N', Cutoff: false, Price: issue?.MaxPrice, Qty: 20 * lot, BidNo: '', ...lines },
        ],
        deviceinfo: { UDID: 'test' },
        ...more,
      })
    ).body
  // A hundredth below the top price is refused while the top price itself is taken, since a price
  // has to fit the tick of the issue.
  expect((await bid({ Price: Number(issue?.MaxPrice) - 0.01 })).status).toBe('error')
  const { metadata } = await bid({})
  const change = { BidMode: 'M', ReferenceNo: Number(metadata) }
  const own = { ActivityType: 'M', BidNo: 'BID 1' }
  // Going from 20 to 19 is what this category forbids; the same line with 21 succeeds below.
  const lower = await bid({ ...own, Qty: 19 * lot }, change)
  expect(lower.message).toEqual([expect.stringContaining('only increase')])
  // The application has a single bid, so there is no seventh to change.
  expect((await bid({ ...own, BidNo: 'BID 7' }, change)).status).toBe('error')
  expect((await bid({ ...own, Qty: 21 * lot }, change)).status).toBe('success')

  const refusal = { status: 'REVISION REJECTED', payment: 'F', reason: 'Funds not blocked' }
  await phone.control('application', { userId: 'ZOLT02', ...refusal })
  // The new application stands first, and the two empty objects stand for those of the scenario.
  // Three rows in all mean that the refused attempts added nothing.
  expect(await book()).toMatchObject([
    { bidStatusName: refusal.status, paymentStatus: 'F', RejectionReason: refusal.reason },
    {},
    {},
  ])
})

test('money that is paid in can be traded with; a payment that fails is only a line in the report', async () => {
  const balance = async () => (await get<Row[]>('producteWiseBalance/'))[0]?.balanceAmount
  const payIn = async (outcome: string) => {
    const { url } = (
      await post('fundsAdd', { amount: '2500.50', productId: '1', deviceinfo: { UDID: 'test' } })
    ).body.data as { url: string }
    return answerPage(url, outcome)
  }
  expect(await payIn('failed')).toMatch(/>FAILED/)
  // The failed payment leaves the balance alone; the paid one lifts it from 100000.00 by 2500.50
  // to 102500.50.
  expect(await balance()).toBe('100000.00')
  await payIn('paid')
  expect(await balance()).toBe('102500.50')
  // Both dates name the same day in two different forms, and the report has to read either. It
  // lists the failed payment as well as the paid one.
  const report = await post('fundsReport', {
    FromDate: '06-27-2025',
    ToDate: '27-Jun-2025',
    Status: 2,
    fund_type: 'A',
  })
  expect(report.body.data).toMatchObject([{ nResponseCode: 0 }, { nResponseCode: 1 }])
})
