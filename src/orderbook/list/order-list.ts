import { computed, markRaw } from 'vue'
import { Kind, type BracketLegName, type NormalOrder, type Order } from '@/account/order-rows'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { parentOf } from '@/orderactions/public/prepare-rows'
import type { OrderCounts } from '@/services'
import { paged, type Page, type Paged } from '@/ui/components'
import { loadCartsFor, withCartName } from './cart-names'
import { OrderTrades } from './order-trades'
import { readCachedPage, readPages, type OrderQuery } from './read-page'

/** So many pages further a reload looks for what the user is looking at. A gateway may repeat its pages for ever. */
const MOST_PUSHED = 5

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
  /** The latest load from the first page, to tell late replies, and how many pages it reads again. */
  private pass = { again: 0 }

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
    this.pass = { again: 0 }
    this.pageNo = 0
    return this.pages.reset()
  }

  /** Reads all that was loaded again. The old rows stay until the reply replaces them. */
  async reload() {
    // Scrolling and a search go first, for 5 s: while orders fill all the time, their next page would never come.
    for (let tries = 0; this.pages.isLoading && tries < 50; tries++)
      await new Promise((resolve) => setTimeout(resolve, 100))
    this.pass = { again: this.pageNo }
    await this.pages.refresh()
  }

  /** The same from its beginning. */
  restart() {
    this.pass = { again: 0 }
    return this.pages.refresh()
  }

  private async read(page: number): Promise<Page<Order>> {
    if (g.User.isGuestUser) return { rows: [], isLast: true }
    const { pass, query } = this
    const again = page === 1 ? pass.again : 0
    const rows: Order[] = []
    let pageNo = page === 1 ? 0 : this.pageNo
    const old = again ? this.pages.rows : []
    /** New orders push back what the user is looking at: then it was listed behind the last row that has come. */
    const isPushedBack = () => {
      const placeOf = (one?: Order) => old.findIndex(({ id }) => id === one?.id)
      const last = placeOf(rows.at(-1))
      // Rows from behind all that was loaded follow the old ones. Without any old one they are all new.
      if (last < 0 && rows.some((row) => placeOf(row) >= 0)) return false
      const inUse = this.options.inUse()
      // The legs of a bracket order are rows of their own.
      return old
        .slice(last + 1)
        .some((row) => inUse.includes(row.id) || (row.kind === Kind.normal && inUse.includes(parentOf(row))))
    }
    let reply
    do {
      reply = await readPages(query, pageNo, again)
      if (pass !== this.pass) return reply
      pageNo = reply.pageNo
      rows.push(...reply.rows)
    } while (!reply.isLast && (pageNo < again || (pageNo < again + MOST_PUSHED && isPushedBack())))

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
