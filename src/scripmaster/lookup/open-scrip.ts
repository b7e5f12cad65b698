import { AlertService, toastservice } from '@/core/dialogs'
import { ParamService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { OptionExpiryRow, ScripRow } from '@/core/database'
import { AnalyticsService } from '@/core/log'
import { clsOrderEntryFormDetl } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { checkGuestMode } from '@/shell/guest-gate'
import { go } from '@/ui/stack'

/** Opens a scrip's quote. */
export function openScrip(row: ScripRow) {
  ParamService.myParam = CommonMethods.getScripObject(row).scripDetail
  go('scripinfo')
}

/** Opens an order for one of it, when the person may trade there. True when the order has been opened. */
export function trade(row: ScripRow, event: 'TB_LOOKUP' | 'TB_LOOKUP_RECENT') {
  AnalyticsService.logActivities(event, { type: 'Trade', symbol: row.sSymbol })
  if (checkGuestMode()) return false
  const { scripDetail } = CommonMethods.getScripObject(row)
  if (!CommonMethods.isLoginAllowed(scripDetail.scripDet.MktSegId)) {
    clsTradingMethod.showTradingNotAllowedAlert(AlertService, toastservice)
    return false
  }
  const order = new clsOrderEntryFormDetl()
  order.scripDetl = scripDetail
  order.pageSource = c.C_V_MARKETWATCH_PAGENO
  ParamService.myParam = order
  if (scripDetail.Spread === 1) {
    // The spread's own ticket turns the sides round.
    order.buySell = c.C_V_ORDER_SELL
    go('spread-orderentry')
  } else {
    Object.assign(order, { buySell: c.C_V_ORDER_BUY, buyQty: 1, sellQty: 1, orderQty: 1 })
    go('orderentry')
  }
  return true
}

/** Opens an underlying's option chain at one of its expiries. */
export function openOptionChain(
  { sSymbol, sExchange, expryDates }: OptionExpiryRow,
  index: number,
  picks: object,
) {
  ParamService.myParam = {
    selectContractForOption: { sSymbol: sSymbol.toUpperCase(), sExchange: sExchange.toUpperCase() },
    distinctOptExpiryDate: expryDates.map(({ key }) => key),
    selectedIdxOptnChain: index,
    ...picks,
  }
  go('option-chain')
}
