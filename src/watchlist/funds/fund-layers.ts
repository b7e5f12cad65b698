import { Widget } from '@/core/screen'
import type { WatchlistPage } from '../screen/watchlist.page'

/** Closes the overlays of a fund list on the back key and when the screen is left. */
export class FundLayers extends Widget<{ page: WatchlistPage }> {
  onBack() {
    return this.props.page.funds.overlay.close()
  }
  onWillLeave() {
    this.props.page.funds.overlay.close()
  }
}
