/*
 * Turns a touchline quote into the texts of a details page and loads that index's price chart. The
 * two paths are independent: `show` fills the figures from the quote it is given, while
 * `getChartData` asks the service for the page's current index.
 */
import { Model } from '@/core/screen'
import type { clsTouchlineResponse } from '@/feed'
import { nonTransactionService } from '@/services'
import { failed, loading, ready, type Loaded, type PricePoint } from '@/ui/components'
import { indexKeyOf } from '../public/open-index'
import type { IndexviewdetailsPage } from './indexviewdetails.page'

/** The index's day in figures and as a chart. */
export class IndexOverview extends Model {
  openPrice = '-'
  closePrice = '-'
  highPrice = '-'
  lowPrice = '-'
  ltp = '-'
  indicativeClosePrice = 'NA'
  chart: Loaded<readonly PricePoint[]> = loading()
  /** The index's price when the chart was drawn; the dashed line. */
  reference?: number

  constructor(private readonly page: IndexviewdetailsPage) {
    super()
  }

  show(quote: clsTouchlineResponse) {
    this.openPrice = String(quote.OpenPrice || '-')
    this.closePrice = String(quote.ClosePrice || '-')
    this.highPrice = String(quote.HighPrice || '-')
    this.lowPrice = String(quote.LowPrice || '-')
    this.ltp = String(quote.LTP || '-')
    // Goes through `Number`, so the text "0.00" becomes "NA" too; the `||` of the other fields
    // lets that text through.
    this.indicativeClosePrice = Number(quote.IndicativeClosePrice) ? String(quote.IndicativeClosePrice) : 'NA'
  }

  async getChartData() {
    this.chart = loading(this.chart)
    this.chart = await nonTransactionService
      .getChartData(indexKeyOf(this.page.idexDetails))
      .then(ready, failed('Unable to show chart data', this.chart))
    // Read after the wait; a missing or zero price leaves no reference.
    this.reference = Number(this.page.idexDetails.LTP) || undefined
  }
}
