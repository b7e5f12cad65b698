import { clsConstants as c } from '@/core/constants'

// The gateway writes many statuses in several spellings, so statuses are compared with these sets, not one by one.

const statusesByText = {
  'Admin Pending': [
    c.C_S_ORDERSTATUS_ADMINPENDING_MAIN_TEXT,
    c.C_S_ORDERSTATUS_ADMIN_PENDING_TEXT,
    c.C_S_ORDERSTATUS_MINIADMINPENDING_TEXT,
    c.C_S_ORDERSTATUS_MINI_ADMIN_PENDING_TEXT,
  ],
  Rejected: [
    c.C_S_ORDERSTATUS_ADMINREJECT_MAIN_TEXT,
    c.C_S_ORDERSTATUS_ADMIN_REJECT_TEXT,
    c.C_S_ORDERSTATUS_OMSREJECT_MAIN_TEXT,
    c.C_S_ORDERSTATUS_OMS_REJECT_TEXT,
    c.C_S_ORDERSTATUS_REJECTED_MAIN_TEXT,
  ],
  'Order-Error': [
    c.C_S_ORDERSTATUS_ORDERERROR_MAIN_TEXT,
    c.C_S_ORDERSTATUS_ORDER_ERROR_TEXT,
    c.C_S_ORDERSTATUS_ORDER_DASH_ERROR_TEXT,
  ],
  Open: [c.C_S_ORDERSTATUS_PENDING_TEXT],
  Active: [c.C_S_ORDERSTATUS_ACTIVE_TEXT],
  Paused: [c.C_S_ORDERSTATUS_PAUSED_TEXT],
  Completed: [c.C_S_ORDERSTATUS_COMPLETED_TEXT, c.C_S_ORDERSTATUS_EXECUTED_TEXT],
  'Partially Completed': [
    c.C_S_ORDERSTATUS_MAIN_PARTIALLY_COMPLETED_TEXT,
    c.C_S_ORDERSTATUS_PARTIALLY_COMPLETED_TEXT,
    c.C_S_ORDERSTATUS_PARTIALLYCOMPLETED_TEXT,
  ],
  Cancelled: [c.C_S_ORDERSTATUS_CANCEL_TEXT],
  Withdrawn: [c.C_S_ORDERSTATUS_WITHDRAWN_TEXT],
  'In-Process': [
    c.C_S_ORDERSTATUS_DEVICEXMITTED_TEXT,
    c.C_S_ORDERSTATUS_DEVICEXMITTED_MAIN_TEXT,
    c.C_S_ORDERSTATUS_DEVICE_XMITTED_TEXT,
    c.C_S_ORDERSTATUS_GATEWAYXMITTED_TEXT,
    c.C_S_ORDERSTATUS_GATEWAYXMITTED_MAIN_TEXT,
    c.C_S_ORDERSTATUS_GATEWAY_XMITTED_TEXT,
    c.C_S_ORDERSTATUS_OMSXMITTED_TEXT,
    c.C_S_ORDERSTATUS_OMSXMITTED_MAIN_TEXT,
    c.C_S_ORDERSTATUS_OMS_XMITTED_TEXT,
    c.C_S_ORDERSTATUS_EXCHANGEXMITTED_TEXT,
    c.C_S_ORDERSTATUS_EXCHANGEXMITTED_MAIN_TEXT,
    c.C_S_ORDERSTATUS_EXCHANGE_XMITTED_TEXT,
    c.C_S_ORDERSTATUS_EXXMITTED_TEXT,
    c.C_S_ORDERSTATUS_ADMINMODIFY_TEXT,
    c.C_S_ORDERSTATUS_ADMINMODIFY_MAIN_TEXT,
    c.C_S_ORDERSTATUS_MAIN_ADMIN_MODIFY_TEXT,
    c.C_S_ORDERSTATUS_ADMIN_MODIFY_TEXT,
    c.C_S_ORDERSTATUS_AMOSUBMITTED_TEXT,
    c.C_S_ORDERSTATUS_AMOSUBMITTED_MAIN_TEXT,
    c.C_S_ORDERSTATUS_AMO_SUBMITTED_TEXT,
    c.C_S_ORDERSTATUS_AMOACCEPTED_TEXT,
    c.C_S_ORDERSTATUS_AMOACCEPTED_MAIN_TEXT,
    c.C_S_ORDERSTATUS_AMO_ACCEPTED_TEXT,
    c.C_S_ORDERSTATUS_ADMINACCEPT_MAIN_TEXT,
    c.C_S_ORDERSTATUS_ADMIN_ACCEPT_MAIN_TEXT,
    c.C_S_ORDERSTATUS_ADMIN_ACCEPT_TEXT,
    c.C_S_ORDERSTATUS_ADMINACCEPT_TEXT,
    c.C_S_MF_ORDER_STATUS_INPROCESS,
    c.C_S_MF_ORDER_STATUS_XMITTED,
  ],
  'Payment Awaited': [c.C_S_MF_ORDER_STATUS_PAYMENTAWAITED],
  Stopped: [c.C_S_ORDERSTATUS_DEACTIVATED],
}

const texts = new Map<string, string>(
  Object.entries(statusesByText).flatMap(([text, statuses]) => statuses.map((status) => [status, text])),
)

/** "PENDING" → "Open". A status without a text of its own is shown as it comes. */
export const OrderStatusTextPipe = (status: string | undefined) => texts.get(status ?? '') ?? status ?? ''

export type OrderIconClass =
  | 'icon-open-order'
  | 'icon-partially-completed'
  | 'icon-completed-order'
  | 'icon-paused-order'
  | 'icon-cancelled-order'

const iconClasses = new Map<string, OrderIconClass>([
  ['PARTIALLYCOMPLETED', 'icon-partially-completed'],
  ['CONVERTED', 'icon-partially-completed'],
  ['PENDING', 'icon-open-order'],
  ['RUNNING', 'icon-open-order'],
  ['ACTIVE', 'icon-open-order'],
  ['EXECUTED', 'icon-completed-order'],
  ['COMPLETED', 'icon-completed-order'],
  ['PAUSED', 'icon-paused-order'],
  ['INPROCESS', 'icon-open-order'],
  ['XMITTED', 'icon-open-order'],
  ['PAYMENT AWAITED', 'icon-open-order'],
])

export const getOrderIconClass = (status: string) => iconClasses.get(status) ?? 'icon-cancelled-order'

/** The broker or the exchange has refused the order; its `error_reason` says why. */
export const isRejected = (status: string) =>
  ['Rejected', 'Order-Error'].includes(OrderStatusTextPipe(status)) ||
  status === c.C_S_ORDERSTATUS_GATEWAYREJECT_TEXT

/** The order is on its way or awaits approval. */
export const isUnderWay = (status: string) =>
  ['In-Process', 'Admin Pending'].includes(OrderStatusTextPipe(status))

const open = ['PENDING', 'PARTIALLYCOMPLETED']
const atOms = ['OMSXMITTED', 'OMS_XMITTED']
const afterMarket = ['AMOACCEPTED', 'AMO_ACCEPTED']
const setOf = (...statuses: string[]): ReadonlySet<string> => new Set(statuses)

/** The statuses in which each action is offered. Cover, bracket, good-till-date and SIP orders have further rules. */
export const statusSets = {
  modify: setOf(...open, ...afterMarket),
  cancel: setOf(...open, ...atOms, ...afterMarket),
  modifySpread: setOf(...open),
  cancelMultileg: setOf(...open, ...atOms),
  cancelInBulk: setOf(...open, ...atOms, ...afterMarket, 'ACTIVE', 'ADMINPENDING', 'ADMIN_PENDING'),
  reorder: setOf(
    ...open,
    ...atOms,
    ...['EXCHANGE', 'CLIENT', 'GATEWAY'].flatMap((by) => [`${by}XMITTED`, `${by}_XMITTED`, `${by} XMITTED`]),
    ...statusesByText['Admin Pending'],
    ...statusesByText.Rejected,
    'CANCELLED',
    'EXECUTED',
  ),
}
