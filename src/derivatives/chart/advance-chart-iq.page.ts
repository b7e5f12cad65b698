import { keepFresh } from '@/account/changes'
import { AnalyticsService } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { scripName } from '@/core/widgets'
import { quotesOf, type clsTouchlineResponse } from '@/feed'
import { openIndexDetails } from '@/indices/public/open-index'
import { openOrder, type Side } from '@/orderentry/public/open-order'
import { orientation } from '@/platform/display/orientation'
import {
  chartedIndex,
  readIndexStrip,
  storeIndexStrip,
  type IndexStrip,
} from '@/scrips/public/charted-indices'
import { segmentOf } from '@/scrips/public/index-master'
import { go } from '@/ui/stack'
import { chartScreen } from '../derivatives.routes'
import { DrawnChart } from './drawn-chart'
import { OutsideChart } from './outside-chart'

/** The chart of one scrip or index, full screen. */
export class AdvanceChartIqPage extends Screen {
  selectedScrip?: clsScripDetail = chartScreen.take()
  canTurn = false
  charLandscape = false
  showContext = false
  strip: IndexStrip = { indices: [], lastselindex: 0 }
  readonly outside = new OutsideChart()
  readonly drawn = new DrawnChart()
  readonly quotes = quotesOf(this, { fullLtp: true })
  private charted?: clsScripDetail
  /** The search for another scrip keeps the way the phone is held. */
  private lookupopen = false
  private stopFollowing = () => {}

  onCreate() {
    AnalyticsService.setVisitedScreen('ADVANCE CHART IQ', 'ADVANCE_CHART_IQ')
    // After a night, yesterday's prices would pass for today's.
    keepFresh(this, () => ['day'], this.drawn.refresh)
  }

  async onWillEnter() {
    this.lookupopen = false
    this.stopFollowing = orientation.follow((isLandscape, canTurn) =>
      Object.assign(this, { charLandscape: isLandscape, canTurn }),
    )
    if (this.isChartIQ) void orientation.unlock()
    this.strip = await readIndexStrip()
    const first = this.strip.indices[this.strip.lastselindex] ?? this.strip.indices[0]
    this.showScrip(this.chosenInSearch() ?? this.selectedScrip ?? chartedIndex(first!))
  }

  onWillLeave() {
    this.stopFollowing()
    if (!this.lookupopen) {
      this.charLandscape = false
      void orientation.unlock().then(() => orientation.lock('portrait'))
    }
    if (this.strip.indices.length) void storeIndexStrip(this.strip)
  }

  /** What the searches leave for the chart. */
  private chosenInSearch() {
    if (!g.User.searchScrip) return undefined
    const scrip = g.User.selectedScrip as clsScripDetail
    scrip.symbol ||= scrip.sIndexDesc ?? ''
    g.User.selectedArray = []
    g.User.selectedScrip = undefined
    g.User.searchScrip = false
    return scrip
  }

  get isChartIQ() {
    return this.outside.isChartIQ
  }

  /** An index can't be traded: it has its options and futures instead. */
  get isIndex() {
    return Boolean(Number(this.selectedScrip?.spotIndex))
  }

  /** The strip changes the index, unless the app draws the chart. */
  get canSearch() {
    return !this.isIndex || !this.isChartIQ
  }

  /** A phone on its side has no room for it beside the controls of the app's own chart. */
  get hasStrip() {
    return this.isIndex && this.strip.indices.length > 0 && (this.isChartIQ || !this.charLandscape)
  }

  get tick() {
    return this.selectedScrip && this.quotes.tick(this.selectedScrip.scripDet)
  }

  /** The contract as lists name it, "25 JAN 48000 CE": its month alone would suit many others. Empty for a share. */
  get contract() {
    return this.selectedScrip && scripName(this.selectedScrip, 'Watchlist')?.contract
  }

  private showScrip(scrip: clsScripDetail) {
    this.selectedScrip = scrip
    this.quotes.want(this.isIndex ? 'index' : 'touchline', [scrip.scripDet], this.receiveTouchlineResponse)
    this.quotes.want(this.isIndex ? 'touchline' : 'index', [])
    const isShown = this.charted === scrip
    this.charted = scrip
    if (this.isChartIQ) return isShown || this.outside.start(scrip)
    void (isShown ? this.drawn.refresh() : this.drawn.start(scrip))
  }

  /** The ticket takes the scrip with its latest quote. */
  receiveTouchlineResponse(quote: clsTouchlineResponse) {
    const { LTP, BuyPrice, BuyQty, SellPrice, SellQty } = quote
    Object.assign(this.selectedScrip!, { LTP, BuyPrice, BuyQty, SellPrice, SellQty })
    this.outside.receiveTick(quote)
  }

  showIndexDetails(position: number) {
    const index = this.strip.indices[position]!
    AnalyticsService.logActivities('CHART_INDICES', { name: index.sIndexDesc, userID: g.User.userId })
    this.strip.lastselindex = position
    this.showScrip(chartedIndex(index))
  }

  /** The place of the charted index in the strip; -1 for one that is not there. */
  get selectedindiceidx() {
    const { MktSegId, token } = this.selectedScrip?.scripDet ?? {}
    return this.strip.indices.findIndex(
      (index) => String(index.nToken) === String(token) && segmentOf(index) === MktSegId,
    )
  }

  optionschain() {
    this.openIndex('OptionChain')
  }

  Futuresoption() {
    this.openIndex('Futures')
  }

  private openIndex(tab: 'OptionChain' | 'Futures') {
    const { scripDet, symbol } = this.selectedScrip!
    openIndexDetails({ nToken: scripDet.token, nMarketSegmentId: scripDet.MktSegId, sIndexDesc: symbol }, tab)
  }

  showOrderEntry(side: Side) {
    openOrder(side, this.selectedScrip!, { guestPrompt: 'order' })
  }

  showLookUp() {
    this.lookupopen = true
    go('chart-lookup')
  }

  addindices() {
    go('indicesLookup', {})
  }

  async rotatePhone() {
    await orientation.unlock()
    await orientation.lock(this.charLandscape ? 'portrait' : 'landscape')
  }
}
