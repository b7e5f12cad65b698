import { ParamService, SpeechService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import type { OptionExpiryRow, ScripRow } from '@/core/database'
import { AlertService } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import type { clsScripKey, clsScripObject } from '@/core/records'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf } from '@/feed'
import type { MFSchemeRow } from '@/services'
import { back } from '@/ui/stack'
import { openOrder, openQuote } from '@/watchlist/screen/order-handover'
import { isSearchable } from '../search/find-scrips'
import type { HitList } from '../search/hit-list'
import { idOf, keyOf, searchTextOf } from '../search/scrip-names'
import { CartPicks } from './cart-picks'
import { FoundSchemes } from './found-schemes'
import { FoundScrips } from './found-scrips'
import type { FuturesGroup } from './futures-groups'
import { ListPicks } from './list-picks'
import type { LookupParams } from './lookup-params'
import { openOptionChain } from './option-chains'
import { schemeOrder } from './scheme-order'
import { SchemeLists } from './scheme-lists'
import { SchemePicks } from './scheme-picks'
import type { ScripCollection } from './scrip-collection'
import { permissions, segmentTabs, type Segment } from './segments'
import { StartContent } from './start-content'

const typingPause = 500

/** Any scrip by its name, to look at, to trade, or for a watchlist or an order cart that is being put together. */
export class LookupPage extends Screen<LookupParams> {
  searchText = ''
  selectedSegment: Segment = 'ALL'
  found?: FoundScrips
  foundSchemes?: FoundSchemes
  /** The searches under way; only their answers count. */
  private latest?: FoundScrips | FoundSchemes
  private endTyping = () => {}

  readonly quotes = quotesOf(this)
  readonly start = new StartContent()
  readonly schemeLists = new SchemeLists()
  readonly schemePicks = new SchemePicks(this.params)
  readonly listPicks = new ListPicks(this.params)
  readonly cart = new CartPicks((scrip) => (this.cartScrip = scrip))

  /** An order cart is being put together. */
  isCart = false
  createNewCartFlag = false
  readonly picksSchemes = Boolean(this.params.type && this.params.mfSegmentSelected)
  private readonly permissions = permissions()

  /** What the panels over the screen are for. */
  watchlistScrip?: clsScripKey
  cartScrip?: clsScripObject
  scripdata?: object

  onCreate() {
    AnalyticsService.setVisitedScreen('LOOKUP', 'LOOKUP')
    void this.schemeLists.loadProfile()
    if (this.picksSchemes) return
    void this.start.getHotpursuitData()
    this.start.getRecommendation()
  }

  onWillEnter() {
    g.User.editOrder = false
    this.createNewCartFlag = g.User.createNewCartFlag
    this.isCart = g.User.createNewCartFlag || g.User.editOrderCartFlag
    if (!this.picksSchemes) void this.loadRecentScripts()
    if (this.isCart) {
      this.cart.reload()
      this.clearSearch()
    } else if (this.params.type && !this.picksSchemes) void this.listPicks.reload()
  }

  /** The key leaves without a question; the arrow in the header asks first. */
  onBack() {
    return this.closeAllPopup()
  }

  goBack() {
    const { collection } = this
    if (!collection?.isChanged) return back()
    return AlertService.showAlertConfirmWithButtons(
      'Save scrip(s) ?',
      collection.question,
      ['Yes', 'No'],
      () => collection.save(),
      () => back(),
    )
  }

  /** What the add button fills; without one it opens a panel. */
  get collection(): ScripCollection | undefined {
    if (this.isCart) return this.cart
    return this.params.type && !this.picksSchemes ? this.listPicks : undefined
  }

  /** Without an open cart there is nothing to save. */
  get showsFoot() {
    return !this.isCart || this.cart.orderCartObj
  }

  // Searching

  get placeholder() {
    if (this.searchesSchemes) return 'Search mutual funds'
    return this.createNewCartFlag ? 'Search eg: infy eq, acc eq' : 'Search eg: infy fut, gold mcx, acc opt'
  }

  get searchesSchemes() {
    return this.params.mfSegmentSelected || this.selectedSegment === 'MUTUALFUND'
  }

  get hasHits() {
    return Boolean(this.found?.all.rows.length)
  }

  /** Hits stay until those of the next text are there. */
  search() {
    this.endTyping()
    if (!this.searchesSchemes) this.selectedSegment = 'ALL'
    const text = this.searchText.trim().toUpperCase()
    if (!isSearchable(text)) return this.clearSearch(this.searchText)
    this.endTyping = this.after(typingPause, () =>
      this.searchesSchemes ? this.getMFValues(text) : this.getValues(text),
    )
  }

  async getValues(text: string) {
    const found = (this.latest = new FoundScrips(text))
    await found.all.fetchDetails()
    if (this.latest !== found) return
    this.found = found
    if (this.hasHits) await found.loadScopes()
  }

  async getMFValues(text: string) {
    const found = (this.latest = new FoundSchemes(text))
    await found.fetchDetails()
    if (this.latest === found) this.foundSchemes = found
  }

  /** Back to the start content. */
  clearSearch(text = '') {
    this.endTyping()
    this.searchText = text
    this.found = this.foundSchemes = this.latest = undefined
    this.selectedSegment = 'ALL'
    if (this.picksSchemes) return
    void this.loadRecentScripts()
    void this.start.getHotpursuitData()
  }

  /** A chip stands for its text. */
  recentlyTrendingSearch(text: string) {
    this.searchText = text
    this.search()
  }

  async ShowVoiceModel() {
    const heard = await SpeechService.ShowVoiceModel('LookupPage')
    if (heard) this.recentlyTrendingSearch(heard.trim().toUpperCase())
  }

  private async loadRecentScripts() {
    await this.start.loadRecentScripts(this.isCart)
    if (!this.hasHits) this.follow(this.start.recentlySearchedScrip.map(keyOf))
  }

  // Tabs

  /** A new cart is filled from one list. */
  get segments() {
    const scopes = this.createNewCartFlag ? [] : (this.found?.scopes ?? [])
    return segmentTabs(scopes, this.permissions, Boolean(this.params.lookupAll))
  }

  /** A tab is loaded when it is first looked at. */
  async lookupSegmentChange() {
    const { selectedSegment } = this
    const text = this.searchText.trim().toUpperCase()
    if (!isSearchable(text)) return
    this.follow([])
    if (selectedSegment === 'MUTUALFUND') return this.getMFValues(text)
    this.foundSchemes = undefined
    // Among the funds another text may have been looked for.
    if (this.found?.text !== text) await this.getValues(text)
    const { found, list } = this
    if (selectedSegment === 'FUTSTK') return found?.futures ?? found?.getValuesFUT()
    if (selectedSegment === 'OPTSTK') return found?.options ?? found?.getOptions()
    if (!list?.isLoaded) await list?.fetchDetails()
  }

  /** The hits of the chosen tab, where it is a plain list. */
  get list(): HitList | undefined {
    const { found } = this
    const lists: Partial<Record<Segment, HitList>> = {
      ALL: found?.all,
      EQUITIES: found?.equities,
      COMMODITY: found?.commodities,
      CURRENCY: found?.currencies,
    }
    return lists[this.selectedSegment]
  }

  get showNoDataFound() {
    if (this.searchesSchemes) return this.foundSchemes?.isLoaded && !this.foundSchemes.lookupMFData.length
    if (this.selectedSegment === 'FUTSTK') return this.found?.hasNoFutures
    if (this.selectedSegment === 'OPTSTK') return this.found?.options?.length === 0
    return this.list?.isLoaded && !this.list.rows.length
  }

  // Live prices: of what is in view

  private follow(keys: clsScripKey[]) {
    this.quotes.want(
      'touchline',
      keys.filter((key) => !key.isIndex),
    )
    this.quotes.want(
      'index',
      keys.filter((key) => key.isIndex),
    )
  }

  followRows(ids: (string | number)[]) {
    const inView = new Set(ids)
    this.follow((this.list?.rows ?? []).filter((row) => inView.has(idOf(row))).map(keyOf))
  }

  followGroups(ids: (string | number)[]) {
    const groups = (this.found?.futures ?? []).filter(({ id }) => ids.includes(id))
    this.follow(
      groups.flatMap(({ underlying, contracts }) => [
        ...(underlying ? [underlying] : []),
        ...contracts.map(keyOf),
      ]),
    )
  }

  tick(row: ScripRow) {
    return this.quotes.tick(keyOf(row))
  }

  underlyingTick({ underlying }: FuturesGroup) {
    return underlying && this.quotes.tick(underlying)
  }

  // What can be done with a hit

  scripClick(row: ScripRow) {
    if (row.nIsIndex) return
    void this.start.remember(row)
    openQuote(CommonMethods.getScripObject(row).scripDetail)
  }

  showPopUpOrderEntry(row: ScripRow, isRecent = false) {
    const event = isRecent ? 'TB_LOOKUP_RECENT' : 'TB_LOOKUP'
    AnalyticsService.logActivities(event, { type: 'Trade', symbol: row.sSymbol })
    openOrder('B', CommonMethods.getScripObject(row).scripDetail)
  }

  isScripAlreadyAdded(row: ScripRow) {
    return this.collection?.has(row) ?? false
  }

  addToGlobalWatchList(row: ScripRow, isRecent = false) {
    if (this.collection) return this.collection.add(row, isRecent)
    const key = CommonMethods.getScripObject(row).scripDetail.scripDet
    ParamService.scripData = this.watchlistScrip = key
    ParamService.sSettings = JSON.stringify({ scrip_info: searchTextOf(row) })
  }

  removeFromWatchList(row: ScripRow) {
    this.collection?.remove(row)
  }

  /** The chain carries the picks of a watchlist on. */
  showOptionChain(index: number, chain: OptionExpiryRow) {
    const { selecteScrips, deletedScrips, scripIndex } = this.listPicks
    const watchlistData = this.collection === this.listPicks ? this.params : ''
    openOptionChain(chain, index, { watchlistData, scripIndex, selecteScrips, deletedScrips })
  }

  async viewMFOrderEntry(scheme: MFSchemeRow) {
    this.scripdata = await schemeOrder(scheme, 'lumpsum')
  }

  /** True when there was one. */
  closeAllPopup() {
    const isOpen = Boolean(this.watchlistScrip || this.cartScrip || this.scripdata)
    this.watchlistScrip = this.cartScrip = this.scripdata = undefined
    return isOpen
  }
}
