import { Kind, type WholeSip } from '@/account/order-rows'
import type { EQSIPOrderRow, MultilegOrderRow, MultilegRowLeg, OrderBookRow } from '@/services'
import * as sipKinds from '@/services/records/equity-sips'
import * as kinds from '@/services/records/order-book'
import { prepareGTD, prepareMultileg, prepareNormal, prepareSip } from '../public/prepare-rows'

type OrderFields = Partial<Omit<OrderBookRow, 'bracket_details'>> & {
  bracket_details?: Partial<OrderBookRow['bracket_details']>
}

/** An open limit order to buy 10 RELIANCE, as the gateway sends it. */
export const orderRow = (order_id: string, { bracket_details, ...fields }: OrderFields = {}) =>
  kinds.orderRow({
    order_id,
    gateway_order_id: order_id,
    exchange: 'NSE_EQ',
    scrip_token: 2885,
    symbol: 'RELIANCE',
    series: 'EQ',
    instrument: 'EQUITIES',
    expiry_date: 'NA',
    strike_price: 'NA',
    option_type: 'NA',
    market_lot: 1,
    transaction_type: 'BUY',
    product_type: 'DELIVERY',
    order_type: 'RL',
    status: 'PENDING',
    total_quantity: 10,
    pending_quantity: 10,
    traded_quantity: 0,
    order_price: '100.00',
    trigger_price: '0.00',
    disclosed_quantity: 0,
    validity: 'DAY',
    validity_days: 0,
    is_amo_order: false,
    order_timestamp: '2025-06-27 09:15:03',
    exchange_timestamp: '2025-06-27 09:15:04',
    order_identifier: '',
    error_reason: '',
    leg_indicator_num: 1,
    main_leg_transaction_type: 'BUY',
    remaining_quantity: 0,
    netposition_display_prod: 'DELIVERY',
    bracket_details: {
      parent_order_id: '',
      leg_indicator: 'Main Leg',
      bo_order_status: '',
      profit_price: '0.00',
      stoploss_price: '0.00',
      stoploss_trigger_price: '0.00',
      stoploss_jump_price: '0.00',
      ltp_jump_price: '0.00',
      ...bracket_details,
    },
    ...fields,
  })

export const legRow = (fields: Partial<MultilegRowLeg> = {}) =>
  kinds.multilegLeg({
    scrip_token: 1,
    symbol: 'NIFTY',
    instrument: 'FUTIDX',
    expiry_date: '26JUN2025',
    strike_price: 'NA',
    option_type: 'NA',
    dec_loc: 100,
    market_lot: 50,
    transaction_type: 'SELL',
    order_price: '120.00',
    total_quantity: 50,
    pending_quantity: 50,
    traded_quantity: 0,
    ...fields,
  })

/** An open spread: sell June, buy July. */
export const multilegRow = (gateway_order_no: string, fields: Partial<MultilegOrderRow> = {}) =>
  kinds.multilegOrder({
    gateway_order_no,
    exchange: 'NSE_FO',
    symbol: 'NIFTY',
    spread_token: 9,
    product_type: 'CARRYFORWARD',
    leg_indicator: 'spread',
    status: 'PENDING',
    error_reason: '',
    validity: 'DAY',
    ordertime: '2025-06-27 09:15:03',
    leg_no_1: legRow(),
    leg_no_2: legRow({
      scrip_token: 2,
      expiry_date: '31JUL2025',
      transaction_type: 'BUY',
      order_price: '0.00',
    }),
    leg_no_3: {},
    ...fields,
  })

export const sipRow = (sip_id: string, fields: Partial<EQSIPOrderRow> = {}) =>
  sipKinds.sipOrder({
    sip_id,
    exchange: 'NSE_EQ',
    scrip_token: 2885,
    symbol: 'RELIANCE',
    status: 'RUNNING',
    transaction_type: 'BUY',
    investment_type: 'QUANTITY',
    invested_qty_or_val: 5,
    frequency_type: 'MONTHLY',
    frequency_details: 'On 5',
    frequency_start_date: '2024-MAR-5',
    installment_date: '2026-DEC-05',
    no_of_installments: 12,
    executed_installments: 2,
    cap_price: 0,
    order_history: [],
    ...fields,
  })

export const tradeRow = (order_id: string, trade_quantity: number, trade_price: string, fields = {}) =>
  kinds.trade({ order_id, trade_quantity, trade_price, transaction_type: 'BUY', ...fields })

// The same rows as the lists have them.

export const normalOrder = (...row: Parameters<typeof orderRow>) => prepareNormal(orderRow(...row))
export const gtdOrder = (...row: Parameters<typeof orderRow>) => prepareGTD(orderRow(...row))
export const sipOrder = (...row: Parameters<typeof sipRow>) => prepareSip(sipRow(...row)) as WholeSip
export function multilegOrder(...fields: Parameters<typeof multilegRow>) {
  const row = multilegRow(...fields)
  return prepareMultileg(row, row.leg_indicator === 'spread' ? Kind.spread : Kind.multileg)
}
