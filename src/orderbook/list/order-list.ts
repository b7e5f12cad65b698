import { computed, markRaw } from 'vue'
import { Kind, type BracketLegName, type NormalOrder, type Order } from '@/account/order-rows'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { parentOf } from '@/orderactions/public/prepare-rows'
import type { OrderCounts } from '@/services'
import { paged, type Page, type Paged } from '@/ui/components'
import { loadCartsFor, withCartName } from './cart-names'
import { OrderTrades } from './order-trades'
import { readCachedPage, readPage, type OrderQuery } from './read-page'

interface Options {
  /** Filters and sorts the orders for display. */
  narrow(orders: readonly Order[]): readonly Order[]
  /** The ids of the orders that the user is looking at, which a reload must bring again. */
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
    this.pass++
    this.pageNo = 0
    return this.pages.reset()
  }

  /** Reads all that was loaded again. The old rows stay until the reply replaces them. */
  reload() {
    this.pass++
    return this.pages.refresh()
  }

  /** The same from its beginning. */
  restart() {
    this.pageNo = 0
    return this.reload()
  }

  private async read(page: number): Promise<Page<Order>> {
    if (g.User.isGuestUser) return { rows: [], isLast: true }
    const { pass, query } = this
    const rows: Order[] = []
    let pageNo = page === 1 ? 0 : this.pageNo
    let old = pageNo < this.pageNo ? this.pages.rows.map(({ id }) => id) : []
    /** New orders push back what the user is looking at: then it was listed behind the last row that has come. */
    const isPushedBack = () => {
      const last = old.indexOf(rows.at(-1)?.id ?? '')
      old = last < 0 ? [] : old.slice(last + 1)
      return this.options.inUse().some((id) => old.includes(id))
    }
    let reply
    do {
      reply = await readPage(query, ++pageNo)
      if (pass !== this.pass) return reply
      rows.push(...reply.rows)
    } while (!reply.isLast && (pageNo < this.pageNo || isPushedBack()))

    this.counts = reply.counts
    this.pageNo = pageNo
    void this.trades.load(rows)
    void loadCartsFor(rows)
    return { rows, isLast: reply.isLast }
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
