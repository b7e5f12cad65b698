// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import type { InfoType } from './contents'
import InfoPopoverComponent from './info-popover.component.vue'

/**
 * The popover is mounted in a detached element, so tests look things up through `find`. A selector
 * that matches nothing gives null there, and the test fails on its use.
 */
function show(type: InfoType, text?: string) {
  const place = document.createElement('div')
  const onClose = vi.fn()
  createApp(InfoPopoverComponent, { type, text, onClose }).mount(place)
  return { find: (selector: string) => place.querySelector<HTMLElement>(selector)!, onClose }
}

// Type 1 keeps its own text over the caller's, while 16 has none to keep. Markup must come out as
// plain characters.
test.each<[InfoType, string | undefined, string]>([
  [1, 'To view Index details', 'To view scrip details'],
  [16, '<b>To select exchange</b>', '<b>To select exchange</b>'],
  [11, 'NAV as on 26 Jun', 'NAV as on 26 Jun.'],
  [11, undefined, '.'],
  [21, undefined, ''],
])('type %i with the text %j shows %j', (type, text, shown) => {
  expect(show(type, text).find('p').textContent).toBe(shown)
})

// The lists hold every call: [[29]] is one call with the type, [] is none. Type 4 closes on any
// tap, yet its button must not close it twice.
test.each<[InfoType, string, unknown[][]]>([
  [29, '.coach > button', [[29]]],
  [29, '.skip', [[undefined]]],
  [3, '[aria-label=Close]', [[3]]],
  [3, 'p', []],
  [4, 'p', [[4]]],
  [4, '[aria-label=Close]', [[4]]],
])('on type %i a tap on %s closes with %j', (type, selector, results) => {
  const { find, onClose } = show(type)
  find(selector).click()
  expect(onClose.mock.calls).toEqual(results)
})
