import { clsConstants as c } from '@/core/constants'
import { knows } from '@/core/kinds'
import { settings } from '@/core/settings'
import type { OrderDraft } from '@/exchange/orders/draft'
import { quantityText } from '@/exchange/orders/wording'
import { TransactionService as gateway, type ApiResponse, type GTDOrderRow } from '@/services'

// A modification sends the quantity that shall stay open. Whatever has traded since the ticket was opened would
// therefore be ordered a second time, unless the order is read again.

/** The quantities of an order as the book has them now. */
export interface BookedQuantities {
  open: number
  traded: number
}

function rowsOf<Row>({ status, data }: ApiResponse<Row[], unknown>) {
  if (status !== 'success') throw new Error('The gateway refused the order list.')
  return data || []
}

/** Good-till-date orders have a list of their own, which cannot be asked for one order. */
async function findRow(orderId: string, isGTD: boolean): Promise<GTDOrderRow | undefined> {
  const isWanted = (row: GTDOrderRow) => String(row.order_id) === orderId
  const size = settings.ordersPerPage
  for (let page = 1; isGTD; page++) {
    const rows = rowsOf(await gateway.getGTDOrderBook(page, size, -1, 'true'))
    if (rows.some(isWanted)) return rows.find(isWanted)
    if (rows.length < size) break
  }
  return rowsOf(await gateway.getOrderBookfromOrderId(orderId)).find(isWanted)
}

/** `validity` is the one with which the order stands in the book. Returns undefined when it cannot be read. */
export async function readQuantities(
  orderId: string,
  validity: string,
): Promise<BookedQuantities | undefined> {
  const row = await findRow(String(orderId), validity === c.C_S_VALUE_GTD).catch(() => undefined)
  if (!row || !knows(row, 'pending_quantity', 'traded_quantity')) return undefined
  return { open: row.pending_quantity, traded: row.traded_quantity }
}

/** A quantity that the user has changed shrinks by what has traded; an unchanged one follows the book. */
export function adjustedQuantity(wanted: number, wasOpen: number, open: number) {
  return wanted === wasOpen ? open : Math.max(0, wanted - Math.max(0, wasOpen - open))
}

export function changeNotice({ scrip, exits }: OrderDraft, wasOpen: number, open: number) {
  if (open)
    return `This order has changed: its open quantity is now ${quantityText(scrip, open)}, not ${quantityText(scrip, wasOpen)}. The modification was not sent. Please check the quantity and confirm again.`
  return exits
    ? 'This order has been executed or cancelled meanwhile. The modification was not sent. To change its exits, open it again from your orders.'
    : 'This order is no longer open. The modification was not sent.'
}
