import { expect, test } from 'vitest'
import { scrip } from '@/core/database/testing/sample-rows'
import { chartContractText, contractText, spreadText } from './scrip-names'

const expiry = { nExpiryDate1: '26DEC2024' }

test.each([
  [{}, '', ''],
  [{ ...expiry, sInstrumentName: 'FUTSTK', nStrikePrice1: '-1' }, "26DEC'24 FUT", "26 DEC'24 FUT"],
  [
    { ...expiry, sInstrumentName: 'OPTCUR', nStrikePrice1: '83.2500', sOptionType: 'PE' },
    "26DEC'24 83.25 PE",
    "26 DEC'24 OPT 83.25 PE",
  ],
])('%j is called %j, and %j for a chart', (fields, inSearch, forChart) => {
  expect([contractText(scrip(fields)), chartContractText(scrip(fields))]).toEqual([inSearch, forChart])
})

test('a spread names both months, also behind a symbol with a hyphen, and the year of the far one', () => {
  const spread = scrip({
    ...expiry,
    nSpread: 1,
    sSymbol: 'BAJAJ-AUTO',
    sSecurityDesc: 'BAJAJ-AUTO-FUTSTK-DEC-JAN',
  })
  expect([contractText(spread), spreadText(spread)]).toEqual(["DEC-JAN 26DEC'24", "26 DEC - JAN'25"])
  expect(spreadText({ ...spread, nExpiryDate1: '28NOV2024', sSecurityDesc: 'X-FUTSTK-NOV-DEC' })).toBe(
    "28 NOV - DEC'24",
  )
})
