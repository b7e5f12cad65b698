import { beforeEach, expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { outcomeOf, TransactionService as t, type ApiResponse } from '@/services'
import { cause, configure, logIn } from './app'
import { trading } from './calls/trading-calls'
import { draft, resting } from './order-drafts'

const toast = vi.spyOn(toastservice, 'showWithButton').mockReturnValue(undefined)

beforeEach(async () => {
  await cause('reset')
  await configure()
  await logIn('ZOLT02')
})

const place = (quantity = 1) => outcomeOf(() => t.placeOrder(resting({ quantity })))
const orderCount = async () => (await t.getOrderBook(1, 20, -1, 'true')).data!.length
const failOnce = (fault: object) => cause('fault', { call: 'v1/orders/regular', times: 1, ...fault })

test.each([{}, { status: 504 }])(
  'an order whose reply is lost (%j) is unknown, and stands once',
  async (fault) => {
    await failOnce({ loseReply: true, ...fault })
    expect((await place()).state).toBe('unknown')
    expect(await orderCount()).toBe(1)
  },
)

test('an encrypted refusal with status 200 is a refusal', async () => {
  expect(g.encKeyServer).not.toBe('')
  const body = { status: 'error', message: 'Blocked by risk', data: { orderId: '9' } }
  await failOnce({ status: 200, body, encrypted: true })
  expect(await place()).toMatchObject({ state: 'refused', reason: 'Blocked by risk' })
  expect(await orderCount()).toBe(0)
})

test('a batch names the order that is too dear, and an expired session refuses the next', async () => {
  const orders = [resting({ quantity: 1 }), resting({ quantity: 900 })]
  expect(await outcomeOf(() => t.bulkOrderEntry(orders), ['small', 'large'])).toMatchObject({
    state: 'partial',
    entries: [
      { name: 'small', state: 'accepted', orderId: expect.stringMatching(/^\d+$/) },
      { name: 'large', state: 'refused', reason: expect.stringMatching(/\w/) },
    ],
  })

  await cause('expire', { userId: 'ZOLT02' })
  expect(await place()).toMatchObject({ state: 'refused', cause: 'session-expired' })
  expect(toast).toHaveBeenCalledWith(expect.stringContaining('was not carried out'))
})

test('every call that moves money reads as accepted when the broker accepts it', async () => {
  await logIn('ZOLT01')
  const movesMoney =
    /^(place|bulk|modify|cancel|exit|updateEQSIP|positionConversion|transfer|withdraw|register)/
  const batches: Record<string, string[]> = { bulkOrderEntry: ['a', 'b'], placeCartOrders: ['a'] }
  for (const [name, call] of Object.entries(trading).filter(([name]) => movesMoney.test(name))) {
    const send = call as () => Promise<ApiResponse>
    const outcome = await outcomeOf(send, ...([batches[name]] as unknown as []))
    expect.soft(outcome.state, `${name}: ${outcome.reason}`).toBe('accepted')
  }
})

test('cancelling several orders of which none is open is refused', async () => {
  const { orderId } = (await t.placeOrder(draft())).data!
  const regular = await outcomeOf(() => t.cancelOrders([{ exchange: 'NSE_EQ', order_id: orderId }], 1))
  const spreads = await outcomeOf(() => t.cancelAllMultilegOrders([], 0, 'spread'))
  expect([regular.state, spreads.state]).toEqual(['refused', 'refused'])
})

test('under an outdated key an order is refused, but a cancellation, which has no payload, is unknown', async () => {
  const { orderId } = (await place()).entries[0]!
  const key = g.encKeyServer
  const underOutdatedKey = async <T>(work: () => Promise<T>) => {
    g.encKeyServer = [...key].reverse().join('')
    const result = await work()
    // A read waits for the new key.
    expect(await orderCount()).toBe(1)
    return result
  }
  expect(await underOutdatedKey(place)).toMatchObject({ state: 'refused', reason: '' })
  const cancelled = await underOutdatedKey(() => outcomeOf(() => t.cancelOrder('NSE_EQ', orderId)))
  expect(cancelled.state).toBe('unknown')
  expect((await t.getOrderBook(1, 20, -1, 'true')).data![0]!.status).toBe('CANCELLED')
})
