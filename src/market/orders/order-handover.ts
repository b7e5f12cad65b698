import { clsOrderEntryFormDetl, type clsScripDetail } from '@/core/records'

/** What order entry needs to know about the order that another screen asks for. */
export function getOEFormDetail(
  side: number,
  scrip: clsScripDetail,
  sourcePage: number,
  buyQuantity: number,
  sellQuantity: number,
  lastPrice: number,
  closePrice: number,
  COL: string,
) {
  return Object.assign(new clsOrderEntryFormDetl(), {
    buySell: side,
    scripDetl: scrip,
    pageSource: sourcePage,
    buyQty: buyQuantity,
    sellQty: sellQuantity,
    ltp: lastPrice,
    closePrice,
    COL,
  })
}

interface Alerts {
  showAlert(message: string, title: string): unknown
}

/** For an order in a segment that the broker has not opened for the user. */
export function showTradingNotAllowedAlert(alerts: Alerts, _toasts?: unknown) {
  alerts.showAlert('You are not allowed to trade in this segment.', 'Order Error!')
}
