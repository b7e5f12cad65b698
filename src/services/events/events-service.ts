import { Dictionary } from '@/core/dictionary'
import { g, type MarketEvent } from '@/core/state'
import { indianDay } from '@/platform/indian-time'
import { reported } from '../gateway'
import { corporateEvents } from './corporate-events'
import { recommendations } from './recommendations'

/** The load that is under way, and for whom. */
let running: { user: typeof g.User; done: Promise<void> } | undefined

/** For whom and on which day the list was last loaded in full; "" before that. */
let loadedFor = ''
const clientAndDay = () => `${g.User.userId} ${indianDay()}`

/**
 * Whether the list is there and still good. It outlasts nights and logins, and would go on showing what the broker has
 * recommended to another client, or until yesterday.
 */
export const hasEvents = () => g.EventList.length > 0 && loadedFor === clientAndDay()

/**
 * Fills `g.EventList` and, by mapped segment id, "_" and token, `g.EventListKeyValue`; recommendations come first.
 * Screens that ask at the same time share one load.
 */
export async function fetchEvents() {
  if (running?.user === g.User) return running.done
  const own = { user: g.User, done: reported('glbEvtService', 'fetchEvents', load()) }
  running = own
  try {
    await own.done
  } finally {
    if (running === own) running = undefined
  }
}

const isAdvice = ({ type }: MarketEvent) => type === 'Reco'
const told = <Value>(source: PromiseSettledResult<Value>) =>
  source.status === 'fulfilled' ? source.value : undefined

/** When one of the two sources fails, what it told before stays, and the failure is passed on. */
async function load() {
  const { User } = g
  const wanted = clientAndDay()
  const [advice, corporate] = await Promise.allSettled([recommendations(), corporateEvents()])
  if (User !== g.User) return
  const events = [
    ...(told(advice) ?? g.EventList.filter(isAdvice)),
    ...(told(corporate) ?? g.EventList.filter((event) => !isAdvice(event))),
  ]
  const byScrip = new Dictionary<MarketEvent[]>()
  for (const event of events) {
    const key = `${event.mktid}_${event.token}`
    byScrip.Add(key, [...(byScrip.getItem(key) ?? []), event])
  }
  g.EventList = events
  g.EventListKeyValue = byScrip
  for (const source of [advice, corporate]) if (source.status === 'rejected') throw source.reason
  loadedFor = wanted
}
