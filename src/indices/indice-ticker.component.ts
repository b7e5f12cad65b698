import { BrowserService, ParamService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { AnalyticsService } from '@/core/log'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { quotesOf, type Tick } from '@/feed'
import { go } from '@/ui/stack'
import { loadIndexMaster } from './public/index-master'
import { keyOf, tickerSelection, type TickerEntry } from './ticker-selection'

/** Two indices with their live prices, for the head of a screen. */
export class IndiceTickerComponent extends Widget {
  readonly quotes = quotesOf(this)
  selTickerList: TickerEntry[] = []
  /** What is drawn: indices move all the time, and to follow each step would tell nobody more. */
  selTickerListDisplay: (TickerEntry & Tick & { name: string })[] = []
  readonly isGuestUser = g.User.isGuestUser

  private isDataLoaded = false

  /** What could not be loaded is tried again with the next visit. */
  async onWillEnter() {
    this.every(500, this.updateSummary)
    if (this.isDataLoaded) return
    const master = await loadIndexMaster()
    this.selTickerList = await tickerSelection(master)
    this.isDataLoaded = master.length > 0
    this.quotes.want('index', this.selTickerList.map(keyOf))
    this.updateSummary()
  }

  private updateSummary() {
    this.selTickerListDisplay = this.selTickerList.map((entry) => ({
      ...entry,
      ...this.quotes.tick(keyOf(entry)),
      name: entry.sIndexDesc.length > 10 ? `${entry.sIndexDesc.slice(0, 10)}..` : entry.sIndexDesc,
    }))
  }

  showIndexDetails(entry: TickerEntry) {
    ParamService.myParam = JSON.stringify({ ...entry, scripKey: keyOf(entry) })
    go('indexviewdetails')
  }

  addFunds() {
    AnalyticsService.logActivities('FUND_ADD_BUTTON', { type: 'Funds ADD' })
    const { addFundsUrl } = settings
    if (!addFundsUrl) return go('fundsadd')
    const url = CommonMethods.createDynamicUrl(addFundsUrl)
    void BrowserService.openBrowserURLHide('Add Funds', url, 2)
  }
}
