import { expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { paged } from '../lists/paged'
import { searchOn } from './search-on'

/** Twenty rows a page. */
const rows = (page: number) => Array.from({ length: 20 }, (_, at) => (page - 1) * 20 + at)

test('a search reads past pages without a match, and stops at a failure or when it is closed', async () => {
  const read = vi.fn(async (page: number) => ({ rows: rows(page), isLast: page === 9 }))
  const list = paged<number>({ id: (row) => row, read })
  await list.load()
  const wanted = ref([3, 70, 130])
  const matches = () => list.rows.filter((row) => wanted.value.includes(row))
  const scope = effectScope()
  const found = scope.run(() => searchOn<number>(list.id, matches, () => list))!
  expect(found).toMatchObject({ shown: [3], hasMore: true, isEmpty: false })
  await found.more()
  expect([found.shown, read.mock.calls.length]).toEqual([[3, 70], 4])

  vi.spyOn(console, 'error').mockImplementation(() => {})
  read.mockRejectedValueOnce(new Error('offline'))
  await found.more()
  expect(found).toMatchObject({ shown: [3, 70], failed: 'next', hasMore: false, isEmpty: false })
  await found.load()
  await found.more()
  expect([found.shown, read.mock.lastCall]).toEqual([[3, 70, 130], [7]])

  const more = found.more()
  scope.stop()
  await more
  expect(read).toHaveBeenLastCalledWith(8)
})
