import { sameDay } from '@/account/facts/same-day'
import { sipPlan } from '@/account/facts/sip-plan'
import {
  closesCover,
  isMultileg,
  isTillDate,
  Kind,
  type NamedSip,
  type NormalOrder,
  type Order,
  type SipOrder,
} from '@/account/order-rows'
import { clsConstants as c } from '@/core/constants'
import { otherSide } from '@/exchange/orders/side'
import { toNumber, type Numeric } from '@/market/figures/numbers'
import { TransactionService } from '@/services'
import type { ConfirmedAction } from '../public/confirmed-actions'
import { gtdWarning } from '../public/gtd-warning'
import { checkSegment, checkSipFacility } from './permissions'

// What each confirmed action asks, sends and reports.

type Action = ConfirmedAction<Order>

const wholeEffect = { nothing: 'The question states the whole effect, whatever is left of the order.' }
type ExitQuote = Partial<Record<'LTP' | 'BuyPrice' | 'SellPrice' | 'ClosePrice', Numeric>>

function submitted(request: string, { symbol, displayScripDesc }: Order) {
  const name = `${symbol} ${displayScripDesc}`.trim()
  return `Your order ${request} request for ${name} has been submitted.`
}

const updateSip = (sip: NamedSip, newStatus: string) => () =>
  TransactionService.updateEQSIPOrder(
    sip.sip_id,
    sip.status,
    sip.symbol,
    sip.transaction_type,
    sip.investment_type,
    sip.invested_qty_or_val,
    newStatus,
  )

export function cancelOrder(order: Exclude<Order, SipOrder> | NamedSip): Action {
  const common = {
    title: 'Cancel Order',
    text: 'Are you sure you want to cancel the following order? ',
    button: 'Cancel Order',
    restsOn: wholeEffect,
    message: submitted('cancellation', order),
    failure: 'Unable to cancel order.',
  }
  if (order.kind === Kind.sip) return { ...common, isAllowed: checkSipFacility, send: updateSip(order, '') }

  const shown = { ...common, subject: order, isAllowed: () => checkSegment(order) }
  if (isMultileg(order)) {
    const [time, number] = [encodeURIComponent(order.ordertime), encodeURIComponent(order.gateway_order_no)]
    return {
      ...shown,
      send: () => TransactionService.modifyOrCancelSpreadOrder({ status: 'CANCEL' }, time, number),
    }
  }
  const { exchange, order_id, validity_days } = order
  if (order.kind === Kind.gtd)
    return {
      ...shown,
      warning: gtdWarning('cancelled permanently'),
      send: () => TransactionService.cancelGTDOrder(exchange, order_id, c.C_S_VALUE_GTD, validity_days),
      message: submitted('withdrawal', order),
    }
  return {
    ...shown,
    warning: isTillDate(order) ? gtdWarning('Cancelled only for the current day') : undefined,
    send: () => TransactionService.cancelOrder(exchange, order_id),
  }
}

/** The price at which a position is surest to close. The close counts only when there is no price at all. */
export function exitPriceOf(side: string | undefined, quote: ExitQuote = {}) {
  const prices = [quote.LTP, quote.BuyPrice, quote.SellPrice].map(toNumber).filter(Boolean)
  if (!prices.length) return toNumber(quote.ClosePrice) || 0
  return side === c.C_S_ORDER_BUY_TEXT ? Math.min(...prices) : Math.max(...prices)
}

/** Of the position that is closed. Once it has filled, a cover order is among the open ones only as its stop-loss. */
function sideToExit(order: NormalOrder) {
  const { transaction_type: side } = order
  return side && closesCover(order) ? otherSide(side) : side
}

/** Exits a cover or bracket order. `lastQuote` is read when the user confirms, not when they are asked. */
export function exitOrder(order: NormalOrder, lastQuote: () => ExitQuote | undefined): Action {
  const { exchange, order_id, traded_quantity: traded, total_quantity, qtyCaption } = order
  const price = () => exitPriceOf(sideToExit(order), lastQuote())
  const common = {
    title: 'Exit Order',
    text: 'Are you sure you want to exit the order?',
    restsOn: wholeEffect,
    message: 'Exit successfull!',
    orderId: order_id,
    isShowOrderStatusButton: true,
    failure: 'Unable to exit order.',
  }
  if (order.product_type === c.C_S_PRODUCTTYPE_MP_TEXT)
    return {
      ...common,
      button: 'Confirm',
      send: () => TransactionService.exitCoverOrder(exchange, order_id, price()),
    }
  const isPartly = !!traded && traded !== total_quantity
  const rest = isPartly ? `and the ${traded} ${qtyCaption} traded so far will be squared off.` : ''
  return {
    ...common,
    text: `${common.text} Any pending order will be cancelled ${rest}`,
    button: 'Exit now',
    send: () => TransactionService.exitBracketOrder(exchange, order_id, price()),
  }
}

/** Pauses a running SIP, and resumes a paused one. */
export function pauseOrderEQSIP(sip: NamedSip): Action {
  const pauses = sip.status === 'RUNNING'
  const verb = pauses ? 'Pause' : 'Resume'
  const later = pauses ? 'You may resume your order again later.' : ''
  return {
    title: `${verb} Order`,
    text: `Are you sure you want to ${verb} your current SIP Order ? ${later} `,
    button: `${verb} Order`,
    send: updateSip(sip, pauses ? 'STOPPED' : 'RUNNING'),
    restsOn: [sipPlan(sip), sameDay()],
    message: `Order ${verb}d`,
    orderId: sip.sip_id,
    failure: `Unable to ${verb.toLowerCase()} order.`,
  }
}

export const stopOrderEQSIP = (sip: NamedSip): Action => ({
  title: 'Stop Order',
  text: 'Are you sure you want to permanently stop your Equity SIP order? ',
  note: ' Please note that this will cancel all your upcoming Equity SIP instalments for this order ',
  button: 'Stop Order',
  send: updateSip(sip, 'DEACTIVATED'),
  restsOn: wholeEffect,
  message: 'Your Equity SIP has stopped successfully',
  orderId: sip.sip_id,
  isShowOrderStatusButton: true,
  failure: 'Unable to stop order.',
})
