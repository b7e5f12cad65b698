import { markRaw } from 'vue'
import type { clsScripDetail, clsScripKey } from '@/core/records'
import { Model } from '@/core/screen'
import { quotesOf, type clsTouchlineResponse } from '@/feed'
import { profitOf } from './profit'
import type { WatchlistPage } from './watchlist.page'
import type { WatchlistRow } from './watchlist-row'

/** The live prices of the shown list and of the "Don't Miss" cards. */
export class WatchlistQuotes extends Model {
  private readonly holder
  private rows = markRaw(new Map<string, WatchlistRow>())

  constructor(private readonly page: WatchlistPage) {
    super()
    this.holder = quotesOf(page)
  }

  tick(scrip: clsScripKey) {
    return this.holder.tick(scrip)
  }

  /** The whole list, not only what is in view: its order may depend on any price. */
  follow() {
    const { watchListScripts, events } = this.page
    this.rows = markRaw(new Map(watchListScripts.map((row) => [row.key, row])))
    const shown = [...watchListScripts.map(({ scripDetail }) => scripDetail), ...events.whatsHotScripList]
    this.holder.want('touchline', shown.map(keyOf), (quote) => this.receiveTouchlineResponse(quote))
  }

  private receiveTouchlineResponse(quote: clsTouchlineResponse) {
    const row = this.rows.get(`${quote.Scrip?.MktSegId}_${quote.Scrip?.token}`)
    if (!row) return
    const isFirst = !row.quote
    row.quote = markRaw(quote)
    // Other screens read the profit there.
    if (row.holding) Object.assign(row.holding, profitOf(row.holding, row.LTP, quote.PriceFormat))
    if (isFirst) this.page.filter.placeNewlyPriced()
  }
}

const keyOf = ({ scripDet }: clsScripDetail) => scripDet
