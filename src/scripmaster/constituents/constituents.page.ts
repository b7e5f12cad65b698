import { SpeechService } from '@/core/browser'
import { AnalyticsService } from '@/core/log'
import { clsScripKey } from '@/core/records'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf, type clsTouchlineResponse } from '@/feed'
import { clsTradingMethod } from '@/market'
import { profitOf } from '@/market/positions/holding-profit'
import { openOrder } from '@/orderentry/public/open-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import { withScrip } from '@/scrips/public/with-scrip'
import { rowOfKey } from '@/services/scrips'
import { back } from '@/ui/stack'
import type { IndexConstituentRow } from '../public/constituent-row'
import { constituentsLookup } from '../scripmaster.routes'

const keyOf = (row: IndexConstituentRow) => new clsScripKey(row.nMarketSegmentId, row.nToken)
export const idOf = (row: IndexConstituentRow) => `${row.nMarketSegmentId}_${row.nToken}`

/** Looks a scrip up among those of one index. */
export class IndexviewdetailslookupPage extends Screen<{ data?: unknown }> {
  /** The index screen's own rows, so the prices written here show there too. */
  private readonly constituents = constituentsLookup.take() ?? []
  private readonly quotes = quotesOf(this)
  searchText = ''
  found: IndexConstituentRow[] = []
  showNoDataFound = false
  /** Something has been found since the box was last empty. */
  showSegments = false

  onCreate() {
    AnalyticsService.setVisitedScreen('INDEX VIEW LOOKUP', 'INDEX_VIEW_LOOKUP')
  }

  searchIndexViewDetailsLookup() {
    const text = this.searchText.toUpperCase().trim()
    this.found = this.searchText ? this.constituents.filter(({ Symbol }) => Symbol.includes(text)) : []
    this.showNoDataFound = Boolean(this.searchText) && !this.found.length
    if (!this.showNoDataFound) this.showSegments = this.found.length > 0
    this.quotes.want('touchline', this.found.map(keyOf), this.receiveTouchlineResponse)
  }

  receiveTouchlineResponse({ Scrip, LTP, ClosePrice }: clsTouchlineResponse) {
    const row = this.found.find(
      ({ nToken, nMarketSegmentId }) =>
        String(nToken) === String(Scrip?.token) && nMarketSegmentId === Scrip?.MktSegId,
    )
    // A guest's quote has no last price before the first trade.
    const price = String([LTP, ClosePrice].find(Number) ?? '')
    if (!row || !price) return
    const [change, percent, trend] = clsTradingMethod.getChangeInRs(price, ClosePrice, 2)
    const holding = g.User.HoldingHash.get(idOf(row))
    Object.assign(
      row,
      { LTP: price, NetChangeInRs: change, PercNetChange: percent, colorTrend: trend },
      holding && profitOf(holding, price, 2),
    )
  }

  clearSearchIndexViewDetailsLookup() {
    this.searchText = ''
    this.searchIndexViewDetailsLookup()
  }

  async ShowVoiceModel() {
    this.clearSearchIndexViewDetailsLookup()
    this.searchVoiceText(await SpeechService.ShowVoiceModel('IndexviewdetailslookupPage'))
  }

  searchVoiceText(heard = '') {
    this.searchText = heard.toUpperCase().trim()
    this.searchIndexViewDetailsLookup()
  }

  hideSearchPopupIndexViewDetailsLookup() {
    this.clearSearchIndexViewDetailsLookup()
    back()
  }

  scripClick(row: IndexConstituentRow) {
    return withScrip(this, rowOfKey(keyOf(row)), openQuote, 'Unable to get scrip details')
  }

  showPopUpOrderEntry(row: IndexConstituentRow) {
    return withScrip(this, rowOfKey(keyOf(row)), (scrip) => openOrder('B', scrip))
  }
}
