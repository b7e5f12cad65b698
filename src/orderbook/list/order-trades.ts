import { markRaw } from 'vue'
import { isMultileg, Kind, legsOf, type Order, type OrderLeg, type Traded } from '@/account/order-rows'
import { Model } from '@/core/screen'
import { returnPrecisionForPrice } from '@/exchange/quantities-and-prices'
import { averageTradePrice, TransactionService, type TradeBookRow } from '@/services'

/** The gateway returns no more for one request. */
const MAX_TRADES = 100

const quantityOf = (trades: readonly TradeBookRow[]) =>
  trades.reduce((sum, { trade_quantity }) => sum + Number(trade_quantity), 0)

function tradedQuantityOf(order: Order) {
  if (isMultileg(order)) return legsOf(order).reduce((sum, leg) => sum + Number(leg.traded_quantity), 0)
  return order.kind === Kind.normal ? Number(order.traded_quantity) : 0
}

function tradedFields(
  trades: readonly TradeBookRow[],
  quantity: number | undefined,
  segment: number,
): Traded {
  // The latest trade may come before the order tells of it.
  const isComplete = quantityOf(trades) >= Number(quantity)
  const decimals = returnPrecisionForPrice(segment, 0)
  return { trades, average_trade_price: isComplete ? averageTradePrice(trades, decimals) : 0 }
}

/** Two legs of an order may have traded under one number. */
const keyOf = ({ order_id, trade_no, scrip_token, transaction_type }: TradeBookRow) =>
  [order_id, trade_no, scrip_token, transaction_type].join()

/** The first ones, and those of the others that are not among them. */
function joined(first: readonly TradeBookRow[], others: readonly TradeBookRow[]) {
  const keys = new Set(first.map(keyOf))
  return [...first, ...others.filter((trade) => !keys.has(keyOf(trade)))]
}

/** The trades of the listed orders. They outlast a reload, so that an average does not flicker. */
export class OrderTrades extends Model {
  private readonly byOrder = new Map<string, readonly TradeBookRow[]>()

  /** Fetches the trades that these orders lack. After a failure they stay unknown until the next load. */
  async load(orders: readonly Order[]) {
    const ids = orders.filter(this.lacksTrades).map(({ id }) => id)
    let read: readonly TradeBookRow[] = []
    let isOver = !ids.length
    for (let page = 1; !isOver; page++) {
      const reply = await TransactionService.getTradeBookFromOrderId('', ids, page).catch(() => undefined)
      const trades = Array.isArray(reply?.data) ? reply.data : []
      const before = read.length
      read = joined(read, trades)
      for (const id of ids) {
        const own = read.filter(({ order_id }) => String(order_id) === String(id))
        // With what was known already fewer pages are needed. A late reply may also know less.
        if (own.length) this.byOrder.set(id, markRaw(joined(own, this.byOrder.get(id) ?? [])))
      }
      // A gateway that repeats a page would be asked for ever.
      isOver = trades.length < MAX_TRADES || read.length === before || !orders.some(this.lacksTrades)
    }
  }

  /** Returns the order with its trades and average, or the order itself while it has none. */
  attachTo<O extends Order>(order: O): O {
    const trades = this.byOrder.get(order.id)
    if (!trades) return order
    if (order.kind === Kind.normal)
      return { ...order, ...tradedFields(trades, order.traded_quantity, order.mktSegId) }
    if (!isMultileg(order)) return order
    const legs = legsOf(order)
    const [leg_no_1, leg_no_2, leg_no_3] = legs.map((leg): OrderLeg => {
      const isOnlyOfSide = legs.every((one) => one === leg || one.transaction_type !== leg.transaction_type)
      // A trade need not name its contract. Then only its side can tell the leg.
      const own = trades.filter(
        ({ scrip_token, transaction_type }) =>
          transaction_type === leg.transaction_type &&
          (scrip_token ? String(scrip_token) === String(leg.scrip_token) : isOnlyOfSide),
      )
      return { ...leg, ...tradedFields(own, leg.traded_quantity, order.mktSegId) }
    })
    return { ...order, leg_no_1, leg_no_2, leg_no_3 }
  }

  /** Without its number nothing can be asked about an order, and its long id would spoil the request for all others. */
  private lacksTrades(order: Order) {
    const number = isMultileg(order) ? order.gateway_order_no : order.kind === Kind.normal && order.order_id
    return !!number && tradedQuantityOf(order) > quantityOf(this.byOrder.get(order.id) ?? [])
  }
}
