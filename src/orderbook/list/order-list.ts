import { computed, markRaw } from 'vue'
import { Kind, type BracketLegName, type NormalOrder, type Order } from '@/account/order-rows'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { parentOf } from '@/orderactions/public/prepare-rows'
import type { OrderCounts } from '@/services'
import { paged, type Page, type Paged } from '@/ui/components'
import { loadCartsFor, withCartName } from './cart-names'
import { OrderTrades } from './order-trades'
import { readAgain, type PlacedOrder } from './read-again'
import { readCachedPage, readPage, type OrderQuery } from './read-page'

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
  readonly pages: Paged<Order>
  private readonly trades = new OrderTrades()
  private readonly joined = markRaw({ orders: computed(() => this.join(this.pages.rows)) })
  /** Counts the loads from the first page, to tell late replies. */
  private pass = 0
  /** The loaded rows by their ids. */
  private placed: ReadonlyMap<string, PlacedOrder> = markRaw(new Map())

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
    this.placed = markRaw(new Map())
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
    this.placed = markRaw(new Map())
    return this.reload()
  }

  /** Whether the last reload has left this order as it was. */
  isOutdated(id: string) {
    return !!this.placed.get(id)?.isOutdated
  }

  private async read(page: number): Promise<Page<Order>> {
    if (g.User.isGuestUser) return { rows: [], isLast: true }
    const { pass, query } = this
    const known = page === 1 ? [] : this.placed
    const { rows, pageNo, reply } = await (page === 1
      ? readAgain(this.placed.values(), this.options.inUse(), (pageNo) => readPage(query, pageNo))
      : this.readNext())
    if (pass !== this.pass) return { rows: [], isLast: true }

    this.counts = reply.counts
    this.pageNo = pageNo
    this.placed = markRaw(new Map([...known, ...rows.map((row) => [row.order.id, row] as const)]))
    const fresh = rows.flatMap(({ order, isOutdated }) => (isOutdated ? [] : order))
    void this.trades.load(fresh)
    void loadCartsFor(fresh)
    return { rows: rows.map(({ order }) => order), isLast: reply.isLast }
  }

  private async readNext() {
    const pageNo = this.pageNo + 1
    const reply = await readPage(this.query, pageNo)
    return { rows: reply.rows.map((order): PlacedOrder => ({ order, page: pageNo })), pageNo, reply }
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
