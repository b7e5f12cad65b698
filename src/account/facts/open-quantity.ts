import { clsConstants as c } from '@/core/constants'
import { knows } from '@/core/kinds'
import type { OrderDraft } from '@/exchange/orders/draft'
import { quantityText } from '@/exchange/orders/wording'
import { rowsFrom, TransactionService as gateway, type GTDOrderRow } from '@/services'
import type { Fact } from '../send'
import { findIn } from './find-in'

// A modification sends the quantity that shall stay open. Whatever has traded since the form was opened would therefore
// be ordered a second time, unless the order is read again.

/** The quantities of an order as the book has them now. */
export interface BookedQuantities {
  open: number
  traded: number
}

function quantitiesOf(row: Partial<Pick<GTDOrderRow, 'pending_quantity' | 'traded_quantity'>> | undefined) {
  if (!row || !knows(row, 'pending_quantity', 'traded_quantity'))
    throw new Error('The gateway does not tell the quantities of the order')
  return { open: row.pending_quantity, traded: row.traded_quantity } as BookedQuantities
}

/** The book no longer lists the order: it has ended with its day. */
const ended: BookedQuantities = { open: 0, traded: 0 }

/** `validity` is the one with which the order stands in the book. Rejects when it cannot be read. */
export async function readOrder(orderId: string, validity: string) {
  const isWanted = (row: GTDOrderRow) => String(row.order_id) === String(orderId)
  const standing =
    validity === c.C_S_VALUE_GTD &&
    (await findIn((page, size) => rowsFrom(gateway.getGTDOrderBook(page, size, -1, 'true')), isWanted))
  if (standing) return quantitiesOf(standing)
  const rows = await rowsFrom(gateway.getOrderBookfromOrderId(String(orderId)))
  return rows.length ? quantitiesOf(rows.find(isWanted)) : ended
}

/** Of a spread order, whose two legs have the same quantities. Rejects when it cannot be read. */
export async function readSpread(gatewayNo: string) {
  // A row without its number may be the order.
  let areNumbered = true
  const order = await findIn(
    (page, size) => rowsFrom(gateway.getMultilegOrderBook(page, size, 'spread', -1, 'true')),
    ({ gateway_order_no }) => {
      areNumbered &&= !!gateway_order_no
      return gateway_order_no === gatewayNo
    },
  )
  return order || !areNumbered ? quantitiesOf(order?.leg_no_1) : ended
}

export interface OpenQuantity extends Fact {
  /** What the order has instead, once a recheck has found another quantity. */
  changed?: BookedQuantities
}

/** An order still has the open quantity that the form knows. `noticeOf` tells the client of another one. */
export function openQuantity(
  known: number,
  read: () => Promise<BookedQuantities>,
  noticeOf: (open: number) => string,
): OpenQuantity {
  const fact: OpenQuantity = {
    async recheck() {
      const booked = await read()
      fact.changed = booked.open === known ? undefined : booked
      return fact.changed ? noticeOf(booked.open) : ''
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

export const closedNotice = 'This order is no longer open. The modification was not sent.'

export function changeNotice({ scrip, exits }: OrderDraft, wasOpen: number, open: number) {
  if (open) return quantityNotice(quantityText(scrip, open), quantityText(scrip, wasOpen))
  return exits
    ? 'This order has been executed or cancelled meanwhile. The modification was not sent. To change its exits, open it again from your orders.'
    : closedNotice
}
