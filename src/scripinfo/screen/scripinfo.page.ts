import { changesOf, keepFresh } from '@/account/changes'
import { getHoldingsData, isEquity } from '@/account/holdings'
import { storedAlerts } from '@/account/stored-alerts'
import { clsConstants } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { clsScripDetail } from '@/core/records'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { Tour } from '@/core/tour'
import { phoneKind } from '@/platform/runtime'
import { listingsOf } from '@/scrips/public/share-listings'
import { keyOfRow, keyOfScrip } from '@/services/scrips'
import type { Swipe } from '@/ui/components'
import { hasOpenOverlay } from '@/ui/overlays'
import { root } from '@/ui/stack'
import { eventsOf } from '@/watchlist/public/scrip-events'
import { quoteScreen } from '../scripinfo.routes'
import { QuoteActions } from './actions'
import { LiveQuote } from './live-quote'
import { hasDerivatives, headerTabs, hidesCompany, isCommodityOrCurrency, type TabName } from './tabs'

const hints = [
  { id: 'btnAlert', text: 'To set alerts' },
  { id: 'btnChart', text: 'To view the chart' },
]

/** Everything about one scrip. The exchange switch and a tap on one of its futures replace the scrip in place. */
export class ScripinfoPage extends Screen {
  private readonly handed = quoteScreen.take()
  selectedScrip = this.handed ?? new clsScripDetail()
  /** The scrip that recommendations are about: a tap on a future does not change it. */
  advisedScrip = this.selectedScrip
  selectedSegment: TabName = 'Overview'
  /** The tabs that have been shown; they keep their content. */
  visitedSegments: readonly TabName[] = ['Overview']
  /** The same share on each exchange. */
  exchangeScripList: readonly clsScripDetail[] = []
  showEvents = false
  /** Another number after a night: the tabs are made anew, as they show charts and levels of the day. */
  day = changesOf(['day'])
  private hasScrolled = false
  /** An order that was opened from here may have changed what is held. */
  private readonly refreshHoldings = keepFresh(this, () => ['holdings'], getHoldingsData)

  readonly quote = new LiveQuote(this, this.selectedScrip)
  readonly actions: QuoteActions = new QuoteActions(this)
  readonly tour: Tour = new Tour('scripinfo', hints, {
    canStart: () =>
      this.lifespan.phase === 'shown' && this.selectedSegment === 'Overview' && !hasOpenOverlay(),
  })
  /** Fixed when the screen opens, so that the tabs stay after a tap on a future. */
  private readonly hasDerivatives = hasDerivatives(this.selectedScrip)
  /** Without events and moving averages. Once a future of NSE has been tapped, this holds for whatever follows. */
  isComCurScrip = isCommodityOrCurrency(this.selectedScrip)

  get hasScrip() {
    return Boolean(this.handed)
  }
  get headerTabs() {
    return headerTabs(this.selectedScrip, this.hasDerivatives, this.isComCurScrip)
  }
  /** After a tap on a future, the recommendations and the rest of the screen are about different scrips. */
  get advisesAnother() {
    return String(this.advisedScrip.scripDet) !== String(this.selectedScrip.scripDet)
  }
  /** What the recommendations are about: a share on any exchange, or one contract, which may carry the share's ISIN. */
  get advisedSubject() {
    const { ISIN, scripDet } = this.advisedScrip
    return isEquity(this.advisedScrip) ? ISIN : String(scripDet)
  }
  get eventList() {
    return eventsOf(this.selectedScrip)
  }
  /** Long lists take the whole height. */
  get isListOnly() {
    return this.selectedSegment === 'Futures' || this.selectedSegment === 'OptionChain'
  }
  /** The large price has given way to a small one in the title bar. */
  get showExpandHeader() {
    return this.isListOnly || this.hasScrolled
  }
  get isScripHasAlert() {
    const own = keyOfScrip(this.selectedScrip)
    return storedAlerts().some(({ condition: [watched], triggered }) => {
      if (!watched || Number(triggered)) return false
      const { marketsegment, token } = watched.operand1
      return keyOfRow({ nMarketSegmentId: marketsegment, nToken: token }) === own
    })
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('SCRIP INFO', 'SCRIP_INFO')
    if (!this.hasScrip) return root(clsConstants.C_S_PAGE_ROUTE_MPIN)
    this.quote.initializeQuote(this.selectedScrip)
    keepFresh(this, () => ['day'], this.followDay)
    return this.getExchangeList()
  }

  onWillEnter() {
    void this.followDay()
    void this.refreshHoldings()
  }

  private async followDay() {
    this.day = changesOf(['day'])
  }

  onDidEnter() {
    if (this.hasScrip && settings.showsQuoteTour && settings.showsPriceAlerts)
      this.after(1000, this.tour.startUserJourney)
  }

  onWillLeave() {
    this.tour.end()
    this.showEvents = false
    this.actions.watchListEvent()
  }

  onBack() {
    return this.tour.end()
  }

  segmentChanged(tab: TabName) {
    this.hasScrolled = false
    this.selectedSegment = tab
    if (!this.visitedSegments.includes(tab)) this.visitedSegments = [...this.visitedSegments, tab]
  }

  /**
   * Moves to the next tab (1) or the previous one (-1), if there is one. On an iPhone the second tab is left only by a
   * short, quick swipe: a long one is meant for its cards or for the way back.
   */
  onScripInfoSwipe(step: 1 | -1, { distance, speed }: Swipe) {
    const tabs = this.headerTabs
    const place = tabs.findIndex(({ value }) => value === this.selectedSegment)
    if (phoneKind === 'ios' && place === 1 && (speed <= 0.6 || distance >= 150)) return
    const next = tabs[place + step]
    if (next) this.segmentChanged(next.value)
  }

  /** Two thresholds, so that the header does not flicker between its forms. */
  scrollContent(top: number) {
    if (top > 80) this.hasScrolled = true
    else if (top < 50) this.hasScrolled = false
  }

  /** The exchange switch. */
  toggleExchange(exchange: string) {
    const listing = this.exchangeScripList.find(({ ExchangeName }) => ExchangeName === exchange)
    if (!listing) return
    this.advisedScrip = listing
    this.show(listing)
  }

  /** A tap on a future of the scrip. */
  futureClick(future: clsScripDetail) {
    this.isComCurScrip ||= hidesCompany(future)
    this.show(future)
    this.segmentChanged('Overview')
  }

  /** The tabs of the new scrip are made anew and load when they are shown. Only the recommendations stay. */
  private show(scrip: clsScripDetail) {
    this.selectedScrip = scrip
    this.visitedSegments = this.visitedSegments.filter(
      (tab) => tab === this.selectedSegment || tab === 'Recommendations',
    )
    this.quote.initializeQuote(scrip)
    // A tab that the new scrip does not have cannot stay open.
    if (!this.headerTabs.some(({ value }) => value === this.selectedSegment)) this.segmentChanged('Overview')
  }

  private async getExchangeList() {
    const scrip = this.selectedScrip
    this.exchangeScripList = await listingsOf(scrip).catch(() => [scrip].filter(isEquity))
  }

  toggleEvents(isOpen: boolean) {
    this.showEvents = isOpen
  }

  /** A tap on an event leads to the tab that tells more. */
  eventclick(type: string) {
    this.showEvents = false
    const tab: TabName = type === 'Reco' ? 'Recommendations' : 'Events'
    if (this.headerTabs.some(({ value }) => value === tab)) this.segmentChanged(tab)
  }
}
