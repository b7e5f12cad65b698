import { SpeechService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import type { OptionExpiryRow, Scope, ScripRow } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import type { clsScripKey, clsScripObject } from '@/core/records'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { openOptionChain } from '@/derivatives/public/open-option-chain'
import { quotesOf } from '@/feed'
import { SchemeLists } from '@/mutualfunds/public/scheme-lists'
import { schemeOrder, type SchemeOrder } from '@/mutualfunds/public/scheme-order'
import { openOrder } from '@/orderentry/public/open-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import { keyOf, searchTextOf } from '@/scrips/public/scrip-names'
import type { MFSchemeRow } from '@/services'
import { keyOfRow } from '@/services/scrips'
import type { ScripToAdd } from '@/watchlist/public/scrip-to-add'
import { isSearchable, typingPause } from '../public/find-scrips'
import { leaveCollection, type ScripCollection } from '../public/scrip-collection'
import { CartPicks } from './cart-picks'
import { FoundScrips } from './found-scrips'
import { ListPicks } from './list-picks'
import type { LookupParams } from './lookup-params'
import { SchemePicks } from './scheme-picks'
import { permissions, segmentTabs, type Segment } from './segments'
import { StartContent } from './start-content'

/** Any scrip by its name, to look at, to trade, or for a watchlist or an order cart that is being put together. */
export class LookupPage extends Screen<LookupParams> {
  searchText = ''
  selectedSegment: Segment = 'ALL'
  /** The results for the text in the box; undefined while it is too short. */
  found?: FoundScrips
  /** A search has been answered. The tabs stay while the next text is typed. */
  showSegments = false
  private scopes: Scope[] = []
  private endTyping = () => {}

  readonly quotes = quotesOf(this, { fullLtp: true })
  readonly start = new StartContent()
  readonly schemeLists = new SchemeLists('Scheme', () => settings.fundWatchlists)
  readonly schemePicks = new SchemePicks(this.params)
  readonly listPicks = new ListPicks(this.params)
  readonly cart = new CartPicks(this)

  /** An order cart is being put together. */
  isCart = false
  createNewCartFlag = false
  readonly picksSchemes = Boolean(this.params.type && this.params.mfSegmentSelected)
  private readonly permissions = permissions()

  /** What the panels over the screen are for. */
  watchlistScrip?: ScripToAdd
  cartScrip?: clsScripObject
  scripdata?: SchemeOrder

  onCreate() {
    AnalyticsService.setVisitedScreen('LOOKUP', 'LOOKUP')
    void this.schemeLists.loadProfile()
    // A search that failed offline is repeated when the network changes.
    this.listen('NW:SWITCH', () => this.found?.of(this.tab).failed && this.getValues())
  }

  onWillEnter() {
    this.createNewCartFlag = g.User.createNewCartFlag
    this.isCart = g.User.createNewCartFlag
    void this.collection?.reload()
    if (this.isCart) this.clearSearch()
    else void this.loadStartContent()
  }

  /** The key leaves without a question; the arrow in the header asks first. */
  onBack() {
    return this.closeAllPopup()
  }

  goBack() {
    return leaveCollection(this, this.collection)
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
    return this.tab === 'MUTUALFUND'
  }

  /** The previous text's results go at once, so that they are not mistaken for matches of the new one. */
  search() {
    const text = this.searchText.trim().toUpperCase()
    if (!isSearchable(text)) return this.clearSearch(this.searchText)
    if (!this.searchesSchemes) this.selectedSegment = 'ALL'
    this.found = new FoundScrips(text)
    this.follow([])
    this.endTyping()
    this.endTyping = this.after(typingPause, this.getValues)
  }

  /** Loads the selected tab, then finds out which other tabs have matches. */
  async getValues() {
    this.endTyping()
    const { found } = this
    await found?.load(this.tab)
    if (!found || found !== this.found) return
    this.showSegments = true
    if (!this.hasTabs) return
    const scopes = await found.findScopes()
    if (found !== this.found) return
    this.scopes = scopes
    if (!this.segments.some(({ value }) => value === this.selectedSegment)) this.selectedSegment = 'ALL'
  }

  /** Back to the start content. */
  clearSearch(text = '') {
    this.endTyping()
    this.searchText = text
    this.found = undefined
    this.showSegments = false
    this.scopes = []
    this.selectedSegment = 'ALL'
    void this.loadStartContent()
  }

  /** A chip stands for its text. */
  recentlyTrendingSearch(text: string) {
    this.searchText = text
    this.search()
  }

  async ShowVoiceModel() {
    this.clearSearch()
    this.searchVoiceText(await SpeechService.ShowVoiceModel('LookupPage'))
  }

  searchVoiceText(heard?: string) {
    if (heard) this.recentlyTrendingSearch(heard.trim().toUpperCase())
  }

  private async loadStartContent() {
    if (this.searchesSchemes) return
    void this.start.getHotpursuitData()
    await this.start.loadRecentScripts(this.isCart)
    if (!this.found) this.follow(this.start.recentlySearchedScrip.map(keyOf))
  }

  // Tabs

  /** A list of funds is filled from the funds alone. */
  get hasTabs() {
    return !this.params.mfSegmentSelected
  }

  get tab(): Segment {
    return this.hasTabs ? this.selectedSegment : 'MUTUALFUND'
  }

  /** A new cart is filled from one list. */
  get segments() {
    const scopes = this.createNewCartFlag ? [] : this.scopes
    return segmentTabs(scopes, this.permissions, Boolean(this.params.lookupAll))
  }

  lookupSegmentChange() {
    this.follow([])
    return this.getValues()
  }

  /** The hits of the chosen tab, where it is a plain list. */
  get list() {
    return this.found?.lists[this.tab]
  }

  get showNoDataFound() {
    return this.found?.of(this.tab).isEmpty ?? false
  }

  // Live prices: of what is in view

  private follow(keys: clsScripKey[]) {
    const [indices, others] = [keys.filter((key) => key.isIndex), keys.filter((key) => !key.isIndex)]
    this.quotes.want('touchline', others)
    this.quotes.want('index', indices)
  }

  followRows(ids: (string | number)[]) {
    this.follow((this.list?.shown ?? []).filter((row) => ids.includes(keyOfRow(row))).map(keyOf))
  }

  followGroups(ids: (string | number)[]) {
    const groups = (this.found?.lookupFutData.shown ?? []).filter(({ id }) => ids.includes(id))
    this.follow(groups.flatMap(({ underlying = [], futData }) => futData.map(keyOf).concat(underlying)))
  }

  tick(row: ScripRow) {
    return this.quotes.tick(keyOf(row))
  }

  // What can be done with a hit

  /** The "All" tab has no trade button while a cart is being filled. */
  get offersTrade() {
    return !this.isCart || this.tab !== 'ALL'
  }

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
    this.watchlistScrip = { Scrip: keyOf(row), searchText: searchTextOf(row) }
  }

  removeFromWatchList(row: ScripRow) {
    this.collection?.remove(row)
  }

  /** The chain shares the picks for a watchlist, so that the user can add more there. */
  showOptionChain(index: number, chain: OptionExpiryRow) {
    openOptionChain(chain, index, this.collection === this.listPicks ? this.listPicks : undefined)
  }

  addScheme(scheme: MFSchemeRow) {
    if (this.picksSchemes) this.schemePicks.addToGlobalMFWatchList(scheme)
    else this.schemeLists.openWatchListPopUp(scheme)
  }

  async viewMFOrderEntry(scheme: MFSchemeRow) {
    const order = await schemeOrder({ schemeCode: scheme.scheme_code }, 'lumpsum')
    if (this.lifespan.isAway) return
    if (typeof order === 'string') toastservice.showAtBottom(order)
    else this.scripdata = order
  }

  /** Returns whether a panel was open. */
  closeAllPopup() {
    const isOpen = Boolean(this.watchlistScrip || this.cartScrip || this.scripdata)
    this.watchlistScrip = this.cartScrip = this.scripdata = undefined
    return isOpen
  }
}
