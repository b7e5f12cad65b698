import type { ScripRow } from '@/core/database'
import { Widget } from '@/core/screen'
import { quotesOf } from '@/feed'
import { pivotsOf } from '@/market/pivot-point'
import { decimalsOf } from '@/market/positions/holding-profit'
import { nonTransactionService, type OIBuildUp } from '@/services'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import { clsContractInfo, clsSecurityInfo } from '@/services/scrips/information'
import { loading, ready, type Loaded } from '@/ui/components'
import { companyPathOf } from '../../company'
import { futuresOf } from '../../futures/futures-of'
import { isSecurity } from '../../screen/tabs'
import { partsOf, Section } from '../../shared/section'
import { hasAllSections, type AnalysisProps } from '../analysis-tab'
import { comparisonOf, type Measure } from './call-put-comparison'
import { averageRows } from './moving-averages'
import { buildUpRows, type BuildUpPeriod } from './open-interest-build-up'

const collapsedRows = 4

interface BuildUp {
  /** As many as there are futures, but at most three. */
  expiries: readonly string[]
  columns: readonly (OIBuildUp | undefined)[]
}

/** Prices of today and of the last months, and what futures and options say about a scrip. */
export class TechnicalView extends Widget<AnalysisProps> {
  readonly decimals = decimalsOf(this.props.scrip)
  readonly hasDelivery = hasAllSections()
  modalPutCallRatio: Measure = 'Price'
  modalOIBuiltup: BuildUpPeriod = '15min'
  showmoreOIbuildup = false

  readonly chart = new Section(() => this.getChartData())
  readonly pivots = new Section(() => this.getPivots())
  readonly putCall = new Section(() => this.getPutCallMasterData())
  readonly buildUp = new Section(() => this.getOIBuitData())
  readonly delivery = new Section(() => this.getVolumeVsDelivery())
  private readonly averages = {
    nse: new Section(() => this.GetMovingAvg('NSE_EQ')),
    bse: new Section(() => this.GetMovingAvg('BSE_EQ')),
  }
  private readonly quotes = quotesOf(this, { fullLtp: true })
  private readonly company = companyPathOf(this.props.scrip)
  private futures?: Promise<readonly ScripRow[]>

  onCreate() {
    this.observe(() => this.props.shown, this.follow)
    this.follow()
  }

  private follow() {
    const { scrip, shown } = this.props
    const isIndex = Number(scrip.spotIndex) === 1
    this.quotes.want(isIndex ? 'index' : 'touchline', shown ? [scrip.scripDet] : [])
    if (!shown) return
    this.modalPutCallRatio = 'Price'
    void this.chart.load()
    void this.pivots.load()
    this.loadAverages()
    void this.putCall.load()
    // These two change in the course of the day.
    void this.buildUp.refresh()
    if (this.hasDelivery) void this.delivery.refresh()
  }

  /** The dashed line of the chart. Without a price there is none: at 0 it would flatten the chart. */
  get lastPrice() {
    return Number(this.quotes.tick(this.props.scrip.scripDet).LTP) || undefined
  }

  /** There is data as soon as one exchange has some. */
  get averageTable(): Loaded<string[][] | undefined> {
    const [nse, bse] = [this.averages.nse.value, this.averages.bse.value]
    if (nse.data || bse.data) return ready(averageRows(nse.data, bse.data))
    if ([nse, bse].some(({ state }) => state === 'loading')) return loading()
    const failure = [nse, bse].find((one) => one.state === 'failed')
    return failure ? { state: 'failed', reason: failure.reason } : ready(undefined)
  }

  loadAverages() {
    void this.averages.nse.load()
    void this.averages.bse.load()
  }

  get comparison() {
    return comparisonOf(this.putCall.value.data ?? [], this.modalPutCallRatio)
  }

  get buildUpRows() {
    return buildUpRows(this.buildUp.value.data?.columns ?? [], this.modalOIBuiltup)
  }

  get oibuiltupData() {
    return this.showmoreOIbuildup ? this.buildUpRows : this.buildUpRows.slice(0, collapsedRows)
  }

  get hasMoreBuildUp() {
    return this.buildUpRows.length > collapsedRows
  }

  oiBuildUpShowMoreLess() {
    this.showmoreOIbuildup = !this.showmoreOIbuildup
  }

  private async getChartData() {
    const { scripDet, DecimalLocator } = this.props.scrip
    const points = await nonTransactionService.getChartData(scripDet, { minutes: 5, locator: DecimalLocator })
    return points.length ? points : undefined
  }

  private async getPivots() {
    const { scrip } = this.props
    const { MapMktSegId, token } = scrip.scripDet
    const details = isSecurity(scrip) ? new clsSecurityInfo() : new clsContractInfo()
    if (details instanceof clsSecurityInfo) await details.displayDetails(MapMktSegId, token)
    else await details.displayDetails(scrip)
    return pivotsOf(details, this.decimals)
  }

  private async GetMovingAvg(exchange: 'NSE_EQ' | 'BSE_EQ') {
    if (!this.company || this.props.isComCurScrip) return undefined
    return rowsOf(await CDSServicesProvider.GetMovingAvg(this.company, exchange))[0]
  }

  private async getVolumeVsDelivery() {
    if (!this.company) return undefined
    return rowsOf(await CDSServicesProvider.getVolumeVsDeliveryData(this.company))[0]
  }

  /** One query serves both sections. It is repeated when it has failed or found nothing. */
  private async getFutData() {
    this.futures ??= futuresOf(this.props.scrip)
    const futures = await this.futures.catch((error: unknown) => {
      this.futures = undefined
      throw error
    })
    if (!futures.length) this.futures = undefined
    return futures
  }

  private async getPutCallMasterData() {
    const [future] = await this.getFutData()
    if (!future) return undefined
    const { nMarketSegmentId, sSymbol } = future
    const { result } = await nonTransactionService.PutCallMasterData(nMarketSegmentId, sSymbol)
    return result?.length ? result : undefined
  }

  private async getOIBuitData(): Promise<BuildUp | undefined> {
    const futures = (await this.getFutData()).slice(0, 3)
    const requests = futures.map(async ({ nMarketSegmentId, nToken }, at) => {
      const { status, result } = await nonTransactionService.OIDataForScrip(nMarketSegmentId, nToken, at + 1)
      return status && result?.[0]?.sOIBuilUP.length ? result[0] : undefined
    })
    const columns = await partsOf(requests)
    const expiries = futures.map(({ nExpiryDate1 }) => nExpiryDate1)
    return columns.some(Boolean) ? { expiries, columns } : undefined
  }
}
