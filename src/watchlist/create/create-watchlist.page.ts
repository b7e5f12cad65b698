import { FundListCreator, readLists } from '@/account/fund-lists'
import { ParamService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { ListedScheme } from '@/services'
import { back, depth, go, root } from '@/ui/stack'
import { saveWithProgress, showWatchlists, tryAgain } from '../public/save-progress'
import type { CreateParams } from './create.routes'
import { limitReached, ownLists, plain, refusalOfCopy, refusalOfName, saveNewList } from './new-list'
import { readyMadeLists, type GlobalWatchlistCard } from './ready-made-lists'

/** Creates a watchlist: from a name, with a scrip that another screen hands over, or as a copy of a broker's list. */
export class CreateWatchListExistingPage extends Screen<CreateParams> {
  profileName = ''
  profileList: GlobalWatchlistCard[] = []
  /** True while the lists of funds are read for the name check. */
  showLoader = false
  readonly isGuestUser = g.User.isGuestUser
  readonly isSdkMode = g.isSdkMode
  readonly mfSegmentSelected = Boolean(this.params.mfSegmentSelected)
  private readonly attempt = oneAtATime()
  private readonly fundLists = new FundListCreator()

  /** What is to go into the new list. */
  private readonly scripData = this.mfSegmentSelected ? undefined : ParamService.scripData
  private readonly mfScripData = this.mfSegmentSelected
    ? (ParamService.mfScripData as ListedScheme | undefined)
    : undefined

  get isNewWatchlistForScrip() {
    return this.mfSegmentSelected || this.scripData !== undefined
  }

  async onCreate() {
    // Cleared so that the next opening of this screen does not find them.
    ParamService.scripData = ParamService.mfScripData = undefined
    AnalyticsService.setVisitedScreen('CREATE WATCHLIST EXISTING', 'CREATE_WATCHLIST_EXISTING')
    if (!this.isNewWatchlistForScrip) await this.getGlobalWatchlist()
  }

  async getGlobalWatchlist() {
    this.profileList = await readyMadeLists()
  }

  create() {
    return this.mfSegmentSelected ? this.AddMFScripFromLookUp() : this.AddScripFromLookUp()
  }

  AddScripFromLookUp() {
    return this.attempt(async () => {
      const name = plain(this.profileName)
      if (!name) return 'Name is required to create a watchlist.'
      const reason = refusalOfName(name, await ownLists())
      if (reason) return reason
      if (this.scripData) await this.saveWatchlist(name)
      else go('lookup', { name, type: 'NEW' })
    })
  }

  private async saveWatchlist(name: string) {
    const { MapMktSegId, token } = this.scripData!
    const entry = { nMarketSegmentId: MapMktSegId, nToken: token, nSequenceNo: 1, sSettings: null }
    await saveNewList('2', name, [entry])
  }

  AddMFScripFromLookUp() {
    return this.attempt(async () => {
      const name = plain(this.profileName)
      if (!name) return 'Name is required to create a watchlist.'
      if (this.isGuestUser) return
      // The checks would refuse the list that a failed attempt may have created.
      if (this.mfScripData && this.fundLists.hasTried(name))
        return this.saveMFWatchlist(name, this.mfScripData)
      this.showLoader = true
      const lists = await readLists().catch(() => undefined)
      this.showLoader = false
      if (this.lifespan.phase === 'gone') return
      if (!lists) return tryAgain
      if (lists.some(({ profile_name }) => plain(profile_name) === name))
        return 'Looks like this MF watchlist already exists. Try using a different name.'
      if (lists.length >= settings.fundWatchlists)
        return 'MF Watchlist limit reached! Try reviewing your watchlists!'
      if (this.mfScripData) await this.saveMFWatchlist(name, this.mfScripData)
      else go('lookup', { name, type: 'NEW', mfSegmentSelected: true })
    })
  }

  private async saveMFWatchlist(profile_name: string, scheme: ListedScheme) {
    const create = () => this.fundLists.create(profile_name, [scheme])
    const failure = 'Something went wrong, Kindly Add Scrip Again'
    const created = await saveWithProgress('2', create, { failure })
    if (!created) return
    g.userSelectedMFWatchlist = created
    showWatchlists({ mfSegmentSelected: true })
  }

  /** A tap on one of the broker's lists. */
  creaeFromGlobalWatchlist(card: GlobalWatchlistCard) {
    return this.attempt(async () => {
      const reason = refusalOfCopy(card.sWatchListName, await ownLists())
      if (reason) return reason === limitReached ? ` ${reason}` : reason
      await this.saveTopPicksWatchlist(card)
    })
  }

  private async saveTopPicksWatchlist(card: GlobalWatchlistCard) {
    const entries = card.nScrips.map(({ nMarketSegmentId, nToken }, place) => ({
      nMarketSegmentId,
      nToken,
      nSequenceNo: place + 1,
      sSettings: null,
    }))
    await saveNewList('0', card.sWatchListName, entries, card.nWatchListId)
  }

  /** The arrow in the header. */
  goBack() {
    const isLanding = 'showBackButton' in this.params || depth.value < 2
    if (isLanding && !this.isNewWatchlistForScrip) root('watchlist')
    else back()
  }

  async watchlistCreationSkip() {
    if (this.isNewWatchlistForScrip) return back()
    const hasLists = (await ownLists()).length > 0
    root(hasLists ? clsConstants.C_S_PAGE_ROUTE_WATCHLIST : clsConstants.C_S_PAGE_ROUTE_MARKETMAIN)
  }

  /** The back key asks before it throws a name away. */
  onBack() {
    void this.backButtonEvent()
    return true
  }

  private async backButtonEvent() {
    if (this.isGuestUser) return this.watchlistCreationSkip()
    if (this.profileName.length <= 2) return this.goBack()
    const isToBeSaved = await AlertService.showAlertWithCallback('Are you sure to save Watchlist?')
    return isToBeSaved ? this.create() : this.goBack()
  }
}
