import { safely } from '@/core/screen/guard'

// European options by Black and Scholes. Rates and volatilities are yearly and in percent; a year has 365 days.

type OptionKind = 'CALL' | 'PUT'

/** What both prices need: discounted strike, and N(d1), N(d2) at the given sign. */
function terms(sign: 1 | -1, spot: number, strike: number, rate: number, volatility: number, days: number) {
  const years = days / 365
  const r = rate / 100
  const sigma = volatility / 100
  const discounted = strike * Math.exp(-r * years)
  const distance =
    spot !== 0 && strike !== 0 && (sign === -1 || spot / strike > 0) ? Math.log(spot / strike) : 0
  const spread = sigma * Math.sqrt(years)
  if (spread === 0) {
    // Nothing can move any more: the option is worth what it would bring today.
    const exercised = distance >= 0 === (sign === 1) ? 1 : 0
    return { discounted, n1: exercised, n2: exercised }
  }
  const d1 = (distance + (r + sigma ** 2 / 2) * years) / spread
  return { discounted, n1: fn_StdNormal(sign * d1), n2: fn_StdNormal(sign * (d1 - spread)) }
}

export function CallOptionValue(
  spot: number,
  strike: number,
  rate: number,
  volatility: number,
  days: number,
) {
  const { discounted, n1, n2 } = terms(1, spot, strike, rate, volatility, days)
  return spot * n1 - discounted * n2
}

export function PutOptionValue(spot: number, strike: number, rate: number, volatility: number, days: number) {
  const { discounted, n1, n2 } = terms(-1, spot, strike, rate, volatility, days)
  return discounted * n2 - spot * n1
}

/** The volatility in percent at which the option is worth its market price; 0 when there is none. */
export function ImpliedVolatility(
  spot: number,
  strike: number,
  rate: number,
  days: number,
  marketPrice: number,
  kind: OptionKind,
) {
  const valueOf = { CALL: CallOptionValue, PUT: PutOptionValue }[kind] ?? (() => 0)
  const valueAt = (volatility: number) => valueOf(spot, strike, rate, volatility, days)
  let low = 0.0001
  if (spot <= 0 || valueAt(low) > marketPrice) return 0
  let high = 0.3
  while (valueAt(high) < marketPrice) {
    high *= 2
    if (high > 1e10) return 0
  }
  for (let halvings = 0; halvings < 100; halvings++) {
    const middle = (low + high) / 2
    const value = valueAt(middle)
    if (Math.abs(value - marketPrice) < 1e-10) return middle
    if (value < marketPrice) low = middle
    else high = middle
  }
  return 0
}

export const fn_NormalDensityFunction = (x: number) => 0.39894228040133 * Math.exp(-(x ** 2) / 2)

/** The cumulative normal distribution (Abramowitz and Stegun 26.2.17). */
export const fn_StdNormal = (x: number): number =>
  safely('CommonMethods', 'fn_StdNormal', Number.NaN, () => {
    if (x < -7) return fn_NormalDensityFunction(x) / Math.sqrt(1 + x ** 2)
    if (x > 7) return 1 - fn_StdNormal(-x)
    const k = 1 / (1 + 0.2316419 * Math.abs(x))
    const [b1, b2, b3, b4, b5] = [0.31938153, -0.356563782, 1.781477937, -1.821255978, 1.330274429] as const
    const above = fn_NormalDensityFunction(x) * k * (b1 + k * (b2 + k * (b3 + k * (b4 + k * b5))))
    return x > 0 ? 1 - above : above
  })
