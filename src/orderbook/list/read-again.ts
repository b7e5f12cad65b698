import { Kind, type Order } from '@/account/order-rows'
import { parentOf } from '@/orderactions/public/prepare-rows'
import type { OrderPage } from './read-page'

/** So many pages in vain end the search for an order: a gateway that repeats its pages would be asked for ever. */
const MOST_MISSES = 5

/** A row of the list, and the page on which it came last. */
export interface PlacedOrder {
  order: Order
  page: number
  /** The last reload has left it as it was. */
  isOutdated?: boolean
}

/**
 * Reads page 1, which has the new orders, and the pages of the orders in use. The rows between them stay as they were,
 * so that it costs the same however far the list has been read; those behind them are dropped.
 */
export async function readAgain(
  known: Iterable<PlacedOrder>,
  inUse: readonly string[],
  ask: (page: number) => Promise<OrderPage>,
) {
  // The legs of a bracket order are rows of their own.
  const isInUse = (order: Order) =>
    inUse.includes(order.id) || (order.kind === Kind.normal && inUse.includes(parentOf(order)))
  let rows = Array.from(known, (row): PlacedOrder => ({ ...row, isOutdated: true }))
  // At once, because a fill between two requests can move an order to a page that has come already.
  const pages = [...new Set([1, ...rows.filter(({ order }) => isInUse(order)).map(({ page }) => page)])]
  const early = await Promise.all(pages.map(ask))
  const replies = new Map<number, OrderPage>()
  let areAllNew = true
  for (let page = 1, misses = 0; page && misses < MOST_MISSES;) {
    const reply = early[pages.indexOf(page)] ?? (await ask(page))
    replies.set(page, reply)
    misses = reply.rows.some(isInUse) ? 0 : misses + 1

    // The known orders of a page show its place. One without any has only new orders, or is behind all that is known.
    const ids = new Set(reply.rows.map(({ id }) => id))
    const isHere = rows.map(({ order }) => ids.has(order.id))
    const last = isHere.lastIndexOf(true)
    areAllNew &&= last < 0
    const first = last < 0 && !areAllNew ? rows.length : isHere.indexOf(true)
    const pageNow = (before: number, place: number) => {
      if (place < first) return Math.min(before, page - 1)
      if (place <= last) return page
      return reply.isLast ? 0 : Math.max(areAllNew ? before + 1 : before, page + 1)
    }
    // An old row whose page has come without it has left the list.
    rows = rows
      .map((row, place) => (row.isOutdated ? { ...row, page: pageNow(row.page, place) } : row))
      .filter((row) => !row.isOutdated || (row.page && !replies.has(row.page)))
      .concat(reply.rows.map((order) => ({ order, page })))
      .sort((a, b) => a.page - b.page)

    const missing = rows.find(({ order, isOutdated }) => isOutdated && isInUse(order))
    page = !missing ? 0 : areAllNew ? page + 1 : missing.page
  }
  rows = rows.slice(0, rows.findLastIndex(({ isOutdated }) => !isOutdated) + 1)
  const pageNo = rows.at(-1)?.page ?? 1
  return { rows, pageNo, reply: replies.get(pageNo)! }
}
