import { g, type MarketEvent } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { WatchlistService } from '@/services'
import { keyOfScrip, lookUpScrips } from '@/services/scrips'
import { loadEvents } from './scrip-events'

/** A scrip's latest event, or a recommendation. */
export interface ScripEvent {
  event: MarketEvent
  /** How many events the scrip has; 0 for a recommendation. */
  eventCount: number
}

const mostRecommendations = 10
const isRecommendation = ({ type }: MarketEvent) => type === 'Reco'

/** Recommendations, and the events of the scrips in the user's own lists. Each name comes once. */
export async function eventsToKnow(ownListIds: readonly Numeric[]) {
  const byName = new Map<string | undefined, ScripEvent>()
  // The latest recommendation comes first; an older one may say the opposite.
  for (const one of recommended()) if (!byName.has(one.event.name)) byName.set(one.event.name, one)
  // A company's event takes the place of a recommendation.
  for (const one of await inLists(ownListIds)) byName.set(one.event.name, one)
  return [...byName.values()]
}

const recommended = (): ScripEvent[] =>
  g.EventList.filter(isRecommendation)
    .slice(0, mostRecommendations)
    .map((event) => ({ event, eventCount: 0 }))

/** One entry for each scrip that has an event, whatever the number of lists in which it stands. */
async function inLists(ids: readonly Numeric[]) {
  const found = new Map<string, ScripEvent>()
  for (const id of ids) {
    const scrips = await WatchlistService.getWatchlistProfileScrip(id).catch(() => null)
    for (const key of scrips?.map(keyOfScrip) ?? []) {
      const events = g.EventListKeyValue.getItem(key) ?? []
      const [event] = events
      if (event && !isRecommendation(event)) found.set(key, { event, eventCount: events.length })
    }
  }
  return [...found.values()]
}

export const scripsOfEvents = (events: readonly ScripEvent[]) =>
  lookUpScrips(events.map(({ event }) => ({ nMarketSegmentId: event.mktid, nToken: event.token })))

/** Fills `g.EventListScrip` for a user who has not been to the watchlist. Rejects when that fails. */
export async function loadEventScrips() {
  const { User } = g
  if (g.EventListScrip.length || User.isGuestUser) return
  await loadEvents()
  const lists = (await WatchlistService.getWatchlistProfile()) ?? []
  const scrips = await scripsOfEvents(await eventsToKnow(lists.map(({ id }) => id)))
  // The watchlist may have been quicker.
  if (User === g.User && !g.EventListScrip.length) g.EventListScrip = scrips
}
