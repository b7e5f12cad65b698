import {
  isKnownFor,
  isMultileg,
  isNamedSip,
  isStanding,
  isWholeSip,
  Kind,
  type GTDOrder,
  type MultilegOrder,
  type NormalOrder,
  type Order,
  type SipOrder,
} from '@/account/order-rows'
import { clsConstants as c } from '@/core/constants'
import { knows } from '@/core/kinds'
import { OrderStatusTextPipe, statusSets } from '../public/order-status'

export type ActionName = 'modify' | 'reorder' | 'cancel' | 'exit' | 'convert' | 'pause' | 'stop'

export interface OrderButton {
  action: ActionName
  text: string
}

/** Each button with the condition under which it is shown. */
type Rows = [action: ActionName, text: string, isShown: unknown][][]

function normalRows(order: NormalOrder): Rows {
  const { status, product_type, bracket_details: bracket } = order
  const mayReorder = statusSets.reorder.has(status)
  if (product_type === c.C_S_PRODUCTTYPE_MP_TEXT)
    return [
      [
        ['modify', 'Modify', order.cover_modify],
        ['exit', 'Exit Order', order.cover_exit],
      ],
      [['reorder', 'Re-Order', order.cover_reorder && mayReorder]],
    ]
  if (product_type !== c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT)
    return [
      [
        ['modify', 'Modify', statusSets.modify.has(status)],
        ['cancel', 'Cancel', statusSets.cancel.has(status)],
      ],
      [['reorder', 'Re-Order', mayReorder]],
    ]

  const isRunning = bracket.bo_order_status === 'PENDING' && !bracket.parent_order_id && !order['Exit Leg']
  const hasPosition =
    status === 'EXECUTED'
      ? !['COMPLETED', 'CONVERTED'].includes(bracket.bo_order_status)
      : status === 'PARTIALLYCOMPLETED' && bracket.leg_indicator === 'Main Leg'
  return [
    [['reorder', 'Re-Order', mayReorder]],
    [
      ['modify', 'Modify order', isRunning],
      ['exit', 'Exit Order', isRunning],
      ['convert', 'Convert Position', hasPosition],
    ],
  ]
}

const gtdRows = (order: GTDOrder): Rows => [
  [
    ['modify', 'Modify order', isStanding(order)],
    ['cancel', 'Cancel Order', isStanding(order)],
  ],
  [['reorder', 'Re-Order', isStanding(order) || OrderStatusTextPipe(order.status) === 'Completed']],
]

const multilegRows = ({ status, kind }: MultilegOrder): Rows => [
  [
    ['modify', 'Modify', kind === Kind.spread && statusSets.modifySpread.has(status)],
    ['cancel', 'Cancel', statusSets.cancelMultileg.has(status)],
  ],
  [['reorder', 'Re-Order', statusSets.reorder.has(status)]],
]

/** By the raw status: a SIP that is shown as "Active" may be pending or running. */
const sipRows = ({ status }: SipOrder): Rows => [
  [
    ['modify', 'Modify order', status === 'PENDING'],
    ['cancel', 'Cancel Order', status === 'PENDING'],
    ['stop', 'Stop Order', status === 'RUNNING' || status === 'STOPPED'],
    ['reorder', ' Re-Order', status === 'DEACTIVATED'],
    ['pause', 'Pause Order', status === 'RUNNING'],
    ['pause', 'Resume Order', status === 'STOPPED'],
  ],
]

/** A request must not send what the gateway has not told of the order. */
function isPossible(action: ActionName, order: Order) {
  if (order.kind === Kind.sip)
    return action === 'modify' || action === 'reorder' ? isWholeSip(order) : isNamedSip(order)
  if (isMultileg(order)) {
    // Only a repeated multileg order depends on the number of its legs. The list of spreads need not tell it.
    const needsIndicator = action === 'reorder' && order.kind === Kind.multileg
    return (
      knows(order, 'gateway_order_no', 'ordertime', 'exchange') &&
      (!needsIndicator || knows(order, 'leg_indicator'))
    )
  }
  return action !== 'pause' && action !== 'stop' && isKnownFor(action, order)
}

function rowsOf(order: Order) {
  if (order.kind === Kind.normal) return normalRows(order)
  if (order.kind === Kind.gtd) return gtdRows(order)
  return order.kind === Kind.sip ? sipRows(order) : multilegRows(order)
}

/** The buttons of an order's sheet, row by row. */
export const buttonsOf = (order: Order): OrderButton[][] =>
  rowsOf(order)
    .map((row) =>
      row
        .filter(([action, , isShown]) => isShown && isPossible(action, order))
        .map(([action, text]) => ({ action, text })),
    )
    .filter((row) => row.length)

export const offers = (order: Order, wanted: ActionName) =>
  buttonsOf(order).some((row) => row.some(({ action }) => action === wanted))
