import { afterEach, beforeAll, beforeEach, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { closeTickets } from '@/orderentry/ticket/testing/open-ticket'
import { instruments } from '../../../sandbox/market/instruments'
import { prices } from '../../../sandbox/market/prices'
import { cause, configure, logIn } from '../app'
import { reliance } from '../order-drafts'
import { account } from './ticket-on-broker'

// Sets up tickets that send to the practice broker. Begin with `import './sending-tickets'`: it mocks the screens' moves
// and dialogs.

const { ask, back, backTo } = vi.hoisted(() => ({ ask: vi.fn(), back: vi.fn(), backTo: vi.fn() }))
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: ask }))
vi.mock('@/ui/stack', async (original) => ({
  ...(await original<object>()),
  back,
  backTo,
  whileInFront: () => () => true,
}))
vi.spyOn(console, 'error').mockImplementation(() => {})
export const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

export const userId = 'ZOLT02'
export const limit = (price: number) => ({ orderType: 'RL', orderPrice: price })
export const onBse = () => instruments.bySymbol('RELIANCE').find((row) => row.ExchangeSegment === 'BSE_EQ')!

let known = 0
/** The orders that have reached the broker during this test. */
export const newOrders = async () => (await account()).orders.slice(known)

beforeAll(async () => {
  await configure()
  await logIn(userId)
  await cause('price', { exchange: 'NSE_EQ', token: reliance().nToken, price: prices.last(reliance()) })
})
beforeEach(async () => {
  vi.clearAllMocks()
  ask.mockReset().mockResolvedValue(true)
  await cause('faults/clear')
  await cause('client', { userId, cash: 1e9 })
  known = (await account()).orders.length
})
afterEach(closeTickets)

export { ask, back, backTo }
