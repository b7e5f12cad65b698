import { fetchMarketStatus, takesAfterMarketOrders } from '@/account/after-market'
import { marketMarks } from '@/account/facts/market-marks'
import type { CartOrder } from './cart-order'

const withMarketsMark = (orders: readonly CartOrder[]) => orders.filter(({ hasOwnAmo }) => !hasOwnAmo)

/**
 * Sets or clears `is_amo` by the present state of each order's market. Where that is unknown, and where the client has
 * chosen it, the mark stays.
 */
export async function checkMarketStatus(orders: readonly CartOrder[]) {
  // The ticket replaces an order's scrip record, so a late response cannot undo what was chosen there.
  const scrips = withMarketsMark(orders).map(({ scripDetail }) => scripDetail)
  if (!scrips.length) return
  const rows = await fetchMarketStatus()
  for (const scrip of scrips) scrip.is_amo = takesAfterMarketOrders(rows, scrip) ?? scrip.is_amo
}

/** The markets are still as the orders are marked. */
export const sameMarkets = (orders: readonly CartOrder[], held: Promise<unknown>) =>
  marketMarks(
    withMarketsMark(orders).map(({ scripDetail: scrip }) => ({
      scrip,
      get isAmo() {
        return Boolean(scrip.is_amo)
      },
      set isAmo(isAmo) {
        scrip.is_amo = isAmo
      },
    })),
    held,
  )
