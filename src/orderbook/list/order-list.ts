import { computed, markRaw } from 'vue'
import { Kind, type BracketLegName, type NormalOrder, type Order } from '@/account/order-rows'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { parentOf } from '@/orderactions/public/prepare-rows'
import type { OrderCounts } from '@/services'
import { paged, type Page, type Paged } from '@/ui/components'
import { loadCartsFor, withCartName } from './cart-names'
import { OrderTrades } from './order-trades'
import { readAgain } from './read-again'
import { readCachedPage, readPage, type OrderPage, type OrderQuery } from './read-page'

interface Options {
  /** Filters and sorts the orders for display. */
  narrow(orders: readonly Order[]): readonly Order[]
  /** The ids of the orders that the user is looking at, which a reload brings up to date. */
  inUse(): readonly string[]
}

type Legs = Partial<Record<BracketLegName, NormalOrder>>

/** The exit of a bracket order that this leg is. One that does not say so is listed as an order of its own. */
const exitNameOf = (row: Order) => {
  if (row.kind !== Kind.normal || !parentOf(row)) return undefined
  const { leg_indicator } = row.bracket_details
  return leg_indicator === 'Main Leg' ? undefined : leg_indicator
}

/** The orders of one kind and mode, as far as they are loaded. */
export class OrderList extends Model {
  query: OrderQuery = { kind: Kind.normal, mode: 'all' }
  /** The gateway's counts for the kind on show. */
  counts?: OrderCounts
  /** The last page that has arrived. */
  pageNo = 0
  /** The ids of the rows that the last reload has left as they were. */
  outdated: ReadonlySet<string> = markRaw(new Set())
  readonly pages: Paged<Order>
  private readonly trades = new OrderTrades()
  private readonly joined = markRaw({ orders: computed(() => this.join(this.pages.rows)) })
  /** Counts the loads from the first page, to tell late replies. */
  private pass = 0
  /** The page on which each row came last. */
  private pageOf: ReadonlyMap<string, number> = markRaw(new Map())

  constructor(private readonly options: Options) {
    super()
    this.pages = paged<Order>({
      id: ({ id }) => id,
      read: this.read,
      cached: () => readCachedPage(this.query),
      show: () => options.narrow(this.orders),
    })
  }

  /** All loaded orders, unfiltered, with their bracket legs, trades and cart names. */
  get orders() {
    return this.joined.orders.value
  }

  /** Changes to another list. The old rows go at once. */
  open(query: OrderQuery) {
    if (query.kind !== this.query.kind) this.counts = undefined
    this.query = query
    this.outdated = markRaw(new Set())
    this.pass++
    return this.pages.reset()
  }

  /** Reads the same list again. The old rows stay until the reply replaces them. */
  reload() {
    this.pass++
    return this.pages.refresh()
  }

  /** The same from its beginning: no row stays as it was. */
  restart() {
    this.pageOf = markRaw(new Map())
    return this.reload()
  }

  private async read(page: number): Promise<Page<Order>> {
    if (g.User.isGuestUser) return { rows: [], isLast: true }
    const { pass, query, pages } = this
    const ask = async (pageNo: number) => {
      const reply = await readPage(query, pageNo)
      return pass === this.pass ? reply : undefined
    }
    if (page > 1) {
      const reply = await ask(this.pageNo + 1)
      if (!reply) return { rows: [], isLast: true }
      this.pageNo++
      this.take([[this.pageNo, reply]])
      return reply
    }

    const known = pages.isLoaded ? pages.rows : []
    const again = await readAgain({ rows: known, pageOf: this.pageOf }, this.options.inUse(), ask)
    if (!again) return { rows: [], isLast: true }
    const { rows, renewed, replies } = again
    this.pageNo = Math.max(...replies.keys())
    this.take(replies)
    this.outdated = markRaw(new Set(rows.map(({ id }) => id).filter((id) => !renewed.has(id))))
    return { rows, isLast: replies.get(this.pageNo)!.isLast }
  }

  /** Notes what has come on these pages, and reads what belongs to it. */
  private take(replies: Iterable<[pageNo: number, reply: OrderPage]>) {
    const rows: Order[] = []
    const pageOf = new Map(this.pageOf)
    for (const [pageNo, reply] of replies) {
      this.counts = reply.counts
      rows.push(...reply.rows)
      for (const { id } of reply.rows) pageOf.set(id, pageNo)
    }
    this.pageOf = markRaw(pageOf)
    void this.trades.load(rows)
    void loadCartsFor(rows)
  }

  /** The latest rows come first, so a leg may arrive a page before its bracket order. */
  private join(rows: readonly Order[]): readonly Order[] {
    const legs = new Map<string, Legs>()
    for (const leg of rows) {
      const name = exitNameOf(leg)
      if (!name || leg.kind !== Kind.normal) continue
      const own = { [name]: this.trades.attachTo(leg) }
      legs.set(parentOf(leg), { ...own, ...legs.get(parentOf(leg)) })
    }
    return rows.flatMap((row) => {
      if (exitNameOf(row)) return []
      const order = withCartName(this.trades.attachTo(row))
      return markRaw(legs.has(row.id) ? { ...order, ...legs.get(row.id) } : order)
    })
  }
}
