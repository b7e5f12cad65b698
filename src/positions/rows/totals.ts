import { isWhole, type Position } from '@/account/position'
import { toNumber, type Numeric } from '@/market/figures/numbers'
import { actualCostOf, costOf, openedFor, percentOf, type Valuation } from './valuation'

// Sums are made of whole paise, so that they equal the figures of the rows however many there are.
const paise = (rupees: number) => Math.round(rupees * 100)

export interface Profit {
  mtm: number
  permtm: number
  actual_mtm: number
  actualpermtm: number
  realizedGL: number
  unrealizedGL: number
  /** Realised and unrealised together. */
  totalGL: number
  /** The number of rows that are left out because their price or other figures are unknown. */
  unpriced: number
}

/** Adds up the rows that have a value. Returns nothing while there are rows and none has one. */
export function sumProfit(
  rows: readonly Position[],
  valuationOf: (row: Position) => Valuation | undefined,
): Profit | undefined {
  let [priced, mtm, actual, realised, unrealised, cost, actualCost] = [0, 0, 0, 0, 0, 0, 0]
  for (const row of rows) {
    const value = valuationOf(row)
    if (!value || !isWhole(row)) continue
    priced++
    mtm += paise(value.mtm)
    actual += paise(value.actual_mtm ?? NaN)
    realised += paise(value.realizedGL)
    unrealised += paise(value.unrealizedGL)
    cost += costOf(row)
    actualCost += actualCostOf(row)
  }
  if (rows.length && !priced) return undefined
  return {
    mtm: mtm / 100,
    permtm: percentOf(mtm / 100, cost),
    actual_mtm: actual / 100,
    actualpermtm: percentOf(actual / 100, actualCost),
    realizedGL: realised / 100,
    unrealizedGL: unrealised / 100,
    totalGL: (realised + unrealised) / 100,
    unpriced: rows.length - priced,
  }
}

/** A sum is NaN, which reads "–", when one of its parts is unknown. */
export interface TradedValues {
  buy: number
  sell: number
  net: number
}

/** A row that does not say to which view it belongs may be a part of another one. */
const sumOf = (rows: readonly Position[], amount: (row: Position) => Numeric | undefined) =>
  rows.reduce((sum, row) => sum + paise(row.daily_or_expiry ? toNumber(amount(row)) : NaN), 0)

export const sumValues = (rows: readonly Position[]): TradedValues => ({
  buy: sumOf(rows, (row) => row.buy_value) / 100,
  sell: sumOf(rows, (row) => row.sell_value) / 100,
  net: sumOf(rows, (row) => row.net_value) / 100,
})

/** Counts carried positions at the prices at which they were opened. The net value is what was sold less what was bought. */
export function sumCarriedValues(rows: readonly Position[]): TradedValues {
  const buy = sumOf(rows, (row) => openedFor(row.cf_buy_value, row.buy_value))
  const sell = sumOf(rows, (row) => openedFor(row.cf_sell_value, row.sell_value))
  return { buy: buy / 100, sell: sell / 100, net: (sell - buy) / 100 }
}
