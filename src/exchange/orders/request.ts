import { clsConstants as c, type Product, type Validity } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { given } from '@/market/scrips/contract-parts'
import type {
  BracketOrderRequest,
  Changed,
  CoverOrderRequest,
  OrderRequest,
  ScripInfo,
} from '@/services/records'
import { disclosedQuantityOf } from './disclosed'
import { daysOf, limitOf, triggerOf, type Exits, type OrderDraft, type PendingOrder } from './draft'
import { orderTypeOf } from './order-types'
import { lotSizeOf } from './quantity'

export function scripInfoOf(scrip: clsScripDetail): ScripInfo {
  const option_type = given(scrip.OptionType)
  return {
    exchange: clsTradingMethod.getApiExchangeName(scrip.scripDet.MktSegId),
    scrip_token: scrip.scripDet.token,
    symbol: scrip.symbol,
    series: scrip.Series,
    expiry_date: given(scrip.ExpiryDate),
    strike_price: option_type && given(scrip.StrikePrice),
    option_type,
  }
}

const headOf = ({ scrip, side, identifier }: OrderDraft) => ({
  scrip_info: scripInfoOf(scrip),
  transaction_type: side,
  order_identifier: identifier,
  marketLot: lotSizeOf(scrip),
})

/** A regular order. Type, price and trigger follow from the price tab alone; a market order has the price 0. */
export function orderRequestOf(draft: OrderDraft): OrderRequest {
  const request: OrderRequest = {
    ...headOf(draft),
    product_type: draft.product as Product,
    order_type: orderTypeOf(draft.priceTab),
    quantity: draft.quantity,
    price: limitOf(draft),
    trigger_price: triggerOf(draft),
    disclosed_quantity: disclosedQuantityOf(draft),
    validity: draft.validity as Validity,
    validity_days: daysOf(draft),
    is_amo: draft.isAmo,
  }
  if (draft.closesPosition) request.order_source = c.C_V_ORDER_IDENTIFICATION_FROM_NETPOSITION
  return request
}

const amount = (typed: string) => Number(typed) || 0

export function coverRequestOf(draft: OrderDraft, exits: Exits): CoverOrderRequest {
  return {
    ...headOf(draft),
    main_leg: { quantity: draft.quantity, price: limitOf(draft) },
    stoploss_leg: {
      legs: [{ trigger_price: amount(exits.stopTrigger), price: amount(exits.stopPrice) }],
      trail: { stoploss_jump_price: amount(exits.stopJump) },
    },
  }
}

export function bracketRequestOf(draft: OrderDraft, exits: Exits): BracketOrderRequest {
  const cover = coverRequestOf(draft, exits)
  const { legs } = cover.stoploss_leg
  const trail = { stoploss_jump_price: amount(exits.stopJump), ltp_jump_price: amount(exits.ltpJump) }
  // A gateway may not tell how a pending order trails. If the client doesn't either, it stays as it is.
  const isUnnamed = draft.original?.isTrailKnown === false && !Object.values(trail).some(Boolean)
  return {
    ...cover,
    stoploss_leg: isUnnamed ? { legs } : { legs, trail },
    profit_leg: { legs: [{ price: amount(exits.target) }] },
  }
}

/** Turns any of the three requests into the modification of a pending order. */
export const changeOf = <Request extends object>(request: Request, order: PendingOrder) =>
  ({
    ...request,
    exchange_order_no: order.exchangeOrderNo,
    client_order_no: order.clientOrderNo,
    order_timestamp: order.orderTime,
    traded_quantity: order.tradedQuantity,
    bracket_order_id: order.bracketOrderId,
    leg_indicator: order.legIndicator,
    bo_modify_bit: order.modifyBit,
  }) as Changed<Request>
