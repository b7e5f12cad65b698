import { knows } from '@/core/kinds'
import { Widget } from '@/core/screen'
import { clsTradingMethod } from '@/market'
import { decimalsOf } from '@/market/positions/holding-profit'
import type { CompanyFundHolding, FinancialRatios, QuarterlyTrend, ShareHoldingPattern } from '@/services'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import { companyPathOf } from '../../company'
import { Section } from '../../shared/section'
import { hasAllSections, type AnalysisProps } from '../analysis-tab'
import { AnnualReports } from './annual-reports'
import { ratioTable, type RatioMode } from './financial-ratios'
import { trendChart, trendMeasures, type TrendMeasure } from './quarterly-trend'

const collapsedFunds = 5

const filled = <Row>(rows: Row[]) => (rows.length ? rows : undefined)

/** A company's health, accounts and owners. */
export class FundamentalView extends Widget<AnalysisProps> {
  readonly hasAll = hasAllSections()
  FinRationMode: RatioMode = 'Standalone'
  modalTrendAnlytics: TrendMeasure = 'newrevenue'
  showMoreMFHoldings = false
  /** The fund in the sheet; it stays there while the sheet slides out. */
  MFHoldingObject?: CompanyFundHolding
  showMFHoldingInfo = false
  private readonly company = companyPathOf(this.props.scrip)

  readonly health = new Section(() => this.getHealthTotalScore())
  readonly ratios: Record<RatioMode, Section<FinancialRatios[]>> = {
    Standalone: new Section(() => this.getCompanyFinRatio('S')),
    Consolidated: new Section(() => this.getCompanyFinRatio('C')),
  }
  readonly shareHolding = new Section(() => this.fetchShareHoldingPattern())
  readonly reports = new AnnualReports(this.company, this.props.scrip.symbol)
  readonly funds = new Section(() => this.getCompanyMFHolding())
  readonly trends = Object.fromEntries(
    trendMeasures.map(({ value, kind }) => [value, new Section(() => this.getQuarterlyTrend(kind))]),
  ) as Record<TrendMeasure, Section<QuarterlyTrend[]>>

  onCreate() {
    this.observe(
      () => this.props.shown,
      (shown) => shown && this.show(),
    )
    if (this.props.shown) this.show()
  }

  /** Expanded reports are collapsed first. */
  onBack() {
    const collapses = this.props.shown && this.reports.showmore
    if (collapses) this.reports.showprofitlossMore()
    return collapses
  }

  onWillLeave() {
    this.showMFHoldingInfo = false
  }

  private show() {
    this.modalTrendAnlytics = 'newrevenue'
    void this.health.load()
    void this.ratios.Standalone.load()
    void this.ratios.Consolidated.load()
    void this.shareHolding.load()
    void this.funds.load()
    if (!this.hasAll) return
    for (const trend of Object.values(this.trends)) void trend.load()
    void this.reports.load()
  }

  get ratioTable() {
    return ratioTable(this.ratios[this.FinRationMode].value.data ?? [], this.FinRationMode)
  }

  get trend() {
    return this.trends[this.modalTrendAnlytics]
  }

  get trendChart() {
    return trendChart(this.trend.value.data ?? [], this.modalTrendAnlytics)
  }

  get fundsOnShow() {
    const funds = this.funds.value.data ?? []
    return this.showMoreMFHoldings ? funds : funds.slice(0, collapsedFunds)
  }

  get hasMoreFunds() {
    return (this.funds.value.data?.length ?? 0) > collapsedFunds
  }

  showMFHoldingsMore() {
    this.showMoreMFHoldings = !this.showMoreMFHoldings
  }

  showMFHoldingPopup(fund: CompanyFundHolding) {
    this.MFHoldingObject = fund
    this.showMFHoldingInfo = true
  }

  closeMFHoldingPopup() {
    this.showMFHoldingInfo = false
  }

  private async getHealthTotalScore() {
    if (!this.company) return undefined
    const [health] = rowsOf(await CDSServicesProvider.getHealthTotalScore(this.company))
    return health && knows(health, 'TotalScore') ? health : undefined
  }

  private async getCompanyFinRatio(scope: 'S' | 'C') {
    if (!this.company) return undefined
    return filled(rowsOf(await CDSServicesProvider.getCompanyFinancialRatio(`${this.company}/${scope}`)))
  }

  private async getQuarterlyTrend(kind: string) {
    if (!this.company) return undefined
    return filled(rowsOf(await CDSServicesProvider.getQuarterlyTrend(`${this.company}/${kind}`)))
  }

  private async fetchShareHoldingPattern() {
    if (!this.company) return undefined
    const [owners] = rowsOf(await CDSServicesProvider.getCompanyShareHoldingPattern(this.company))
    if (!owners) return undefined
    const decimals = decimalsOf(this.props.scrip)
    /** "" when it is unknown. */
    const percent = (owner: keyof ShareHoldingPattern) => {
      const share = owners[owner]
      return share === undefined ? '' : clsTradingMethod.formatPrice(share, decimals)
    }
    return {
      promoter: percent('PromoterHolding'),
      FII: percent('FIIHolding'),
      MF: percent('MutualFundHolding'),
      Other: percent('Others'),
    }
  }

  /** The largest holding comes first, an unknown one last. */
  private async getCompanyMFHolding() {
    if (!this.company) return undefined
    const rows = rowsOf(await CDSServicesProvider.getCompanyMFHolding(`${this.company}/-/-`))
    return filled(rows.sort((a, b) => Number(b.PercHolding ?? -1) - Number(a.PercHolding ?? -1)))
  }
}
