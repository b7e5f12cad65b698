import { Kind, type GTDOrder, type NormalOrder, type OrderLeg, type Traded } from '@/account/order-rows'
import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { hasLot } from '@/exchange/orders/quantity'
import { isPricedInRupees } from '@/exchange/orders/value'
import { clsTradingMethod } from '@/market'
import { twoDecimals } from '@/market/figures/money'
import { toNumber, toWhole, type Numeric } from '@/market/figures/numbers'
import { hasContractSize } from '@/market/positions/mark-to-market'
import { OrderStatusTextPipe } from './order-status'

/** Texts with two decimals. */
export interface OrderProfit {
  PandL: string
  perPandL: string
}

/** An order or one of its legs. */
export type Fill = Pick<Traded, 'average_trade_price'> &
  Pick<OrderLeg, 'transaction_type' | 'traded_quantity' | 'total_quantity' | 'order_price'>

/** What a traded quantity of 1 is worth at a price of 1; undefined for a scrip that is priced in another currency, and without a lot that counts. */
export function factorOf(scrip: clsScripDetail) {
  const { MapMktSegId } = scrip.scripDet
  if (!isPricedInRupees(scrip) || (hasContractSize(MapMktSegId) && !hasLot(scrip))) return undefined
  const terms = {
    market_lot: scrip.MarketLot,
    gen_num: scrip.genNumerator,
    gen_den: scrip.genDenominator,
    price_num: scrip.priceNumerator,
    price_den: scrip.priceDenominator,
  }
  return clsTradingMethod.contractValueFactor(terms, MapMktSegId)
}

function resultOf(fill: Fill, scrip: clsScripDetail | undefined, price: Numeric | undefined) {
  const [average, last] = [toNumber(fill.average_trade_price), toNumber(price)]
  const factor = scrip && factorOf(scrip)
  const traded = toWhole(fill.traded_quantity)
  if (!factor || !average || !last || !traded || !fill.transaction_type) return undefined
  const size = traded * factor
  const move = fill.transaction_type === 'BUY' ? last - average : average - last
  const orderValue = toWhole(fill.total_quantity) * toNumber(fill.order_price) * factor
  return { cost: average * size, gain: move * size, orderValue }
}

/** Whether a cover or bracket order has left at one of its exits. What has left no longer follows the market. */
export function hasExited(order: NormalOrder | GTDOrder) {
  if (order.product_type === c.C_S_PRODUCTTYPE_MP_TEXT) return !order.cover_exit
  if (order.product_type !== c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT || order.kind !== Kind.normal) return false
  const { bo_order_status: state } = order.bracket_details
  const exits = [order['Stop Loss Leg'], order['Profit Leg'], order['Exit Leg']]
  return !state || OrderStatusTextPipe(state) === 'Completed' || exits.some((exit) => exit?.traded_quantity)
}

/**
 * The profit of an order, or of several legs together, each against the average of its own trades. The percentage
 * refers to what the trades were worth; that of several legs to the order's value, if it has a price. Returns nothing
 * while anything traded lacks its average, scrip or price.
 */
export function profitOfFills(
  fills: readonly { fill: Fill; scrip?: clsScripDetail; price?: Numeric }[],
): OrderProfit | undefined {
  let [gain, cost, orderValue] = [0, 0, 0]
  for (const { fill, scrip, price } of fills) {
    if (toWhole(fill.traded_quantity) === 0) continue
    const result = resultOf(fill, scrip, price)
    if (!result) return undefined
    gain += result.gain
    cost += result.cost
    orderValue += result.orderValue
  }
  if (fills.length > 1 && Number.isNaN(orderValue)) return undefined
  // A spread's price is a difference, and may be negative.
  return profitOf(gain, (fills.length > 1 && Math.abs(orderValue)) || cost)
}

/** Returns nothing when nothing has been traded. */
export const profitOf = (gain: number, cost: number): OrderProfit | undefined =>
  cost ? { PandL: twoDecimals(gain), perPandL: twoDecimals((gain / cost) * 100) } : undefined
