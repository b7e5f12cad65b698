/*
 * Tests the control routes through a practice phone, together with a few properties of the
 * practice market. Tests set something by a control call, then act as the client would, and
 * compare the reply with the broker's own state, which is in the same process and can be read
 * directly. A reset before each test makes them independent of their order.
 */
import { beforeEach, expect, test } from 'vitest'
import { clients } from '../accounts/client'
import { share } from '../accounts/practice-clients'
import { multiplierOf } from '../exchange/contract-value'
import { touchline } from '../feed/quotes'
import { setting } from '../gateway/masters'
import type { PracticePhone } from '../http/practice-phone'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { brokerForTests } from '../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone

// The order matters: the reset comes first, since it ends sessions, and the phone shakes hands
// before it signs in.
beforeEach(async () => {
  phone = await broker.reset()
  await phone.shakeHands()
  await phone.signIn('ZOLT02')
})

const itc = share('ITC')
const buy = () =>
  phone.call('POST', 'transactional/v1/orders/regular', {
    scrip_info: { exchange: 'NSE_EQ', scrip_token: itc.nToken, symbol: 'ITC', series: 'EQ' },
    transaction_type: 'BUY',
    product_type: 'DELIVERY',
    order_type: 'RL-MKT',
    quantity: 1,
    price: 0,
    validity: 'DAY',
    deviceinfo: { UDID: 'test' },
  })
/**
 * Read from the ledger and not asked for over the phone, so that orders can be counted even when
 * their reply was lost.
 */
const orders = () => clients.find('ZOLT02')!.ledger.orders
const change = (fields: object) => phone.control('client', { userId: 'ZOLT02', ...fields })
/**
 * Signs in again, because changed rights are reported in the reply to a login.
 */
const granted = async () => (await phone.signIn('ZOLT02')).others as Record<string, unknown>

test('a lost reply leaves the order placed, whether the line breaks or a proxy gives up', async () => {
  await phone.control('fault', { call: 'orders/regular', loseReply: true, times: 1 })
  await expect(buy()).rejects.toThrow()
  expect(orders()).toHaveLength(1)

  // The first fault was used up by its one time, so this one acts alone. The count of two below
  // shows that the order went through behind the 504.
  await phone.control('fault', { call: 'orders/regular', loseReply: true, status: 504, times: 1 })
  expect((await buy()).status).toBe(504)
  expect(orders()).toHaveLength(2)
})

test('a broken connection gets the start of a reply, or a browser would repeat the request unnoticed', async () => {
  await phone.control('fault', { call: 'apicalls.json', status: 0, times: 1 })
  const reply = await fetch(`${phone.origin}/content/apicalls.json`)
  await expect(reply.text()).rejects.toThrow()
})

test('an encrypted fault reads like a refusal of the gateway, and places nothing', async () => {
  const body = { status: 'error', message: 'No' }
  await phone.control('fault', { call: 'orders/regular', status: 200, body, encrypted: true })
  // On the wire there is only the payload; `body` is what the phone reads from it after
  // decryption.
  expect(await buy()).toEqual({ status: 200, raw: { payload: expect.any(String) }, body })
  expect(orders()).toEqual([])
})

test('gaps: a share of the replies lacks one field, the same ones for the same seed, until it is 0', async () => {
  const read = () => phone.call('GET', 'transactional/v1/portfolio/positions/all?intropStatus=0')
  // Sends 40 requests at once under the given gaps. The texts are sorted because replies to
  // parallel requests may be built in any order, and two tours can only be compared as
  // collections.
  const tour = async (fields: object) => {
    await phone.control('gaps', fields)
    const replies = Array.from({ length: 40 }, async () => JSON.stringify((await read()).body))
    return (await Promise.all(replies)).sort()
  }
  await phone.control('scenario', { userId: 'ZOLT02', name: 'positions' })
  // With the clock stopped the positions do not move between reads, so a reply that differs from
  // the whole one differs because of a gap.
  await phone.control('clock', { time: '2025-06-27 11:00', stopped: true })
  const whole = JSON.stringify((await read()).body)
  const differing = (replies: string[]) => replies.filter((one) => one !== whole)

  const first = await tour({ share: 0.5, seed: 7 })
  // A share of 0.5 makes about 20 of 40 replies differ; the limits leave room for chance.
  expect(differing(first).length).toBeGreaterThan(10)
  expect(differing(first).length).toBeLessThan(30)
  expect(await tour({ share: 0.5, seed: 7 })).toEqual(first)
  expect(await tour({ share: 0.5, seed: 8 })).not.toEqual(first)
  expect(differing(await tour({ share: 0 }))).toEqual([])
  // Even when all replies lose a field, the status has to survive, or the phone could not tell
  // success from failure.
  await phone.control('gaps', { share: 1 })
  expect(await read()).toMatchObject({ status: 200, body: { status: 'success' } })
})

test.each([
  [{ depository: 'NSDL' }, { dpDetails: [{ sDepository: 'NSDL', sDPId: 'IN300000' }] }],
  [{ depository: 'none' }, { dpDetails: [] }],
  [{ facilities: { IPO: '0' } }, { facilities: { IPO: '0', POSCONV: '1' } }],
  [
    { products: { NSE_EQ: [] } },
    { exchangeProductTypes: { NSE_EQ: [], BSE_FO: ['INTRADAY', 'CARRYFORWARD'] } },
  ],
  [{ userStatus: 'INACTIVE' }, { userStatus: 'INACTIVE' }],
])('a client changed with %j shows it at the next login, until a reset', async (fields, expected) => {
  await change(fields)
  expect(await granted()).toMatchObject(expected)
  // The reset has to come before the second login, which then shows the client as first made.
  await phone.control('reset', { time: '2025-06-27 11:00' })
  expect(await granted()).not.toMatchObject(expected)
})

test('an inactive client cannot trade', async () => {
  await change({ userStatus: 'INACTIVE' })
  expect((await buy()).body).toMatchObject({
    status: 'error',
    message: 'Your account is not active for trading',
  })
})

test('an untraded instrument has a close and no last price until somebody trades it', async () => {
  await phone.control('untraded', { exchange: 'NSE_EQ', token: itc.nToken })
  expect(prices.published(itc)).toMatchObject({ last: 0, volume: 0, close: prices.close(itc) })
  // A last price of 0 measured against the close would be a change of -100 percent, which must not
  // be shown for an instrument that has not traded.
  expect(touchline(itc, prices.published(itc))).not.toContain('-100.00')
  await buy()
  expect(prices.published(itc).last).toBeGreaterThan(0)
})

test('a banner names a picture that the content server has', async () => {
  await phone.control('banner')
  // The setting holds the picture's address with the placeholder {http}, which is replaced by the
  // server's origin as the app would do.
  const [{ img }] = JSON.parse(setting('APP_PROMOTIONAL_DATA')) as [{ img: string }]
  const picture = await fetch(img.replace('{http}', phone.origin))
  expect(picture.headers.get('content-type')).toBe('image/svg+xml')
})

test('one chain has a strike without a put, and one without a call', () => {
  const options = instruments.bySymbol('NIFTYNXT50').filter(({ sOptionType }) => sOptionType)
  const chain = options.filter(({ nExpiryDate }) => nExpiryDate === options[0]!.nExpiryDate)
  // Keeps the options whose strike occurs once within the first expiry. A lone CE is a strike
  // without a put, a lone PE one without a call, so exactly one of each is expected.
  const alone = chain.filter(
    (one) => chain.filter((other) => other.nStrikePrice === one.nStrikePrice).length < 2,
  )
  expect(alone.map(({ sOptionType }) => sOptionType).sort()).toEqual(['CE', 'PE'])
})

test.each([
  ['GOLDGUINEA', 1],
  ['LEAD', 5000],
  ['KAPAS', 50],
])('a quantity of 1 in %s gains Rs. %i when its price rises by one rupee', (symbol, rupees) => {
  // Takes the first instrument of the symbol that has an expiry. With LEAD's 5000, a quantity of 2
  // gains Rs. 10,000 for a rise of one rupee.
  const future = instruments.bySymbol(symbol).find(({ nExpiryDate }) => nExpiryDate)!
  expect(multiplierOf(future)).toBe(rupees)
})
