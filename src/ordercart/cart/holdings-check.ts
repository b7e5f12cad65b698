import { toastservice } from '@/core/dialogs'
import { getHoldingsData, holdingOf, holdings } from '@/account/holdings'
import type { Fact } from '@/account/send'
import { isDeliverySell, quantityOf, type CartOrder } from './cart-order'

export interface HoldingsCheck {
  placeable: CartOrder[]
  /** Names the sells that exceed the holdings; "" when there are none. */
  message: string
}

export const holdingsFailureText = 'Your holdings could not be loaded, please try again.'

export const isHeld = ({ scripDetail }: CartOrder) =>
  quantityOf(scripDetail) <= Math.trunc(Number(holdingOf(scripDetail)?.TOTALFREEQUANTITY ?? 0))

/** Judges the delivery sells against the holdings. Returns undefined, after a toast, when those cannot be loaded. */
export async function checkHoldings(orders: CartOrder[]): Promise<HoldingsCheck | undefined> {
  const sells = orders.filter(({ scripDetail }) => isDeliverySell(scripDetail))
  if (sells.length && !(await getHoldingsData())) {
    toastservice.showAtBottom(holdingsFailureText)
    return undefined
  }
  const symbols = sells.filter((order) => !isHeld(order)).map(({ scripDetail }) => scripDetail.symbol)
  if (!symbols.length) return { placeable: orders, message: '' }
  return {
    placeable: [...orders.filter((order) => !sells.includes(order)), ...sells.filter(isHeld)],
    message: `Holding quantity is not available for scrip(s): ${symbols.join(', ')}. DELIVERY SELL order(s) not allowed. <br/><br/>Remaining orders can be placed.`,
  }
}

/** The shares of the delivery sells are still there. Others may have been sold on another device meanwhile. */
export const heldSells = (orders: readonly CartOrder[]): Fact => ({
  async recheck() {
    const sells = orders.filter(({ scripDetail }) => isDeliverySell(scripDetail))
    if (!sells.length) return ''
    if (!(await holdings.read())) throw new Error('The holdings cannot be read')
    const symbols = sells.filter((order) => !isHeld(order)).map(({ scripDetail }) => scripDetail.symbol)
    return symbols.length ? `You no longer hold enough of ${symbols.join(', ')}, so nothing was sent.` : ''
  },
})
