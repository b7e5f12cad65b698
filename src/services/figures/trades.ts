import type { TradeBookRow } from '../records'

/** At what price an order was filled, all its trades taken together; 0 without any, and when one lacks a figure. */
export function averageTradePrice(
  trades: readonly Pick<TradeBookRow, 'trade_price' | 'trade_quantity'>[],
  decimals = 2,
) {
  let [value, quantity] = [0, 0]
  for (const { trade_price, trade_quantity } of trades) {
    value += Number(trade_price) * Number(trade_quantity)
    quantity += Number(trade_quantity)
  }
  return quantity && !Number.isNaN(value) ? (value / quantity).toFixed(decimals) : 0
}
