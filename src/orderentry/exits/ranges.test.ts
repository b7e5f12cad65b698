import { describe, expect, test } from 'vitest'
import type { Exits } from '@/exchange/orders/draft'
import { scrips } from '../ticket/testing/open-ticket'
import { checkAsOrders, validatePriceForMPBracket } from './leg-checks'
import { calculateMoneyMode } from './money-mode'
import { exitRangesOf, marginPlusParamsOf, permittedBand, type RangeQuery } from './ranges'
import { limitsRow } from './testing/limits-row'

const params = marginPlusParamsOf(limitsRow, scrips.nse)
const legs = (fields: Partial<Exits>): Exits => ({
  kind: 'bracket',
  stopTrigger: '',
  stopPrice: '',
  target: '',
  stopJump: '',
  ltpJump: '',
  ...fields,
})

test.each([
  [
    { close: 100, low: '-', high: '-' },
    { low: 80, high: 120 },
  ],
  [
    { close: 100, low: '90', high: '110' },
    { low: 90, high: 110 },
  ],
  [{ last: 100 }, undefined],
])('the band at %o is %o', (prices, band) => {
  expect(permittedBand({ ...params, MPDPRFlag: 0 }, prices)).toEqual(band)
})

describe('ranges within a band of 90 to 110', () => {
  function rangesOf(query: Partial<RangeQuery>, entries: Partial<Exits> = {}) {
    const usual = { params, band: { low: 90, high: 110 }, isBuy: true, reference: 100 }
    const ranges = exitRangesOf({ ...usual, entries: legs(entries), ...query })
    return (
      ranges &&
      Object.values(ranges)
        .map(({ low, high }) => `${low}-${high}`)
        .join(' ')
    )
  }

  test.each<[Partial<RangeQuery>, Partial<Exits>, string | undefined]>([
    [{}, { kind: 'cover' }, '97-100 90-99.8 100.05-105'],
    [{}, {}, '97-100 90-96.8 100.05-105'],
    [{}, { stopTrigger: '99', stopPrice: '98' }, '98.2-100 90-98.8 100.05-105'],
    [{ isBuy: false }, {}, '100-103 100.2-110 95-99.95'],
    [{ isBuy: false, isValidating: true }, {}, '100-103 103.2-110 95-99.95'],
    [{ isBuy: false }, { stopTrigger: '101', stopPrice: '102' }, '100-101.8 101.2-110 95-99.95'],
    // 100.05 / 0.05 is just below a whole number.
    [{ reference: 100.05 }, { kind: 'cover' }, '97.05-100.05 90-99.8 100.1-105.05'],
    [{ reference: 110.05 }, {}, undefined],
    [{ reference: 110 }, {}, undefined],
    [{ reference: 89.95, isBuy: false }, {}, undefined],
    [{ reference: 90.1 }, { kind: 'cover' }, undefined],
    [{ reference: 90.15 }, {}, '90.2-90.15 90-90 90.2-94.65'],
    [{ reference: 90.15, isValidating: true }, {}, undefined],
  ])('%o with %o', (query, entries, ranges) => expect(rangesOf(query, entries)).toBe(ranges))
})

test.each([
  [110, 'CE', 6],
  [110, 'PE', 7],
  [100, 'CE', 1],
  [107.5, 'CE', 2],
  [92.5, 'CE', 3],
  [92.5, 'PA', 2],
  [127.5, 'CE', 12],
  [130, 'CE', 5],
  [75, 'CE', 13],
  [72.5, 'CE', 4],
  [72.5, 'PE', 5],
])('with the underlying at 100, %d %s has the money mode %d', (strike, type, mode) => {
  expect(calculateMoneyMode(100, strike, type, [90, 90, 95])).toBe(mode)
})

test('a chain of one strike tells only in from out of the money', () => {
  expect(['CE', 'PE'].map((type) => calculateMoneyMode(100, 101, type, [101]))).toEqual([5, 4])
})

test.each<[boolean, number, number, Partial<Exits>, string | undefined]>([
  [true, 100, 0, { stopTrigger: '98', target: '105' }, undefined],
  [
    true,
    100,
    0,
    { stopTrigger: '100', target: '105' },
    'SL Trigger Price should be lesser than Main Leg Price.',
  ],
  [true, 100, 0, { stopTrigger: '98', target: '100' }, 'Profit Price should be greater than Main Leg Price.'],
  [false, 0, 100, { stopTrigger: '99', target: '95' }, 'SL Trigger Price should be greater than LTP.'],
  [false, 0, 100, { stopTrigger: '102', target: '101' }, 'Profit Price should be lesser than LTP.'],
  [false, 0, 0, { stopTrigger: '102' }, 'Market order not allowed as LTP is unavailable.'],
])('buy %s at %d, last %d, with %o', (isBuy, price, last, exits, message) => {
  expect(validatePriceForMPBracket(legs(exits), { isBuy, price, last })?.message).toBe(message)
})

test.each<[Partial<Exits>, string | undefined]>([
  [{ stopPrice: '97.50', target: '105', stopJump: '0.5' }, undefined],
  [{ stopTrigger: '98.02' }, 'stopTrigger'],
  [{ stopPrice: '98.50' }, 'stopTrigger'],
  [{ target: '105.01' }, 'target'],
  [{ stopJump: '-1' }, 'stopJump'],
])('exits that the exchange would refuse: %o', (exits, field) => {
  const purchase = { isBuy: true, price: 100, last: 100 }
  expect(checkAsOrders(scrips.nse, legs({ stopTrigger: '98', ...exits }), purchase)?.field).toBe(field)
})
