import {
  Kind,
  legsOf,
  type GTDOrder,
  type MultilegOrder,
  type NormalOrder,
  type OrderLeg,
  type SipOrder,
} from '@/account/order-rows'
import { clsConstants as c } from '@/core/constants'
import { CamelCasePipe, FormattedNumbersPipe } from '@/core/widgets'
import { isStopLoss } from '@/exchange/orders/order-types'
import { toNumber, type Numeric } from '@/market/figures/numbers'
import type { SipInstalment } from '@/services'
import { priceText } from '@/ui/components'
import { FormattedDatePipe, GTDDatePipe } from '../public/order-dates'
import { OrderStatusTextPipe } from '../public/order-status'
import { countText, legPriceText } from '../public/order-terms'
import type { SipTotals } from './history-totals'

// The label and value rows of the sheets: "Order Details" and "Additional Details".

type Entry = readonly [text: string, value: Numeric | undefined]

/** Leaves out the entries that are `false`, and shows "-" for a missing value. */
const linesOf = (...entries: (Entry | false)[]) =>
  entries.flatMap((entry) => (entry ? { text: entry[0], value: String(entry[1] ?? '') || '-' } : []))

/** An average of 0 is one that is not known. */
export const averageText = (average: Numeric) => (toNumber(average) ? FormattedNumbersPipe(average) : '-')

export function singleLines(order: NormalOrder | GTDOrder) {
  const { bracket_details: exits, qtyCaption } = order
  const isGTD = order.kind === Kind.gtd
  const isBracket = order.product_type === c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT
  const isCover = order.product_type === c.C_S_PRODUCTTYPE_MP_TEXT
  const [trigger, limit] = [priceText(exits?.stoploss_trigger_price), legPriceText(exits?.stoploss_price)]
  return {
    details: linesOf(
      ['Order Type', order.order_type],
      ['Ordered Qty', order.total_quantity],
      ['Traded Qty', order.traded_quantity],
      ['Open Qty', order.pending_quantity],
      isBracket && ['SL Trigger', trigger],
      isBracket && ['SL Limit', limit],
      isBracket && ['Tralling SL', priceText(exits?.stoploss_jump_price)],
      isBracket && ['Book Profit', priceText(exits?.profit_price)],
      !isGTD && ['Validity', order.validity],
      !isBracket &&
        !isCover && [
          qtyCaption === 'Lot' ? 'Disclosed Lot' : 'Disclosed Quantity',
          `${countText(order.disclosed_quantity)} ${qtyCaption}`,
        ],
      isGTD && ['Validity', GTDDatePipe(order)],
      !isCover && isStopLoss(order.order_type) && ['Stop Loss', priceText(order.trigger_price)],
      isCover && ['Stop Loss Trigger', trigger],
      isCover && ['Stop Loss Limit', limit],
    ),
    additional: linesOf(
      ['Date & Time', order.orderDateTime],
      ['Exchange Date & Time', order.exchangeDateTime],
      ['Exchange Order No.', order.exchange_order_no],
      isGTD && ['GTD Order ID', order.gateway_order_id],
      !!order.order_source_text && ['Order Generated From', order.order_source_text],
      isGTD && ['GTD Order Status', OrderStatusTextPipe(order.status)],
      isGTD && ['Order Entry Date ', FormattedDatePipe(order.order_timestamp)],
      ['Initiated From', order.initiated_by],
      ['Modified From', order.modified_by],
    ),
  }
}

/** A spread shows both legs at once, a multileg order the chosen `leg`. */
export function multilegLines(order: MultilegOrder, leg: OrderLeg) {
  const origin: Entry[] = [
    ['Initiated From', order.initiated_by],
    ['Modified from', order.modified_by],
    ['Pre-Order', '-'],
  ]
  const terms: Entry[] = [
    ['Price', legPriceText(leg.order_price)],
    ['Validity', order.validity],
  ]
  const number: Entry = ['Exchange Order No.', leg.exchange_order_no]
  if (order.kind === Kind.multileg)
    return {
      details: linesOf(['Product Type', 'Multileg'], ['Quantity', leg.total_quantity], ...terms, number),
      additional: linesOf(['Date & Time', order.orderDateTime], ...origin),
    }
  return {
    details: linesOf(
      ...legsOf(order).map((one): Entry => [CamelCasePipe(one.transaction_type ?? ''), one.displayScripDesc]),
      ['Quantity', `${countText(leg.total_quantity)} ${order.qtyCaption}`],
      ...terms,
    ),
    additional: linesOf(number, ['Order Type', 'RL'], ['Client Order No.', order.client_order_no], ...origin),
  }
}

const sizeLabels = { QUANTITY: 'Quantity', VALUE: 'Value' }

/** Without `totals`, as while the instalments load, what rests on them reads "-". */
export const sipLines = (sip: SipOrder, totals?: SipTotals, CMV?: number) => ({
  details: linesOf(
    ['Product Type', 'Equity SIP'],
    !!sip.investment_type && [sizeLabels[sip.investment_type], sip.invested_qty_or_val],
    ['Price', 'Market'],
    ['Cap Price', FormattedNumbersPipe(sip.cap_price)],
    ['No. of Installments', sip.no_of_installments],
    ['Frequency', sip.frequency_desc],
    ['Start Date', FormattedDatePipe(sip.frequency_start_date)],
    ['Invested', totals?.total_transaction_amount?.toFixed(2)],
    ['CMV', CMV?.toFixed(2)],
  ),
  additional: linesOf(
    ['SIP ID', sip.sip_id],
    ['Transaction Type', sip.display_transaction_type || sip.transaction_type],
    ['Order Entry Date', FormattedDatePipe(sip.created_date)],
    ['Pending Installments ', totals?.pending_installments],
    ['Installments Completed', totals?.completed_installments],
    ['Failed Installments', totals?.rejected_installments],
    ['Rejection Reason', totals?.rejectionReason],
    ['Initiated From', sip.created_by],
    ['Modified From', sip.modified_by],
  ),
})

export const instalmentLines = (instalment: SipInstalment) =>
  linesOf(
    ['Order Date', FormattedDatePipe(instalment.transaction_date)],
    ['Traded Qty', instalment.traded_quantity],
    ['Ordered Qty', instalment.order_quantity],
    ['Traded Price', FormattedNumbersPipe(instalment.traded_price)],
    ['Total Transaction Amount', FormattedNumbersPipe(instalment.amount)],
    ['Remarks', instalment.remarks],
  )

export const instalmentCells = (one: SipInstalment) => [
  countText(one.traded_quantity),
  FormattedDatePipe(one.transaction_date),
  toNumber(one.amount) ? FormattedNumbersPipe(one.amount) : '-',
  one.trade_status === 'COMPLETED' ? one.trade_status : OrderStatusTextPipe(one.remarks),
]
