import { expect, test } from 'vitest'
import { clsPivotPoint, pivotsOf } from './pivot-point'

const day = (PrevDayHigh: string, PrevDayLow: string, PrevDayClose: string) => ({
  PrevDayOpen: '',
  PrevDayHigh,
  PrevDayLow,
  PrevDayClose,
})

test('the levels come from the rounded pivot', () => {
  const pivots = pivotsOf(day('105.37', '100.11', '103.33'), 2)!
  pivots.calculateMidpoint()
  // prettier-ignore
  expect(pivots).toMatchObject({
    pivotPoint: '102.94', resistance1: '105.77', resistance2: '108.20', resistance3: '113.46', resistance4: '118.72',
    support1: '100.51', support2: '97.68', support3: '92.42', support4: '87.16', maximum: '118.72', minimum: '83.6533',
    Midpoint1: '116.0900', Midpoint8: '89.7900',
  })
  expect(Number(pivotsOf(day('2450.50', '2401.00', '2438.65'), 2)!.minimum)).toBeCloseTo(2271.55)
})

test.each(['', '0.00', '-'])('a previous high of "%s" gives no levels', (high) => {
  expect(pivotsOf(day(high, '100', '101'), 2)).toBeUndefined()
})

test.each([
  ['Woodie', '(H+L+C+C)/4', { pivotPoint: '103.0000', resistance3: '136.0000', support3: '76.0000' }],
  ['Camarilla', '(H+L)/2', { resistance1: '107.8333', support4: '95.0000' }],
  ['Fibonacci', '(L+C)/2', { resistance1: '108.0000', support1: '88.0000', support2: '98.0000' }],
])('%s with %s', (calculationMethod, PPFormula, levels) => {
  const prices = { prevDayHigh: '110', prevDayLow: '90', prevDayClose: '106', FBRatio1: '0.5' }
  const pivots = Object.assign(new clsPivotPoint(), prices, { calculationMethod, PPFormula })
  pivots.calculatePP()
  expect(pivots).toMatchObject(levels)
})
