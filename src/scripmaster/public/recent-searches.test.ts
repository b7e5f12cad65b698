/*
 * Covers the stored list of recent searches: its order and size, what is dropped on reading, and
 * the refresh from the scrip master. The tests go through `LocalStorageService`, and write to it
 * directly where they need a state that `remember` would not produce.
 */
import { expect, test, vi } from 'vitest'
import { SqliteService } from '@/core/database'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { LocalStorageService } from '@/core/storage'
import { keyOfRow, type RowOfScrip } from '@/services/scrips'
import { asListedNow, readRecent, remember } from './recent-searches'

const rule = {
  most: 3,
  isSame: (a: RowOfScrip, b: RowOfScrip) => keyOfRow(a) === keyOfRow(b),
}
const tokens = async () => (await readRecent())?.map(({ nToken }) => nToken)

test('the latest comes first, the oldest makes room, and what is known stays where it is', async () => {
  expect(await readRecent()).toBeUndefined()
  // Each call is awaited, since `remember` reads the list and then writes it back. The second 1
  // changes nothing, and 4 pushes out 1, the oldest: 3, 2, 1 becomes 4, 3, 2.
  for (const nToken of [1, 2, 3, 1, 4]) await remember(scrip({ nToken }), rule)
  expect(await tokens()).toEqual([4, 3, 2])
  // The chart's search keeps fewer, but takes no more than one away from the others.
  await remember(scrip({ nToken: 5 }), { ...rule, most: 2 })
  expect(await tokens()).toEqual([5, 4, 3])
  await LocalStorageService.setItem('_recentlySearchedScrip', 'damaged')
  expect(await readRecent()).toBeUndefined()
})

test('a contract that has expired is not offered again', async () => {
  await LocalStorageService.setItem('_recentlySearchedScrip', [future(-2), future(2), scrip()])
  expect(await tokens()).toEqual([future(2).nToken, 3045])
})

test('a stored scrip takes its lot and series from the master, and never those of another with its token', async () => {
  const [share, contract] = [scrip(), future(2)]
  const changed = { ...share, sSeries: 'BE' }
  const query = vi.spyOn(SqliteService, 'getScrips')
  // The contract's token comes back with another symbol, so the contract is dropped, while the
  // share takes its new series.
  query.mockResolvedValueOnce([changed, { ...contract, sSymbol: 'OTHER' }])
  expect(await asListedNow([share, contract])).toEqual([changed])
  // A failed query and an empty answer both leave the stored rows as they were.
  query.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce([])
  expect(await asListedNow([share, contract])).toEqual([share, contract])
  expect(await asListedNow([share, contract])).toEqual([share, contract])
})
