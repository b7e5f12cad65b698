import { ParamService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { clsOrderEntryFormDetl, clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { checkGuestMode } from '@/core/guest-gate'
import { go } from '@/ui/stack'

export type Side = 'B' | 'S'

const sides: Record<Side, number> = { B: c.C_V_ORDER_BUY, S: c.C_V_ORDER_SELL }
const otherSide: Record<Side, Side> = { B: 'S', S: 'B' }

/** Opens the order ticket for a scrip, if the client may trade there. */
export function openOrder(side: Side, scrip: clsScripDetail) {
  if (checkGuestMode()) return
  if (!CommonMethods.isLoginAllowed(scrip.scripDet.MktSegId)) {
    clsTradingMethod.showTradingNotAllowedAlert(AlertService, toastservice)
    return
  }
  const order = new clsOrderEntryFormDetl()
  order.scripDetl = scrip
  order.pageSource = c.C_V_MARKETWATCH_PAGENO
  ParamService.myParam = order
  if (Number(scrip.Spread) === 1) {
    // The ticket for spreads turns the side round.
    order.buySell = sides[otherSide[side]]
    go('spread-orderentry')
    return
  }
  order.buySell = sides[side]
  order.buyQty = order.sellQty = order.orderQty = 1
  go('orderentry')
}

export function openQuote(scrip: clsScripDetail) {
  ParamService.myParam = scrip
  go('scripinfo')
}

/** The chart takes a record of its own, in which nothing is missing. */
export function openChart(scrip: clsScripDetail) {
  if (checkGuestMode()) return
  const shown = new clsScripDetail()
  shown.scripDet.MktSegId = scrip.scripDet.MktSegId
  shown.scripDet.token = scrip.scripDet.token
  const { symbol, Series, InstrumentName, ExpiryDate } = scrip
  Object.assign(shown, { symbol, Series, InstrumentName, ExpiryDate })
  shown.StrikePrice = Number(scrip.StrikePrice) ? scrip.StrikePrice : '-1'
  shown.OptionType = scrip.OptionType || 'NA'
  shown.MarketLot = scrip.MarketLot || 1
  shown.PriceTick = scrip.PriceTick || 1
  ParamService.myParam = shown
  go('advance-chart-iq')
}

/** The alert screen begins a new alert for a scrip that carries none. */
export function openNewAlert(scrip: clsScripDetail) {
  if (checkGuestMode()) return
  const shown = Object.assign(new clsScripDetail(), scrip)
  delete shown.alertobj
  ParamService.myParam = shown
  go('setalerts')
}
