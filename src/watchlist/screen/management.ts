/*
 * Carries out what the user does to whole watchlists: choosing one, making one the default,
 * deleting, renaming, and leaving for the screens that edit the contents. Requests to change an
 * existing list are checked first, and a refusal is a toast that ends the action. Deleting and
 * renaming wait for the gateway before the page's lists are brought into line. The sheets,
 * `ownLists` and the default id belong to the page and are changed here directly.
 */
import { AlertService, toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import type { WatchlistProfileEntry } from '@/core/records'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { WatchlistService } from '@/services'
import { go } from '@/ui/stack'
import { saveWithProgress } from '../public/save-progress'
import { tellOfNewDefault } from '../shared/default-list-toast'
import { readDefaultList, saveDefaultList } from './default-list'
import { isBuiltIn, isOwn, isSameList } from './kinds-of-list'
import { dropChoice } from './saved-filters'
import type { WatchlistPage } from './watchlist.page'

const say = (message: string) => toastservice.showAtBottom(message)
/** Names without their blanks and signs, as they are typed. */
const systemNames = ['MYHOLDINGS', 'DONTMISS']

/** Choosing, renaming and deleting lists, and the ways to change what is in them. */
export class WatchlistManagement extends Model {
  /** The text of the rename sheet. */
  selRenameProfileName = ''
  /** A change is on its way to the gateway. */
  isBusy = false

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  onProfileChange(list: WatchlistProfileEntry) {
    this.page.sheets.showWatchListSelection = false
    return this.page.lists.show(list)
  }

  // The default: which list this phone begins with

  async saveDefaultProfile(list = this.page.selProfile) {
    if (!list) return
    const { page } = this
    const saved = await readDefaultList()
    // Compared with the stored default, not the page's copy; choosing the same list again leaves
    // the sheets open.
    if (isSameList(saved, list.nWatchListId)) return say('Atleast 1 default profile required.')
    const before = page.defaultWatchListID
    page.defaultWatchListID = list.nWatchListId
    await saveDefaultList(list.nWatchListId)
    // Undoing puts back both values, the page's id and the stored one, which are read separately
    // above. It does not return to the list shown before.
    tellOfNewDefault(() => {
      page.defaultWatchListID = before
      return saveDefaultList(saved)
    })
    page.sheets.showWatchListSelection = page.sheets.showContext = false
    if (!isSameList(page.selProfileId, list.nWatchListId)) await page.lists.show(list)
  }

  // Deleting

  /** The bin beside a list. */
  onDeleteProfile(list: WatchlistProfileEntry) {
    AnalyticsService.logActivities('DELETE_WL', { type: 'DELETE', watchlistName: list.sWatchListName })
    // A list that is both the default and not the user's own gets this message here, but the
    // system one in `deleteWatchlist`, where the checks run the other way round.
    if (this.isDefault(list)) return say('Cannot delete default watchlist.')
    if (!isOwn(list)) return say('Cannot delete system profile.')
    this.ask(list, `Are you sure you want to delete the watchlist ‘${list.sWatchListName}’?`, 'Delete')
  }

  /** The shown list. */
  deleteWatchlist() {
    const list = this.page.selProfile
    if (!list) return say('Invalid Profile.')
    if (!isOwn(list)) return say('Cannot delete system profile.')
    if (this.isDefault(list)) return say('Cannot delete default watchlist.')
    this.ask(list, `Are you sure you want to delete watchlist '${list.sWatchListName}' ?`, 'Confirm')
  }

  private isDefault({ nWatchListId }: WatchlistProfileEntry) {
    return isSameList(nWatchListId, this.page.defaultWatchListID)
  }

  /**
   * `wordOfHostApp` counts only in SDK mode: there the bin's button reads 'Delete', while outside
   * it both ways of deleting show `question` with 'Confirm'.
   */
  private ask(list: WatchlistProfileEntry, question: string, wordOfHostApp: string) {
    const [title, message, word] = g.isSdkMode
      ? [
          'Delete watchlist',
          `If you delete your ${list.sWatchListName} watchlist you’ll not be able to recover it`,
          wordOfHostApp,
        ]
      : ['Watchlist', question, 'Confirm']
    void AlertService.showAlertConfirmWithButtons(title, message, [word, 'Cancel'], () => this.remove(list))
  }

  /**
   * Does not check ownership or the default itself; callers must have done so before asking.
   */
  async remove(list: WatchlistProfileEntry) {
    const { page } = this
    page.sheets.showWatchListSelection = page.sheets.showContext = false
    const isDone = await saveWithProgress('3', () => WatchlistService.deleteWatchlist(list))
    // After a failure the saved filter and `ownLists` stay untouched here.
    if (!isDone) return page.lists.takeSynced()
    await dropChoice(list.nWatchListId)
    page.ownLists = page.ownLists.filter(({ nWatchListId }) => !isSameList(nWatchListId, list.nWatchListId))
    if (isSameList(g.userSelectedWatchlist?.nWatchListId, list.nWatchListId))
      g.userSelectedWatchlist = undefined
    // Runs last, when neither `ownLists` nor the user's selection holds the deleted list any more.
    if (isSameList(page.selProfileId, list.nWatchListId)) await page.lists.showChosen()
  }

  // Renaming

  renameWatchlist() {
    const list = this.page.selProfile
    if (!list) return say('Invalid Profile.')
    // A list without a tenant id is refused as well, even if it is not built in.
    if (isBuiltIn(list) || !list.nTenantId) return say('Cannot rename system profile.')
    this.selRenameProfileName = list.sWatchListName
    this.page.sheets.showContext = this.page.sheets.showWatchListSelection = false
    this.page.sheets.showRename = true
  }

  async updateProfileName() {
    const list = this.page.selProfile
    // Blanks at the ends go and letters become capitals, so ' my list ' is checked and saved as
    // 'MY LIST'.
    const name = this.selRenameProfileName.trim().toUpperCase()
    if (!list || this.isBusy) return
    if (!name) return say('Watchlist name cannot be blank.')
    this.selRenameProfileName = name
    if (this.page.ownLists.some(({ sWatchListName }) => sWatchListName === name))
      return say('Looks like this watchlist already exists. Try using a different name.')
    if (systemNames.includes(name)) return say('Watchlist name cannot rename as system name.')
    // Kept to notice a change of user during the request; the answer is then dropped without a
    // message.
    const { User } = g
    this.isBusy = true
    const renamed = { ...list, sWatchListName: name, sCreatedBy: g.User.APPSyncID, nTenantId: g.ComId }
    const isDone = await WatchlistService.updatProfileName(renamed).catch(() => false)
    // Reset before the user check, and reached after a failure too because of the `catch`;
    // otherwise later renames would be blocked.
    this.isBusy = false
    if (User !== g.User) return
    // Needed whatever the outcome. If the rename failed, the sheet stays open with the typed name.
    await this.page.lists.takeSynced()
    if (!isDone) return say('Cannot Rename Watchlist')
    this.page.sheets.showRename = false
    say('Watchlist rename successfully.')
  }

  // What is in the list

  addScripToWatchlist() {
    this.change('ADD_SCRIP_WL', 'UPDATE', 'You cannot add scrips to system derived watchlists', (profile) =>
      go('lookup', { profile, type: 'UPDATE' }),
    )
  }

  removeScripFromWatchlist() {
    this.change('DELETE_SCRIP_WL', 'REMOVE', 'Cannot remove scrip from system profile.', (profile) =>
      go('watchlist-remove-reorder', { profile, type: 'REMOVE' }),
    )
  }

  /**
   * Shares its screen with removal; only `type` tells the two apart.
   */
  reOrderScrip() {
    this.change('REORDER_WL', 'REORDER', 'Cannot remove & reorder scrip of system profile.', (profile) =>
      go('watchlist-remove-reorder', { profile, type: 'REORDER' }),
    )
  }

  /**
   * Common path of adding, removing and reordering. The attempt is logged even when it is then
   * refused, and a refusal leaves the context sheet open. `type` serves only the log here, so
   * `open` has to pass it on to the screen itself.
   */
  private change(
    event: string,
    type: string,
    refusal: string,
    open: (list: WatchlistProfileEntry) => unknown,
  ) {
    const list = this.page.selProfile
    AnalyticsService.logActivities(event, { type, watchlistName: this.page.selProfileName })
    if (!list) return say('Invalid Profile.')
    if (!isOwn(list)) return say(refusal)
    open(list)
    this.page.sheets.showContext = false
  }

  createWatchList() {
    this.page.sheets.showWatchListSelection = this.page.sheets.showContext = false
    if (this.page.ownLists.length) go('create-watchlist-existing')
    else go('create-watch-list')
  }
}
