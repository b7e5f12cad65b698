/*
 * Checks which mapped derivatives segment and which way to the expiries a chain gets, starting
 * from a share, a future, an index or a search result. The builders are called directly, without a
 * database, and only the listed fields of their result are compared.
 */
import { expect, test } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { chainOfIndex, chainOfScrip, chainOfSymbol } from './chain-sources'

// The future is expected under 3045, the token of its share: a non-zero asset token goes before
// the contract's own.
test.each([
  ['a share on NSE', scrip(), c.C_V_MAPPED_NSE_DERIVATIVES, 3045, 'EQUITIES'],
  [
    'a share on BSE',
    scrip({ nMarketSegmentId: c.C_V_MAPPED_BSE_CASH, nToken: 500 }),
    c.C_V_MAPPED_BSE_DERIVATIVES,
    500,
    'EQUITIES',
  ],
  ['a future', future(1), c.C_V_MAPPED_NSE_DERIVATIVES, 3045, 'FUTSTK'],
])('the options of %s are found by the share', (_, row, segment, token, instrumentName) => {
  const { scripDetail } = CommonMethods.getScripObject(row)
  expect(chainOfScrip(scripDetail)).toMatchObject({
    segment,
    expiries: { token, instrumentName },
    expiry: scripDetail.ExpiryDate,
  })
})

test.each([
  [c.C_V_NSE_CASH, c.C_V_MAPPED_NSE_DERIVATIVES],
  [c.C_V_BSE_CASH, c.C_V_MAPPED_BSE_DERIVATIVES],
  [c.C_V_MCX_SPOT, c.C_V_MAPPED_MCX_DERIVATIVES],
])('an index of segment %i has its options in the mapped segment %i', (nMarketSegmentId, segment) => {
  const source = chainOfIndex({ nToken: 26000, nMarketSegmentId, sIndexDesc: 'NIFTY 50' })
  expect(source).toMatchObject({ segment, expiries: { token: 26000, instrumentName: 'FUTIDX' } })
})

test.each([
  ['NSE', c.C_V_MAPPED_NSE_DERIVATIVES],
  ['NSECDS', c.C_V_MAPPED_NSX_DERIVATIVES],
  ['NSECOMM', c.C_V_MAPPED_NSECOMM_DERIVATIVES],
  ['MCX', c.C_V_MAPPED_MCX_DERIVATIVES],
  ['elsewhere', 0],
])('options that the search lists on %s are of the mapped segment %i', (sExchange, segment) => {
  // Index 5 lies outside the list of one expiry, so the chain has no expiry to open at.
  // "elsewhere" matches no exchange and gives segment 0.
  const chain = {
    selectContractForOption: { sSymbol: 'X', sExchange },
    distinctOptExpiryDate: ['27JUN2024'],
    selectedIdxOptnChain: 5,
  }
  expect(chainOfSymbol(chain)).toMatchObject({ segment, expiry: undefined })
})
