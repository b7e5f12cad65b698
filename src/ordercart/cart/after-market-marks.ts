import { fetchMarketStatus, takesAfterMarketOrders } from '@/account/after-market'
import type { CartOrder } from './cart-order'

/** Sets or clears `is_amo` by the present state of each order's market. Where that is unknown, the mark stays. */
export async function checkMarketStatus(orders: readonly CartOrder[]) {
  if (!orders.length) return
  // The ticket replaces an order's scrip record, so a late response cannot undo what was chosen there.
  const scrips = orders.map(({ scripDetail }) => scripDetail)
  const rows = await fetchMarketStatus()
  for (const scrip of scrips) scrip.is_amo = takesAfterMarketOrders(rows, scrip) ?? scrip.is_amo
}
