import { markRaw } from 'vue'
import { legNameOf } from '@/account/facts/open-positions'
import type { Leg } from '@/account/legs'
import type { Position } from '@/account/position'
import { clsConstants as c, type PriceTab, type Product, type Validity } from '@/core/constants'
import { orderTypeOf } from '@/exchange/orders/order-types'
import { freezeOf, sliceQuantities } from '@/exchange/orders/slicing'
import type { OrderRequest } from '@/services'

/** The order that closes a position, or a part of it. */
export interface ClosingOrder {
  position: Leg
  isChecked: boolean
  /** Above 0, and counted as the position is: lots for currencies and most commodities, otherwise units. */
  modifiedNetQuantity: number
  priceTab: PriceTab
  /** The limit and the trigger in rupees; "" on a tab that has none. */
  price: string
  trigger: string
  selValidity: string
}

/** An order as the confirmation lists it. Exactly these quantities are sent. */
export interface PlannedOrder extends Readonly<ClosingOrder> {
  quantities: number[]
  /** Tells the user of the split; empty for an order that goes out whole. */
  orderSlicingInfo: string[]
}

export const openQuantityOf = ({ open_quantity }: Leg) => Math.abs(open_quantity)

export const closingSideOf = ({ open_quantity }: Leg) =>
  open_quantity > 0 ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT

/**
 * Takes over what has become of the order's position. An order that closes all of it goes on doing so. Returns false
 * when nothing is left to close: the position is closed or has turned.
 */
export function followPosition(order: ClosingOrder, now: Leg | undefined) {
  if (!now || closingSideOf(now) !== closingSideOf(order.position)) return false
  const open = openQuantityOf(now)
  const closesAll = order.modifiedNetQuantity === openQuantityOf(order.position)
  order.modifiedNetQuantity = closesAll ? open : Math.min(order.modifiedNetQuantity, open)
  order.position = markRaw(now)
  return true
}

/** Closes all that is open at the market price. */
export const closingOrderOf = (
  position: Leg,
  isChecked: boolean,
  selValidity: string = c.C_S_VALUE_DAY,
): ClosingOrder => ({
  position: markRaw(position),
  isChecked,
  modifiedNetQuantity: openQuantityOf(position),
  priceTab: c.C_S_ORDER_MARKET_TEXT,
  price: '',
  trigger: '',
  selValidity,
})

export function planOrder(order: ClosingOrder, isSlicingOn: boolean): PlannedOrder {
  const { position, modifiedNetQuantity: quantity } = order
  const freeze = freezeOf(position.max_single_transaction_qty, position.market_lot || 1)
  const quantities =
    isSlicingOn && sliceQuantities(position.instrument, position.displayProductType, quantity, freeze)
  if (!quantities) return { ...order, quantities: [quantity], orderSlicingInfo: [] }
  const rest = quantity % freeze
  const full = `${Math.floor(quantity / freeze)} order(s) with ${freeze} quantity`
  const orderSlicingInfo = rest
    ? [full, `1 order with ${rest} quantity will be placed.`]
    : [`${full} will be placed.`]
  return { ...order, quantities, orderSlicingInfo }
}

/** One request for each slice. A market order carries the last price. */
export function createOrdersRequest(
  plan: readonly PlannedOrder[],
  lastPriceOf: (position: Position) => string,
): OrderRequest[] {
  return plan.flatMap(({ position, quantities, priceTab, price, trigger, selValidity }) => {
    const { exchange, scrip_token, symbol, series, expiry_date, strike_price, option_type } = position
    return quantities.map((quantity) => ({
      scrip_info: { exchange, scrip_token, symbol, series, expiry_date, strike_price, option_type },
      transaction_type: closingSideOf(position),
      product_type: position.product_type as Product,
      order_type: orderTypeOf(priceTab),
      quantity,
      price: priceTab === c.C_S_ORDER_MARKET_TEXT ? lastPriceOf(position) : price,
      trigger_price: Number(trigger) || 0,
      disclosed_quantity: 0,
      validity: selValidity as Validity,
      is_amo: false,
      order_identifier: '',
      order_source: c.C_V_ORDER_IDENTIFICATION_FROM_NETPOSITION,
    }))
  })
}

/** What the result calls each request: "NIFTY 25JAN2024 FUT NSE: SELL 400 Qty". */
export const orderNames = (plan: readonly PlannedOrder[]) =>
  plan.flatMap(({ position, quantities }) =>
    quantities.map(
      (quantity) => `${legNameOf(position)}: ${closingSideOf(position)} ${quantity} ${position.qtyCaption}`,
    ),
  )
