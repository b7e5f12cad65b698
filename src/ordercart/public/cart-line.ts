import { clsConstants as c } from '@/core/constants'
import { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { typedDisclosedOf } from '@/exchange/orders/disclosed'
import {
  limitOf,
  orderTypeOf,
  takesTrigger,
  triggerOf,
  type MarketPrices,
  type OrderDraft,
} from '@/exchange/orders/draft'
import { formatPrice, marketPriceOf } from '@/exchange/orders/prices'
import { getHoldingsData } from '@/shell/public/holdings'
import { openCart } from '../cart/cart'
import { isDeliverySell, keyOf, type CartOrder } from '../cart/cart-order'
import { holdingsFailureText, isHeld } from '../cart/holdings-check'

/** A market order keeps the last price for the cart's estimates; a stop-loss market order has no price. */
function priceOf(order: OrderDraft, prices: MarketPrices) {
  if (order.priceTab === c.C_S_ORDER_SLMARKET_TEXT) return ''
  const isMarket = order.priceTab === c.C_S_ORDER_MARKET_TEXT
  return formatPrice(order.scrip, isMarket ? marketPriceOf(order.side, prices) : limitOf(order))
}

const lineOf = (order: OrderDraft, prices: MarketPrices) =>
  Object.assign(new clsScripDetail(), order.scrip, {
    ProductType: order.product,
    OrderType: orderTypeOf(order.priceTab),
    Quantity: order.quantity,
    Price: priceOf(order, prices),
    TransactionType: order.side,
    TriggerPrice: takesTrigger(order.priceTab) ? formatPrice(order.scrip, triggerOf(order)) : 0,
    disclosed_quantity: typedDisclosedOf(order),
    validity: order.validity,
    validity_days: order.days,
    is_amo: order.isAmo,
  })

/**
 * Replaces the open cart's line for the scrip `edited` with the order. Returns why that is not possible, and then
 * changes nothing; otherwise "".
 */
export async function updateOrdercart(order: OrderDraft, edited: clsScripDetail, prices: MarketPrices) {
  if (order.exits) return 'Cover and bracket orders cannot be added to an order cart.'
  const line = { scripDetail: lineOf(order, prices) }
  if (isDeliverySell(line.scripDetail)) {
    if (!(await getHoldingsData())) return holdingsFailureText
    if (!isHeld(line))
      return `Entered quantity is greater than holdings quantity for scrip(s): ${order.scrip.symbol}`
  }

  const before = { scripDetail: edited }
  const linesOf = (wanted: CartOrder) => openCart().orders.filter((one) => keyOf(one) === keyOf(wanted))
  if (keyOf(line) !== keyOf(before) && linesOf(line).length)
    return 'Selected exchange scrip is already exist in ordercart. Please choose other exchange and try again.'

  for (const one of linesOf(before)) one.scripDetail = lineOf(order, prices)
  g.User.showPlaceOrderBtn = false
  return ''
}
