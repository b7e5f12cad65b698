import { Model } from '@/core/screen'
import type { WatchlistPage } from '../screen/watchlist.page'

/** Hands the shown list on: as a file, as a link, or as an order cart. */
export class WatchlistSharing extends Model {
  /** The choice of a way to share. */
  showPDF = false

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  showPDFMenu() {
    this.showPDF = !this.showPDF
  }

  /** The button below the last row. */
  chooseScripOrdercart() {}

  /** The answer to the offer of biometric login: 1 later, 2 yes, 3 never. */
  showFingerPrintPopupOnLogin(_choice: 1 | 2 | 3) {}
}
