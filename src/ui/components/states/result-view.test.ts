// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { createApp, h } from 'vue'
import type { Outcome, OutcomeEntry } from '@/services'
import ResultView from './result-view.vue'

const accepted: OutcomeEntry = { state: 'accepted', name: 'TCS', orderId: '101', reason: '' }
const refused: OutcomeEntry = { state: 'refused', name: 'ITC', orderId: '102', reason: 'No funds' }
const unknown: OutcomeEntry = { state: 'unknown', orderId: '', reason: '' }

test.each<[Outcome['state'], OutcomeEntry[], string[], string[]]>([
  ['accepted', [accepted], ['Placed', 'Note', 'Order ID : 101'], ['Retry']],
  ['partial', [accepted, refused], ['1 of 2', 'ITC', 'No funds', '101'], ['Placed', 'Note', '102', 'Retry']],
  ['refused', [refused], ['No funds', 'Retry'], ['Placed', 'Note', '102']],
  ['unknown', [unknown], ['unknown', 'Check your orders'], ['Placed', 'Note', 'Retry']],
  ['unknown', [accepted, refused, unknown], ['101', 'No funds', 'Not confirmed'], ['Placed', 'Retry']],
])('%s with %j', (state, entries, shown, hidden) => {
  const place = document.createElement('div')
  const props = { outcome: { state, entries }, acceptedText: 'Placed', lookIn: 'your orders' }
  const slots = { default: () => 'Note', actions: () => 'View', retry: () => 'Retry' }
  createApp(() => h(ResultView, props, slots)).mount(place)
  for (const text of [...shown, 'View']) expect(place.textContent).toContain(text)
  for (const text of hidden) expect(place.textContent).not.toContain(text)
})
