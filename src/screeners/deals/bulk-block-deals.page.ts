import { markRaw } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { settings } from '@/core/settings'
import { indianNow } from '@/platform/indian-time'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import { paged, type DayRange, type Page, type Paged } from '@/ui/components'
import { daysAgo } from '@/ui/components/calendar/periods'
import { bulkBlockScreen } from '../screeners.routes'
import { StatisticsScreen } from '../shared/statistics-page'
import { daysOf, textOf, type DealFilter } from './deal-filter'
import { byDay, toItems, type DealLine } from './deal-rows'

const lastDays = (): DayRange => ({ from: daysAgo(indianNow(), 15), to: indianNow() })

/** The bulk or the block deals of one exchange in a period. */
export class BulkBlockDealsPage extends StatisticsScreen<DealLine> {
  protected readonly param = bulkBlockScreen.take()
  readonly tabs = [
    { value: 'bulk', text: 'Bulk Deals' },
    { value: 'block', text: 'Block Deals' },
  ]
  bulkblockmode = 'bulk'
  bulkblockexchange: string = c.CDS_BULKBLOCK_EXCHANGE
  days = lastDays()

  showFilter = false
  showCustomdatePopup = false
  /** The last filter that was applied. */
  applied?: DealFilter
  /** The choice in the open filter sheet; closing the sheet drops it. */
  filterObject?: DealFilter

  override onCreate() {
    void AnalyticsService.setVisitedScreen('BULK BLOCK DEALS', 'BULK_BLOCK_DEALS')
    return super.onCreate()
  }

  /** Scrolling brings the next page. */
  readonly deals: Paged<DealLine> = paged<DealLine>({
    id: ({ key }) => key,
    read: (page) => this.read(page),
    show: (lines) => byDay(lines, this.deals.hasMore),
  })

  get found() {
    return this.deals.rows
  }

  load() {
    return this.deals.reset()
  }

  protected override beginDay() {
    if (!this.applied) this.days = lastDays()
    return this.load()
  }

  private async read(number: number): Promise<Page<DealLine>> {
    const size = settings.corporateDataPageSize
    const { from, to } = this.days
    const days = `${CommonMethods.getCDSDate(from)}/${CommonMethods.getCDSDate(to)}`
    const rows = rowsOf(
      await CDSServicesProvider.getBulkBlockData(
        `${this.bulkblockexchange}/${this.bulkblockmode}/${days}/${number}/${size}`,
      ),
    )
    return { rows: toItems(rows).map((deal) => markRaw(deal)), isLast: rows.length < size }
  }

  bulkblockChanged(mode = 'bulk') {
    this.bulkblockmode = mode
    return this.load()
  }

  get chips() {
    return this.applied ? [{ text: textOf(this.applied), clear: this.clearFilter }] : []
  }

  openFilter() {
    this.filterObject = this.applied
    this.showFilter = true
  }

  get chosenPeriod() {
    const filter = this.filterObject
    return filter && 'sortdate' in filter && filter.sortdate !== 'customdate' ? filter.sortdate : undefined
  }

  get chosenExchange() {
    return this.filterObject && 'sortexchange' in this.filterObject
      ? this.filterObject.sortexchange
      : undefined
  }

  get customRange() {
    return this.filterObject && 'range' in this.filterObject ? this.filterObject.range : undefined
  }

  setIndexFilter(filter: DealFilter | undefined) {
    this.filterObject = filter
  }

  openCustomDate() {
    this.showCustomdatePopup = true
  }

  setCustomDate(range: DayRange | undefined) {
    this.filterObject = range && { sortdate: 'customdate', range }
  }

  applySortFilter() {
    const filter = this.filterObject
    if (!filter) return
    this.showFilter = false
    this.applied = filter
    if ('sortexchange' in filter) this.bulkblockexchange = filter.sortexchange
    else this.days = daysOf(filter)
    return this.load()
  }

  clearFilter() {
    this.applied = this.filterObject = undefined
    this.days = lastDays()
    this.bulkblockexchange = c.CDS_BULKBLOCK_EXCHANGE
    return this.load()
  }
}
