import { BrowserService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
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
  /** Where that sheet stands; "Clear" and "Apply" are there at the top. */
  filterStop: 'top' | 'middle' = 'middle'
  /** The offer of biometric login. */
  fngPopUpDisplay = false
  /** The broker's banners. */
  isAdvertisementBannerExist = false
  readonly promotionalData = CommonMethods.getPromotionalData()

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  get isAnyOpen() {
    const ofLists = this.showWatchListSelection || this.showContext || this.showRename || this.showFilterPopup
    return ofLists || this.fngPopUpDisplay || this.isAdvertisementBannerExist || this.page.overlay.showOverlay
  }

  get showExpandedFilter() {
    return this.showFilterPopup && this.filterStop === 'top'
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
    this.filterStop = 'middle'
    this.showFilterPopup = true
  }

  closeOrderFiltePopup() {
    this.showFilterPopup = false
  }

  closeProfileRename() {
    this.showRename = false
  }

  offerBiometrics() {
    this.fngPopUpDisplay = g.isFngStatus
  }

  /** Once per login, when the first list is there. */
  async getAdvertisement() {
    const { User } = g
    if (User.bannerAlreadyShown) return
    User.bannerAlreadyShown = true
    this.isAdvertisementBannerExist = await CommonMethods.openAdvertisement(this.promotionalData)
  }

  closeAdvertisement() {
    this.isAdvertisementBannerExist = false
  }

  openUrl(link: unknown) {
    if (typeof link === 'string' && link) void BrowserService.openBrowser('', link, 1)
  }

  /** When the screen is left. */
  closeAll() {
    this.showWatchListSelection = this.showContext = this.showRename = this.showFilterPopup = false
    this.page.overlay.close()
  }
}
