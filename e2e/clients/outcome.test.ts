import { beforeEach, expect, test } from 'vitest'
import { g } from '@/core/state'
import { outcomeOf, TransactionService as t } from '@/services'
import { cause, configure, logIn } from './app'
import { resting } from './order-drafts'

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
})
