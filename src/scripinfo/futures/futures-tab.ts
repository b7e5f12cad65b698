import { CommonMethods } from '@/core/common'
import type { ScripRow } from '@/core/database'
import { AnalyticsService } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { quotesOf } from '@/feed'
import { openOrder } from '@/orderentry/public/open-order'
import { searchTextOf } from '@/scrips/public/scrip-names'
import { feedKeyOf, underlyingOf } from '@/services/scrips'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { ScripToAdd } from '@/watchlist/public/scrip-to-add'
import { futuresOf } from './futures-of'

const scripOf = (future: ScripRow) => CommonMethods.getScripObject(future).scripDetail

/** The futures on a scrip with their live prices. They are loaded once; a hidden tab takes no prices. */
export class FuturesTab extends Widget<
  { scrip: clsScripDetail; shown: boolean },
  { open: [future: clsScripDetail] }
> {
  futData: Loaded<readonly ScripRow[]> = loading()
  /** The future of the add-to-watchlist panel, which is open while there is one. */
  selecteScripAddToWatchlist?: ScripToAdd
  private readonly quotes = quotesOf(this, { fullLtp: true })
  private isAsked = false

  onCreate() {
    this.observe(() => this.props.shown, this.follow)
    return this.follow()
  }

  onWillLeave() {
    this.closeWatchList()
  }

  private async follow() {
    if (this.props.shown && !this.isAsked) await this.getFutData()
    const futures = this.props.shown ? (this.futData.data ?? []) : []
    const spot = futures[0] && underlyingOf(futures[0])
    this.quotes.want('touchline', [...futures.map(feedKeyOf), ...(spot && !spot.isIndex ? [spot] : [])])
    this.quotes.want('index', spot?.isIndex ? [spot] : [])
  }

  /** An empty list is asked for again when the tab is shown the next time. */
  private async getFutData() {
    this.isAsked = true
    this.futData = loading()
    this.futData = await futuresOf(this.props.scrip).then(ready, failed('Futures could not be loaded.'))
    this.isAsked = Boolean(this.futData.data?.length)
  }

  retry() {
    return this.follow()
  }

  tickOf(future: ScripRow) {
    return this.quotes.tick(feedKeyOf(future))
  }

  /** The price of what the future is on, if that has one. */
  spotOf(future: ScripRow) {
    const spot = underlyingOf(future)
    return spot && this.quotes.tick(spot)
  }

  futureClick(future: ScripRow) {
    this.emit('open', scripOf(future))
  }

  showPopUpOrderEntry(future: ScripRow) {
    AnalyticsService.logActivities('B_SCRIPINFO', { symbol: future.sSymbol })
    openOrder('B', scripOf(future))
  }

  showAddWatchList(future: ScripRow) {
    this.selecteScripAddToWatchlist = { Scrip: feedKeyOf(future), searchText: searchTextOf(future) }
  }

  closeWatchList() {
    this.selecteScripAddToWatchlist = undefined
  }
}
