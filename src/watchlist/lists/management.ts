import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { AnalyticsService } from '@/core/log'
import type { WatchlistProfileEntry } from '@/core/records'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { WatchlistService } from '@/services'
import { go } from '@/ui/stack'
import { dropChoice } from '../filter/saved-filters'
import { saveWithProgress } from '../public/save-progress'
import type { WatchlistPage } from '../screen/watchlist.page'
import { tellOfNewDefault } from '../shared/default-list-toast'
import { readDefaultList, saveDefaultList } from './default-list'
import { isBuiltIn, isOwn, isSameList } from './kinds-of-list'

const say = (message: string) => toastservice.showAtBottom(message)
/** The built-in lists' names as the name field lets them through: letters and digits only. */
const systemNames = ['MYHOLDINGS', 'DONTMISS']

/** Selects, renames and deletes lists, and opens the screens that edit them. */
export class WatchlistManagement extends Model {
  /** The text of the rename sheet. */
  selRenameProfileName = ''
  /** Why the name was refused. Shown under the field, which a toast would cover. */
  renameError = ''
  /** A rename request is running. */
  isBusy = false
  /** The list of the rename sheet. When another device deletes it, the next one is shown under the sheet. */
  private renamed?: WatchlistProfileEntry

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  onProfileChange(list: WatchlistProfileEntry) {
    this.page.sheets.showWatchListSelection = false
    return this.page.lists.show(list)
  }

  // The default list, which the app opens on

  async saveDefaultProfile(list = this.page.selProfile) {
    if (!list) return
    const { page } = this
    const saved = await readDefaultList()
    if (isSameList(saved, list.nWatchListId)) return say('Atleast 1 default profile required.')
    const before = page.defaultWatchListID
    page.defaultWatchListID = list.nWatchListId
    await saveDefaultList(list.nWatchListId)
    tellOfNewDefault(() => {
      page.defaultWatchListID = before
      return saveDefaultList(saved)
    })
    page.sheets.showWatchListSelection = page.sheets.showContext = false
    if (!isSameList(page.selProfileId, list.nWatchListId)) await page.lists.show(list)
  }

  // Deleting

  /** The delete button of a row in the list selector. */
  onDeleteProfile(list: WatchlistProfileEntry) {
    AnalyticsService.logActivities('DELETE_WL', { type: 'DELETE', watchlistName: list.sWatchListName })
    if (this.isDefault(list)) return say('Cannot delete default watchlist.')
    if (!isOwn(list)) return say('Cannot delete system profile.')
    return this.confirmDelete(
      list,
      `Are you sure you want to delete the watchlist ‘${list.sWatchListName}’?`,
      'Delete',
    )
  }

  /** Deletes the shown list. */
  deleteWatchlist() {
    const list = this.page.selProfile
    if (!list) return say('Invalid Profile.')
    if (!isOwn(list)) return say('Cannot delete system profile.')
    if (this.isDefault(list)) return say('Cannot delete default watchlist.')
    return this.confirmDelete(
      list,
      `Are you sure you want to delete watchlist '${list.sWatchListName}' ?`,
      'Confirm',
    )
  }

  private isDefault({ nWatchListId }: WatchlistProfileEntry) {
    return isSameList(nWatchListId, this.page.defaultWatchListID)
  }

  private async confirmDelete(list: WatchlistProfileEntry, question: string, sdkButton: string) {
    const [title, message, button] = g.isSdkMode
      ? [
          'Delete watchlist',
          `If you delete your ${list.sWatchListName} watchlist you’ll not be able to recover it`,
          sdkButton,
        ]
      : ['Watchlist', question, 'Confirm']
    if (await askToGoOn(title, message, [button, 'Cancel'])) await this.remove(list)
  }

  async remove(list: WatchlistProfileEntry) {
    const { page } = this
    page.sheets.showWatchListSelection = page.sheets.showContext = false
    const isDone = await saveWithProgress('3', () => WatchlistService.deleteWatchlist(list))
    if (isDone) await dropChoice(list.nWatchListId)
    await page.lists.catchUp()
  }

  // Renaming

  renameWatchlist() {
    const list = this.page.selProfile
    if (!list) return say('Invalid Profile.')
    if (isBuiltIn(list) || !list.nTenantId) return say('Cannot rename system profile.')
    this.renamed = list
    this.selRenameProfileName = list.sWatchListName
    this.renameError = ''
    this.page.sheets.showContext = this.page.sheets.showWatchListSelection = false
    this.page.sheets.showRename = true
  }

  async updateProfileName() {
    const list = this.renamed
    if (!list || this.isBusy) return
    const name = this.selRenameProfileName.trim().toUpperCase()
    this.selRenameProfileName = name
    this.renameError = this.objectionTo(name)
    if (this.renameError) return
    const { User } = g
    this.isBusy = true
    const renamed = { ...list, sWatchListName: name, sCreatedBy: g.User.APPSyncID, nTenantId: g.ComId }
    const isDone = await WatchlistService.updatProfileName(renamed).catch(() => false)
    this.isBusy = false
    if (User !== g.User) return
    await this.page.lists.catchUp()
    const { sheets } = this.page
    // The user may have closed the sheet while the request was running, and opened that of another list.
    const isOpen = sheets.showRename && this.renamed === list
    if (isOpen && !isDone) return void (this.renameError = 'Cannot Rename Watchlist')
    if (isOpen) sheets.showRename = false
    say(isDone ? 'Watchlist rename successfully.' : 'Cannot Rename Watchlist')
  }

  private objectionTo(name: string) {
    if (!name) return 'Watchlist name cannot be blank.'
    if (this.page.ownLists.some(({ sWatchListName }) => sWatchListName === name))
      return 'Looks like this watchlist already exists. Try using a different name.'
    return systemNames.includes(name) ? 'Watchlist name cannot rename as system name.' : ''
  }

  // Changing a list's scrips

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

  reOrderScrip() {
    this.change('REORDER_WL', 'REORDER', 'Cannot remove & reorder scrip of system profile.', (profile) =>
      go('watchlist-remove-reorder', { profile, type: 'REORDER' }),
    )
  }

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
