// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, shallowRef } from 'vue'
import type { WatchlistPage } from '../screen/watchlist.page'
import EventCardView from './event-card.vue'

/**
 * Without `buysell`, the event names no side.
 */
const cardOf = (type: string, buysell?: string) => ({
  event: { type, mktid: 1, token: 22, name: 'SBIN', event: type, buysell },
  eventCount: 0,
})

test('a card that stays on show offers the order of its newest event', async () => {
  const showOrderEntryFromEvents = vi.fn()
  const page = { actions: { showOrderEntryFromEvents } } as unknown as WatchlistPage
  const card = shallowRef(cardOf('Reco', 'BUY'))
  const root = document.createElement('div')
  // The render function reads `card.value`, so a new card reaches the component already mounted,
  // and anything it kept from the first card would show.
  createApp(() => h(EventCardView, { card: card.value, page })).mount(root)
  // Looked up on each call, since the button can vanish and return between cards.
  const button = () => root.querySelector<HTMLButtonElement>('.order')
  const become = (next: typeof card.value) => {
    card.value = next
    return nextTick()
  }

  await become(cardOf('Reco', 'SELL'))
  expect(button()?.textContent).toContain('Sell')
  button()!.click()
  expect(showOrderEntryFromEvents).toHaveBeenCalledExactlyOnceWith('S', card.value)
  // The broker says something of an earlier call, and advises neither to buy nor to sell.
  await become(cardOf('Reco'))
  expect(button()).toBeNull()
  // Unlike a recommendation, a corporate event keeps its button without a side, under a neutral
  // label.
  await become(cardOf('Corporate'))
  expect(button()?.textContent).toContain('Trade')
})
