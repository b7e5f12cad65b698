import { openNewAlert } from '@/alerts/public/open-alert'
import { clsConstants as c } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Model } from '@/core/screen'
import { openChart } from '@/derivatives/public/open-chart'
import { checkMayTrade, openOrder, type Side } from '@/orderentry/public/open-order'
import { searchTextOfScrip } from '@/scrips/public/scrip-names'
import type { ScripToAdd } from '@/watchlist/public/scrip-to-add'
import type { ScripinfoPage } from './scripinfo.page'

/** What a user can do with the scrip on show. */
export class QuoteActions extends Model {
  /** The scrip of the add-to-watchlist panel, which is open while there is one. */
  selecteScripAddToWatchlist?: ScripToAdd

  constructor(private readonly page: ScripinfoPage) {
    super()
  }

  /** `shown` is a price of the market depth as it reads: "2,788.10". Without one the ticket opens at its usual price. */
  showOrderEntry(side: Side, shown = '') {
    const scrip = this.page.selectedScrip
    AnalyticsService.logActivities(`${side}_SCRIPINFO`, { symbol: scrip.symbol })
    // An offer for sale has a screen of its own for bids; here it can only be bought.
    if (side === 'S' && scrip.scripDet.MktSegId === c.C_V_OFS_IPO_BONDS) {
      if (checkMayTrade(scrip))
        void AlertService.showAlert('Only Buy Order allowed for this segment', 'Order Error!')
      return
    }
    const orderPrice = Number(shown.replaceAll(',', ''))
    const isSpread = Number(scrip.Spread) === 1
    openOrder(side, scrip, {
      pageSource: isSpread ? c.C_V_MARKETWATCH_PAGENO : c.C_V_BESTFIVE_PAGENO,
      fields: orderPrice > 0 && !isSpread ? { orderPrice } : {},
    })
  }

  /** A tapped bid is sold to, a tapped ask is bought from. An empty level does nothing. */
  priceSelected(shown: string, level: 'buy' | 'sell') {
    if (Number(shown.replaceAll(',', '')) > 0) this.showOrderEntry(level === 'buy' ? 'S' : 'B', shown)
  }

  showAdvanceChart() {
    const scrip = this.page.selectedScrip
    AnalyticsService.logActivities('CHART_SCRIPINFO', { symbol: scrip.symbol })
    openChart(scrip)
  }

  setAlert() {
    openNewAlert(this.page.selectedScrip)
  }

  showAddWatchList() {
    const scrip = this.page.selectedScrip
    this.selecteScripAddToWatchlist = { Scrip: scrip.scripDet, searchText: searchTextOfScrip(scrip) }
  }

  watchListEvent() {
    this.selecteScripAddToWatchlist = undefined
  }
}
