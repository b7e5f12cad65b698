import type { clsScripDetail } from '@/core/records'
import { CommonMethods } from '@/core/common'
import { SqliteService } from '@/core/database'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf, type clsBestFiveResponse } from '@/feed'
import { isShare } from '@/account/holdings'
import type { WatchlistRow } from './watchlist-row'
import type { WatchlistPage } from '../screen/watchlist.page'

/** The quote above the list: a card for each row, with the market depth of the one in view. */
export class WatchlistScripOverlay extends Model {
  showOverlay = false
  /** The index of the card in view. */
  overlaySlideIndex = 0
  /** The scrip of the card in view, or the same share on another exchange. */
  selectedScrip?: clsScripDetail
  /** Its market depth. */
  depth?: clsBestFiveResponse
  /** The share on each exchange where it trades. */
  exchangeScripList: clsScripDetail[] = []
  private readonly holder

  constructor(private readonly page: WatchlistPage) {
    super()
    this.holder = quotesOf(page, { fullLtp: true })
  }

  open(row: WatchlistRow) {
    const index = this.page.filterWatchlistScripts.findIndex(({ key }) => key === row.key)
    this.showOverlay = true
    this.onNextSlideStart(Math.max(0, index))
  }

  /** Closes the cards and unsubscribes from the depth. Returns true if they were open. */
  close() {
    const wasOpen = this.showOverlay
    this.showOverlay = false
    this.select(undefined)
    return wasOpen
  }

  /** Keeps the same card in view after the rows have been rebuilt or sorted. */
  keepPlace(key: string | undefined) {
    if (!this.showOverlay) return
    const index = this.page.filterWatchlistScripts.findIndex((row) => row.key === key)
    if (index < 0) this.close()
    else this.overlaySlideIndex = index
  }

  /** The row of the card in view. */
  get row() {
    return this.page.filterWatchlistScripts[this.overlaySlideIndex]
  }

  onNextSlideStart(index: number) {
    // A card can come to rest after the sheet has closed.
    if (!this.showOverlay) return
    this.overlaySlideIndex = index
    const { row } = this
    this.select(row?.scripDetail)
    if (row) void this.getExchangeList(row.scripDetail)
  }

  private select(scrip: clsScripDetail | undefined) {
    this.selectedScrip = scrip
    this.depth = undefined
    const keys = scrip ? [scrip.scripDet] : []
    this.holder.want('depth', keys, (depth) => (this.depth = depth))
    this.holder.want('touchline', keys)
  }

  /** The live texts of the selected scrip. */
  get tick() {
    return this.selectedScrip && this.holder.tick(this.selectedScrip.scripDet)
  }

  /** Finds a share's listings on other exchanges (contracts have none). The result is cached app-wide. */
  private async getExchangeList(own: clsScripDetail) {
    this.exchangeScripList = []
    if (!isShare(own)) return
    const found = g.exchangeName.getItem(own.symbol) ?? (await sharesNamed(own.symbol))
    if (found.length) g.exchangeName.Add(own.symbol, found)
    if (this.selectedScrip?.symbol !== own.symbol) return
    // A symbol can have several series on one exchange: switching back must show the row's own.
    this.exchangeScripList = found.map((one) => (one.ExchangeName === own.ExchangeName ? own : one))
  }

  toggleExchange(scrip: clsScripDetail) {
    this.select(scrip)
  }
}

/** The first one on each exchange; none when the query fails. */
async function sharesNamed(symbol: string) {
  const rows = await SqliteService.getScrips('getScripFromInstrumentAndExchange', {
    sInstrumentName: 'EQUITIES',
    sSymbol: symbol,
    urlpath: `EQUITIES/null/${encodeURIComponent(symbol)}`,
  }).catch(() => [])
  const byExchange = new Map<string, clsScripDetail>()
  for (const row of rows) {
    const { scripDetail } = CommonMethods.getScripObject(row)
    if (!byExchange.has(scripDetail.ExchangeName)) byExchange.set(scripDetail.ExchangeName, scripDetail)
  }
  return [...byExchange.values()]
}
