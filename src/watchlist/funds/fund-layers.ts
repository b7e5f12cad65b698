import { Widget } from '@/core/screen'
import type { WatchlistPage } from '../screen/watchlist.page'

/** What opens over the funds closes by the back key, and with the screen. */
export class FundLayers extends Widget<{ page: WatchlistPage }> {
  onBack() {
    return this.props.page.funds.overlay.close()
  }
  onWillLeave() {
    this.props.page.funds.overlay.close()
  }
}
