import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { checkGuestMode, type GuestPrompt } from '@/core/guest-gate'
import { clsOrderEntryFormDetl, type clsScripDetail } from '@/core/records'
import { hasLot, noLotText } from '@/exchange/orders/quantity'
import { clsTradingMethod } from '@/market'
import { isPastExpiry } from '@/market/scrips/contract-parts'
import { spreadTicket } from '@/multileg/multileg.routes'
import { orderTicket } from '../orderentry.routes'

export type Side = 'B' | 'S'

export interface OrderOptions {
  /** The screen that the order comes from, such as `C_V_BESTFIVE_PAGENO`. The default is the watchlist's. */
  pageSource?: number
  guestPrompt?: GuestPrompt
  /** Prefilled fields of the ticket, such as a price or a quantity. */
  fields?: Partial<Omit<clsOrderEntryFormDetl, 'buySell' | 'scripDetl' | 'pageSource'>>
}

/** A form may have been left open over the last night of its contract. */
const expiredText = 'This contract has expired, so it can no longer be ordered.'

const sides: Record<Side, number> = { B: c.C_V_ORDER_BUY, S: c.C_V_ORDER_SELL }
const otherSide: Record<Side, Side> = { B: 'S', S: 'B' }

/** Returns whether the user can trade the scrip. A guest, or a client without its segment, is told why not. */
export function checkMayTrade(scrip: clsScripDetail, guestPrompt?: GuestPrompt) {
  if (checkGuestMode(guestPrompt)) return false
  if (!CommonMethods.isLoginAllowed(scrip.scripDet.MktSegId))
    clsTradingMethod.showTradingNotAllowedAlert(AlertService)
  else if (!hasLot(scrip)) void AlertService.showAlert(noLotText, 'Order Error!')
  else if (isPastExpiry(scrip.ExpiryDate)) void AlertService.showAlert(expiredText, 'Order Error!')
  else return true
  return false
}

/** Opens the ticket for a new order, or the spread ticket for a spread, if the user may trade the scrip. */
export function openOrder(side: Side, scrip: clsScripDetail, options: OrderOptions = {}) {
  const { pageSource = c.C_V_MARKETWATCH_PAGENO, guestPrompt, fields } = options
  if (!checkMayTrade(scrip, guestPrompt)) return
  const order = new clsOrderEntryFormDetl()
  order.scripDetl = scrip
  order.pageSource = pageSource
  if (Number(scrip.Spread) === 1) {
    // The spread ticket reverses the side.
    order.buySell = sides[otherSide[side]]
    spreadTicket.go(Object.assign(order, fields))
    return
  }
  order.buySell = sides[side]
  order.buyQty = order.sellQty = order.orderQty = 1
  orderTicket.go(Object.assign(order, fields))
}
