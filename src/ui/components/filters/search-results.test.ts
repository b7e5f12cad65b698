// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, shallowRef, type Component } from 'vue'
import { failed, loading, ready, type Loaded } from '../states/loaded'
import { searchedOf } from './search-on'
import SearchResults from './search-results.vue'

test('a search says that nothing matches only where it could look', async () => {
  const list = shallowRef<Loaded<string[]>>(loading())
  const load = vi.fn(async () => {})
  const place = document.createElement('div')
  createApp(() =>
    h(SearchResults as unknown as Component, {
      items: list.value.data ?? [],
      list: searchedOf(list.value, load),
      id: String,
      nameOf: String,
      text: 'itc',
      empty: 'No positions',
    }),
  ).mount(place)
  const text = async (now = list.value) => {
    list.value = now
    await nextTick()
    return place.textContent
  }
  const unfinished = 'The search could not be finished.Try again'
  expect(await text()).toBe('')
  expect(await text(failed<string[]>('Offline')())).toBe(unfinished)
  place.querySelector('button')!.click()
  expect(load).toHaveBeenCalledOnce()
  expect(await text(ready(['TCS']))).toBe('No positions')
  expect(await text(loading(list.value))).toBe('No positions')
  expect(await text(failed('Offline', list.value)())).toBe(unfinished)
})
