import { effectScope, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { paged } from '../lists/paged'
import { searchOn } from './search-on'

/** Twenty rows a page. */
const rows = (page: number) => Array.from({ length: 20 }, (_, at) => (page - 1) * 20 + at)

test('a search reads on until it has found enough or the list ends, and stops at a failure', async () => {
  const read = vi.fn(async (page: number) => ({ rows: rows(page), isLast: page === 3 }))
  const list = paged<number>({ id: (row) => row, read })
  await list.load()
  const wanted = ref<(row: number) => boolean>()
  const found = () => wanted.value && list.rows.filter(wanted.value).length
  const scope = effectScope()
  const mayFindMore = scope.run(() => searchOn(() => list, found))!
  await new Promise((resolve) => setTimeout(resolve))
  expect(read).toHaveBeenCalledTimes(1)

  vi.spyOn(console, 'error').mockImplementation(() => {})
  read.mockRejectedValueOnce(new Error('offline'))
  wanted.value = (row) => row === 59
  await vi.waitFor(() => expect(list.failed).toBe('next'))
  expect([found(), mayFindMore.value]).toEqual([0, false])
  await list.load()
  await vi.waitFor(() => expect(found()).toBe(1))
  expect([read.mock.calls.at(-1), mayFindMore.value]).toEqual([[3], false])

  wanted.value = (row) => row < 15
  await list.refresh()
  await new Promise((resolve) => setTimeout(resolve))
  expect([list.rows.length, mayFindMore.value]).toEqual([20, true])
  scope.stop()
})
