import { getBalanceInfo } from '@/account/balances'
import { keepToday } from '@/account/changes'
import { SdkCommunicationService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { openChart } from '@/derivatives/public/open-chart'
import { quotesOf } from '@/feed'
import { favouriteIndices, loadFavouriteIndices } from '@/indices/public/favourite-indices'
import { followIndices, type IndexRow } from '@/indices/public/index-row'
import type { TrendingNewsEntry } from '@/notifications/public/trending-news'
import { openPushed } from '@/orderentry/public/open-recommended-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import { chartedIndex, readIndexStrip } from '@/scrips/public/charted-indices'
import { withScrip } from '@/scrips/public/with-scrip'
import { rowOfKey } from '@/services/scrips'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { EventsCalendar } from '../events/events-calendar'
import { bannersIn } from './banner'
import { failedSections } from './failed-sections'
import { FavouriteScreeners } from './favourite-screeners'
import { MarketNews } from './market-news'
import { PublicIssues } from './public-issues'
import { offeredSections, ownSections, type MarketSection } from './sections'

/** The markets at a glance: a long page of sections, most of which load when the user comes near them. */
export class MarketmainPage extends Screen {
  readonly quotes = quotesOf(this)
  readonly screeners = new FavouriteScreeners()
  readonly news = new MarketNews()
  readonly calendar = new EventsCalendar()
  readonly issues = new PublicIssues(this)

  readonly isSdkMode = g.isSdkMode
  readonly tabInfoData = ownSections()
  readonly promotionalData = bannersIn(CommonMethods.getPromotionalData())
  sections = offeredSections()
  /** The section in view. */
  labelSelected = this.sections[0]!.value
  private indexState: Loaded<IndexRow[]> = loading()
  private isReloading = false
  private readonly renewDay = keepToday(this, this.beginDay)

  /** The client's favourite indices, as all screens share them. */
  get favouriteDetails(): Loaded<IndexRow[]> {
    const rows = favouriteIndices()
    return rows.length ? ready(rows) : this.indexState
  }

  /** Recommendations, alerts or order messages wait to be read. */
  get notificationFlag() {
    const { recommendations, alerts, ordermessages } = g.User.notificationFlag
    return Boolean(recommendations || alerts || ordermessages)
  }

  /** The sections that have an element of their own. */
  get offered() {
    return this.sections.filter(({ anchor }) => anchor).map(({ value }) => value)
  }

  onCreate() {
    void AnalyticsService.setVisitedScreen('MARKET MAIN', 'MARKET_MAIN')
    this.listen('MF_ALLOWED', () => (this.sections = offeredSections()))
    this.listen('IPOUPDATEORDERDETAILS', () => this.issues.ipo.refresh())
    this.observe(favouriteIndices, this.followFavourites)
    this.observe(() => this.news.scripKeys, this.followNews)
    this.observe(() => failedSections(this).length, this.onFailures)
    this.listen('NW:SWITCH', (isOnline) => isOnline && this.reloadFailed())
    this.followFavourites()
  }

  onWillEnter() {
    void this.renewDay()
    void this.loadFavourites()
    void this.screeners.fetchFavScreeners()
    void this.issues.enter()
    if (!g.User.isGuestUser) void getBalanceInfo()
  }

  onDidEnter() {
    return openPushed()
  }

  /** An open sheet would stand above the next screen. */
  onWillLeave() {
    this.calendar.showSearchPopupEvents(false)
  }

  private async beginDay() {
    await Promise.all([this.loadFavourites(), this.calendar.beginDay(), this.news.beginDay()])
  }

  async loadFavourites() {
    this.indexState = loading()
    this.indexState = await loadFavouriteIndices().then(
      ready,
      failed<IndexRow[]>('The indices could not be loaded.'),
    )
  }

  private followFavourites() {
    followIndices(this.quotes, favouriteIndices())
  }

  private followNews() {
    this.quotes.want('touchline', this.news.scripKeys)
  }

  /** When one section is tried again, the others are too: a lost connection stops several at once. */
  private onFailures(count: number, before: number) {
    if (count < before) void this.reloadFailed()
  }

  private async reloadFailed() {
    if (this.isReloading) return
    this.isReloading = true
    await Promise.allSettled(failedSections(this).map((load) => load()))
    this.isReloading = false
  }

  /** Loads what a section shows, when the user comes near it for the first time. */
  reach(section: string) {
    if (section === 'news') return this.news.reach()
    if (section === 'events') return this.calendar.reach()
    if (section === 'ipo' || section === 'nfo' || section === 'ofs') return this.issues.reach(section)
  }

  /** A tab was tapped. Returns the section to scroll to; guests are asked to log in for some. */
  scrollToLabel(label: string): MarketSection | undefined {
    const section = this.sections.find(({ value }) => value === label)
    if (!section || (!section.anchor && checkGuestMode())) return undefined
    this.labelSelected = label
    return section
  }

  setTabSelection(label: string) {
    this.labelSelected = label
  }

  goBacktoSDK() {
    void SdkCommunicationService.exitZolt('back', true)
  }

  /** Opens the chart of the index that was charted last. */
  async Deravaviz() {
    const { indices, lastselindex } = await readIndexStrip()
    const index = indices[lastselindex] ?? indices[0]
    if (index && this.lifespan.phase === 'shown') openChart(chartedIndex(index), { allowGuests: true })
  }

  scripInfo({ scripKey }: TrendingNewsEntry) {
    return withScrip(this, rowOfKey(scripKey), openQuote)
  }
}
