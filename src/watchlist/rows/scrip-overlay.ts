import { isEquity } from '@/account/holdings'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { quotesOf, type clsBestFiveResponse } from '@/feed'
import { listingsOf } from '@/scrips/public/share-listings'
import type { WatchlistPage } from '../screen/watchlist.page'
import type { WatchlistRow } from './watchlist-row'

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
    if (row) void this.getExchangeList(row)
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

  /** Contracts have no other listings. After a failed query there is no choice of exchange. */
  private async getExchangeList({ key, scripDetail }: WatchlistRow) {
    this.exchangeScripList = []
    if (!isEquity(scripDetail)) return
    const found = await listingsOf(scripDetail).catch(() => [])
    if (this.row?.key === key) this.exchangeScripList = found
  }

  toggleExchange(scrip: clsScripDetail) {
    this.select(scrip)
  }
}
