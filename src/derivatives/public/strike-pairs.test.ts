/*
 * Pairs the contracts of a mixed list, then derives the subscription keys from those pairs.
 */
import { expect, test } from 'vitest'
import { future } from '@/core/database/testing/sample-rows'
import { addExpiryWiseStrikePrice, keysOfStrikePairs } from './strike-pairs'

const option = (sOptionType: string, nStrikePrice: number, nExpiryDate1 = '25JAN2024') => ({
  _source: future(1, { sOptionType, nStrikePrice, nExpiryDate1, nToken: `${sOptionType}${nStrikePrice}` }),
})

test('calls and puts are paired by their strike; a side without a contract is blank and asks for no price', () => {
  // The call at 120 expires later and is left out, so the put at 120 stands alone.
  const calls = [option('CE', 90), option('CE', 100), option('CE', 120, '29FEB2024')]
  const pairs = addExpiryWiseStrikePrice([...calls, option('PE', 100), option('PE', 120)], '25Jan2024')
  expect(
    pairs.map(({ ceData, peData }) => [ceData, peData].map((side) => side._source.nToken ?? side.LTP)),
  ).toEqual([
    ['CE90', '-'],
    ['CE100', 'PE100'],
    ['-', 'PE120'],
  ])
  // Blank sides have no token and are skipped. The underlying comes last.
  expect(keysOfStrikePairs(pairs).map(String)).toEqual([
    '2-2-CE90',
    '2-2-CE100',
    '2-2-PE100',
    '2-2-PE120',
    '1-1-3045',
  ])
})
