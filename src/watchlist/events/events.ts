import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { g, type MarketEvent } from '@/core/state'
import type { Tick } from '@/feed'
import { glbEvtService } from '@/services'
import { keyOfScrip } from '@/services/scrips'
import { markHeld } from '@/account/holdings'
import { eventsToKnow, scripsOfEvents, type ScripEvent } from '../public/event-scrips'
import { eventsOf } from '../public/scrip-events'
import { dontMissId, isSameList } from '../lists/kinds-of-list'
import type { WatchlistPage } from '../screen/watchlist.page'

/** One of the "Don't Miss" cards. */
export interface EventCard extends ScripEvent {
  /** Once it has been looked up. */
  scripDetail?: clsScripDetail
  tick?: Tick
}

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
    const cards: EventCard[] = await eventsToKnow(this.page.ownLists.map(({ nWatchListId }) => nWatchListId))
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

  private async scripsOf(cards: EventCard[]) {
    try {
      return await scripsOfEvents(cards)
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
