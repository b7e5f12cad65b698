import {
  closesCover,
  Kind,
  scripKeyOf,
  type GTDOrder,
  type NormalOrder,
  type SipOrder,
  type WholeSip,
} from '@/account/order-rows'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { knows } from '@/core/kinds'
import { clsOrderEntryFormDetl, type clsScripDetail } from '@/core/records'
import type { Numeric } from '@/market/figures/numbers'
import { fetchOFSData } from '@/scrips/public/offers-for-sale'
import { lookUpScrips } from '@/services/scrips'

// What the order ticket is handed for a modification or a re-order of a single order, of which all is known.

export type Purpose = 'modify' | 'reorder'
type SingleOrder = NormalOrder | GTDOrder
type Fields = Partial<clsOrderEntryFormDetl>

export const entryRecord = (fields: Fields) => Object.assign(new clsOrderEntryFormDetl(), fields)

/** Rows have their prices as texts. */
const number = (value: Numeric | undefined) => Number(value) || 0

/** Returns nothing for an unknown scrip, and rejects when the look-up fails. */
export async function scripOf(order: SingleOrder | SipOrder) {
  if (order.kind === Kind.sip || order.mktSegId !== c.C_V_OFS_IPO_BONDS) {
    const { MapMktSegId, token } = scripKeyOf(order)
    return (await lookUpScrips([{ nMarketSegmentId: MapMktSegId, nToken: token }]))[0]
  }
  const scrip = (await fetchOFSData()).find(
    ({ token, marketSegmentId }) =>
      String(token) === String(order.scrip_token) && Number(marketSegmentId) === order.mktSegId,
  )
  const strike_price = String(order.strike_price ?? '')
  return scrip && CommonMethods.getScripObjectOFS({ ...order, strike_price, scrip })?.scripDetail
}

function exitFields(order: SingleOrder, purpose: Purpose): Fields {
  const { product_type, bracket_details: exits } = order
  const stop = {
    SLOrderPrice: number(exits?.stoploss_price),
    SLTrigOrderPrice: number(exits?.stoploss_trigger_price),
  }
  if (product_type === c.C_S_PRODUCTTYPE_MP_TEXT)
    return {
      ...stop,
      cover_modify_main_qty: order.cover_modify_main_qty,
      legIndicator: order.leg_indicator_num,
    }
  if (product_type !== c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT) return {}
  const stopLeg = order.kind === Kind.normal ? order['Stop Loss Leg'] : undefined
  return {
    ...stop,
    SLOrderType: c.C_V_ORDER_STOPLOSS,
    SLJumpPrice: knows(exits, 'stoploss_jump_price') ? number(exits.stoploss_jump_price) : undefined,
    LTPJumpPrice: number(exits.ltp_jump_price),
    profitOrderPrice: number(exits.profit_price),
    bracketOrderId: exits.bo_order_id,
    boModifyBit: exits.bo_modify_flag as Numeric,
    legIndicator: exits.leg_indicator,
    disable_bracket_sl_price:
      purpose === 'modify' && stopLeg?.status.toUpperCase() === c.C_S_ORDERSTATUS_CANCEL_TEXT,
  }
}

function singleFields(order: SingleOrder, purpose: Purpose): Fields {
  const isModify = purpose === 'modify'
  const total = number(order.total_quantity)
  const isMarket = order.order_type === c.C_S_ORDER_REGULARLOT_MARKET_TEXT
  return {
    gwOrderNo: order.order_id,
    orderType: order.order_type,
    buyQty: order.transaction_type === c.C_S_ORDER_BUY_TEXT ? total : 0,
    sellQty: order.transaction_type === c.C_S_ORDER_SELL_TEXT ? total : 0,
    orderQty: isModify ? number(order.pending_quantity) : total,
    orderPrice: !isModify && isMarket ? 0 : number(order.order_price),
    orderTrigPrice: number(order.trigger_price),
    productType: order.displayProductType,
    validity: number(order.validity_days) > 0 ? c.C_S_VALUE_GTD : order.validity,
    day: order.validity_days,
    exchOrderNo: order.exchange_order_no,
    cliOrderNo: order.order_identifier,
    clientOrderNo: order.client_order_no,
    cliExchangeOrderID: order.exchange_order_no,
    discQty: number(order.disclosed_quantity),
    tradedQty: number(order.traded_quantity),
    orderTime: (order.validity === c.C_S_VALUE_GTD ? order.order_timestamp : order.exchange_timestamp) ?? '',
    isamo: order.is_amo_order,
    ...exitFields(order, purpose),
  }
}

const sipFields = (sip: WholeSip): Fields => ({
  productType: c.C_S_PRODUCTTYPE_SIP_TXT,
  sipReOrderDetail: {
    no_of_installments: sip.no_of_installments,
    frequency_type: sip.frequency_type,
    invested_qty_or_val: sip.invested_qty_or_val,
    investment_type: sip.investment_type,
    frequency_details: sip.frequency_details,
    cap_price: sip.cap_price,
  },
})

/** Repeating what closed a cover order repeats the cover order, on the side of its main leg. */
const sideFor = (order: SingleOrder | WholeSip, purpose: Purpose) =>
  purpose === 'reorder' && order.kind !== Kind.sip && closesCover(order)
    ? order.main_leg_transaction_type
    : order.transaction_type

/** The ticket tells a modification from a re-order by `pageSource` alone. None for an order whose side is unknown. */
export function ticketRecordOf(
  order: SingleOrder | WholeSip,
  purpose: Purpose,
  scrip: clsScripDetail,
  lastPrice?: Numeric,
) {
  const side = sideFor(order, purpose)
  if (!side) return undefined
  return entryRecord({
    buySell: side === c.C_S_ORDER_BUY_TEXT ? c.C_V_ORDER_BUY : c.C_V_ORDER_SELL,
    pageSource: purpose === 'modify' ? c.C_V_ORDERBOOK_PAGENO : c.C_V_REORDER_PAGENO,
    scripDetl: scrip,
    ltp: number(lastPrice),
    closePrice: null,
    recoId: '',
    apiExchange: order.exchange,
    ...(order.kind === Kind.sip ? sipFields(order) : singleFields(order, purpose)),
  })
}
