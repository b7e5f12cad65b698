import { keepToday } from '@/account/changes'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService, logError } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { clsTradingMethod } from '@/market'
import { openOrder } from '@/orderentry/public/open-order'
import { loadIndexSectors, type IndexSectorEntry } from '@/screeners/public/index-sectors'
import { openQuote } from '@/scripinfo/public/open-quote'
import { withScrip } from '@/scrips/public/with-scrip'
import { nonTransactionService, type VisTrelRow } from '@/services'
import { feedKeyOf } from '@/services/scrips'
import { loading, ready, type Loaded } from '@/ui/components'
import type { ScripToAdd } from '@/watchlist/public/scrip-to-add'

const nse = {
  segment: c.C_V_NSE_CASH,
  value: c.C_V_MAPPED_NSE_CASH,
  text: 'NSE',
  filter: 'filterNse',
} as const
const bse = {
  segment: c.C_V_BSE_CASH,
  value: c.C_V_MAPPED_BSE_CASH,
  text: 'BSE',
  filter: 'filterBse',
} as const
const all = 'All'
const storageKey = 'visTrelFilter'

const isOffered = ({ segment }: { segment: number }) =>
  g.User.isGuestUser
    ? settings.guestSegments.includes(String(segment))
    : CommonMethods.isLoginAllowed(segment)

/** Shares that the server points out at the moment, with the reason and the time. */
export class VisTrelPage extends Screen {
  readonly exchanges = [nse, bse].filter(isOffered)
  /** The mapped segment id. */
  selectedSegment: number = (this.exchanges[0] ?? bse).value
  /** The index or sector by which each exchange's list is narrowed. */
  private filters = { filterNse: '', filterBse: '' }
  rows: Loaded<VisTrelRow[]> = loading()
  /** By segment and filter, for as long as the screen lives. */
  private readonly known = new Map<string, VisTrelRow[]>()
  private indexList: IndexSectorEntry[] = []

  filterOpen = false
  chooserOpen = false
  /** What is chosen in the open filter. */
  pendingName = all
  /** The scrip that is being added to a watchlist. */
  watchlistScrip?: ScripToAdd
  private isOpening = false
  private readonly renewDay = keepToday(this, this.beginDay)

  private get exchange() {
    return this.selectedSegment === nse.value ? nse : bse
  }

  /** The filter in force; "All" for none. */
  get selSegmentName() {
    return this.filters[this.exchange.filter] || all
  }

  get chooserEntries() {
    return this.indexList.filter(({ nMapMarketSegmentId }) => nMapMarketSegmentId === this.selectedSegment)
  }

  async onCreate() {
    void AnalyticsService.setVisitedScreen('VIS TREL', 'VIS_TREL')
    void this.getAllIndexSectorList()
    await this.readFilters()
    await this.getVisTrelData()
  }

  onWillEnter() {
    return this.renewDay()
  }

  /** A night has passed, and what is known are the prices and signals of yesterday. */
  private beginDay() {
    this.known.clear()
    return this.getVisTrelData()
  }

  private async getAllIndexSectorList() {
    this.indexList = await loadIndexSectors()
  }

  private async readFilters() {
    try {
      const text = await LocalStorageService.getItem<string>(storageKey)
      const { filterNse = '', filterBse = '' } = JSON.parse(text || '{}') as Partial<typeof this.filters>
      this.filters = { filterNse, filterBse }
    } catch (error) {
      // The lists are shown without a filter.
      logError('VisTrelPage', 'readFilters', error)
    }
  }

  /** Shows the list of the selected exchange and its filter. */
  async getVisTrelData() {
    const [segment, name] = [this.selectedSegment, this.selSegmentName]
    const key = `${segment}-${name}`
    const known = this.known.get(key)
    if (known) return void (this.rows = ready(known))
    this.rows = loading()
    const reply = await nonTransactionService.visTrelData(segment, name).catch(() => undefined)
    const found = reply?.status === 1 ? (reply.result ?? []) : undefined
    if (found?.length) this.known.set(key, found)
    // The user may have gone on to another list.
    if (segment !== this.selectedSegment || name !== this.selSegmentName) return
    this.rows = found ? ready(found) : { state: 'failed', reason: 'No information available' }
  }

  segmentChanged(segment: number = nse.value) {
    this.selectedSegment = segment
    return this.getVisTrelData()
  }

  showfilter() {
    this.pendingName = this.selSegmentName
    this.filterOpen = true
  }

  showIndicesPopUpVisTrel() {
    this.chooserOpen = true
  }

  setIndexSelected(name: string) {
    this.pendingName = name
  }

  onFilterChange() {
    this.filterOpen = false
    return this.setFilter(this.pendingName)
  }

  clearVTrelFilter() {
    this.filterOpen = false
    return this.setFilter(all)
  }

  private async setFilter(name: string) {
    this.filters[this.exchange.filter] = name
    void LocalStorageService.setObject(storageKey, this.filters)
    await this.getVisTrelData()
  }

  /** "27 JUN 14:5:9" */
  timeOf({ nTimeStamp }: VisTrelRow) {
    return nTimeStamp === undefined ? '' : clsTradingMethod.getDateVistrel(nTimeStamp, '')
  }

  scripClick(row: VisTrelRow) {
    return withScrip(this, row, openQuote, 'Unable to get Scrip Info')
  }

  async orderEntryPush(row: VisTrelRow) {
    if (this.isOpening || checkGuestMode()) return
    this.isOpening = true
    try {
      await withScrip(this, row, (scrip) => openOrder('B', scrip, { pageSource: c.C_V_BESTFIVE_PAGENO }))
    } finally {
      this.isOpening = false
    }
  }

  addToGlobalWatchListVisTrel(row: VisTrelRow) {
    this.watchlistScrip = { Scrip: feedKeyOf(row), searchText: row.sSymbol }
  }

  watchListSelectionCloseEvent() {
    this.watchlistScrip = undefined
  }
}
