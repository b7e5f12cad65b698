import { Kind, type Order } from '@/account/order-rows'
import { parentOf } from '@/orderactions/public/prepare-rows'
import type { OrderPage } from './read-page'

/** An order is looked for on no more pages than these, or a gateway that repeats its pages would be asked for ever. */
const MOST_PAGES = 5

/** An order list as far as it is known. */
export interface KnownOrders {
  rows: readonly Order[]
  /** The page on which each row came last. */
  pageOf: ReadonlyMap<string, number>
}

/**
 * Reads page 1, which has the new orders, and the pages of the orders in use. The rows between them stay as they were,
 * so that it costs the same however far the list has been read; those behind them are dropped. Returns nothing when
 * `ask` did, because nobody waits for the list any more.
 */
export async function readAgain(
  known: KnownOrders,
  inUse: readonly string[],
  ask: (page: number) => Promise<OrderPage | undefined>,
) {
  let { rows } = known
  const replies = new Map<number, OrderPage>()
  const renewed = new Set<string>()
  const placeOf = (id?: string) => rows.findIndex((row) => row.id === id)

  /** Where a page belongs: at the old copies of its rows, beside the next page, or behind all that is known. */
  function startOf(page: number, ids: ReadonlySet<string>) {
    if (page === 1) return 0
    const known = rows.findIndex(({ id }) => ids.has(id))
    const [before, after] = [replies.get(page - 1)?.rows.at(-1), replies.get(page + 1)?.rows[0]]
    if (known >= 0) return known
    if (before) return placeOf(before.id) + 1
    return after ? placeOf(after.id) : rows.length
  }

  async function renew(page: number) {
    const reply = await ask(page)
    if (!reply) return undefined
    const ids = new Set(reply.rows.map(({ id }) => id))
    const at = startOf(page, ids)
    // The old rows before its last known one have come with it, or have left the list.
    const end = Math.max(at, placeOf(reply.rows.findLast(({ id }) => placeOf(id) >= 0)?.id) + 1)
    rows = [...rows.slice(0, at), ...reply.rows, ...rows.slice(end).filter(({ id }) => !ids.has(id))]
    ids.forEach((id) => renewed.add(id))
    replies.set(page, reply)
    return reply
  }

  if (!(await renew(1))) return undefined

  // The legs of a bracket order are rows of their own.
  const wanted = new Set(inUse)
  const isWanted = (row: Order) =>
    wanted.has(row.id) || (row.kind === Kind.normal && wanted.has(parentOf(row)))
  for (const { id } of known.rows.filter(isWanted)) {
    // New orders push it to a later page, and those that leave the list let it move up.
    const passed = new Set<number>()
    let page = known.pageOf.get(id) ?? 0
    while (page && !renewed.has(id) && placeOf(id) >= 0 && !passed.has(page) && passed.size < MOST_PAGES) {
      passed.add(page)
      const reply = replies.get(page) ?? (await renew(page))
      if (!reply) return undefined
      page += reply.isLast || placeOf(id) < placeOf(reply.rows[0]?.id) ? -1 : 1
    }
    // On none of the pages where it could be: it has left.
    if (!renewed.has(id) && passed.size < MOST_PAGES) rows = rows.filter((row) => row.id !== id)
  }
  const end = rows.findLastIndex(({ id }) => renewed.has(id)) + 1
  return { rows: rows.slice(0, end), renewed, replies }
}
