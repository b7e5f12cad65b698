// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp, h, ref, type Component } from 'vue'
import { paged, type Page } from './paged'
import PagedList from './paged-list.vue'

vi.spyOn(console, 'error').mockImplementation(() => {})

/** Pages of letters; "!" is a request that fails. */
function listOf(replies: string[], show?: (rows: readonly string[]) => string[]) {
  const asked: number[] = []
  const read = (page: number) => {
    asked.push(page)
    const reply = replies.shift()!
    if (reply === '!') return Promise.reject(new Error('503'))
    return Promise.resolve({ rows: [...reply], isLast: reply.length < 2 })
  }
  const list = paged({ id: (row: string) => row, read, show })
  return { list, asked, shown: () => list.shown.join('') }
}

test('a failed page is not the last one, and is asked for again', async () => {
  const { list, asked, shown } = listOf(['ab', '!', 'bc', 'd'])
  await Promise.all([list.load(), list.load()])
  await list.more()
  expect([shown(), list.failed, list.hasMore]).toEqual(['ab', 'next', true])
  await list.load()
  await list.more()
  await list.more()
  expect([shown(), list.failed, list.hasMore]).toEqual(['abcd', undefined, false])
  expect(asked).toEqual([1, 2, 2, 3])
})

test('a refresh keeps the old rows until the first page replaces them, also when it fails', async () => {
  const { list, asked, shown } = listOf(['a', '!', 'xy'])
  await list.load()
  await list.refresh()
  expect([shown(), list.failed]).toEqual(['a', 'first'])
  await list.load()
  expect([shown(), list.hasMore, asked]).toEqual(['xy', true, [1, 1, 1]])
})

test('a further page that is overtaken by a refresh still comes', async () => {
  const { list, asked, shown } = listOf(['ab', 'xy', 'ab', 'c'])
  await list.load()
  await Promise.all([list.more(), list.refresh()])
  expect([shown(), asked]).toEqual(['abc', [1, 2, 1, 2]])
})

test.each(['arrives', 'fails', 'hangs'])(
  'a reply to an outdated query is dropped when it %s',
  async (outcome) => {
    const requests: { resolve: (page: Page<string>) => void; reject: (error: Error) => void }[] = []
    const list = paged<string>({
      id: (row) => row,
      read: () => new Promise((resolve, reject) => requests.push({ resolve, reject })),
    })
    const waiting = [list.load(), list.refresh(), list.reset()]
    const [first, second, current] = requests
    for (const outdated of [first!, second!]) {
      if (outcome === 'fails') outdated.reject(new Error('503'))
      if (outcome === 'arrives') outdated.resolve({ rows: ['old'], isLast: true })
    }
    await new Promise((resolve) => setTimeout(resolve))
    expect([list.rows, list.failed, list.isLoading]).toEqual([[], undefined, true])
    current!.resolve({ rows: ['new'], isLast: true })
    await Promise.all(waiting)
    expect(list.rows).toEqual(['new'])
  },
)

test('a server that ignores the page number is not asked for ever', async () => {
  const { list, asked } = listOf(Array<string>(20).fill('ab'))
  await list.load()
  await list.more()
  expect([list.hasMore, asked.length]).toEqual([false, 4])
})

test('pages that stay empty without an end count as a failure, and stop the requests', async () => {
  const read = vi.fn((page: number) => Promise.resolve({ rows: [], isLast: page > 1000 }))
  const list = paged<string>({ id: (row) => row, read })
  await list.load()
  expect([list.failed, list.isEmpty]).toEqual(['next', false])
  expect(read.mock.calls.length).toBeLessThan(100)
})

test('a failed refresh of an empty list does not read as empty while it is repeated', async () => {
  const { list } = listOf(['', '!', 'a'])
  await list.load()
  await list.refresh()
  const retry = list.load()
  expect(list.isEmpty).toBe(false)
  await retry
  expect(list.shown).toEqual(['a'])
})

test('loading goes on while a filter leaves no rows, and stops at a failure until the user retries', async () => {
  const wanted = ref('a')
  const { list, asked, shown } = listOf(['ab', 'cd', '!', 'ef', 'g'], (rows) =>
    rows.filter((row) => row === wanted.value),
  )
  const place = document.createElement('div')
  const slots = { default: () => '', empty: () => 'No rows' }
  createApp(() => h(PagedList as unknown as Component, { list, failure: 'Not loaded.' }, slots)).mount(place)
  await list.load()
  wanted.value = 'f'
  await vi.waitFor(() => expect(place.textContent).toContain('Not loaded.'))
  expect(asked).toEqual([1, 2, 3])
  place.querySelector('button')!.click()
  await vi.waitFor(() => expect(shown()).toBe('f'))
  wanted.value = 'z'
  await vi.waitFor(() => expect(place.textContent).toBe('No rows'))
  expect(asked).toEqual([1, 2, 3, 3, 4])
})
