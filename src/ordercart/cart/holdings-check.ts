import { getHoldingsData, holdingOf, holdings } from '@/account/holdings'
import type { Fact } from '@/account/send'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { isDeliverySell, quantityOf, type CartOrder } from './cart-order'

export interface HoldingsCheck {
  placeable: CartOrder[]
  /** Names the sells that exceed the holdings; "" when there are none. */
  message: string
}

export const holdingsFailureText = 'Your holdings could not be loaded, please try again.'

const freeQuantityOf = ({ scripDetail }: CartOrder) =>
  Math.trunc(Number(holdingOf(scripDetail)?.TOTALFREEQUANTITY ?? 0))

/** Splits off the delivery sells that exceed the holdings. A share can be sold on two exchanges, but out of one holding. */
function splitSells(orders: readonly CartOrder[]) {
  const left = new Map<string, number>()
  const [held, unheld]: [CartOrder[], CartOrder[]] = [[], []]
  for (const order of orders) {
    const { scripDetail } = order
    if (!isDeliverySell(scripDetail)) continue
    const ISIN = scripDetail.ISIN.trim()
    const rest = (left.get(ISIN) ?? freeQuantityOf(order)) - quantityOf(scripDetail)
    if (rest >= 0) left.set(ISIN, rest)
    ;(rest >= 0 ? held : unheld).push(order)
  }
  return { held, unheld: unheld.map(({ scripDetail }) => scripDetail.symbol).join(', ') }
}

const hasSells = (orders: readonly CartOrder[]) =>
  orders.some(({ scripDetail }) => isDeliverySell(scripDetail))

/** Judges the delivery sells against the holdings. Returns undefined when those cannot be loaded. */
export async function judgeSells(orders: readonly CartOrder[]) {
  if (hasSells(orders) && !(await getHoldingsData())) return undefined
  const sells = splitSells(orders)
  if (!sells.unheld) return sells
  // Shares can be credited without an event.
  return (await holdings.read()) && splitSells(orders)
}

/** What of a cart can be placed. Returns undefined, after a toast, when the holdings cannot be loaded. */
export async function checkHoldings(orders: CartOrder[]): Promise<HoldingsCheck | undefined> {
  const sells = await judgeSells(orders)
  if (!sells) return void toastservice.showAtBottom(holdingsFailureText)
  const { held, unheld } = sells
  if (!unheld) return { placeable: orders, message: '' }
  return {
    placeable: [...orders.filter(({ scripDetail }) => !isDeliverySell(scripDetail)), ...held],
    message: `Holding quantity is not available for scrip(s): ${unheld}. DELIVERY SELL order(s) not allowed. <br/><br/>Remaining orders can be placed.`,
  }
}

/**
 * The shares of the delivery sells are still there: the client may have sold them on another device meanwhile. Without a
 * power of attorney the depository has just been asked about them instead, and what it has blocked for these sells need
 * no longer count as free.
 */
export const heldSells = (orders: readonly CartOrder[]): Fact => ({
  async recheck() {
    if (!g.User.POAStatus || !hasSells(orders)) return ''
    if (!(await holdings.read())) throw new Error('The holdings cannot be read')
    const { unheld } = splitSells(orders)
    return unheld ? `You no longer hold enough of ${unheld}, so nothing was sent.` : ''
  },
})
