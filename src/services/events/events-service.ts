import { Dictionary } from '@/core/dictionary'
import { g, type MarketEvent } from '@/core/state'
import { reported } from '../gateway'
import { corporateEvents } from './corporate-events'
import { recommendations } from './recommendations'

/** Fills `g.EventList` and, by mapped segment id, "_" and token, `g.EventListKeyValue`; recommendations come first. */
export const fetchEvents = () => reported('glbEvtService', 'fetchEvents', load())

async function load() {
  const events = (await Promise.all([recommendations(), corporateEvents()])).flat()
  const byScrip = new Dictionary<MarketEvent[]>()
  for (const event of events) {
    const key = `${event.mktid}_${event.token}`
    byScrip.Add(key, [...(byScrip.getItem(key) ?? []), event])
  }
  g.EventList = events
  g.EventListKeyValue = byScrip
}
