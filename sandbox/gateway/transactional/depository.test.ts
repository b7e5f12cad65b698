/*
 * Exercises the depository release and the order carts through the same HTTP calls and pages that
 * the app uses. Each test starts from a reset broker and a client without a power of attorney who
 * holds 60 shares of one bank. Releases go through answerPage, which fills in the depository's
 * form, and their effect is then read back from the summary or from the next sale. The helpers
 * read phone and session when they are called, so they work only inside a test.
 */
import { beforeEach, expect, test } from 'vitest'
import { share } from '../../accounts/practice-clients'
import type { PracticePhone, Session } from '../../http/practice-phone'
import { prices } from '../../market/prices'
import { brokerForTests } from '../../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone
let session: Session

beforeEach(async () => {
  phone = await broker.reset()
  // Has to come before the sign-in and the tests: with a power of attorney, sales would need no
  // release and most tests here would have nothing to show.
  await phone.control('client', { userId: 'ZOLT01', powerOfAttorney: false })
  session = await phone.signIn()
})

type Row = Record<string, unknown>
const bank = share('HDFCBANK')
const scrip_info = { exchange: 'NSE_EQ', scrip_token: bank.nToken, symbol: 'HDFCBANK', series: 'EQ' }
/**
 * The given fields are spread last, so a test overrides only what it is about. The default is a
 * market sale of 20 shares.
 */
const order = (fields: object = {}) => ({
  scrip_info,
  transaction_type: 'SELL',
  product_type: 'DELIVERY',
  order_type: 'RL-MKT',
  quantity: 20,
  price: 0,
  validity: 'DAY',
  deviceinfo: { UDID: 'test' },
  ...fields,
})
const sell = async () => (await phone.call('POST', 'transactional/v1/orders/regular', order())).body
const summary = (quantity: number) =>
  phone.data<Row>('GET', `transactional/v1/getEDISSummary/1001/${quantity}/1/${bank.nToken}/CDSL/1`)

/**
 * Token -1 in the place of a share asks for every holding.
 */
const allSummary = 'transactional/v1/getEDISSummary/1001/0/1/-1/CDSL/1'

/**
 * A function and not a constant, because the feed token is new with each sign-in. The release page
 * takes this text in base64 as enct, the revoke page takes it as it is.
 */
const queryOf = (quantity: number, alsoAsked: object[] = []) =>
  new URLSearchParams({
    userCode: '1001',
    sessionID: session.others.feedToken,
    ScripDetails: JSON.stringify([
      { ISIN: bank.sISINCode, Quantity: quantity, ISINName: 'HDFC Bank~Co', SettlmtCycle: 'T1' },
      ...alsoAsked,
    ]),
    ReqId: 'REQ1',
  }).toString()

/** What the app reads out of the page. */
async function answerPage(address: string, answer: string): Promise<Row> {
  const form = await (await fetch(address)).text()
  // The query sits in an HTML attribute with its "&" escaped. Unless this is undone, the posted
  // text would split into wrongly named parameters.
  const query = (/name="query" value="([^"]*)"/.exec(form)?.[1] ?? '').replaceAll('&amp;', '&')
  const page = await (
    await fetch(address, { method: 'POST', body: new URLSearchParams({ query, answer }) })
  ).text()
  // The page leaves its result in a script. If there is none, an empty object makes the
  // expectation fail on the missing field instead of on a parse error.
  return JSON.parse(/window\.edisResult = (.*?)<\/script>/.exec(page)?.[1] ?? '{}') as Row
}

test('without a power of attorney the depository has to release shares before they are sold', async () => {
  expect(await sell()).toMatchObject({ message: 'Please authorise the depository to release 20 more' })
  expect(await summary(20)).toMatchObject({
    ResponseStatus: true,
    DPDetail: { ISIN: bank.sISINCode, QuantityToHold: -1 },
    DPQtyTable: [{ sISINCode: bank.sISINCode, eDISRequestQty: 60, ApprovedQuantity: 0, TotalFreeQty: 60 }],
  })
  // One more than the 60 shares held.
  expect(await summary(61)).toMatchObject({ ResponseStatus: false, ErrorCode: 'EDIS02' })

  const address = `${phone.origin}/pages/edis?enct=${Buffer.from(queryOf(20)).toString('base64')}`
  // A refusal on the page releases nothing, and the same address can be answered again.
  expect(await answerPage(address, 'no')).toMatchObject({ Status: 'Failed' })
  const released = await answerPage(address, 'yes')
  expect(released).toMatchObject({ Status: 'Success', BlkQty: 20 })
  expect(JSON.parse(String(released.ScripDetails))).toEqual([
    { ISIN: bank.sISINCode, Status: 'Success', Qty: 20, RefNo: released.RefNum },
  ])
  expect(await phone.data('GET', 'transactional/v1/getEDISResponse/REQ1')).toEqual({ sStatus: 'SUCCESS' })
  // With 20 released there is nothing left to authorise for a sale of 20, which is reported as a
  // refusal without a code.
  expect(await summary(20)).toMatchObject({ ResponseStatus: false, ErrorCode: null })

  // The first sale uses up the release of 20, so the second one needs a new release although 40
  // shares are still held.
  expect(await sell()).toMatchObject({ status: 'success' })
  expect(await sell()).toMatchObject({ status: 'error' })
})

test('no more can be authorised than the row says there is, whatever is on offer', async () => {
  const account = { userId: 'ZOLT01' }
  await phone.control('client', { ...account, powerOfAttorney: true })
  // A limit 5 % above the last price keeps the sale waiting in the market, so the shares are on
  // offer but not sold. It is placed under a power of attorney, since without one it would be
  // turned down before it could wait.
  const highest = Math.round(prices.last(bank) * 1.05)
  const offered = await phone.call('POST', 'transactional/v1/orders/regular', {
    ...order({ order_type: 'RL', price: highest }),
  })
  expect(offered.body).toMatchObject({ status: 'success' })
  await phone.control('client', { ...account, powerOfAttorney: false })
  const row = async () => ((await summary(10)) as { DPQtyTable: Row[] }).DPQtyTable[0]
  // The waiting sale of 20 takes nothing off either figure: both stay at 60, not 40.
  expect(await row()).toMatchObject({ eDISRequestQty: 60, TotalFreeQty: 60 })
})

test('shares that are released together are one request', async () => {
  const all = () => phone.data<{ DPQtyTable: Row[]; EDISCDSLValidation: Row[] }>('GET', allSummary)
  // Any second holding will do; it is needed to put two shares into one request.
  const other = (await all()).DPQtyTable.find(({ sISINCode }) => sISINCode !== bank.sISINCode)
  const query = queryOf(20, [{ ISIN: other?.sISINCode, Quantity: 1 }])
  await answerPage(`${phone.origin}/pages/edis?enct=${Buffer.from(query).toString('base64')}`, 'yes')
  const { DPQtyTable, EDISCDSLValidation } = await all()
  // Two rows are approved, yet only one transaction is counted.
  expect(DPQtyTable.filter(({ ApprovedQuantity }) => ApprovedQuantity)).toHaveLength(2)
  expect(EDISCDSLValidation).toMatchObject([{ UserTranCount: 1 }])
})

test('only an after-market request may name shares that are released already', async () => {
  const release = (query: string) =>
    answerPage(`${phone.origin}/pages/edis?enct=${Buffer.from(query).toString('base64')}`, 'yes')
  // 50 of the 60 shares are released first. A request for 20 more then fails as an ordinary one
  // and succeeds when marked as after-market, after which a sale of all 60 is covered.
  await release(queryOf(50))
  expect(await release(queryOf(20))).toMatchObject({ Status: 'Failed' })
  expect(await release(`${queryOf(20)}&amo=Y`)).toMatchObject({ Status: 'Success' })
  expect(await summary(60)).toMatchObject({ ResponseStatus: false, ErrorCode: null })
})

test("today's purchases count as covered", async () => {
  await phone.control('trade', {
    userId: 'ZOLT01',
    exchange: 'NSE_EQ',
    symbol: 'HDFCBANK',
    side: 'BUY',
    product: 'DELIVERY',
    quantity: 5,
  })
  // 65 is the 60 held and the 5 just bought. It isn't too many, but only the 60 can be requested,
  // as the 5 count as covered from the start.
  expect(await summary(65)).toMatchObject({ DPQtyTable: [{ eDISRequestQty: 60, eDISCheckQty: 5 }] })
})

test('a release is taken back after a while, as long as nothing was sold under it', async () => {
  await answerPage(`${phone.origin}/pages/edis?enct=${Buffer.from(queryOf(20)).toString('base64')}`, 'yes')
  const revoke = `${phone.origin}/pages/edis/revoke?${queryOf(20)}`
  // Straight after the release it is too early to revoke; with the clock moved on by 21 minutes
  // the same address succeeds, and the approved quantity is back at 0.
  expect(await answerPage(revoke, 'yes')).toMatchObject({ Status: 'Failed' })
  await phone.control('clock', { advance: 21 * 60_000 })
  expect(await answerPage(revoke, 'yes')).toMatchObject({ Status: 'Success' })
  expect(await summary(20)).toMatchObject({ DPQtyTable: [{ ApprovedQuantity: 0 }] })
})

test('a cart keeps its orders and places them together; one that fails does not hold up the others', async () => {
  const cart = {
    ordercartName: 'MORNING',
    orders: JSON.stringify([{ scripDetail: { symbol: 'HDFCBANK' } }]),
    version: '1',
    executedNoTime: 0,
  }
  const [{ ordercartId } = { ordercartId: '' }] = await phone.data<{ ordercartId: string }[]>(
    'POST',
    'transactional/v1/ordercart',
    cart,
  )
  // The same name in other letters is still taken.
  const again = await phone.call('POST', 'transactional/v1/ordercart', { ...cart, ordercartName: 'Morning' })
  expect(again.body.status).toBe('error')

  const buy = order({ transaction_type: 'BUY', quantity: 1, order_identifier: ordercartId })
  // The order in the middle names a token that can't be traded. The results must come in the order
  // of the request, with the third order placed in spite of the failure before it.
  const placed = await phone.call('POST', 'transactional/v1/ordercart/placecartorders', {
    ordercartId,
    ordercartName: 'MORNING',
    orders: [buy, { ...buy, scrip_info: { exchange: 'NSE_EQ', scrip_token: 1 } }, { ...buy, quantity: 2 }],
  })
  const results = placed.body.data as { status: string; data: { orderId?: string } }[]
  expect(results.map(({ status }) => status)).toEqual(['success', 'error', 'success'])
  // With a limit of 1 the book returns its newest order, which has to be the last one of the cart
  // and carry the cart's id.
  const book = await phone.data<Row[]>('GET', 'transactional/v1/orders?offset=1&limit=1&orderStatus=-1')
  expect(book).toMatchObject([{ order_id: results[2]?.data.orderId, order_identifier: ordercartId }])

  // Three orders in one request count as one placing, and the orders saved as JSON text come back
  // as a list.
  expect(await phone.data('GET', `transactional/v1/ordercart/${ordercartId}`)).toMatchObject({
    executedNoTime: 1,
    orders: [{ scripDetail: { symbol: 'HDFCBANK' } }],
  })
  await phone.data('DELETE', `transactional/v1/ordercart/${ordercartId}`)
  // A cart that is gone is answered with an empty object, not with an error.
  expect(await phone.data('GET', `transactional/v1/ordercart/${ordercartId}`)).toEqual({})
})
