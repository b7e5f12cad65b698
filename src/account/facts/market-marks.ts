import { atMost } from '@/core/at-most'
import type { clsScripDetail } from '@/core/records'
import { fetchMarketStatus, takesAfterMarketOrders } from '../after-market'
import type { Fact } from '../send'

/**
 * How long an order that is to go out at once waits for the state of its market, in milliseconds. One for the next session
 * waits for the answer, because its market may have opened.
 */
const patience = 2000

/** An order with its after-market mark, where the client has not set that mark. */
interface MarkedOrder {
  readonly scrip: clsScripDetail
  isAmo: boolean
}

const consequences = {
  opened: 'it would go out at once. Nothing was sent',
  closed: 'it would wait for the next session. Nothing was sent',
}

/**
 * The after-market marks are still those of the orders' markets. Where not, they have been corrected when the client is
 * asked to confirm again. A state that cannot be read stops nothing. When the `other` check fails, the marks stay.
 */
export const marketMarks = (orders: readonly MarkedOrder[], other?: Promise<unknown>): Fact => ({
  async recheck() {
    const asked = fetchMarketStatus()
    const rows = (await (orders.some(({ isAmo }) => isAmo) ? asked : atMost(patience, asked))) ?? []
    await other
    const stateOf = ({ scrip, isAmo }: MarkedOrder) => takesAfterMarketOrders(rows, scrip) ?? isAmo
    const changed = orders.filter((order) => stateOf(order) !== order.isAmo)
    const [first] = changed
    if (!first) return ''
    for (const order of changed) order.isAmo = !order.isAmo
    const event = first.isAmo ? 'closed' : 'opened'
    const { symbol, displayExchange } = first.scrip
    const market = orders.length > 1 ? `The market of ${symbol} (${displayExchange})` : 'The market'
    return `${market} has ${event} since you began this order, so ${consequences[event]}. Please confirm again.`
  },
})
