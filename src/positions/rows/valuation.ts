import { isWhole, type Position, type WholePosition } from '@/account/position'
import { knows } from '@/core/kinds'
import { clsTradingMethod } from '@/market'
import { toNumber, type Numeric } from '@/market/figures/numbers'

/** What a position is worth at one price. Amounts are rupees, and all figures have two decimals. */
export interface Valuation {
  /** The price times the net quantity, without the size of the contract. */
  CMV: number
  /** Today's profit or loss. */
  mtm: number
  /** Missing without the price at which the position was opened. */
  permtm?: number
  /** The profit or loss of a carried future or option since it was opened; 0 for all others, missing when it is unknown. */
  actual_mtm?: number
  actualpermtm?: number
  /** The two parts of a Today's row's profit or loss; 0 for an Overall row. */
  realizedGL: number
  unrealizedGL: number
}

/** A gateway amount as a number; a missing one is 0. */
export const amountOf = (value: Numeric | undefined) => toNumber(value) || 0

/** Two decimals, and never -0. */
const rounded = (value: number) => Number(value.toFixed(2)) || 0

/** A side without a carried value was traded today alone, and counts at today's. */
export const openedFor = (carried?: Numeric, today?: Numeric) =>
  carried === undefined ? undefined : toNumber(carried) || today

export const percentOf = (part: number, whole: number) => (whole ? rounded((part / whole) * 100) : 0)

const hasCarriedValue = (row: Position) => amountOf(row.cf_buy_value) > 0 || amountOf(row.cf_sell_value) > 0
export const isCarried = (row: Position) => hasCarriedValue(row) || amountOf(row.cf_net_price) > 0
const isOverallContract = (row: Position) =>
  row.daily_or_expiry === 'EXPIRY' && /^(FUT|OPT)/.test(row.instrument)

export const showsActual = (row: Position) => isOverallContract(row) && isCarried(row)

/** What was paid or received to open the position, on which a percentage is based: today's, or the actual amount. */
export const costOf = (row: WholePosition) => amountOf(row.net_quantity < 0 ? row.sell_value : row.buy_value)
export const actualCostOf = (row: WholePosition) =>
  isOverallContract(row) ? amountOf(row.net_quantity < 0 ? row.cf_sell_value : row.cf_buy_value) : 0

/** Returns nothing without a price, or without the figures on which the value rests. */
export function valuePosition(row: Position, ltp: string): Valuation | undefined {
  const price = amountOf(ltp)
  if (!price || !isWhole(row)) return undefined
  const isActualKnown =
    row.daily_or_expiry === 'DAILY' || knows(row, 'instrument', 'cf_buy_value', 'cf_sell_value')
  const hasActual = isOverallContract(row) && hasCarriedValue(row)
  const bought = openedFor(row.cf_buy_value, row.buy_value)
  const sold = openedFor(row.cf_sell_value, row.sell_value)
  const actual_mtm = hasActual ? profitOf(row, price, bought, sold) : 0
  const [realizedGL, unrealizedGL] = row.daily_or_expiry === 'DAILY' ? splitProfit(row, price) : [0, 0]
  return {
    CMV: rounded(price * row.net_quantity),
    mtm: profitOf(row, price, row.buy_value, row.sell_value),
    permtm: row.net_price === undefined ? undefined : (moveOf(row, price, row.net_price) ?? 0),
    actual_mtm: isActualKnown ? actual_mtm : undefined,
    actualpermtm: !isActualKnown
      ? undefined
      : hasActual
        ? (moveOf(row, price, row.cf_net_price) ?? percentOf(actual_mtm, actualCostOf(row)))
        : 0,
    realizedGL,
    unrealizedGL,
  }
}

const profitOf = (row: WholePosition, price: number, bought?: Numeric, sold?: Numeric) =>
  clsTradingMethod.CalculateMTM(
    amountOf(sold),
    row.net_quantity,
    price,
    row.market_lot,
    row.gen_num,
    row.gen_den,
    row.price_num,
    row.price_den,
    amountOf(bought),
    row.trading.mappedSegment,
    row.reference_rate,
  ) || 0

/** How far the price has moved in favour of an open position, in per cent; nothing when there is no such move. */
function moveOf({ net_quantity }: WholePosition, price: number, openedAt?: Numeric) {
  const from = amountOf(openedAt)
  if (!net_quantity || !from || price === from) return undefined
  return percentOf((price - from) * Math.sign(net_quantity), from)
}

/**
 * What was both bought and sold is realised; the rest is valued at the price. It is worked out from the values, like
 * the whole profit, because the average prices are rounded and a large quantity would multiply the difference.
 */
function splitProfit(row: WholePosition, price: number): [realised: number, unrealised: number] {
  const factor = clsTradingMethod.contractValueFactor(row, row.trading.mappedSegment)
  const bought = Math.abs(amountOf(row.buy_quantity))
  const sold = Math.abs(amountOf(row.sell_quantity))
  const boughtAt = (bought && amountOf(row.buy_value) / bought) || amountOf(row.avg_buy_price) * factor
  const soldAt = (sold && amountOf(row.sell_value) / sold) || amountOf(row.avg_sell_price) * factor
  const openedAt = row.net_quantity > 0 ? boughtAt : soldAt
  return [
    rounded((soldAt - boughtAt) * Math.min(bought, sold)),
    rounded((price * factor - openedAt) * row.net_quantity),
  ]
}
