import {
  completeGTD,
  Kind,
  type GTDOrder,
  type MultilegOrder,
  type NormalOrder,
  type OrderLeg,
  type SipOrder,
} from '@/account/order-rows'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { getQtyLotCaption } from '@/exchange/quantities-and-prices'
import { clsTradingMethod } from '@/market'
import { dayOfMonth } from '@/orderentry/public/day-of-month'
import type { EQSIPOrderRow, GTDOrderRow, MultilegOrderRow, MultilegRowLeg, OrderBookRow } from '@/services'
import { getOrderIconClass, OrderStatusTextPipe, statusSets } from './order-status'

const { getOrderDateTime } = CommonMethods

export const orderTypeNames: Record<string, string> = {
  [c.C_S_ORDER_REGULARLOT_TEXT]: 'Limit',
  [c.C_S_ORDER_REGULARLOT_MARKET_TEXT]: 'Mkt',
  [c.C_S_ORDER_STOPLOSS_TEXT]: 'SL-Lmt',
  [c.C_S_ORDER_STOPLOSS_MARKET_TEXT]: 'SL-Mkt',
}

function segmentFields(exchange: string) {
  const mktSegId = clsTradingMethod.getMktSegFromApiExchangeName(exchange)
  return {
    mktSegId,
    displayExchange: clsTradingMethod.getExchangeName(mktSegId),
    qtyCaption: getQtyLotCaption(mktSegId),
  }
}

const statusFields = (displayStatus: string) => ({
  displayStatus,
  cssClass: getOrderIconClass(displayStatus),
})

type Contract = Pick<MultilegRowLeg, 'expiry_date' | 'instrument' | 'option_type' | 'strike_price'>

const describe = ({ expiry_date, instrument, option_type, strike_price }: Contract, segment: number) =>
  clsTradingMethod.formatScripDesc(expiry_date, instrument, option_type, strike_price, segment).trim()

/** The gateway calls a partly filled order "PENDING", or writes its state in one of several spellings. */
function statusOf(status: string, traded = 0) {
  const isPartly =
    OrderStatusTextPipe(status) === 'Partially Completed' ||
    (status === c.C_S_ORDERSTATUS_PENDING_TEXT && traded > 0)
  return isPartly ? c.C_S_ORDERSTATUS_PARTIALLYCOMPLETED_TEXT : status
}

/** Without its number an order is shown all the same, and needs an id of its own. */
const idOf = (number: string, row: object) => number || JSON.stringify(row)

function singleFields(row: GTDOrderRow) {
  const segment = segmentFields(row.exchange)
  const isCover = row.product_type === c.C_S_PRODUCTTYPE_MP_TEXT
  const isStopLeg = isCover && Number(row.leg_indicator_num) === 2
  const leg = isStopLeg ? 'Stop Loss Leg' : row.bracket_details.leg_indicator || 'Main Leg'
  return {
    ...segment,
    id: idOf(row.order_id, row),
    displayScripDesc: describe(row, segment.mktSegId),
    displayProductType: row.exchange === c.C_S_NSE_OTS_API ? 'OFS' : row.product_type,
    orderTypeDisplayName: orderTypeNames[row.order_type] ?? '',
    legName: isCover ? leg : undefined,
    mainleg: isStopLeg,
    orderDateTime: getOrderDateTime(row.order_timestamp),
    exchangeDateTime: getOrderDateTime(row.exchange_timestamp || row.order_timestamp),
    trades: [],
  }
}

/** The id of the bracket order to which a leg belongs; "" for all other orders. */
export const parentOf = (row: OrderBookRow) => row.bracket_details.parent_order_id

/**
 * A bracket order shows the state of the whole. That is also "COMPLETED" when its entry was refused or cancelled, which
 * the client must not take for a trade.
 */
function shownStatusOf(row: OrderBookRow, status: string) {
  if (row.product_type !== c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT || parentOf(row)) return status
  const { bo_order_status: whole } = row.bracket_details
  const hasNeverTraded = whole === c.C_S_ORDERSTATUS_COMPLETED_TEXT && row.traded_quantity === 0
  return hasNeverTraded ? status : whole || status
}

/** What a cover order allows, if the gateway doesn't say so. Without an exit button nothing could close it. */
function coverFlagsOf({ cover_modify, cover_exit, cover_reorder }: OrderBookRow, status: string) {
  // Beside one that is told, a missing one means "no".
  if ([cover_modify, cover_exit, cover_reorder].some((told) => told !== undefined)) return undefined
  const isOpen = statusSets.modify.has(status)
  return { cover_modify: isOpen, cover_exit: isOpen, cover_reorder: !isOpen }
}

/** The gateway need name the main side of cover orders only. The entry of a bracket order has it as its own. */
function mainSideOf(row: OrderBookRow) {
  const { leg_indicator = 'Main Leg' } = row.bracket_details
  const isBracket = row.product_type === c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT
  const isEntry = isBracket && !parentOf(row) && leg_indicator === 'Main Leg'
  return row.main_leg_transaction_type ?? (isEntry ? row.transaction_type : undefined)
}

const reachedExchange = ['PENDING', 'PARTIALLYCOMPLETED', 'COMPLETED', 'EXECUTED', 'CANCELLED']

export function prepareNormal(row: OrderBookRow): NormalOrder {
  const status = statusOf(row.status, row.traded_quantity)
  const fields = singleFields(row)
  const exchangeDateTime = reachedExchange.includes(status) ? getOrderDateTime(row.exchange_timestamp) : ''
  return {
    ...row,
    ...fields,
    ...statusFields(shownStatusOf(row, status)),
    ...coverFlagsOf(row, status),
    kind: Kind.normal,
    status,
    main_leg_transaction_type: mainSideOf(row),
    orderDateTime: exchangeDateTime || fields.orderDateTime,
    exchangeDateTime,
    average_trade_price: 0,
  }
}

export const prepareGTD = (row: GTDOrderRow): GTDOrder => ({
  ...completeGTD(row),
  ...singleFields(row),
  ...statusFields(row.status),
  kind: Kind.gtd,
  average_trade_price: (row.traded_quantity && row.order_price) || 0,
})

/** "JUN - JUL 26 JUN 2025 FUT" */
function formatScripDescSpreadOrder({ leg_no_1, leg_no_2 }: MultilegOrderRow, segment: number) {
  const month = (leg: Contract) => CommonMethods.getFormattedExpirydate(leg.expiry_date).split(' ')[1] ?? ''
  return `${month(leg_no_1)} - ${month(leg_no_2)} ${describe(leg_no_1, segment)}`
}

export function prepareMultileg(row: MultilegOrderRow, kind: MultilegOrder['kind']): MultilegOrder {
  const segment = segmentFields(row.exchange)
  const legOf = (leg: MultilegRowLeg): OrderLeg => ({
    ...leg,
    displayScripDesc: describe(leg, segment.mktSegId),
    trades: [],
    average_trade_price: 0,
  })
  const first = legOf(row.leg_no_1)
  const status = statusOf(row.status, first.traded_quantity)
  // An order of two legs may come with an empty third one, whose token can be "0".
  const hasThird = row.leg_indicator ? row.leg_indicator === '3L' : Number(row.leg_no_3.scrip_token) > 0
  return {
    ...row,
    ...segment,
    ...statusFields(status),
    kind,
    id: idOf(row.gateway_order_no, row),
    // A gateway may name only the legs.
    symbol: row.symbol || first.symbol,
    status,
    displayScripDesc:
      kind === Kind.spread ? formatScripDescSpreadOrder(row, segment.mktSegId) : first.displayScripDesc,
    displayProductType: row.product_type,
    orderDateTime: getOrderDateTime(row.ordertime),
    reason: row.error_reason.split('|').at(-1) ?? '',
    leg_no_1: first,
    leg_no_2: legOf(row.leg_no_2),
    leg_no_3: hasThird ? legOf(row.leg_no_3) : undefined,
  }
}

const sipStatuses: Record<string, string> = {
  INITIAL: 'ACTIVE',
  PENDING: 'ACTIVE',
  RUNNING: 'ACTIVE',
  STOPPED: 'PAUSED',
}

function frequencyOf({ frequency_type, frequency_details, installment_date }: EQSIPOrderRow) {
  if (!frequency_type) return ''
  if (frequency_type !== 'MONTHLY')
    return { DAILY: 'Daily', WEEKLY: frequency_details, FORTHNIGHTLY: 'Forthnightly' }[frequency_type]
  const next = clsTradingMethod.convertToDateTime(installment_date)
  if (!next) return 'Monthly'
  // "On 5": the first instalment is made on the starting date, whatever day the others have.
  const day = dayOfMonth(frequency_details) || next.getDate()
  return `${day}${CommonMethods.getNumberSuffix(day)} day of every month`
}

/** "2024-MAR-5" → "2024-03-05 00:00:00" */
function startOf(text: string) {
  const date = clsTradingMethod.convertToDateTime(text)
  if (!date) return text
  const day = [date.getMonth() + 1, date.getDate()].map(clsTradingMethod.getFormattedDays)
  return `${[date.getFullYear(), ...day].join('-')} 00:00:00`
}

export const prepareSip = (row: EQSIPOrderRow): SipOrder => ({
  ...row,
  ...segmentFields(row.exchange),
  ...statusFields(sipStatuses[row.status] ?? row.status),
  kind: Kind.sip,
  id: idOf(row.sip_id, row),
  displayScripDesc: '',
  displayProductType: '',
  orderDateTime: getOrderDateTime(row.created_date),
  frequency_desc: frequencyOf(row),
  frequency_start_date: startOf(row.frequency_start_date),
})
