import type { BandCheck } from '@/core/common/price-band'
import { askToGoOn } from '@/core/dialogs/question'
import { g } from '@/core/state'
import type { OrderDraft } from '@/exchange/orders/draft'
import { indianDay } from '@/platform/indian-time'
import { isRefused, nonTransactionService } from '@/services'

/** The day on which the bands were last fetched; "" before that. */
let fetchedOn = ''

/**
 * Fetches the broker's bands unless they are there. Call it when an order form opens: without them every price passes. In
 * an app that stays open for days, old ones could keep a client from closing a position.
 */
export async function loadPriceBands() {
  const today = indianDay()
  if (g.arrLTPPriceBandMaster.length && (!fetchedOn || fetchedOn === today)) return
  // The service has logged a failure, after which the old ones stay.
  const reply = await nonTransactionService.getLTPPriceBandMaster().catch(() => undefined)
  if (reply?.status && !isRefused(reply)) fetchedOn = today
}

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
