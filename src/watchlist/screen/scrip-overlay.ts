import type { clsScripDetail } from '@/core/records'
import { CommonMethods } from '@/core/common'
import { SqliteService } from '@/core/database'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf, type clsBestFiveResponse } from '@/feed'
import type { WatchlistRow } from './watchlist-row'
import type { WatchlistPage } from './watchlist.page'

/** The quote above the list: a card for each row, with the market depth of the one in view. */
export class WatchlistScripOverlay extends Model {
  showOverlay = false
  /** The place of the card in view. */
  overlaySlideIndex = 0
  /** The scrip of the card in view, or the same share on another exchange. */
  selectedScrip?: clsScripDetail
  /** Its market depth. */
  depth?: clsBestFiveResponse
  showExchange = false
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

  /** Closed by a tap beside it, the back key or leaving the screen: the depth is given back. */
  close() {
    const wasOpen = this.showOverlay
    this.showOverlay = this.showExchange = false
    this.select(undefined)
    return wasOpen
  }

  onNextSlideStart(index: number) {
    this.overlaySlideIndex = index
    this.showExchange = false
    const row = this.page.filterWatchlistScripts[index]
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

  /** Only shares have a second home; the list is remembered for all screens. */
  private async getExchangeList({ symbol, InstrumentName }: clsScripDetail) {
    this.exchangeScripList = []
    if (InstrumentName.trim().toUpperCase() !== 'EQUITIES') return
    const found = g.exchangeName.getItem(symbol) ?? (await sharesNamed(symbol))
    if (found.length) g.exchangeName.Add(symbol, found)
    if (this.selectedScrip?.symbol === symbol) this.exchangeScripList = found
  }

  toggleExchange(scrip: clsScripDetail) {
    this.showExchange = false
    this.select(scrip)
  }
}

/** The first one on each exchange. */
async function sharesNamed(symbol: string) {
  const rows = await SqliteService.getScrips('getScripFromInstrumentAndExchange', {
    sInstrumentName: 'EQUITIES',
    sSymbol: symbol,
    urlpath: `EQUITIES/null/${encodeURIComponent(symbol)}`,
  })
  const byExchange = new Map<string, clsScripDetail>()
  for (const row of rows) {
    const { scripDetail } = CommonMethods.getScripObject(row)
    if (!byExchange.has(scripDetail.ExchangeName)) byExchange.set(scripDetail.ExchangeName, scripDetail)
  }
  return [...byExchange.values()]
}
