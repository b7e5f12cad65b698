import { AnalyticsService } from '@/core/log'
import { Widget } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf, type Tick } from '@/feed'
import { openAddFunds } from '@/funds/public/open-add-funds'
import { indexKeyOf, openIndexDetails } from '@/indices/public/open-index'
import { clsTradingMethod } from '@/market'
import { loadIndexMaster } from '@/scrips/public/index-master'
import { go } from '@/ui/stack'
import { asEntry, storeTickerSelection, tickerSelection, type TickerEntry } from './ticker-selection'

/** Two indices with their live prices, for a screen's header. */
export class IndiceTickerComponent extends Widget {
  readonly quotes = quotesOf(this)
  selTickerList: TickerEntry[] = []
  /** The entries as drawn. They are refreshed twice a second instead of on every tick. */
  selTickerListDisplay: (TickerEntry & Tick & { name: string })[] = []
  readonly isGuestUser = g.User.isGuestUser

  showtickerSetting = false
  /** The settings are loaded when they are first opened. */
  needsSetting = false
  private isDataLoaded = false
  /** Another screen is open in which an index is chosen. */
  private isChoosing = false

  /** A failed load is retried on the next visit. */
  async onWillEnter() {
    this.every(500, this.updateSummary)
    this.showtickerSetting = this.isChoosing
    this.isChoosing = false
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

  onWillLeave() {
    this.showtickerSetting = false
  }

  openTickerSetting() {
    this.needsSetting = this.showtickerSetting = true
  }

  closeTickerSetting() {
    this.showtickerSetting = false
  }

  /** Chooses the index of one place, beginning with those of the same exchange. */
  changeTickerScrip(place: number) {
    this.isChoosing = true
    go('indicesLookup', {
      exchange: clsTradingMethod.getExchangeName(this.selTickerList[place]!.nMarketSegmentId),
      onChosen: (index) => this.setSelectedIndices(place, asEntry(index)),
    })
  }

  async setSelectedIndices(place: number, chosen: TickerEntry) {
    this.selTickerList = this.selTickerList.map((entry, at) => (at === place ? chosen : entry))
    this.quotes.want('index', this.selTickerList.map(indexKeyOf))
    this.updateSummary()
    await storeTickerSelection(this.selTickerList)
  }

  addFunds() {
    AnalyticsService.logActivities('FUND_ADD_BUTTON', { type: 'Funds ADD' })
    openAddFunds()
  }
}
