/*
 * Checks the order, the size limit and the damaged state of the stored list of recent searches, by
 * remembering scrips and reading back their tokens.
 */
import { expect, test } from 'vitest'
import { LocalStorageService } from '@/core/storage'
import { readRecent, remember } from './recent-searches'
import { scrip } from './sample-rows'
import { idOf } from './scrip-names'

const rule = {
  most: 3,
  isSame: (a: Parameters<typeof idOf>[0], b: Parameters<typeof idOf>[0]) => idOf(a) === idOf(b),
}
const tokens = async () => (await readRecent())?.map(({ nToken }) => nToken)

test('the latest comes first, the oldest makes room, and what is known stays where it is', async () => {
  expect(await readRecent()).toBeUndefined()
  // The repeated 1 is known and does not move to the front; 4 then removes it as the oldest.
  for (const nToken of [1, 2, 3, 1, 4]) await remember(scrip({ nToken }), rule)
  expect(await tokens()).toEqual([4, 3, 2])
  // The chart's search keeps fewer, but takes no more than one away from the others.
  await remember(scrip({ nToken: 5 }), { ...rule, most: 2 })
  // Three known scrips exceed a limit of 2, yet only the last is cut off.
  expect(await tokens()).toEqual([5, 4, 3])
  await LocalStorageService.setItem('_recentlySearchedScrip', 'damaged')
  expect(await readRecent()).toBeUndefined()
})
