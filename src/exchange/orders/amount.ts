import { clsConstants as c } from '@/core/constants'
import type { Numeric } from '@/market/figures/numbers'
import { limitOf, triggerOf, type OrderDraft } from './draft'
import { productIs } from './products'
import { isShare, lotSizeOf, quantityOfLots } from './quantity'
import { calculateCVF, isPricedInRupees } from './value'

/** Bought options cost their premium if it is in rupees, and a sale from the holdings needs no margin. */
export const goesByPrice = ({ scrip, side, product }: OrderDraft) =>
  side === c.C_S_ORDER_BUY_TEXT
    ? !isShare(scrip) && ['CE', 'PE'].includes(scrip.OptionType.trim()) && isPricedInRupees(scrip)
    : productIs(product, 'fromHoldings')

/** The order quantity that an amount of money buys, in whole lots. `fundsPerLot` is the margin of one lot. */
export function quantityForAmount(
  draft: OrderDraft,
  amount: Numeric,
  fundsPerLot: number,
  last: Numeric | undefined,
) {
  const { scrip } = draft
  const price = referencePrice(draft, Number(last) || 0)
  if (!(Number(amount) > 0) || !price) return 0
  const costOfLot = Math.abs(
    goesByPrice(draft) ? price * lotSizeOf(scrip) * calculateCVF(scrip) : fundsPerLot,
  )
  // The tolerance keeps an amount that buys a whole number of lots, such as 3.3 at 1.1, from losing the last one.
  return costOfLot ? quantityOfLots(scrip, Math.floor(Number(amount) / costOfLot + 1e-9)) : 0
}

/** A limit below 1 counts too: going by the last price instead would order more than the amount pays for. */
function referencePrice(draft: OrderDraft, last: number) {
  const trigger = triggerOf(draft)
  if (draft.priceTab === c.C_S_ORDER_SLMARKET_TEXT && trigger >= 1) return trigger
  return limitOf(draft) || last
}
