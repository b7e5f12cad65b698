import { clsConstants as c } from '@/core/constants'
import { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { typedDisclosedOf } from '@/exchange/orders/disclosed'
import { daysOf, limitOf, triggerOf, type MarketPrices, type OrderDraft } from '@/exchange/orders/draft'
import { orderTypeOf, takesTrigger } from '@/exchange/orders/order-types'
import { formatPrice, marketPriceOf } from '@/exchange/orders/prices'
import { openCart } from './cart'
import { keyOf, type CartOrder } from './cart-order'
import { holdingsFailureText, judgeSells } from './holdings-check'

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
    validity_days: daysOf(order),
    is_amo: order.isAmo,
  })

/**
 * Replaces a line of the open cart with the order. Returns why that is not possible, and then changes nothing;
 * otherwise "".
 */
export async function updateOrdercart(edited: CartOrder, order: OrderDraft, prices: MarketPrices) {
  if (order.exits) return 'Cover and bracket orders cannot be added to an order cart.'
  const line: CartOrder = { scripDetail: lineOf(order, prices), hasOwnAmo: order.hasOwnAmo }
  const sells = await judgeSells([line])
  if (!sells) return holdingsFailureText
  if (sells.unheld)
    return `Entered quantity is greater than holdings quantity for scrip(s): ${order.scrip.symbol}`

  const { orders } = openCart()
  if (keyOf(line) !== keyOf(edited) && orders.some((one) => keyOf(one) === keyOf(line)))
    return 'Selected exchange scrip is already exist in ordercart. Please choose other exchange and try again.'

  // A cart from another channel may hold a scrip twice, so the scrip alone doesn't tell the line.
  const opened = orders[orders.indexOf(edited)]
  if (!opened) return 'This order is no longer in the order cart.'
  Object.assign(opened, line)
  g.User.showPlaceOrderBtn = false
  return ''
}
