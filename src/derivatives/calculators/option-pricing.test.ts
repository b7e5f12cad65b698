/*
 * Pins the Black-Scholes and binomial results to exact texts, so that a change in a formula, an
 * approximation or the rounding shows up. Each case overrides a few terms of one shared option
 * that runs for a year.
 */
import { expect, test } from 'vitest'
import { actualCalculation, fn_ActualBinomialCalculation, type PricedOption } from './option-pricing'

const year: PricedOption = { spot: 100, strike: 100, rate: 10, volatility: 20, dividend: 0, days: 365 }

// The texts list price, Delta, Gamma, Theta, Vega and Rho. With 0 days only the exercise value is
// left: a spot of 79.9 against a strike of 100 gives a put of 20.1.
test.each<[Partial<PricedOption>, string, string]>([
  [
    { spot: 110 },
    '21.2488 0.8592 0.0102 -0.0268 0.2458 0.7326',
    '1.7325 -0.1408 0.0102 -0.002 0.2458 -0.1722',
  ],
  [
    { dividend: 2 },
    '11.8662 0.6778 0.0176 -0.0209 0.3382 0.5591',
    '4.3300 -0.3222 0.0176 -0.0014 0.3382 -0.3457',
  ],
  [
    { strike: 90, rate: 7, volatility: 5, dividend: 2, days: 30 },
    '10.3521 0.9984 0 -0.0117 0 0.0735',
    '0.0000 -0.0016 0 0 0 0',
  ],
  [{ spot: 120, days: 0 }, '20 1 0 0 0 0', '0 0 0 0 0 0'],
  [{ spot: 79.9, days: 0 }, '0 0 0 0 0 0', '20.1 -1 0 0 0 0'],
])('price and greeks of %o', (terms, call, put) => {
  const values = actualCalculation({ ...year, ...terms })
  expect([values.call, values.put].map((side) => Object.values(side).join(' '))).toEqual([call, put])
})

test.each<[Partial<PricedOption>, unknown]>([
  [{ spot: 110 }, { call: '21.2501', put: '1.7338' }],
  [{ dividend: 2 }, { call: '11.8634', put: '4.3272' }],
  // The tree would give a price of -2.3e29.
  [{ volatility: 0.1, days: 30 }, undefined],
])('the binomial prices of %o', (terms, prices) =>
  expect(fn_ActualBinomialCalculation({ ...year, ...terms })).toEqual(prices),
)
