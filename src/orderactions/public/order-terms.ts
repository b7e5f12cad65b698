import { isMultileg, Kind, type GTDOrder, type NormalOrder, type Order } from '@/account/order-rows'
import { FormattedNumbersPipe } from '@/core/widgets'
import { isAtMarket, isStopLoss, priceTabOf } from '@/exchange/orders/order-types'
import { noFigure } from '@/market/figures/figure-texts'
import { toNumber, type Numeric } from '@/market/figures/numbers'
import { priceText } from '@/ui/components'

export const countText = (quantity?: number) => String(quantity ?? noFigure)

/** "₹1,585.95", "Market", or either with the trigger price behind a slash. "" for types of other channels. */
function orderPriceText({ order_type, order_price, trigger_price }: NormalOrder | GTDOrder) {
  if (order_type && !priceTabOf(order_type)) return ''
  // Market orders have a price of 0, which must not be read as one.
  if (!order_type && !toNumber(order_price)) return noFigure
  const price = isAtMarket(order_type) ? 'Market' : `₹${priceText(order_price)}`
  return isStopLoss(order_type) ? `${price} / ${priceText(trigger_price)}` : price
}

/** The price of a spread, of an exit, or of one leg of a multileg order. 0 stands for the market price. */
export const legPriceText = (price?: Numeric) => (toNumber(price) === 0 ? 'Market' : priceText(price))

/** The side, or a spread's two sides, and what follows: "10 Qty @ ₹1,585.95". A multileg order has no such line. */
export function termsOf(order: Order) {
  if (order.kind === Kind.sip) {
    const { investment_type, invested_qty_or_val: size } = order
    const amounts = { QUANTITY: `${countText(size)} Qty`, VALUE: `${FormattedNumbersPipe(size)} Value` }
    const amount = investment_type ? amounts[investment_type] : noFigure
    return { sides: [order.transaction_type], text: `${amount} @ Market` }
  }
  if (!isMultileg(order)) {
    const size = `${countText(order.total_quantity)} ${order.qtyCaption}`
    const text = [size, orderPriceText(order)].filter(Boolean).join(' @ ')
    return { sides: [order.transaction_type], text }
  }
  if (order.kind === Kind.multileg) return undefined
  const { leg_no_1: near, leg_no_2: far, qtyCaption } = order
  return {
    sides: [near.transaction_type, far.transaction_type],
    text: `${countText(near.total_quantity)} ${qtyCaption} @ ${toNumber(near.order_price) === 0 ? 'Market' : `₹${near.order_price ?? noFigure}`}`,
  }
}

/** How far the order has got: "4 / 10 Qty", "2 / 12 Installments". */
export function progressOf(order: Order) {
  if (order.kind === Kind.sip)
    return `${countText(order.executed_installments)} / ${countText(order.no_of_installments)} Installments`
  if (order.kind === Kind.multileg) return ''
  const { traded_quantity, total_quantity } = isMultileg(order) ? order.leg_no_1 : order
  return `${countText(traded_quantity)} / ${countText(total_quantity)} ${order.qtyCaption}`
}

/** What a cancellation would take away: "(Open : 6 Qty )". */
export function openQuantityOf(order: Order) {
  if (order.kind === Kind.sip || order.kind === Kind.multileg) return ''
  const { pending_quantity } = isMultileg(order) ? order.leg_no_1 : order
  return `(Open : ${countText(pending_quantity)} ${order.qtyCaption} )`
}
