/*
 * Shows the rows of one of a screener group's two scans, narrowed by a filter. The group arrives
 * through `resultsScreen`, and without it the page goes to the main screener screen. Creation
 * loads the filter and then the rows; tab changes, filter changes, refreshes and the timer all end
 * in `getAnalyticsData`, which numbers its requests so that only the newest one sets the list.
 * Opening a row first passes the trading checks and then looks up its scrip.
 */
import { markRaw } from 'vue'
import { keepToday } from '@/account/changes'
import { CommonMethods } from '@/core/common'
import { AlertService, toastservice } from '@/core/dialogs'
import { checkGuestMode, type GuestPrompt } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { clsTradingMethod } from '@/market'
import { nonTransactionService } from '@/services/reference-data'
import { feedKeyOf } from '@/services/scrips'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { replace } from '@/ui/stack'
import { loadEvents } from '@/watchlist/public/scrip-events'
import type { ScripToAdd } from '@/watchlist/public/scrip-to-add'
import { resultsScreen } from '../screeners.routes'
import { openScrip } from '../shared/open-scrip'
import { resultsOf, toRow, type ScreenerResultRow } from './result-row'
import { monthText, queryOf } from './scan-choice'
import { ScanFilter } from './scan-filter'

/** The scrips that the two scans of a screener group find. */
export class ScreenerViewPage extends Screen {
  private readonly param = resultsScreen.take()
  readonly filter = this.param && new ScanFilter(this.param)
  /** The first or the second scan. */
  type: '1' | '2' = '1'
  scannerItemList: Loaded<ScreenerResultRow[]> = loading()
  /** The scrip in the add-to-watchlist panel. */
  watchlistScrip?: ScripToAdd
  /**
   * Number of the newest request; a reply that carries a lower one is dropped.
   */
  private turn = 0
  private readonly once = oneAtATime()
  /**
   * The method is passed unbound, so the page goes along with it.
   */
  private readonly renewDay = keepToday(this, this.getAnalyticsData)

  get group() {
    return this.param?.scannerItem
  }

  get tabsList() {
    const { group } = this
    const tabs = group
      ? ([
          ['1', group.ScannerName_1],
          ['2', group.ScannerName_2],
        ] as const)
      : []
    // A scan without a name gets no tab.
    return tabs.filter(([, text]) => text).map(([value, text]) => ({ value, text }))
  }

  /** What the list is narrowed to. */
  get chips() {
    const choice = this.filter?.applied
    if (!choice) return []
    const { segment, exchange, index, expiry, instrument } = choice
    // An index replaces the exchange in the first chip unless it is "All". Equity stops there;
    // other segments add month and instrument, three chips in all.
    const place = index === 'All' ? exchange.Name : index
    return segment === 'Equity' ? [place] : [place, monthText(expiry), instrument]
  }

  async onCreate() {
    if (!this.filter) return replace('screener-main')
    void AnalyticsService.setVisitedScreen('SCREENER VIEW', 'SCREENER_VIEW')
    void this.loadEvents()
    // Must be awaited: `getAnalyticsData` returns without asking while the filter is not ready.
    await this.filter.initLoad()
    await this.getAnalyticsData()
  }

  private loadEvents() {
    // Inside the method the bare name means the imported function, so this does not call itself.
    return loadEvents()
  }

  /** A slow answer is waited for: asking again would put it off for ever. */
  onWillEnter() {
    void this.renewDay()
    if (!settings.screenerMilliseconds) return
    this.every(settings.screenerMilliseconds, () => {
      // Each request raises `turn`, so a tick during loading would discard the reply under way.
      if (this.filter?.applied && this.scannerItemList.state !== 'loading') return this.getAnalyticsData()
    })
  }

  /** The rows stay until the reply replaces them. */
  async getAnalyticsData() {
    // Read before the first await, so that a reply is unpacked for the tab that asked, even if
    // `type` has changed since.
    const [group, choice, tab] = [this.group, this.filter?.applied, this.type]
    if (!this.filter?.isReady) return
    if (!group || !choice) {
      this.scannerItemList = ready([])
      return
    }
    const turn = ++this.turn
    this.scannerItemList = loading(this.scannerItemList)
    // Tab 2 uses `RedisKeyPrefix_2` to ask and `ScannerId_2` to build the rows. The last handler
    // also catches errors from `resultsOf` and `toRow`, and it is given the list as it stands now,
    // so a failure keeps rows that were still showing. `markRaw` spares Vue from making every row
    // reactive.
    const rows = await this.search({ ...queryOf(choice), scan: group[`RedisKeyPrefix_${tab}`] })
      .then((result) => resultsOf(result, tab).map((row) => toRow(row, group[`ScannerId_${tab}`])))
      .then((found) => ready(markRaw(found)), failed('The scrips could not be loaded.', this.scannerItemList))
    if (turn === this.turn) this.scannerItemList = rows
  }

  private async search(query: Parameters<typeof nonTransactionService.getAnalyticsData>[0]) {
    const { status, result } = await nonTransactionService.getAnalyticsData(query)
    // Turns a refusal into a rejection, so it ends in the same failed state as a broken request.
    if (!status) throw new Error('The gateway refused the scan')
    return result
  }

  /** For another question the old rows go at once. */
  private restart() {
    this.scannerItemList = loading()
    return this.getAnalyticsData()
  }

  onScannerItemChange(tab: '1' | '2' = '1') {
    // Must precede `restart`, which reads `type` at once.
    this.type = tab
    return this.restart()
  }

  onFilterChange() {
    // `restart` does not wait for `apply` to finish, so the new choice has to be in `applied`
    // before `apply` first awaits.
    return Promise.all([this.filter?.apply(), this.restart()])
  }

  doRefresh() {
    return this.getAnalyticsData()
  }

  /** Whether the scrip may be traded; if not, the user is told why. */
  private mayTrade(row: ScreenerResultRow, prompt: GuestPrompt) {
    // Expiry comes first, so an expired scrip gives its message without a guest prompt. The login
    // check needs the app's segment id, hence the conversion.
    if (!clsTradingMethod.removeExpiriedScrip(row.expiry)) {
      void toastservice.showAtBottom('Selected Scrip has expired')
      return false
    }
    if (checkGuestMode(prompt)) return false
    if (CommonMethods.isLoginAllowed(clsTradingMethod.GetMarketSegmentID(row.nMarketSegmentId))) return true
    clsTradingMethod.showTradingNotAllowedAlert(AlertService)
    return false
  }

  scripInfo(row: ScreenerResultRow) {
    if (this.mayTrade(row, 'order')) return this.open('scripinfo', row)
  }

  showPopUpOrderEntry(row: ScreenerResultRow) {
    // Logged before the checks, so refused attempts count too.
    void AnalyticsService.logActivities('TB_SCREENERS', { symbol: row.sSymbol })
    if (this.mayTrade(row, 'login')) return this.open('orderentry', row)
  }

  private open(to: 'scripinfo' | 'orderentry', row: ScreenerResultRow) {
    // Both ways of opening share one `once`. The text passed here is for a failed lookup; a scrip
    // that is not found has its own message in `openScrip`.
    return this.once(() => openScrip(this, to, row, 'Unable to get scrip details.'))
  }

  addToGlobalWatchList(row: ScreenerResultRow) {
    this.watchlistScrip = { Scrip: feedKeyOf(row), searchText: row.searchText }
  }

  watchListSelectionCloseEvent() {
    this.watchlistScrip = undefined
  }
}
