import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { searchTextOfScrip } from '@/scrips/public/scrip-names'
import { WatchlistService } from '@/services/watchlists'
import { openGuestLandingPage } from '@/shell/public/login/guest'
import { navigatetoLandingPage } from '@/shell/public/user/landing-page'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { back, depth } from '@/ui/stack'
import { showWatchlists } from '../public/save-progress'
import { rowsOf, sequenceNo, type ScripListRow } from '../shared/list-rows'
import type { ReviewParams } from './create.routes'
import { nameIsTaken, ownLists, refusalOfCopy, saveNewList } from './new-list'
import { scripsOfLink } from './shared-list'

/** The scrips of a ready-made or shared list, which the user can copy in whole or in part. */
export class CreateWatchListGlobalPage extends Screen<ReviewParams> {
  readonly profileData = this.params.profile
  /** What the copy will be called. */
  selProfileName = String(this.profileData.sWatchListName ?? '')
  readonly isRenameMode = this.params.type === 'RENAME'
  showRename = this.isRenameMode
  /** Why a new name is asked for; shown in the name sheet. */
  problem = ''
  /** All scrips of the list, expired and repeated ones among them. */
  scripCount = 0
  rows: Loaded<ScripListRow[]> = loading()
  private readonly isShared = g.deepLinkWatchListObj !== undefined
  private readonly attempt = oneAtATime(this.refuse)

  get selected() {
    return (this.rows.data ?? []).filter(({ added }) => added)
  }

  getScripCount() {
    return this.selected.length
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('CREATE WATCHLIST GLOBAL', 'CREATE_WATCHLIST_GLOBAL')
    void this.loadProfileDetails()
  }

  onDestroy() {
    g.deepLinkWatchListObj = undefined
    g.deepLinkLoggedOutUser = false
  }

  async loadProfileDetails() {
    this.rows = loading(this.rows)
    this.rows = await this.load().then(ready, failed('Unable to get scrip details.'))
  }

  private async load() {
    const { nWatchListId, sCreatedBy } = this.profileData
    const scrips = this.isShared
      ? await this.loadShared(nWatchListId)
      : ((await WatchlistService.getWatchlistProfileScrip(nWatchListId, sCreatedBy)) ?? [])
    this.scripCount = scrips.length
    return rowsOf(scrips)
  }

  private async loadShared(id: string | number) {
    const { all, allowed } = await scripsOfLink(id)
    if (all.length && !allowed.length) toastservice.showAtBottom("Some segment's are not allowed.")
    return allowed
  }

  removeScrip(row: ScripListRow) {
    row.added = !row.added
  }

  done() {
    const isReadyMade = String(this.profileData.bIsPrivate) === 'false'
    if (!isReadyMade || !this.selected.length || this.selected.length === this.rows.data!.length)
      return this.saveWatchlist()
    this.showRename = true
    this.problem = 'modification not allowed for predefined watch list kindly provide new name.'
  }

  /** Also the button of the name sheet. */
  saveWatchlist() {
    this.problem = ''
    return this.attempt(this.isRenameMode ? this.updateProfileName : this.saveCopy)
  }

  /** A toast would cover the button of the name sheet. */
  private refuse(reason: string) {
    if (this.showRename) this.problem = reason
    else toastservice.showAtBottom(reason)
  }

  /** Returns the reason when the copy cannot be saved. */
  private async saveCopy() {
    const name = this.selProfileName
    if (!this.selected.length) return 'Add at least one scrip to save your watchlist'
    if (!name) return 'Name is required to create the watchlist'
    const reason = refusalOfCopy(name, await ownLists())
    if (reason === nameIsTaken && this.isShared) this.showRename = true
    if (reason) return reason
    await saveNewList('0', name, this.selected.map(asEntry))
    return undefined
  }

  private async updateProfileName() {
    if (!this.selProfileName) return 'Name is required to create the watchlist'
    const list = { ...this.profileData, sWatchListName: this.selProfileName }
    if (!(await WatchlistService.updatProfileName(list))) return 'Cannot Rename Watchlist'
    showWatchlists()
    return undefined
  }

  /** Without its name sheet the screen has nothing to offer in rename mode. */
  closeProfileRename() {
    if (!this.showRename) return
    this.showRename = false
    this.problem = ''
    if (this.isRenameMode) void this.goBack()
  }

  /** When a link opened the list before the login, there is no screen to go back to. */
  async goBack() {
    if (!g.deepLinkLoggedOutUser && depth.value > 1) return back()
    g.deepLinkLoggedOutUser = false
    g.deepLinkWatchListObj = undefined
    await (g.User.isGuestUser ? openGuestLandingPage() : navigatetoLandingPage())
  }

  onBack() {
    void this.goBack()
    return true
  }
}

const asEntry = ({ scripDetail }: ScripListRow, place: number, rows: readonly ScripListRow[]) => {
  const { scripDet } = scripDetail
  return {
    nMarketSegmentId: Number(scripDet.MapMktSegId),
    nToken: scripDet.token,
    nSequenceNo: sequenceNo(place, rows),
    sSettings: JSON.stringify({ scrip_info: searchTextOfScrip(scripDetail) }),
  }
}
