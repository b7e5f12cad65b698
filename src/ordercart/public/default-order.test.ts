import { expect, test } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { ScripRow } from '@/core/database'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { cartOf, defaultOrder } from './default-order'

test.each<[string, ScripRow, number[]]>([
  ['a share', scrip(), [1]],
  ['a future on a share', future(9), [1500]],
  ['a future on an index', future(9, { sInstrumentName: 'FUTIDX', nRegularLot: 50 }), [50]],
  ['an option on an index', future(9, { sInstrumentName: 'OPTIDX', nRegularLot: 15 }), [15]],
  ['an index', scrip({ nIsIndex: 1 }), []],
  ['a spread', future(9, { nSpread: 1 }), []],
  ['a small company', scrip({ sSeries: 'SM' }), []],
  ['a commodity', future(9, { nMarketSegmentId: 16, sInstrumentName: 'FUTCOM' }), []],
])('what a cart orders of %s', (_, row, quantities) => {
  const shown = CommonMethods.getScripObject(row)
  expect(cartOf([shown]).orders.map(({ scripDetail }) => scripDetail.Quantity)).toEqual(quantities)
})

test.each<[string, ScripRow]>([
  ['DAY', scrip()],
  ['EOSESS', scrip({ nMarketSegmentId: c.C_V_MAPPED_BSE_CASH })],
  ['DAY', future(9, { nMarketSegmentId: c.C_V_MAPPED_BSE_DERIVATIVES })],
])('an order starts with the validity that its market has: %s', (validity, row) => {
  expect(defaultOrder(CommonMethods.getScripObject(row)).scripDetail.validity).toBe(validity)
})
