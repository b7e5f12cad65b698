import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { g, type MarketEvent } from '@/core/state'
import type { Tick } from '@/feed'
import { glbEvtService, WatchlistService } from '@/services'
import { keyOfScrip, lookUpScrips } from '@/services/scrips'
import { markHeld } from '@/shell/public/holdings'
import { eventsOf } from '../public/scrip-events'
import { dontMissId, isSameList } from './kinds-of-list'
import type { WatchlistPage } from './watchlist.page'

/** One of the "Don't Miss" cards. */
export interface EventCard {
  event: MarketEvent
  /** How many events the scrip has; 0 for a recommendation. */
  eventCount: number
  /** Once it has been looked up. */
  scripDetail?: clsScripDetail
  tick?: Tick
}

const mostRecommendations = 10
const isRecommendation = ({ type }: MarketEvent) => type === 'Reco'
const keyOfEvent = ({ mktid, token }: MarketEvent) => `${mktid}_${token}`

/** Recommendations, and upcoming events of the companies in the user's own lists. */
export class WatchlistEvents extends Model {
  eventList: EventCard[] = []
  /** The scrips of the "Don't Miss" list. */
  whatsHotScripList: clsScripDetail[] = []
  private fetching: Promise<void> = Promise.resolve()

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  get isDontMissExists() {
    return this.eventList.length > 0
  }

  /** The scrips of the cards, as soon as they are known. */
  async scrips() {
    await this.fetching
    return this.whatsHotScripList
  }

  async fetchEventList() {
    this.fetching = this.buildCards()
    await this.fetching
    if (isSameList(this.page.selProfileId, dontMissId)) await this.page.lists.load()
    else this.page.quotes.follow()
  }

  private async buildCards() {
    const { User } = g
    try {
      await glbEvtService.fetchEvents()
    } catch (error) {
      // What was known before is still shown.
      logError('WatchlistPage', 'fetchEventList2', error)
    }
    const cards = eachNameOnce([...recommended(), ...(await this.inOwnLists())])
    const scrips = await this.scripsOf(cards)
    if (User !== g.User) return
    const byKey = new Map(scrips.map((scrip) => [keyOfScrip(scrip), scrip]))
    this.eventList = cards.map((card) => {
      const scripDetail = byKey.get(keyOfEvent(card.event))
      return { ...card, scripDetail, tick: scripDetail && this.page.quotes.tick(scripDetail.scripDet) }
    })
    this.whatsHotScripList = scrips
    g.EventListScrip = scrips.map(markHeld)
    this.applyEventToWatchList()
  }

  /** One card for each scrip that has an event, whatever the number of lists in which it stands. */
  private async inOwnLists() {
    const cards = new Map<string, EventCard>()
    for (const { nWatchListId, sCreatedBy } of this.page.ownLists) {
      const scrips = await WatchlistService.getWatchlistProfileScrip(nWatchListId, sCreatedBy).catch(
        () => null,
      )
      for (const key of scrips?.map(keyOfScrip) ?? []) {
        const events = g.EventListKeyValue.getItem(key) ?? []
        const [event] = events
        if (event && !isRecommendation(event)) cards.set(key, { event, eventCount: events.length })
      }
    }
    return [...cards.values()]
  }

  private async scripsOf(cards: EventCard[]) {
    const rows = cards.map(({ event }) => ({ nMarketSegmentId: event.mktid, nToken: event.token }))
    try {
      return await lookUpScrips(rows)
    } catch (error) {
      logError('WatchlistPage', 'fetchEventList1', error)
      toastservice.showAtBottom('Unable to get scrip details.')
      return []
    }
  }

  /** Marks the rows whose scrips have events. */
  applyEventToWatchList() {
    for (const row of this.page.watchListScripts) row.hots = eventsOf(row.scripDetail)
  }
}

const recommended = (): EventCard[] =>
  g.EventList.filter(isRecommendation)
    .slice(0, mostRecommendations)
    .map((event) => ({ event, eventCount: 0 }))

/** The last card of a name counts, at the place of the first. */
const eachNameOnce = (cards: EventCard[]) => [
  ...new Map(cards.map((card) => [card.event.name, card])).values(),
]
