import { nextTick, watch } from 'vue'
import { getBalanceInfo } from '@/account/balances'
import { keepFresh } from '@/account/changes'
import { fundListChanges } from '@/account/fund-lists'
import { SdkCommunicationService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import type { WatchlistProfileEntry } from '@/core/records'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { watchlistChanges } from '@/core/sync/watchlist-store'
import { offersOrderCarts } from '@/exchange/permissions'
import { fitsCart } from '@/ordercart/public/default-order'
import { forgetOrderCart } from '@/ordercart/public/open-cart'
import { openPushed } from '@/orderentry/public/open-recommended-order'
import { WatchlistEvents } from '../events/events'
import { WatchlistFilter } from '../filter/filter'
import { WatchlistFunds } from '../funds/funds'
import { eventProfile, holdingsProfile, isOwn } from '../lists/kinds-of-list'
import { WatchlistLists } from '../lists/lists'
import { WatchlistManagement } from '../lists/management'
import { WatchlistScripOverlay } from '../rows/scrip-overlay'
import type { WatchlistRow } from '../rows/watchlist-row'
import { WatchlistSharing } from '../sharing/sharing'
import type { WatchlistParams } from '../watchlist.routes'
import { WatchlistActions } from './actions'
import { WatchlistHoldings } from './holdings'
import { WatchlistPane } from './pane'
import { WatchlistQuotes } from './quotes'
import { WatchlistSheets } from './sheets'
import { watchlistTour } from './tour'

export type Segment = 'Equityandothers' | 'mutualfunds'

/** The lists of scrips and funds that clients follow: the first screen, and the one that stays open. */
export class WatchlistPage extends Screen<WatchlistParams> {
  /** Which lists are shown. */
  scrip: Segment = this.params.mfSegmentSelected ? 'mutualfunds' : 'Equityandothers'
  mfAllowed = g.mfAllowed
  /** Lists can be turned into order carts. */
  isAppOrdercart = g.User.isAppOrdercart
  /** Nothing has been shown yet since the login: neither header nor list. */
  showInitLoader = g.watchlistFirstInit

  /** The client's own lists, in the order of the sync. */
  ownLists: WatchlistProfileEntry[] = []
  /** The list on show. */
  selProfile?: WatchlistProfileEntry
  /** As it is stored: text, or the number of a built-in list. */
  defaultWatchListID: string | number = '0'

  /** One row for each scrip of the shown list that can still be traded, in its order. */
  watchListScripts: WatchlistRow[] = []
  /** The rows as they are shown, filtered and sorted. */
  filterWatchlistScripts: WatchlistRow[] = []
  showWatchlistLoader = false
  /** The screen has been left at least once. */
  private isBack = false

  readonly events = new WatchlistEvents(this)
  readonly quotes = new WatchlistQuotes(this)
  readonly lists = new WatchlistLists(this)
  readonly holdings = new WatchlistHoldings(this)
  readonly filter = new WatchlistFilter(this)
  readonly management = new WatchlistManagement(this)
  readonly actions = new WatchlistActions(this)
  readonly overlay = new WatchlistScripOverlay(this)
  readonly sheets = new WatchlistSheets(this)
  readonly pane = new WatchlistPane(this)
  readonly tour = watchlistTour(this)
  readonly funds = new WatchlistFunds(this)
  readonly sharing = new WatchlistSharing(this)

  /** It also runs by itself when shares have been traded. */
  private readonly refreshHoldings = keepFresh(this, () => ['holdings'], this.holdings.refresh)

  get mfSegmentSelected() {
    return this.scrip === 'mutualfunds'
  }
  readonly isSdkMode = g.isSdkMode
  readonly isGuestUser = g.User.isGuestUser

  /** Recommendations, alerts or order messages wait to be read. */
  get hasNews() {
    const { recommendations, alerts, ordermessages } = g.User.notificationFlag
    return !!(recommendations || alerts || ordermessages)
  }
  get showShareWatchlist() {
    return String(settings.watchlistSharing?.display).trim().toUpperCase() === 'TRUE'
  }
  /** Below the last row, unless the cart would be empty. */
  get offersOrderCart() {
    return this.isAppOrdercart && !this.isGuestUser && this.filterWatchlistScripts.some(fitsCart)
  }

  /** An own list without a scrip, rather than one whose scrips are all filtered out. */
  get waitsForScrips() {
    return !!this.selProfile && isOwn(this.selProfile) && !this.watchListScripts.length
  }

  private get mayHaveFunds() {
    return this.mfAllowed && !g.User.isGuestUser
  }
  get selProfileId() {
    return this.selProfile?.nWatchListId
  }
  get selProfileName() {
    return this.selProfile?.sWatchListName ?? ''
  }
  /** The user's own lists, followed by the built-in ones. */
  get profileList(): WatchlistProfileEntry[] {
    const { ownLists, events } = this
    return [
      ...ownLists,
      ...(g.User.Holding.length ? [holdingsProfile] : []),
      ...(ownLists.length || events.isDontMissExists ? [eventProfile] : []),
    ]
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('WATCHLIST', 'WATCHLIST')
    this.listen('MF_ALLOWED', this.allowFunds)
    this.listen('CLEAR_FILTER', () => this.filter.clearFilter())
    this.listen('SYNC_COMPLETE', () => this.lists.takeSynced())
    // A change is complete once its response has been dealt with. What changes while the screen is covered waits.
    this.observe(watchlistChanges, () => this.after(0, this.lists.catchUp))
    this.observe(fundListChanges, () => this.after(0, this.funds.catchUp))
    keepFresh(
      this,
      () => ['day'],
      async () => {
        this.lists.dropExpired()
        await this.events.fetchEventList()
      },
    )
    keepFresh(
      this,
      () => (this.mayHaveFunds ? ['funds'] : []),
      () => this.funds.loadMFPortfolio(),
    )
    // The wait for the first lists can also end without them.
    this.observe(
      () => g.watchlistSyncDone,
      (isDone) => isDone && !this.ownLists.length && this.lists.takeSynced(),
    )
    // A new scrip master has other lots and series. Before the first one there was none to differ from.
    this.observe(
      () => g.dbBuildVersion,
      (_, before) => before && this.lists.load(),
    )
    // The holdings that the login requested can arrive at any time.
    this.observe(() => g.User.HoldingHash, this.takeHoldings)
    this.observe(() => g.User.Holding, this.takeHoldings)
    this.observe(() => this.sheets.isAnyOpen, this.offerTour)
    this.observe(
      () => this.filter.newlyPriced,
      (count) => count && this.filter.arrange(),
    )
    if (g.User.isGuestUser && g.isSdkMode && !this.showInitLoader) this.tellOfDelay()
    this.after(2000, this.offerOrderCarts)
    // A list that comes late must not keep the client from the rest of the app.
    this.after(15_000, () => this.showInitLoader && this.endFirstLoad())
    this.loadAll()
  }

  onWillEnter() {
    forgetOrderCart()
    if (!g.User.isGuestUser) void getBalanceInfo()
    if (this.mayHaveFunds) void this.funds.loadMFPortfolio()
    if (!this.isBack) return
    void this.refreshHoldings()
    void this.lists.comeBack()
    this.events.catchUp()
    void this.funds.catchUp()
  }

  onDidEnter() {
    return openPushed()
  }

  onWillLeave() {
    this.isBack = true
    this.sheets.closeAll()
    this.tour.end()
  }

  /** An open sheet handles the back key itself. The key gets here while one is still opening, and must not exit the app. */
  onBack() {
    return this.tour.end() || this.sheets.isAnyOpen || this.pane.close()
  }

  watchlistSegmentChanged(segment: Segment = 'Equityandothers') {
    this.scrip = segment
    this.pane.stop = 'middle'
  }

  goBacktoSDK() {
    void SdkCommunicationService.exitZolt('back', true)
  }

  private loadAll() {
    void this.lists.loadWatchlistProfile()
    if (this.mayHaveFunds) void this.funds.loadMFProfileList()
  }

  private takeHoldings() {
    this.holdings.applyHoldingToWatchlist()
    this.quotes.follow()
  }

  private allowFunds() {
    this.mfAllowed = g.mfAllowed
    if (this.mayHaveFunds) void this.funds.loadMFProfileList()
  }

  private offerOrderCarts() {
    this.isAppOrdercart = g.User.isAppOrdercart = offersOrderCarts()
  }

  /** Called when the first list is shown, or when it is clear that there is none. */
  endFirstLoad() {
    if (this.showInitLoader && g.User.isGuestUser) this.tellOfDelay()
    this.showInitLoader = g.watchlistFirstInit = false
    this.offerTour()
  }

  /** The broker's banners and the offer of biometric login come first. */
  private offerTour() {
    if (!this.sheets.isAnyOpen) this.after(500, this.tour.startUserJourney)
  }

  /**
   * The toast stays until it is dismissed, so it waits for the tab bar to be drawn and is placed above it. It closes when
   * the guest goes on to the login.
   */
  private tellOfDelay() {
    const way = g.isSdkMode
      ? 'Complete your KYC now to access live prices '
      : 'Register now to access live prices!'
    void nextTick(() => {
      const stop = watch(
        () => g.User.isGuestUser && g.User.sessionId !== '',
        () => void notice?.close(),
      )
      const notice = toastservice.showWithButton(`All prices are delayed by 15 mins. ${way}`, stop)
    })
  }
}
