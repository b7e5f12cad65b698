import type { clsScripKey } from '@/core/records'
import { Model } from '@/core/screen'
import { quotesOf, type clsTouchlineResponse } from '@/feed'
import { profitOf } from '@/market/positions/holding-profit'
import type { WatchlistRow } from '../rows/watchlist-row'
import type { WatchlistPage } from './watchlist.page'

const keyOf = ({ scripDetail }: { scripDetail: { scripDet: clsScripKey } }) => scripDetail.scripDet

/** The live prices of the shown list and of the "Don't Miss" cards. */
export class WatchlistQuotes extends Model {
  private readonly holder
  private readonly ofHeld
  private held = new Map<string, WatchlistRow>()

  constructor(private readonly page: WatchlistPage) {
    super()
    this.holder = quotesOf(page)
    this.ofHeld = quotesOf(page)
  }

  tick(scrip: clsScripKey) {
    return this.holder.tick(scrip)
  }

  /** The whole list, not only what is in view: its order may depend on any price. */
  follow() {
    const { watchListScripts, events } = this.page
    const cards = events.whatsHotScripList.map((scripDetail) => ({ scripDetail }))
    this.holder.want('touchline', [...watchListScripts, ...cards].map(keyOf))
    this.held = new Map(watchListScripts.filter(({ holding }) => holding).map((row) => [row.key, row]))
    this.ofHeld.want('touchline', [...this.held.values()].map(keyOf), (quote) => this.noteProfit(quote))
  }

  /** The rows work their profit out themselves; this is for other screens, which read it from the holding. */
  private noteProfit({ Scrip, LTP, PriceFormat }: clsTouchlineResponse) {
    const holding = Scrip && this.held.get(`${Scrip.MktSegId}_${Scrip.token}`)?.holding
    if (holding) Object.assign(holding, profitOf(holding, LTP, PriceFormat))
  }
}
