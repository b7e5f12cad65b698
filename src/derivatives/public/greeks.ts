import { CommonMethods } from '@/core/common'
import { indianNow } from '@/platform/indian-time'

/** The yearly interest rate, in percent, behind every implied volatility and greek of a chain. */
export const interestRate = 6.5

export type OptionType = 'CE' | 'PE'

export interface OptionTerms {
  type: OptionType
  spot: number
  strike: number
  /** Yearly, in percent. */
  rate: number
  days: number
}

/** Theta is per calendar day, vega and rho per percentage point. "-" stands for a value that can't be computed. */
export type Greeks = Record<'delta' | 'gamma' | 'theta' | 'vega' | 'rho', number | '-'>

const rounded = (value: number) => (Number.isFinite(value) ? Number(value.toFixed(4)) || 0 : '-')

/** The Black-Scholes greeks without dividends, to four decimals. `volatility` is yearly and in percent. */
export function greeks({ type, spot, strike, rate, days }: OptionTerms, volatility: number): Greeks {
  const isCall = type === 'CE'
  if (Math.trunc(days) === 0)
    return { delta: Number(spot >= strike) - Number(!isCall), gamma: 0, theta: 0, vega: 0, rho: 0 }

  const [r, sigma, years] = [rate / 100, volatility / 100, days / 365]
  const root = Math.sqrt(years)
  const d1 = (Math.log(spot / strike) + (r + sigma ** 2 / 2) * years) / (sigma * root)
  const d2 = d1 - sigma * root
  const density = CommonMethods.fn_NormalDensityFunction(d1)
  const sign = isCall ? 1 : -1
  // The discounted strike, weighted by the chance that it is paid (a call) or received (a put).
  const exercise = sign * strike * Math.exp(-r * years) * CommonMethods.fn_StdNormal(sign * d2)
  return {
    delta: rounded(CommonMethods.fn_StdNormal(d1) - Number(!isCall)),
    gamma: rounded(density / (spot * sigma * root)),
    theta: rounded((-(spot * density * sigma) / (2 * root) - r * exercise) / 365),
    vega: rounded((spot * density * root) / 100),
    rho: rounded((exercise * years) / 100),
  }
}

/** The volatility in percent at which the option is worth `price`. Undefined without a spot, a price or a solution. */
export function impliedVolatility({ type, spot, strike, rate, days }: OptionTerms, price: number) {
  if (!(spot > 0 && price > 0)) return undefined
  const kind = type === 'CE' ? 'CALL' : 'PUT'
  return CommonMethods.ImpliedVolatility(spot, strike, rate, days, price, kind) || undefined
}

/** The number of days between now and the start of an expiry day ("25JAN2024"), rounded up. */
export function dateDiffernece(expiry: string) {
  const month = Number(CommonMethods.getNumericMonth(expiry.slice(2, 5)))
  const day = new Date(Number(expiry.slice(-4)), month, Number(expiry.slice(0, 2)))
  return Math.ceil(Math.abs(day.getTime() - indianNow().getTime()) / 86_400_000)
}
