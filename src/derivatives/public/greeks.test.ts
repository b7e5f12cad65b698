/*
 * Checks the greeks and the implied volatility in two ways. Tables pin exact results, including
 * expired options, a volatility of zero and prices that have no solution. A grid of strikes and
 * expiries is then held against the price functions of CommonMethods: the implied volatility must
 * lead back to the price it came from, and each greek must match the change in price when one term
 * moves a little.
 */
import { describe, expect, test } from 'vitest'
import { CommonMethods } from '@/core/common'
import { greeks, impliedVolatility, type OptionTerms } from './greeks'

/**
 * One year at the money keeps the arithmetic short: the logarithm is 0 and the root of the years
 * 1. At a volatility of 20, d1 is (0.1 + 0.02) / 0.2 = 0.6, hence the call's delta of 0.7257.
 */
const year: OptionTerms = { type: 'CE', spot: 100, strike: 100, rate: 10, days: 365 }

// With no days left, delta is 1 or 0 for a call and 0 or -1 for a put. At a volatility of 0, d1 is
// infinite and gamma becomes 0 / 0, which is written as "-".
test.each<[Partial<OptionTerms>, number, (number | string)[]]>([
  [{}, 20, [0.7257, 0.0167, -0.0254, 0.3332, 0.5931]],
  [{ type: 'PE' }, 20, [-0.2743, 0.0167, -0.0006, 0.3332, -0.3118]],
  [{ spot: 110 }, 20, [0.8592, 0.0102, -0.0268, 0.2458, 0.7326]],
  [{ spot: 110, type: 'PE' }, 20, [-0.1408, 0.0102, -0.002, 0.2458, -0.1722]],
  [{ days: 0, spot: 105 }, 20, [1, 0, 0, 0, 0]],
  [{ days: 0, spot: 105, type: 'PE' }, 20, [0, 0, 0, 0, 0]],
  [{ days: 0, spot: 95 }, 20, [0, 0, 0, 0, 0]],
  [{ days: 0, spot: 95, type: 'PE' }, 20, [-1, 0, 0, 0, 0]],
  [{}, 0, [1, '-', -0.0248, 0, 0.9048]],
])('delta, gamma, theta, vega and rho of %o at a volatility of %d', (terms, volatility, expected) => {
  // The expected numbers have no names, so they rely on the order in which `greeks` writes its
  // properties.
  expect(Object.values(greeks({ ...year, ...terms }, volatility))).toEqual(expected)
})

// The first two cases stop at the guard in `impliedVolatility`; the other two reach the solver.
// With the spot at 150 and the strike discounted to about 90.5, the call is worth at least 59.5,
// so 40 has no solution.
test.each([
  ['no price', year, 0],
  ['no spot', { ...year, spot: 0 }, 5],
  ['a price below the intrinsic value', { ...year, spot: 150 }, 40],
  ['a call dearer than its underlying', year, 101],
])('there is no implied volatility with %s', (_, terms, price) => {
  expect(impliedVolatility(terms, price)).toBeUndefined()
})

const valueOf = ({ type, spot, strike, rate, days }: OptionTerms, volatility: number) =>
  (type === 'CE' ? CommonMethods.CallOptionValue : CommonMethods.PutOptionValue)(
    spot,
    strike,
    rate,
    volatility,
    days,
  )

describe.each([
  { spot: 22_097.45, volatility: 13 },
  { spot: 612.3, volatility: 35 },
  { spot: 83.065, volatility: 5 },
])('against the price formula, with the spot at $spot', ({ spot, volatility }) => {
  // Strikes lie up to two standard deviations from the spot.
  const options = (['CE', 'PE'] as const).flatMap((type) =>
    [1, 7, 30, 365].flatMap((days) =>
      [-2, -1, 0, 0.5, 2].map((deviations): OptionTerms => {
        // The distance grows with the root of time. Two deviations above 22,097.45 at 13 % are
        // about 22,400 for one day and 28,659 for a year.
        const strike = spot * Math.exp(((deviations * volatility) / 100) * Math.sqrt(days / 365))
        return { type, spot, strike, rate: 6.5, days }
      }),
    ),
  )

  test('the implied volatility gives the price again', () => {
    for (const terms of options) {
      // Rounding up to a step of 0.0025 keeps a nearly worthless option above zero, where
      // `impliedVolatility` would give undefined.
      const price = Math.ceil(valueOf(terms, volatility) / 0.0025) * 0.0025
      // Prices are compared, not volatilities: far from the spot the price hardly depends on the
      // volatility, so quite different ones fit equally well.
      expect(valueOf(terms, impliedVolatility(terms, price)!), JSON.stringify(terms)).toBeCloseTo(price, 6)
    }
  })

  test('the greeks agree with finite differences', () => {
    for (const terms of options) {
      // Prices the option again with a single term shifted. Theta negates its slope, because the
      // days left shrink as time passes.
      const moved = (name: 'spot' | 'days' | 'rate') => (by: number) =>
        valueOf({ ...terms, [name]: terms[name] + by }, volatility)
      const slope = (value: (by: number) => number, step: number) => (value(step) - value(-step)) / (2 * step)
      // A fiftieth of one standard deviation, so that the step suits each expiry: about 3 points
      // for one day at 22,097.45, and 57 for a year.
      const step = (spot * volatility * Math.sqrt(terms.days / 365)) / 100 / 50
      const differences = {
        delta: slope(moved('spot'), step),
        gamma: (moved('spot')(step) - 2 * moved('spot')(0) + moved('spot')(-step)) / step ** 2,
        theta: -slope(moved('days'), 0.01),
        vega: slope((by) => valueOf(terms, volatility + by), 0.01),
        rho: slope(moved('rate'), 0.01),
      }
      const computed = greeks(terms, volatility)
      for (const [name, difference] of Object.entries(differences)) {
        // Half a unit of the fourth decimal, and 0.1 % for the approximated normal distribution and the step.
        // A second difference magnifies the error of that approximation, so gamma gets 1 %.
        const precision = 0.00005 + Math.abs(difference) * (name === 'gamma' ? 0.01 : 0.001)
        // A greek of "-" turns into NaN here, which fails the comparison.
        const error = Math.abs(Number(computed[name as keyof typeof computed]) - difference)
        expect(error, `${name} of ${JSON.stringify(terms)}`).toBeLessThanOrEqual(precision)
      }
    }
  })
})
