import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import type { AlertMessage, OrderMessage } from '@/feed'
import { clsTradingMethod } from '@/market'
import { watchesQuantity } from '@/market/orders/price-alerts'
import { closeSheetsWhenCovered, current, go, replace, type Screens } from '@/ui/stack'
import { isHeldByNotices } from '../public/user/landing-page'
import { createdOn } from '../session/local-time'
import { firedAlerts, firedText } from './fired-alerts'

/** Shows on any screen the user's trades, failed conversions and alerts, and a log-off by the price server. */
export function listenToLiveNotices() {
  g.pubsub.subscribe('ONLINE_TRANS_MESSAGE', (message: OrderMessage) => {
    if (!g.User.logonSuccessFlag || message.MessageType !== c.VEDI_MESSAGETYPE_TRADE) return
    if (Number(g.showTradeMessage) !== 1) return
    notice('Real Time Trade Message', tradeText(message), () => openHub({ orderNumber: message.OrderNumber }))
  })
  g.pubsub.subscribe('ONLINE_TRANS_MESSAGE', ({ MessageType, Symbol, Reason }: OrderMessage) => {
    if (!g.User.logonSuccessFlag || MessageType !== c.VEDI_MESSAGETYPE_POS_CONV || !Reason) return
    // The request was accepted before, and the broker may close a position that has stayed intraday.
    toastservice.showInPile(
      `Position conversion for ${Symbol} is failed.\nKindly check Messages page for more info.`,
      'conversions',
    )
  })
  g.pubsub.subscribe('ONLINE_ALERT_MESSAGE', (message: AlertMessage) => {
    if (!g.User.logonSuccessFlag || message.MessageType !== c.VEDI_MESSAGETYPE_ALERT) return
    if (message.triggered !== 1) return
    // It stands in front of the toast that keeps the alert until it is answered, and answers that too.
    const answer = () => toastservice.withdraw(firedText(message))
    const view = () => {
      answer()
      ParamService.notificationtype = 'ALERTS'
      ParamService.alertmode = 'TRIGGERED'
      openHub({})
    }
    notice('Alert Triggered', alertText(message), view, { pile: firedAlerts, onDismiss: answer })
  })
  g.pubsub.subscribe('OLRES', ({ MsgCode, MsgData }) => {
    if (MsgCode !== c.C_S_MSGCODE_LOGOFF_RESPONSE) return
    const reason = MsgData || g.dMsgMaster.getItem('KXQT101')
    // It stays until dismissed, because a log-off may arrive while the app is in the background.
    if (reason) toastservice.showWithButton(reason)
  })
}

/** The hub waits for the landing page while there are notices to answer. */
function openHub(params: Screens['recommendation']) {
  if (isHeldByNotices()) {
    g.pushRedirectState = 'recommendation'
    return
  }
  // A second hub above the first would have to be left twice.
  const open = current.value?.name === 'recommendation' ? replace : go
  open('recommendation', params)
  // A notice can be tapped while a sheet is open, which would stand over the hub.
  closeSheetsWhenCovered()
}

const notice = (
  header: string,
  text: string,
  onView: () => void,
  more?: Parameters<typeof toastservice.showWithTwoButton>[5],
) => toastservice.showWithTwoButton(header, text, ['View', 'Dismiss'], 5000, onView, more)

export function tradeText(trade: OrderMessage) {
  // The socket sends the segment as text.
  const exchange = clsTradingMethod.getExchangeName(Number(trade.Exchange))
  const side = sides[trade.Buy_Sell]
  const { TradeTime, Symbol, Series, TradeQty = '–' } = trade
  const words = [TradeTime, exchange, side, Symbol, Series, TradeQty].filter(Boolean).join(' ')
  return `${words} @ ${priceOf(trade, exchange)} Order # ${trade.OrderNumber}`
}

const sides: Record<string, string> = { 1: c.C_S_ORDER_BUY_TEXT, 2: c.C_S_ORDER_SELL_TEXT }

function priceOf({ OrderPrice }: OrderMessage, exchange: string) {
  if (OrderPrice === undefined) return '–'
  return exchange === c.C_S_NSX_EXCHANGE_TEXT ? (OrderPrice / 1e7).toFixed(4) : (OrderPrice / 100).toFixed(2)
}

export function alertText({ condition, data, createDate }: AlertMessage) {
  const created = createdOn(createDate)
  const [first] = condition
  if (!first) return `${data.symbol}${created}`
  const { operand1, operator, operand2 } = first
  const value = watchesQuantity(operand1.field)
    ? operand2.value
    : operand2.value && clsTradingMethod.convertToRupees(operand2.value, operand1.marketsegment, 0)
  const textOf = ({ field }: { field: string }) => clsTradingMethod.getAlertType(field, value ?? '–')
  return `${data.symbol} ${textOf(operand1)} ${operator} ${textOf(operand2)}${created}`
}
