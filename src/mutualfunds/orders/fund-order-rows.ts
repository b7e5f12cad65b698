import { markRaw } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c, type SideText } from '@/core/constants'
import { knows } from '@/core/kinds'
import { noFigure } from '@/market/figures/figure-texts'
import type { Numeric } from '@/market/figures/numbers'
import type { FundOrderCancellation, MFOrderRow } from '@/services'
import { unitsText } from '../order/counts'
import { getDisplayNextTransactiontDate } from '../public/scheme-dates'

/** A fund order or a plan, with its texts. The gateway's own fields stay as they came: a change of the order needs them. */
export type FundOrder = MFOrderRow & {
  id: string
  text_transaction_type: string
  display_order_status: string
  /** Undefined when the gateway doesn't say what kind of order it is. */
  orderType: SideText | undefined
  amountText: string
  /** "" when the order is not counted in units. */
  unitsText: string
  displayTransactionReqTime: string
  TransactionMode: string
  /** The plan's next day, and its rhythm: "22nd of every month". Both "" when it has ended. */
  nextDate: string
  rhythm: string
  /** It waits for its payment. */
  PayBtn: boolean
  modifyCancelbutton: { isModifyAllow: boolean; isCancelAllow: boolean }
}

const statusTexts: Record<number, string> = {
  1: c.C_S_MF_ORDER_STATUS_OPEN,
  2: c.C_S_MF_ORDER_STATUS_INPROCESS,
  3: c.C_S_MF_ORDER_STATUS_EXECUTED,
  4: c.C_S_MF_ORDER_STATUS_REJECTED,
  5: c.C_S_MF_ORDER_STATUS_CANCELLED,
  6: c.C_S_MF_ORDER_STATUS_PAUSED,
  7: c.C_S_MF_ORDER_STATUS_ACTIVE,
  8: c.C_S_MF_ORDER_STATUS_COMPLETED,
  10: c.C_S_MF_ORDER_STATUS_PAYMENTAWAITED,
  11: c.C_S_MF_ORDER_STATUS_XMITTED,
}
const getTextOrderStatus = (code: number | undefined) => (code === undefined ? '' : (statusTexts[code] ?? ''))

const typeTexts: Record<string, string> = { A: 'All', P: 'Purchase', R: 'Redeem' }
const getTransactionType = (type: string) => typeTexts[type.toUpperCase()] ?? type

const sales: string[] = [
  c.C_S_MF_TRANSACTION_TYPE_REDEEM,
  c.C_S_MF_TRANSACTION_TYPE_STP,
  c.C_S_MF_TRANSACTION_TYPE_SWP,
  c.C_S_MF_TRANSACTION_TYPE_SWITCH,
  'SWITCH-OUT',
]
function getOrderType(type: string): SideText | undefined {
  if (!type) return undefined
  return sales.includes(type.toUpperCase()) ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT
}

const getTransationMode = (mode: string) =>
  ({
    [c.C_S_MF_TRANSMODE_DEMAT_VALUE]: c.C_S_MF_TRANSMODE_DEMAT_TEXT,
    [c.C_S_MF_TRANSMODE_PHYSICAL_VALUE]: c.C_S_MF_TRANSMODE_PHYSICAL_TEXT,
  })[mode] ?? mode

/** SIP, SWP and STP; their other orders are placed once. */
export const isPlan = ({ transaction_type }: Pick<MFOrderRow, 'transaction_type'>) =>
  ['SIP', 'SWP', 'STP'].includes(transaction_type.toUpperCase())

const ended: number[] = [
  c.C_V_MF_ORDER_STATUS_REJECTED,
  c.C_V_MF_ORDER_STATUS_GATEWAYREJECTED,
  c.C_V_MF_ORDER_STATUS_STOPPED,
  c.C_V_MF_ORDER_STATUS_COMPLETED,
  c.C_V_MF_ORDER_STATUS_CANCELLED,
]

type Figure = number | undefined

/** What an order is about, in rupees and in units: one as it was sent, the other worked out from the NAV. */
function sizeOf(row: MFOrderRow): { amount: Numeric | undefined; units: Figure } {
  const { nav } = row
  const type = row.transaction_type.toUpperCase()
  const [amount, units] = isPlan(row)
    ? [row.installment_amount, row.installment_unit]
    : [row.app_amount, row.app_units]
  if (!type) return { amount: undefined, units: undefined }
  if (type === 'SIP' || type === 'STP') return { amount, units: amount && nav && amount / nav }
  // An order that has not been carried out may have an amount only, and one of all units not even that.
  if (type === 'P' || units === 0) return { amount: amount || undefined, units }
  // Without a NAV the amount is 0.
  return { amount: units && (nav ? (units * nav).toFixed(2) : 0), units }
}

/** Numbers that are blank or read as zero stand for none. */
const isNumber = (number: unknown) => String(number ?? '').trim() !== '' && Number(number) !== 0
const hasNumber = (row: MFOrderRow) =>
  isNumber(row.transaction_number) || (isPlan(row) && isNumber(row.sip_registration_number))

const { C_S_MF_ORDER_STATUS_OPEN: open, C_S_MF_ORDER_STATUS_INPROCESS: inProcess } = c
const { C_S_MF_ORDER_STATUS_PAYMENTAWAITED: unpaid, C_S_MF_ORDER_STATUS_XMITTED: sent } = c
const { C_S_MF_ORDER_STATUS_EXECUTED: executed, C_S_MF_ORDER_STATUS_ACTIVE: active } = c

/** The statuses in which an order may be changed, and those in which it may be cancelled. */
const rules: Record<string, { modify: string[]; cancel: string[] }> = {
  P: { modify: [open, inProcess, unpaid], cancel: [open, inProcess, unpaid, sent] },
  R: { modify: [open], cancel: [open, inProcess, sent] },
}
const planRules = { modify: [], cancel: [open, inProcess, executed, active, unpaid, sent] }
const ruleFor = (row: MFOrderRow) => (isPlan(row) ? planRules : rules[row.transaction_type.toUpperCase()])

/** The link may outlast the order: a payment for one that was cancelled or carried out would be money lost. */
function checkPayAllowed(row: MFOrderRow) {
  const [status, rule] = [getTextOrderStatus(row.order_status), ruleFor(row)]
  // Some of the states in which an order has ended have no text.
  const hasEnded = row.order_status !== undefined && ended.includes(row.order_status)
  return !!row.pg_exchange_url && !hasEnded && (!status || !rule || rule.cancel.includes(status))
}

function checkCancelOrModifyAllowed(row: MFOrderRow, isCurrent = true) {
  const status = getTextOrderStatus(row.order_status)
  const rule = ruleFor(row)
  return {
    isModifyAllow: isCurrent && hasNumber(row) && saysAll(row) && !!rule?.modify.includes(status),
    isCancelAllow: isCurrent && hasNumber(row) && !!rule?.cancel.includes(status),
  }
}

/** Whether an order has all that a change of it sends back. Its new size is the client's. */
const saysAll = (row: MFOrderRow) =>
  knows(row, 'scheme_code', 'transation_mode') &&
  (row.transation_mode === c.C_S_MF_TRANSMODE_DEMAT_VALUE || knows(row, 'client_account_number'))

/** The orders of past days can neither be paid, changed nor cancelled. */
export function prepareOrder(row: MFOrderRow, isCurrent: boolean): FundOrder {
  const { amount, units } = sizeOf(row)
  const showsUnits = !['P', 'SIP'].includes(row.transaction_type.toUpperCase())
  const { order_status: status, term_all_units: all } = row
  const runs = !!row.next_transaction_date && status !== undefined && !ended.includes(status)
  return markRaw({
    ...row,
    // Without a number it is shown all the same, and needs an id of its own.
    id: hasNumber(row)
      ? [row.transaction_type, row.transaction_number, row.sip_registration_number].join(' ')
      : JSON.stringify(row),
    text_transaction_type: getTransactionType(row.transaction_type),
    display_order_status: getTextOrderStatus(row.order_status),
    orderType: getOrderType(row.transaction_type),
    amountText: amount === undefined ? noFigure : `₹${amount}`,
    unitsText: !showsUnits
      ? ''
      : all === 1
        ? c.C_S_MF_REDEMPTIONTYPE_ALLUNIT_TEXT
        : units && (isPlan(row) || all !== undefined)
          ? unitsText(Math.round(units * 10_000))
          : '',
    displayTransactionReqTime: CommonMethods.getUTCsDateTime(row.transaction_req_time),
    TransactionMode: getTransationMode(row.transation_mode),
    nextDate: runs ? CommonMethods.mfDateFormat(row.next_transaction_date) : '',
    rhythm: runs ? getDisplayNextTransactiontDate(row.next_transaction_date, row.frequency) : '',
    PayBtn: isCurrent && checkPayAllowed(row),
    modifyCancelbutton: checkCancelOrModifyAllowed(row, isCurrent),
  })
}

/** A current plan is known by its transaction number, any other by its registration; each by the one it has. */
export function cancellationOf(order: MFOrderRow): FundOrderCancellation {
  const { transaction_number, sip_registration_number } = order
  if (!isPlan(order)) return { GatewayOrderNumber: transaction_number }
  const isRegistered = isNumber(sip_registration_number)
  return isNumber(transaction_number) && (order.orderBookType === 'C' || !isRegistered)
    ? { RegistrationNo: '', GatewayOrderNumber: transaction_number }
    : { RegistrationNo: isRegistered ? sip_registration_number : '', GatewayOrderNumber: '' }
}
