import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { decimalsOf } from '@/market/positions/holding-profit'
import { nonTransactionService } from '@/services'
import { failed, loading, ready, type Loaded, type PricePoint } from '@/ui/components'

export const chartTypes = [
  { value: 'candles', text: 'Candle' },
  { value: 'line', text: 'Line' },
  { value: 'area', text: 'Area' },
] as const
export type ChartType = (typeof chartTypes)[number]['value']

/** How many days of trading each period has; 0 for all. */
export const periods = [
  { value: 5, text: '5D' },
  { value: 30, text: '1M' },
  { value: 260, text: '1Y' },
  { value: 520, text: '2Y' },
  { value: 1300, text: '5Y' },
  { value: 0, text: 'MAX' },
] as const
export type Period = (typeof periods)[number]['value']

type Series = Loaded<readonly PricePoint[]>
const failure = 'Unable to show chart data'

const weekday = new Intl.DateTimeFormat('en-IN', { weekday: 'short', day: '2-digit' })
const dayAndMonth = new Intl.DateTimeFormat('en-IN', { day: '2-digit', month: 'short' })
const fullDate = new Intl.DateTimeFormat('en-IN', { day: '2-digit', month: 'short', year: '2-digit' })

/** The time axis: hours for today, then days, dates and years, the longer the period is. */
const timeTexts: Record<Period, (time: Date) => string> = {
  5: (time) => weekday.format(time),
  30: (time) => dayAndMonth.format(time),
  260: (time) => fullDate.format(time),
  520: (time) => fullDate.format(time),
  1300: (time) => fullDate.format(time),
  0: (time) => String(time.getFullYear()),
}

/** The app's own chart, from the gateway's prices of today or of past days. */
export class DrawnChart extends Model {
  chartType: 'INTRADAY' | 'HISTORIC' = 'INTRADAY'
  type: ChartType = 'candles'
  period: Period = 5
  private scrip?: clsScripDetail
  /** Today's prices and those of each period that has been shown. */
  private series: Partial<Record<'today' | Period, Series>> = {}

  private get shownSeries(): 'today' | Period {
    return this.chartType === 'INTRADAY' ? 'today' : this.period
  }

  get points(): Series {
    return this.series[this.shownSeries] ?? loading()
  }

  get timeText() {
    return this.chartType === 'INTRADAY' ? undefined : timeTexts[this.period]
  }

  get decimals() {
    return this.scrip && decimalsOf(this.scrip)
  }

  /** Draws another scrip. */
  start(scrip: clsScripDetail) {
    this.scrip = scrip
    this.series = {}
    this.type = 'candles'
    return this.load()
  }

  /** Adds what has been traded since, when the user comes back to the chart or to the app. */
  async refresh() {
    if (this.series.today) await this.load('today')
  }

  async load(name = this.shownSeries) {
    const { scrip } = this
    if (!scrip) return
    this.series[name] = loading(this.series[name])
    const request =
      name === 'today'
        ? nonTransactionService.getChartData(scrip.scripDet, { locator: scrip.DecimalLocator })
        : nonTransactionService.getHistoricChartData(scrip.scripDet, name)
    // Another request may have brought the prices before this one fails.
    const series = await request.then(ready, () => failed(failure, this.series[name])())
    if (this.scrip === scrip) this.series[name] = series
  }

  private show() {
    const shown = this.series[this.shownSeries]
    const isThere = shown?.state === 'ready' && shown.data.length > 0
    return isThere || shown?.state === 'loading' ? undefined : this.load()
  }

  tabSelection(tab: 'INTRADAY' | 'HISTORIC') {
    this.chartType = tab
    if (tab === 'HISTORIC') this.period = 5
    return this.show()
  }

  chartTimeSelect(period: Period) {
    this.period = period
    return this.show()
  }

  chartTypeSelect(type: ChartType) {
    this.type = type
  }
}
