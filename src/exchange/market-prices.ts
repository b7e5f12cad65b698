import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'

type Amount = number | string | null | undefined

/** Prices come as numbers or as texts, from an empty depth as "-": that and all else that is no number counts as 0. */
const toNumber = (value: Amount) => Number(value) || 0

/** The tick comes in units of the scrip's decimal locator. */
const inRupees = (tick: Amount, locator: Amount) =>
  toNumber(tick) / (toNumber(locator) || c.C_V_NORMAL_DECIMALLOCATOR)

/** A price moved by a percentage: a buyer pays more, a seller gets less. */
const moved = (price: number, percentage: Amount, side: string) =>
  price * (1 + ((side === c.C_S_ORDER_BUY_TEXT ? 1 : -1) * toNumber(percentage)) / 100)

/** A price kept within the limits of the day, as far as they are known. */
function withinBand(price: number, lower: Amount, upper: Amount) {
  const [lowest, highest] = [toNumber(lower), toNumber(upper)]
  if (highest > 0 && price > highest) return highest
  return lowest > 0 && price < lowest ? lowest : price
}

/**
 * What a market order is expected to cost, for margin requests and values on show. The order itself goes out without
 * a price: as a limit this one would not even trade for a seller. For a stop-loss order at market it is the trigger;
 * other orders have a price of their own, and get 0.
 */
export function derivePriceforMarketOrder(
  side: string,
  orderType: number,
  trigger: Amount,
  tick: Amount,
  locator: Amount,
  protection: Amount,
  bid: Amount,
  offer: Amount,
  last: Amount,
  close: Amount,
  lower: Amount,
  upper: Amount,
) {
  if (orderType === c.C_V_ORDER_STOPLOSS_MARKET) return toNumber(trigger)
  if (orderType !== c.C_V_ORDER_REGULARLOT_MARKET) return 0
  const live = Math.max(toNumber(bid), toNumber(offer), toNumber(last))
  const price = moved(live > 0 ? live : toNumber(close), protection, side)
  return withinBand(clsTradingMethod.roundNearestPriceTick(price, inRupees(tick, locator)), lower, upper)
}

/** The entry price of a bracket order at market, at least a tick better than `bound`, the price of its exit. */
export function derivePriceforBracketMarketOrder(
  side: string,
  base: Amount,
  bound: Amount,
  tick: Amount,
  locator: Amount,
  percentage: Amount,
  lower: Amount,
  upper: Amount,
) {
  const step = inRupees(tick, locator)
  const price = moved(toNumber(base), percentage, side)
  const entry =
    side === c.C_S_ORDER_BUY_TEXT
      ? Math.min(price, toNumber(bound) - step)
      : Math.max(price, toNumber(bound) + step)
  return withinBand(clsTradingMethod.roundNearestPriceTick(entry, step), lower, upper)
}

/** The price at which the stop-loss leg of such an order leaves again, on the other side of the market. */
export function deriveSLOrdPriceforBracketMarketOrder(
  side: string,
  base: Amount,
  lower: Amount,
  upper: Amount,
  tick: Amount,
  locator: Amount,
  percentage: Amount,
) {
  const exit = side === c.C_S_ORDER_BUY_TEXT ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT
  const [lowest, highest] = [toNumber(lower), toNumber(upper)]
  if (!(toNumber(percentage) > 0)) return exit === c.C_S_ORDER_BUY_TEXT ? highest : lowest
  const price = moved(toNumber(base), percentage, exit)
  const rounded = clsTradingMethod.roundNearestPriceTick(price, inRupees(tick, locator))
  if (rounded >= lowest && rounded <= highest) return rounded
  return Math.abs(rounded - lowest) <= Math.abs(rounded - highest) ? lowest : highest
}
