import { heldShares, type OwnHolding } from '@/account/holdings'
import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import type { clsScripDetail, WatchlistProfile, WatchlistProfileEntry } from '@/core/records'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { watchlistChanges } from '@/core/sync/watchlist-store'
import { WatchlistService } from '@/services'
import { isScreenCovered } from '@/ui/overlays'
import { go } from '@/ui/stack'
import { canBeTraded } from '../public/tradable'
import { rowsOf } from '../rows/watchlist-rows'
import type { WatchlistPage } from '../screen/watchlist.page'
import { areUnread, unreadable } from '../shared/unread-lists'
import { takeNewer } from './changed-elsewhere'
import { readDefaultList } from './default-list'
import { dontMissId, isBuiltIn, isSameList, myHoldingsId } from './kinds-of-list'
import { heldScrips, scripsForGuest, scripsOfOwnList } from './scrips-of-list'

const asEntry = (list: WatchlistProfile): WatchlistProfileEntry => ({
  nWatchListId: list.id,
  sWatchListName: list.sWatchListName,
  bIsPrivate: list.bIsPrivate,
  bIsDefault: list.bIsDefault,
  sCreatedBy: list.sUserId,
  nTenantId: list.sTenantId,
})

/** Loads the lists, and the scrips of the shown one. */
export class WatchlistLists extends Model {
  /** Why the shown list has no rows. */
  failure = ''
  /** The holdings as "My Holdings" was last loaded with them. */
  shownHoldings: readonly OwnHolding[] = []
  private latestLoad = 0
  /** The changes that the shown lists know of. */
  private seen?: number
  private hasOfferedCreate = false

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  /** Returns undefined when the lists can't be read, and [] when there are none. */
  private readOwnLists() {
    this.seen = watchlistChanges()
    return WatchlistService.getWatchlistProfile().then(
      (lists) => lists?.map(asEntry) ?? [],
      (error: unknown) => {
        this.seen = undefined
        logError('WatchlistPage', 'loadWatchlistProfile', error)
      },
    )
  }

  /** Reloads all lists and shows the chosen one. */
  async loadWatchlistProfile() {
    const { page } = this
    const { User } = g
    page.showWatchlistLoader = true
    const lists = await this.readOwnLists()
    if (User !== g.User) return
    if (!lists) return this.fail(unreadable)
    page.ownLists = lists
    if (!lists.length) return this.startWithoutLists()
    await this.holdingsFirst()
    if (!page.events.isDontMissExists) void page.events.fetchEventList()
    await this.showChosen()
  }

  /** Starts loading the holdings, and waits for them only if "My Holdings" is the list to show. */
  private async holdingsFirst() {
    const loaded = this.page.holdings.getHoldingsData()
    const wanted = g.userSelectedWatchlist?.nWatchListId ?? (await readDefaultList())
    if (isSameList(wanted, myHoldingsId)) await loaded
  }

  /** Opens the create screen, once, for a user who has no lists after the first sync. */
  private async startWithoutLists() {
    const { page } = this
    if (!g.User.isGuestUser && !g.watchlistSyncDone) return
    if (areUnread(page.ownLists)) return this.fail(unreadable)
    void page.events.fetchEventList()
    void page.holdings.getHoldingsData()
    page.endFirstLoad()
    if (!this.hasOfferedCreate) this.offerCreate()
    this.hasOfferedCreate = true
    await this.showChosen()
  }

  /** Waits for the side menu or a dialog to close: the new screen would take it away. */
  private offerCreate() {
    const { page } = this
    if (page.lifespan.isAway || page.mfSegmentSelected) return
    if (isScreenCovered()) page.lifespan.after(500, this.offerCreate)
    else go('create-watchlist-existing')
  }

  /** Also ends the wait for the first lists, and a failure. */
  async takeSynced() {
    if (this.page.ownLists.length && !this.failure) await this.catchUp()
    else await this.loadWatchlistProfile()
  }

  private get isOutdated() {
    return this.seen !== watchlistChanges()
  }

  /** Takes over what another screen, another device or the sync has changed in the stored lists. */
  async catchUp() {
    const { page } = this
    if (!this.isOutdated) return
    if (!page.ownLists.length) return this.loadWatchlistProfile()
    const lists = await this.readOwnLists()
    if (!lists) return
    page.ownLists = lists
    const shown = page.profileList.find(({ nWatchListId }) => isSameList(nWatchListId, page.selProfileId))
    if (!shown) return this.showChosen()
    page.selProfile = g.userSelectedWatchlist = shown
    await this.load()
  }

  /** On returning to the screen: keeps the rows, and loads whatever is missing. */
  async comeBack() {
    const { page } = this
    if (this.failure && !page.selProfile) return this.tryAgain()
    const chosen = g.userSelectedWatchlist?.nWatchListId
    if (!page.selProfile || !isSameList(chosen, page.selProfileId)) return this.loadWatchlistProfile()
    if (this.isOutdated) return this.catchUp()
    this.dropExpired()
    if (page.watchListScripts.length) await page.filter.applySortingandFilter()
    else await this.load()
  }

  /** A night has passed: contracts that have expired can no longer be traded. */
  dropExpired() {
    const { page } = this
    const rows = page.watchListScripts.filter(({ scripDetail }) => canBeTraded(scripDetail))
    if (rows.length === page.watchListScripts.length) return
    page.watchListScripts = rows
    page.filter.arrange()
    page.quotes.follow()
  }

  /** Shows the list last selected since the app started, else the user's default, else the first. */
  async showChosen() {
    const { page } = this
    const saved = await readDefaultList()
    const find = (id: string | number | undefined) =>
      page.profileList.find(({ nWatchListId }) => isSameList(nWatchListId, id))
    const first = find(saved) ?? page.profileList[0]
    // "My Holdings" stays the default while it is missing: there are no holdings, or they can't be read.
    page.defaultWatchListID = isSameList(saved, myHoldingsId) ? myHoldingsId : (first?.nWatchListId ?? '0')
    const chosen = find(g.userSelectedWatchlist?.nWatchListId) ?? first
    if (chosen) return this.show(chosen)
    page.selProfile = undefined
    this.latestLoad++
    this.clear()
    page.showWatchlistLoader = false
  }

  async show(list: WatchlistProfileEntry) {
    this.page.selProfile = list
    g.userSelectedWatchlist = list
    this.clear()
    await this.load()
  }

  private clear() {
    const { page } = this
    page.watchListScripts = []
    page.filterWatchlistScripts = []
    this.failure = ''
  }

  private readonly scripsOf = (list: WatchlistProfileEntry) => {
    if (isSameList(list.nWatchListId, dontMissId)) return this.page.events.scrips()
    if (!isSameList(list.nWatchListId, myHoldingsId)) return scripsOfOwnList(list)
    this.shownHoldings = heldShares()
    return heldScrips()
  }

  /** Loads the scrips of the shown list. A late result of an earlier load is dropped. */
  async load(fetchScrips = this.scripsOf) {
    const { page } = this
    const list = page.selProfile
    if (!list) return
    page.showWatchlistLoader = true
    this.failure = ''
    const load = ++this.latestLoad
    const isCurrent = () => load === this.latestLoad
    try {
      const scrips = await fetchScrips(list)
      if (isCurrent()) await this.loadProfileDetails(scrips)
    } catch (error) {
      logError('WatchlistPage', 'loadProfileDetails', error)
      if (isCurrent()) this.fail('The scrips of this list could not be loaded.')
    }
    if (isCurrent()) page.showWatchlistLoader = false
  }

  private fail(reason: string) {
    this.failure = reason
    this.page.showWatchlistLoader = false
    this.page.endFirstLoad()
  }

  async tryAgain() {
    const { page } = this
    if (page.selProfile) return this.load()
    if (!g.watchlistSyncFailed || g.User.isGuestUser) return this.loadWatchlistProfile()
    const { User } = g
    this.failure = ''
    page.showWatchlistLoader = true
    // The screen loads the lists when they have come.
    const isSynced = await AppsyncDbService.signingCognitoForTradingUser()
    if (!isSynced && User === g.User) this.fail(unreadable)
  }

  /** Builds the rows. */
  private async loadProfileDetails(scrips: clsScripDetail[]) {
    const { page } = this
    page.watchListScripts = rowsOf(scrips, (scrip) => page.quotes.tick(scrip))
    page.holdings.applyHoldingToWatchlist()
    page.events.applyEventToWatchList()
    await page.filter.applySortingandFilter()
    page.endFirstLoad()
    page.quotes.follow()
  }

  /** Pull to refresh: takes over changes made to the shown list on another device. */
  async loadWatchlistById() {
    const list = this.page.selProfile
    if (!list && this.failure) return this.tryAgain()
    // A guest's prices are those of the last request.
    if (g.User.isGuestUser) g.pubsub.publish('FEED_OPENED')
    if (!list || isBuiltIn(list)) return
    if (g.User.isGuestUser) return settings.guestSegments.length ? this.load(scripsForGuest) : undefined
    const id = String(list.nWatchListId)
    const found = await takeNewer(id).catch((error: unknown) => {
      logError('WatchlistPage', 'loadWatchlistById', error)
      toastservice.showAtBottom('Unable to get scrip details.')
    })
    const isCurrent = isSameList(this.page.selProfileId, id)
    if (found === 'gone') {
      if (isCurrent) g.userSelectedWatchlist = undefined
      await this.loadWatchlistProfile()
    } else if (found === 'changed') await this.catchUp()
    else if (isCurrent && this.failure) await this.load()
  }
}
