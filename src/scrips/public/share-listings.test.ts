import { expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { SqliteService } from '@/core/database'
import { scrip } from '@/core/database/testing/sample-rows'
import { listingsOf } from './share-listings'

const detail = (fields: Parameters<typeof scrip>[0]) =>
  CommonMethods.getScripObject(scrip({ sISINCode: 'INE1', ...fields })).scripDetail
const bse = { nMarketSegmentId: 8, nToken: 500112 }
const contract = { nMarketSegmentId: 2, nToken: 50_030, sInstrumentName: 'FUTSTK' }

test('a share has one listing on each exchange, and on its own exchange itself', async () => {
  const rows = [{}, { nToken: 99, sSeries: 'BL' }, contract, bse].map((fields) => scrip(fields))
  const query = vi.spyOn(SqliteService, 'getScrips').mockResolvedValue(rows)
  const tokens = async (fields: object) =>
    (await listingsOf(detail(fields))).map(({ scripDet }) => Number(scripDet.token))
  expect(await tokens({ nToken: 99, sSeries: 'BL' })).toEqual([99, 500112])
  expect(await tokens(contract)).toEqual([3045, 500112])
  expect(query).toHaveBeenLastCalledWith('getScripbyISIN', expect.objectContaining({ sISINCode: 'INE1' }))
  expect(await tokens({ sISINCode: ' ' })).toEqual([])
  expect(await tokens({ sISINCode: 'NA' })).toEqual([])
})
