import { changesOf } from '@/account/changes'
import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { g, type MarketEvent } from '@/core/state'
import type { Tick } from '@/feed'
import { glbEvtService } from '@/services'
import { keyOfScrip } from '@/services/scrips'
import type { Loaded } from '@/ui/components'
import { dontMissId, isSameList } from '../lists/kinds-of-list'
import { eventsToKnow, scripsOfEvents, type ScripEvent } from '../public/event-scrips'
import { eventsOf } from '../public/scrip-events'
import type { WatchlistPage } from '../screen/watchlist.page'

/** One of the "Don't Miss" cards. */
export interface EventCard extends ScripEvent {
  /** Once it has been looked up. */
  scripDetail?: clsScripDetail
  tick?: Tick
}

type LoadState = Loaded<unknown>['state']

const keyOfEvent = ({ mktid, token }: MarketEvent) => `${mktid}_${token}`

/** Recommendations, and upcoming events of the companies in the user's own lists. */
export class WatchlistEvents extends Model {
  eventList: EventCard[] = []
  /** The scrips of the "Don't Miss" list. */
  whatsHotScripList: clsScripDetail[] = []
  /** Of the latest load. Earlier cards stay on show whatever comes of it. */
  state: LoadState = 'loading'
  /** The day of the latest load, as `changesOf` counts them. */
  private day?: number
  private fetching: Promise<void> = Promise.resolve()

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  get isDontMissExists() {
    return this.eventList.length > 0
  }

  /** How many there are, if that is known. */
  get count() {
    return this.isDontMissExists || this.state === 'ready' ? this.eventList.length : undefined
  }

  /** The scrips of the cards, as soon as they are known. Repeats a load that has failed. */
  async scrips() {
    if (this.state === 'failed') this.fetching = this.buildCards()
    await this.fetching
    return this.knownScrips()
  }

  private async knownScrips() {
    if (this.state === 'failed' && !this.whatsHotScripList.length) throw new Error('The events did not come')
    return this.whatsHotScripList
  }

  async fetchEventList() {
    this.fetching = this.buildCards()
    await this.fetching
    if (isSameList(this.page.selProfileId, dontMissId)) await this.page.lists.load(this.knownScrips)
    else this.page.quotes.follow()
  }

  /** For a tap, and on returning to the screen, which may have been covered at midnight. */
  catchUp() {
    const isOfAnotherDay = this.day !== undefined && this.day !== changesOf(['day'])
    if (this.state === 'failed' || isOfAnotherDay) void this.fetchEventList()
  }

  private async buildCards() {
    const { User } = g
    this.state = 'loading'
    this.day = changesOf(['day'])
    let state: LoadState = 'ready'
    const fail = (method: string) => (error: unknown) => {
      state = 'failed'
      logError('WatchlistPage', method, error)
    }
    await glbEvtService.fetchEvents().catch(fail('fetchEventList2'))
    const cards: EventCard[] = await eventsToKnow(this.page.ownLists.map(({ nWatchListId }) => nWatchListId))
    const scrips = await scripsOfEvents(cards).catch((error: unknown) => {
      fail('fetchEventList1')(error)
      toastservice.showAtBottom('Unable to get scrip details.')
      return []
    })
    if (User !== g.User) return
    this.state = state
    const byKey = new Map(scrips.map((scrip) => [keyOfScrip(scrip), scrip]))
    this.eventList = cards.map((card) => {
      const scripDetail = byKey.get(keyOfEvent(card.event))
      return { ...card, scripDetail, tick: scripDetail && this.page.quotes.tick(scripDetail.scripDet) }
    })
    this.whatsHotScripList = scrips
    g.EventListScrip = scrips
    this.applyEventToWatchList()
  }

  /** Marks the rows whose scrips have events. */
  applyEventToWatchList() {
    for (const row of this.page.watchListScripts) row.hots = eventsOf(row.scripDetail)
  }
}
