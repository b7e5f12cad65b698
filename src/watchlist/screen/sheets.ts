import { CommonMethods } from '@/core/common'
import { Model } from '@/core/screen'
import type { WatchlistPage } from './watchlist.page'

/** What opens over the lists. Each flag is a `Sheet`'s: the back key and a tap beside it clear it. */
export class WatchlistSheets extends Model {
  /** The choice of a list. */
  showWatchListSelection = false
  /** What can be done with the shown list. */
  showContext = false
  showRename = false
  /** Sort and filter, of scrips or of funds. */
  showFilterPopup = false
  /** The banners or the biometric offer are open. */
  isLoginPromptOpen = false
  /** The broker's banners, which also appear under the "Don't Miss" cards. */
  readonly promotionalData = CommonMethods.getPromotionalData()

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  get isAnyOpen() {
    const ofLists = this.showWatchListSelection || this.showContext || this.showRename || this.showFilterPopup
    return ofLists || this.isLoginPromptOpen || this.page.overlay.showOverlay
  }

  showWatchListSelectionMenu() {
    // The chosen list would lie dimmed under the cards.
    this.page.pane.close()
    this.showWatchListSelection = !this.showWatchListSelection
  }

  showContextMenu() {
    this.showContext = !this.showContext
  }

  showFilterPage() {
    this.showContext = false
    this.showFilterPopup = true
  }

  closeOrderFiltePopup() {
    this.showFilterPopup = false
  }

  closeProfileRename() {
    this.showRename = false
  }

  /** When the screen is left. */
  closeAll() {
    this.showWatchListSelection = this.showContext = this.showRename = this.showFilterPopup = false
    this.page.overlay.close()
  }
}
