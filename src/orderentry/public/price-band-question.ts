import type { BandCheck } from '@/core/common/price-band'
import type { OrderDraft } from '@/exchange/orders/draft'
import { askToGoOn } from './question'

const title = 'Price Band Validation'

/** "RELIANCE NSE BUY" */
export const bandHeadingOf = ({ scrip, side }: OrderDraft) =>
  `${scrip.symbol} ${scrip.displayExchange} ${side}`

/**
 * Tells the user of the orders or legs whose price lies outside the broker's band. Returns whether to go on: at once
 * when all are inside, and never when a band is restrictive.
 */
export async function confirmPriceBand(checked: readonly { heading: string; check: BandCheck }[]) {
  const outside = checked.filter(({ check }) => !check.valid)
  if (!outside.length) return true
  const message = outside
    .map(({ heading, check }) => `${heading}<br/><br/>${check.errorMsg}`)
    .join('<br/><br/>')
  if (!outside.some(({ check }) => check.isRestrictive))
    return (await askToGoOn(title, message, ['Confirm', 'Back'])) === true
  await askToGoOn(title, message, ['Ok'])
  return false
}
