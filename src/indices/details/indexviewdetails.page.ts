/*
 * Shows one index in four tabs that share one set of live quotes. The index is taken as JSON on
 * construction; onCreate() asks for its quote and picks the first tab, and onWillEnter() loads it.
 * A later change of tab passes mayShow(), drops the old rows from the quotes and runs showTab().
 * The constituents and futures models read the index, the quotes and the current tab back from the
 * page, so indicedetails has to be set before they load.
 */
import { keepFresh } from '@/account/changes'
import { CommonMethods } from '@/core/common'
import type { ScripRow } from '@/core/database'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { clsScripDetail } from '@/core/records'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { openChart } from '@/derivatives/public/open-chart'
import { quotesOf, type clsTouchlineResponse } from '@/feed'
import { openOrder } from '@/orderentry/public/open-order'
import { orientation } from '@/platform/display/orientation'
import { openQuote } from '@/scripinfo/public/open-quote'
import { searchTextOf } from '@/scrips/public/scrip-names'
import { withScrip } from '@/scrips/public/with-scrip'
import { feedKeyOf, rowOfKey } from '@/services/scrips'
import { replace } from '@/ui/stack'
import type { ScripToAdd } from '@/watchlist/public/scrip-to-add'
import { indexDetailsScreen } from '../indices.routes'
import { isFavouriteIndex, loadFavouriteIndices, toggleFavouriteIndex } from '../public/favourite-indices'
import { localIndex, showIndexQuote } from '../public/index-row'
import { indexKeyOf, type IndexRef } from '../public/open-index'
import type { Constituent } from './constituent'
import { IndexConstituents } from './constituents'
import { IndexFutures } from './futures'
import { IndexOverview } from './overview'

export type IndexTab = 'Constituents' | 'Overview' | 'Futures' | 'OptionChain'

/**
 * The order is also that of swiping, since onIndexViewSwipe() moves by position in this array.
 */
const indexTabs = [
  { value: 'Constituents', text: 'Constituents' },
  { value: 'Overview', text: 'Overview' },
  { value: 'Futures', text: 'Futures' },
  { value: 'OptionChain', text: 'Option Chain' },
] as const

/** An index: its shares, its day, its futures and options. */
export class IndexviewdetailsPage extends Screen<{ optionfuture?: 'OptionChain' | 'Futures' }> {
  /**
   * Fields are set from top to bottom, so this must stay above idexDetails, which parses it.
   */
  private readonly handed = indexDetailsScreen.take()
  readonly idexDetails = localIndex(JSON.parse(this.handed ?? '{}') as IndexRef)
  /** The index and the rows of the current tab. The option chain has its own prices. */
  readonly quotes = quotesOf(this, { fullLtp: true })
  /**
   * The models receive a page still under construction: a constructor that read indicedetails
   * would find it undefined.
   */
  readonly constituents = new IndexConstituents(this)
  readonly overview = new IndexOverview(this)
  readonly futures = new IndexFutures(this)
  indicedetails: IndexTab = 'Constituents'
  /** From its first visit on the chain stays in the page, with what it has loaded. */
  hasOpenedChain = false
  /** A share is being looked up for an order. */
  disabledAll = false
  selecteScripAddToWatchlist?: ScripToAdd
  private readonly refresh = keepFresh(this, () => ['day'], this.showTab)

  onCreate() {
    void AnalyticsService.setVisitedScreen('INDEX VIEW DETAILS', 'INDEX_VIEW_DETAILS')
    if (!this.hasIndex) return
    void loadFavouriteIndices().catch(() => {})
    // The index is wanted under a kind of its own, apart from the 'touchline' rows that change
    // with the tab.
    this.quotes.want('index', [indexKeyOf(this.idexDetails)], this.receiveTouchlineResponse)
    const { optionfuture } = this.params
    // A guest who asked for the option chain is refused here and stays on the first tab,
    // Constituents.
    if (optionfuture && this.mayShow(optionfuture)) this.indicedetails = optionfuture
  }

  /** A menu can open the screen without an index. */
  get hasIndex() {
    return this.handed !== undefined
  }

  async onWillEnter() {
    void orientation.lock('portrait')
    // Without an index idexDetails comes from '{}', so nothing may be loaded for it.
    if (!this.hasIndex) return replace('indexview')
    await this.refresh()
  }

  /**
   * True means that the step back has been used up: the first one closes the watchlist choice, and
   * the next one leaves the page.
   */
  onBack() {
    if (!this.selecteScripAddToWatchlist) return false
    this.selecteScripAddToWatchlist = undefined
    return true
  }

  receiveTouchlineResponse(quote: clsTouchlineResponse) {
    showIndexQuote(this.idexDetails, quote)
    this.overview.show(quote)
  }

  // Tabs

  /** They wait for the constituents and the futures. */
  get tabs() {
    // Only the load of the current tab counts, and a failed one holds nothing back.
    const isLoading =
      (this.indicedetails === 'Constituents' && this.constituents.rows.state === 'loading') ||
      (this.indicedetails === 'Futures' && this.futures.futData.state === 'loading')
    return indexTabs.map((tab) => ({ ...tab, disabled: isLoading }))
  }

  async tabSelection(tab: IndexTab) {
    if (tab === this.indicedetails || !this.mayShow(tab)) return
    this.indicedetails = tab
    // The rows of the old tab are let go at once, not when the new tab has loaded. The new tab
    // then asks for its own.
    this.quotes.want('touchline', [])
    await this.showTab(true)
  }

  private mayShow(tab: IndexTab) {
    // The order of the two tests matters: checkGuestMode() alerts a guest, so it may run only for
    // the option chain.
    return tab !== 'OptionChain' || !checkGuestMode()
  }

  /** On every visit the shares are loaded anew; a change of tabs finds them as they were. */
  private async showTab(isSameVisit = false) {
    // An empty or failed list is loaded again even within a visit. When the load is skipped, no
    // rows are asked for here; their live prices return once follow() is called.
    if (this.indicedetails === 'Constituents' && !(isSameVisit && this.constituents.rows.data?.length))
      await this.constituents.load()
    // Each condition reads indicedetails after the await before it, so a tab chosen in the
    // meantime is the one that counts.
    if (this.indicedetails === 'Overview') await this.overview.getChartData()
    if (this.indicedetails === 'Futures') await this.futures.show()
    this.hasOpenedChain ||= this.indicedetails === 'OptionChain'
  }

  onIndexViewSwipe(by: 1 | -1) {
    if (this.disabledAll) return
    // At either end there is no neighbour: back from Constituents gives index -1 and on from
    // Option Chain gives 4, both undefined, and the swipe does nothing.
    const next = indexTabs[indexTabs.findIndex(({ value }) => value === this.indicedetails) + by]
    if (next) return this.tabSelection(next.value)
  }

  // The header

  get isFavourite() {
    return isFavouriteIndex(this.idexDetails)
  }

  favUnFavIndices() {
    return toggleFavouriteIndex(this.idexDetails)
  }

  showAdvanceChart() {
    const { idexDetails } = this
    const { sIndexDesc: name } = idexDetails
    AnalyticsService.logActivities('CHART_INDICES', { name, userID: g.User.userId })
    const scrip = new clsScripDetail()
    scrip.scripDet = indexKeyOf(idexDetails)
    openChart(Object.assign(scrip, { symbol: name, Series: 'NA', isIndex: true, spotIndex: 1 }), {
      allowGuests: true,
    })
  }

  // What can be done with a share or a future

  scripClick({ key }: Constituent) {
    return withScrip(this, rowOfKey(key), openQuote, 'Unable to get scrip details')
  }

  async showPopUpOrderEntry({ Symbol: symbol, key }: Constituent) {
    // Logged before the checks, so taps that are turned away count as well.
    AnalyticsService.logActivities('TB_INDEXVIEW', { symbol })
    if (this.disabledAll || checkGuestMode()) return
    // Set before the first await, so that a second tap or a swipe during the lookup is ignored.
    this.disabledAll = true
    try {
      await withScrip(this, rowOfKey(key), (scrip) => openOrder('B', scrip))
    } finally {
      // Runs after a failed lookup too; otherwise orders and swipes would stay blocked.
      this.disabledAll = false
    }
  }

  showFutScripinfo(future: ScripRow) {
    return withScrip(this, future, openQuote)
  }

  /**
   * The row from the scrip master is enough for the ticket, so unlike for a share there is no
   * lookup to wait for and disabledAll is not needed.
   */
  showPopUpOrderEntryFutOpt(future: ScripRow) {
    AnalyticsService.logActivities('TB_INDEXVIEW', { symbol: future.sSymbol })
    openOrder('B', CommonMethods.getScripObject(future).scripDetail)
  }

  addToGlobalWatchList({ key, Symbol: symbol }: Constituent) {
    const searchText = CommonMethods.createDynamicSymbolSearch(symbol)
    this.selecteScripAddToWatchlist = { Scrip: key, searchText }
  }

  addFutureToWatchList(future: ScripRow) {
    // The row keeps the mapped segment id, so its key has to come from feedKeyOf, while a share
    // already carries its key.
    this.selecteScripAddToWatchlist = { Scrip: feedKeyOf(future), searchText: searchTextOf(future) }
  }

  watchListSelectionCloseEvent() {
    this.selecteScripAddToWatchlist = undefined
  }
}
