import type { clsScripDetail } from '@/core/records'
import type { Exits, MarketPrices } from '@/exchange/orders/draft'
import { precisionOf, tickOf } from '@/exchange/orders/prices'
import { clsTradingMethod } from '@/market'
import type { MarginPlusParamsRow } from '@/services'

/** Within which limits the broker lets the exits of a scrip be priced. Prices are rupees, percentages fractions. */
export function marginPlusParamsOf(row: MarginPlusParamsRow, scrip: clsScripDetail) {
  const least = (hundredths = 0) => hundredths / 10_000
  const most = (hundredths = Infinity) => hundredths / 10_000
  const own = row.nDecimalLocator
  const locator = own || 100
  const precision = own
    ? clsTradingMethod.priceDecimals(own, scrip.scripDet.MktSegId, scrip.InstrumentName)
    : precisionOf(scrip)
  const rupees = (units = 0) => Number((units / locator).toFixed(precision))
  return {
    MPDecPrecision: precision,
    MPPriceTick: rupees(row.PriceTick) || Number(tickOf(scrip)),
    MPBasePrice: rupees(row.nBasePrice),
    /** How far the trigger may lie from the reference price at most. */
    MPLimitTrigPerc: most(row.nMinDiffTriggerPricePercentage),
    /** The least gap between the trigger and the stop-loss limit. */
    MPTrigLimitPerc: least(row.nMinDiffLimitPricePercentage),
    /** The least gap between the reference price and the stop-loss limit. */
    MPLimitTrigPercMin: least(row.nMinDiffLimitTriggerPricePercentage),
    /** How far the target may lie from the reference price at most. */
    profitPricePerc: most(row.nProfitPricePercentage),
    /** The centre of the permitted band: 0 the close, 1 the last price, 2 the base price. */
    MPDPRFlag: row.nDPRValidationOn,
    MPDPRRangePerc: most(row.nDPRPercentage),
    MPProdTypeIndicator: row.nProductType,
  }
}
export type MarginPlusParams = ReturnType<typeof marginPlusParamsOf>

export interface Range {
  low: number
  high: number
}

/** The band for all exits, within the day's limits where those are known. Undefined while it has no two ends. */
export function permittedBand(params: MarginPlusParams, prices: MarketPrices): Range | undefined {
  const { MPDPRFlag: flag = -1, MPDPRRangePerc: range, MPBasePrice } = params
  const isBanded = flag >= 0 && range < Infinity
  const centre = isBanded ? Number([prices.close, prices.last, MPBasePrice][flag]) : 0
  if (isBanded && !centre) return undefined
  const half = isBanded ? centre * range : Infinity
  const low = Math.max(centre - half, Number(prices.low) || -Infinity)
  const high = Math.min(centre + half, Number(prices.high) || Infinity)
  return Number.isFinite(high - low) ? { low, high } : undefined
}

export interface RangeQuery {
  params: MarginPlusParams
  band: Range
  /** The side of the entry. */
  isBuy: boolean
  /** The entry's limit, or the last price. */
  reference: number
  entries: Pick<Exits, 'kind' | 'stopTrigger' | 'stopPrice'>
  /** The stricter pass, which decides whether a bracket order is taken. */
  isValidating?: boolean
}

export type ExitRanges = Record<'stopTrigger' | 'stopPrice' | 'target', Range>

/** Removes the binary error of a product, so that 100 − 100 × 0.03 compares as 97. */
const exact = (value: number) => Number(value.toFixed(8))

/**
 * Where trigger, stop-loss limit and target may lie; undefined when the reference price leaves no room for them.
 * A sale mirrors a purchase, so it is worked out as a purchase at negated prices.
 */
export function exitRangesOf({ params, band, isBuy, reference, entries, isValidating }: RangeQuery) {
  const { MPPriceTick: tick, MPDecPrecision: decimals } = params
  const toTick = (round: (ticks: number) => number) => (price: number) =>
    Number((round(Number((price / tick).toFixed(6))) * tick).toFixed(decimals))
  const [up, down] = [toTick(Math.ceil), toTick(Math.floor)]

  const sign = isBuy ? 1 : -1
  const price = sign * reference
  const [floor, ceiling] = isBuy ? [exact(band.low), exact(band.high)] : [-exact(band.high), -exact(band.low)]
  const below = (fraction: number) => exact(price - reference * fraction)
  const gap = reference * params.MPTrigLimitPerc
  const [farthest, pastGap, pastMinimum] = [
    below(params.MPLimitTrigPerc),
    below(params.MPTrigLimitPerc),
    below(params.MPLimitTrigPercMin),
  ]
  const highestLimit = (trigger: number) =>
    Math.max(Math.min(exact(trigger - gap), pastMinimum, ceiling), floor)
  const qualified = (typed: string, low: number, high: number) => {
    const entry = sign * Number(typed)
    return entry && entry >= low && entry <= high ? entry : undefined
  }

  const isBracket = entries.kind === 'bracket'
  const limit = qualified(entries.stopPrice, floor, highestLimit(price)) ?? floor
  const stopTrigger = { low: up(Math.max(limit + gap, farthest)), high: down(price) }
  const trigger =
    qualified(entries.stopTrigger, Math.max(exact(floor + gap), farthest), price) ??
    (isBracket && (isBuy || isValidating) ? stopTrigger.low : price)
  const stopPrice = { low: up(floor), high: down(highestLimit(trigger)) }
  const nearest = up(price + tick)
  const target = {
    low: nearest,
    high: down(Math.max(Math.min(ceiling, below(-params.profitPricePerc)), nearest)),
  }

  const lastStop = isValidating
    ? Math.min(pastMinimum, pastGap)
    : isBuy
      ? Number(pastMinimum.toFixed(decimals))
      : pastGap
  const lacksRoom = isBracket
    ? target.low > ceiling || floor > lastStop || price > ceiling
    : stopTrigger.low > stopTrigger.high
  if (lacksRoom || stopPrice.low > stopPrice.high) return undefined
  const real = (range: Range) => (isBuy ? range : { low: -range.high, high: -range.low })
  return {
    stopTrigger: real(stopTrigger),
    stopPrice: real(stopPrice),
    target: real(target),
  } satisfies ExitRanges
}
