// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { createApp, h, reactive } from 'vue'
import { future } from '@/core/database/testing/sample-rows'
import { legOfRow } from '@/exchange/orders/spread-leg'
import LegCard from './leg-card.component.vue'
import type { TicketLegs } from './ticket-legs'

test.each([
  ['', 'More Limit', '237.90'],
  ['0.00', 'Less Limit', '237.80'],
  ['240.00', 'More Limit', '240.05'],
])('the limit "%s" shows no other price, and "%s" makes it %s', (limit, button, stepped) => {
  const leg = reactive({
    ...legOfRow(future(5), { legbuysell: 'SELL', legpricetoggle: 'limitlegPrice', legopenclose: true }),
    selmarketlegPrice: '237.85',
    sellimitlegPrice: limit,
  })
  const legs = { setLimit: (text: string) => (leg.sellimitlegPrice = text), leglimitpriceLostFocus() {} }
  const place = document.createElement('div')
  createApp(() => h(LegCard, { leg, legs: legs as unknown as TicketLegs, index: 0 })).mount(place)
  const step = place.querySelector<HTMLButtonElement>(`[aria-label="${button}"]`)!
  const input = step.parentElement!.querySelector('input')!
  expect([input.value, input.placeholder]).toEqual([limit, ''])
  step.click()
  expect(leg.sellimitlegPrice).toBe(stepped)
})
