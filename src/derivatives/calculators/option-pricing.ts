export interface PricedOption {
  spot: number
  strike: number
  /** Yearly, in percent, like the volatility and the dividend yield. */
  rate: number
  volatility: number
  dividend: number
  /** Whole days until expiry. */
  days: number
}

export const greekNames = ['Delta', 'Gamma', 'Theta', 'Vega', 'Rho'] as const
type GreekName = (typeof greekNames)[number]

/** What the calculator shows of a call or a put. */
interface OptionValue extends Record<GreekName, string> {
  Theoretical: string
}
export interface OptionValues {
  call: OptionValue
  put: OptionValue
}

// This calculator has its own approximations, which differ from those of the option chains in the last digits.
const fn_NormalDensityFunction = (x: number) => 0.39894228040133 * Math.exp(-(x ** 2) / 2)
const density = (x: number) => Math.exp(-(x ** 2) / 2) / 2.507132680972429

function fn_StdNormal(x: number): number {
  if (x < -7) return fn_NormalDensityFunction(x) / Math.sqrt(1 + x ** 2)
  if (x > 7) return 1 - fn_StdNormal(-x)
  const k = 1 / (1 + 0.2316419 * Math.abs(x))
  const polynomial =
    k * (0.31938153 + k * (-0.356563782 + k * (1.7814477937 + k * (-1.8212255978 + k * 1.330274429))))
  const above = 1 - fn_NormalDensityFunction(x) * polynomial
  return x <= 0 ? 1 - above : above
}

/** The price of a worthless option comes out a hair below 0. */
const fourDecimals = (price: number) => (Number.isFinite(price) ? Math.max(price, 0).toFixed(4) : '0')
/** In the shortest form: 0.5, not 0.5000. */
const shortText = (value: number) => (Number.isFinite(value) ? String(Number(value.toFixed(4))) : '-')

const valueOf = (price: string, ...greeks: number[]): OptionValue => ({
  Theoretical: price,
  ...(Object.fromEntries(greekNames.map((name, i) => [name, shortText(greeks[i]!)])) as Record<
    GreekName,
    string
  >),
})

/** On the day of expiry an option is worth what exercising it brings. */
function valuesAtExpiry({ spot, strike }: PricedOption): OptionValues {
  const isAbove = spot >= strike
  return {
    call: valueOf(shortText(Math.max(spot - strike, 0)), Number(isAbove), 0, 0, 0, 0),
    put: valueOf(shortText(Math.max(strike - spot, 0)), isAbove ? 0 : -1, 0, 0, 0, 0),
  }
}

/** Prices and greeks by the Black-Scholes model with a continuous dividend yield. */
export function actualCalculation(option: PricedOption): OptionValues {
  if (option.days === 0) return valuesAtExpiry(option)
  const { spot, strike } = option
  const [r, sigma, q] = [option.rate / 100, option.volatility / 100, option.dividend / 100]
  const t = option.days / 365
  const root = Math.sqrt(t)
  const yieldFactor = Math.exp(-q * t)
  const forward = spot * yieldFactor
  const payment = strike * Math.exp(-r * t)

  const d1 = (Math.log(spot / strike) + (r - q + sigma ** 2 / 2) * t) / (sigma * root)
  const d2 = d1 - sigma * root
  const [n1, n2] = [fn_StdNormal(d1), fn_StdNormal(d2)]
  const decay = (-forward * density(d1) * sigma * yieldFactor) / (2 * root)
  const gamma = (density(d1) * yieldFactor) / (forward * sigma * root)
  const vega = (forward * root * density(d1) * yieldFactor) / 100
  return {
    call: valueOf(
      fourDecimals(forward * n1 - payment * n2),
      yieldFactor * n1,
      gamma,
      (decay + q * forward * n1 * yieldFactor - r * payment * n2) / 365,
      vega,
      (payment * t * n2) / 100,
    ),
    put: valueOf(
      fourDecimals(payment * (1 - n2) - forward * (1 - n1)),
      yieldFactor * n1 - 1,
      gamma,
      (decay - q * forward * (1 - n1) * yieldFactor + r * payment * (1 - n2)) / 365,
      vega,
      (-payment * t * (1 - n2)) / 100,
    ),
  }
}

/** Rounded to four decimals, with trailing zeros only behind a whole number. */
function treeText(price: number) {
  const text = String(Math.round(price * 10_000) / 10_000)
  return text.includes('.') ? text : `${text}.0000`
}

/**
 * The prices of a European call and put from a binomial tree with two steps a day. Undefined where the tree does not
 * hold: with a volatility that is small beside the interest rate, the chance of an up move would lie outside 0 to 1.
 */
export function fn_ActualBinomialCalculation(option: PricedOption) {
  const { spot, strike, days } = option
  const steps = 2 * days
  const dt = days / 365 / steps
  const up = Math.exp((option.volatility / 100) * Math.sqrt(dt))
  const down = 1 / up
  const p = (Math.exp(((option.rate - option.dividend) / 100) * dt) - down) / (up - down)
  if (!(p >= 0 && p <= 1)) return undefined

  const payoffs = Array.from({ length: steps + 1 }, (_, ups) => spot * up ** (2 * ups - steps) - strike)
  const calls = Float64Array.from(payoffs, (payoff) => Math.max(0, payoff))
  const puts = Float64Array.from(payoffs, (payoff) => Math.max(0, -payoff))
  const discount = Math.exp((-option.rate / 100) * dt)
  for (let level = steps - 1; level >= 0; level--)
    for (let ups = 0; ups <= level; ups++) {
      calls[ups] = (p * calls[ups + 1]! + (1 - p) * calls[ups]!) * discount
      puts[ups] = (p * puts[ups + 1]! + (1 - p) * puts[ups]!) * discount
    }
  return { call: treeText(calls[0]!), put: treeText(puts[0]!) }
}
