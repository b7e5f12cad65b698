import { AnalyticsService } from '@/core/log'
import { Widget } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf, type Tick } from '@/feed'
import { openAddFunds } from '@/funds/public/add-funds'
import { loadIndexMaster } from './public/index-master'
import { indexKeyOf, openIndexDetails } from './public/open-index'
import { tickerSelection, type TickerEntry } from './ticker-selection'

/** Two indices with their live prices, for a screen's header. */
export class IndiceTickerComponent extends Widget {
  readonly quotes = quotesOf(this)
  selTickerList: TickerEntry[] = []
  /** The entries as drawn. They are refreshed twice a second instead of on every tick. */
  selTickerListDisplay: (TickerEntry & Tick & { name: string })[] = []
  readonly isGuestUser = g.User.isGuestUser

  private isDataLoaded = false

  /** A failed load is retried on the next visit. */
  async onWillEnter() {
    this.every(500, this.updateSummary)
    if (this.isDataLoaded) return
    const master = await loadIndexMaster()
    this.selTickerList = await tickerSelection(master)
    this.isDataLoaded = master.length > 0
    this.quotes.want('index', this.selTickerList.map(indexKeyOf))
    this.updateSummary()
  }

  private updateSummary() {
    this.selTickerListDisplay = this.selTickerList.map((entry) => ({
      ...entry,
      ...this.quotes.tick(indexKeyOf(entry)),
      name: entry.sIndexDesc.length > 10 ? `${entry.sIndexDesc.slice(0, 10)}..` : entry.sIndexDesc,
    }))
  }

  showIndexDetails(entry: TickerEntry) {
    openIndexDetails(entry)
  }

  addFunds() {
    AnalyticsService.logActivities('FUND_ADD_BUTTON', { type: 'Funds ADD' })
    openAddFunds()
  }
}
