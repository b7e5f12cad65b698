import { clsConstants as c } from '@/core/constants'
import { knows } from '@/core/kinds'
import type { OrderDraft } from '@/exchange/orders/draft'
import { quantityText } from '@/exchange/orders/wording'
import { TransactionService as gateway, rowsFrom, type GTDOrderRow, type MultilegRowLeg } from '@/services'
import { completeGTD } from '../order-rows'
import type { Fact } from '../send'
import { findIn } from './find-in'

// A modification sends the quantity that shall stay open, and all other terms with it. Unless the order is read again,
// whatever has traded since the form was opened would be ordered a second time, and a limit that the client has changed
// on another device would be put back.

/** An order as the book has it now. */
export interface BookedOrder<Row = unknown> {
  open: number
  traded: number
  /** Missing when the book no longer lists the order: it has ended with its day. */
  row?: Row
}

function bookedOrder<Row extends Partial<Pick<GTDOrderRow, 'pending_quantity' | 'traded_quantity'>>>(
  row: Row | undefined,
): BookedOrder<Row> {
  if (!row || !knows(row, 'pending_quantity', 'traded_quantity'))
    throw new Error('The gateway does not tell the quantities of the order')
  return { open: Number(row.pending_quantity), traded: Number(row.traded_quantity), row }
}

const ended = { open: 0, traded: 0 }

/** `validity` is the one with which the order stands in the book. Rejects when it cannot be read. */
export async function readOrder(orderId: string, validity: string): Promise<BookedOrder<GTDOrderRow>> {
  const isWanted = (row: GTDOrderRow) => String(row.order_id) === String(orderId)
  const standing =
    validity === c.C_S_VALUE_GTD &&
    (await findIn((page, size) => rowsFrom(gateway.getGTDOrderBook(page, size, -1, 'true')), isWanted))
  if (standing) return bookedOrder(completeGTD(standing))
  const rows = await rowsFrom(gateway.getOrderBookfromOrderId(String(orderId)))
  return rows.length ? bookedOrder(rows.find(isWanted)) : ended
}

/** Of a spread order, whose two legs have the same quantities. Rejects when it cannot be read. */
export async function readSpread(gatewayNo: string): Promise<BookedOrder<MultilegRowLeg>> {
  // A row without its number may be the order.
  let areNumbered = true
  const order = await findIn(
    (page, size) => rowsFrom(gateway.getMultilegOrderBook(page, size, 'spread', -1, 'true')),
    ({ gateway_order_no }) => {
      areNumbered &&= !!gateway_order_no
      return gateway_order_no === gatewayNo
    },
  )
  return order || !areNumbered ? bookedOrder(order?.leg_no_1) : ended
}

export interface OpenOrder<Row = unknown> extends Fact {
  /** How the order is instead, once a recheck has found it changed. */
  changed?: BookedOrder<Row>
}

interface Notices<Row> {
  /** Of another open quantity. */
  quantity(open: number): string
  /** Of other terms, such as the limit; "" when they are as the form knows them. */
  terms(row: Row): string
}

/** An order still has the open quantity and the terms that the form knows. The notices tell the client of others. */
export function sameOrder<Row>(
  known: number,
  read: () => Promise<BookedOrder<Row>>,
  noticeOf: Notices<Row>,
): OpenOrder<Row> {
  const fact: OpenOrder<Row> = {
    async recheck() {
      const booked = await read()
      const { open, row } = booked
      const notice = open === known ? row && noticeOf.terms(row) : noticeOf.quantity(open)
      fact.changed = notice ? booked : undefined
      return notice ?? ''
    },
  }
  return fact
}

/** A quantity that the user has changed shrinks by what has traded; an unchanged one follows the book. */
export function adjustedQuantity(wanted: number, wasOpen: number, open: number) {
  return wanted === wasOpen ? open : Math.max(0, wanted - Math.max(0, wasOpen - open))
}

export const quantityNotice = (open: string, wasOpen: string) =>
  `This order has changed: its open quantity is now ${open}, not ${wasOpen}. The modification was not sent. Please check the quantity and confirm again.`

/** `changes`: "its limit is now 90.00, not 100.00" */
export const termsNotice = (changes: string) =>
  changes &&
  `This order has changed: ${changes}. The modification was not sent. Please check it and confirm again.`

export const closedNotice = 'This order is no longer open. The modification was not sent.'

export function changeNotice({ scrip, exits }: OrderDraft, wasOpen: number, open: number) {
  if (open) return quantityNotice(quantityText(scrip, open), quantityText(scrip, wasOpen))
  return exits
    ? 'This order has been executed or cancelled meanwhile. The modification was not sent. To change its exits, open it again from your orders.'
    : closedNotice
}
