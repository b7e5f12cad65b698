import { ParamService, SpeechService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { SqliteService } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import { HttpService } from '@/core/http'
import { AnalyticsService, logError } from '@/core/log'
import { clsScripKey, type clsScripDetail } from '@/core/records'
import { Screen } from '@/core/screen'
import type { MarketEvent } from '@/core/state'
import { quotesOf, type clsTouchlineResponse } from '@/feed'
import { clsTradingMethod } from '@/market'
import { back } from '@/ui/stack'
import { openOrder, openQuote } from '@/watchlist/screen/order-handover'

/** A scrip of an index, as the screen of the index has it. */
export interface IndexConstituentRow {
  /** In capitals. */
  Symbol: string
  nToken: number | string
  nMarketSegmentId: number
  Exchange: string
  hots: MarketEvent[]
  /** The free quantity; "" for none. */
  holding: number | string
  PNLPer?: number | string
  PNLTrend?: string
  LTP: string
  NetChangeInRs: string
  PercNetChange: string
  colorTrend: string
}

const keyOf = (row: IndexConstituentRow) => new clsScripKey(row.nMarketSegmentId, row.nToken)
export const idOf = (row: IndexConstituentRow) => `${row.nMarketSegmentId}_${row.nToken}`

export const isHeld = ({ holding }: IndexConstituentRow) => Boolean(Number(holding))

/** The first event by its name and the others as a number; beside a holding there is room only for the number. */
export function eventTexts(row: IndexConstituentRow) {
  const named = isHeld(row) ? [] : row.hots.slice(0, 1).map(({ event }) => event)
  const others = row.hots.length - named.length
  return others ? [...named, `+${others}`] : named
}

/** Looks a scrip up among those of one index. */
export class IndexviewdetailslookupPage extends Screen<{ data?: unknown }> {
  /** The records that the screen of the index shows, so a price that comes here is there too. */
  private readonly constituents = (Array.isArray(ParamService.myParam)
    ? ParamService.myParam
    : []) as IndexConstituentRow[]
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
    if (!row) return
    const [change, percent, trend] = clsTradingMethod.getChangeInRs(LTP, ClosePrice, 2)
    Object.assign(row, { LTP, NetChangeInRs: change, PercNetChange: percent, colorTrend: trend })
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

  /** The scrip's own record: the row only has what the index shows of it. */
  private async lookUp(row: IndexConstituentRow, failure: string): Promise<clsScripDetail | undefined> {
    try {
      const mkt = clsTradingMethod.getApiExchangeName(row.nMarketSegmentId)
      const request = { scrips: [{ mkt, token: row.nToken }] }
      const { result } = await clsTradingMethod.getScripInfoElasticSearch(request, HttpService, SqliteService)
      const { scripDetail } = CommonMethods.getScripObject(result[0]!)
      // Who has gone elsewhere meanwhile wants no ticket to open there.
      return this.lifespan.phase === 'shown' ? scripDetail : undefined
    } catch (error) {
      logError('IndexViewDetailsLookUp', 'lookUp', error)
      toastservice.showAtBottom(failure)
    }
  }

  async scripClick(row: IndexConstituentRow) {
    const scrip = await this.lookUp(row, 'Unable to get scrip details')
    if (scrip) openQuote(scrip)
  }

  async showPopUpOrderEntry(row: IndexConstituentRow) {
    const scrip = await this.lookUp(row, 'Unable to get scrip details.')
    if (scrip) openOrder('B', scrip)
  }
}
