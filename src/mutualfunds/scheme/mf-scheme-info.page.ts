import { clsConstants as c } from '@/core/constants'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { indianToday } from '@/platform/indian-time'
import { TransactionService, type MFSchemeRow, type SchemePerformance } from '@/services'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import { headlineReturn } from '@/services/figures'
import { failed, loading, ready, type Loaded, type MenuEntry } from '@/ui/components'
import { back } from '@/ui/stack'
import { schemeInfoScreen } from '../mutualfunds.routes'
import type { PeriodTab } from '../public/return-periods'
import { SchemeLists } from '../public/scheme-lists'
import {
  noScheme,
  orderOf,
  schemeNotLoaded,
  type FundOrderType,
  type SchemeOrder,
} from '../public/scheme-order'
import { growthOf, type GrowthKind } from './growth'
import { holdingsOf, type SchemeHoldings } from './scheme-holdings'

export type SchemeTab = 'performance' | 'holdings' | 'fundsinfo'
type InfoLine = readonly [name: string, value: string | number | undefined]

const exchangeNames: Record<string, string> = { 1: c.C_S_NSE_EXCHANGE_TEXT, 3: c.C_S_BSE_EXCHANGE_TEXT }
const transactionTypes = [
  ['purchase_allowed', 'Purchase'],
  ['redemption_allowed', 'Redeem'],
  ['stp_flag', 'STP'],
  ['swp_flag', 'SWP'],
  ['switch_flag', 'Switch'],
  ['sip_flag', 'SIP'],
] as const
const isYes = (flag: unknown) => flag === 'Y' || Number(flag) === 1

/** One mutual fund: its returns, its holdings, its terms, and the way to every order. */
export class MfSchemeInfoPage extends Screen {
  private readonly opener = schemeInfoScreen.take()
  readonly selectedMFScrip = this.opener?.scheme
  performancetab: SchemeTab = 'performance'

  /** Ready without data: the corporate-data server knows nothing of the scheme. */
  performance: Loaded<SchemePerformance | undefined> = this.opener?.mfPerformanceData
    ? ready(this.opener.mfPerformanceData)
    : loading()
  portfolio: Loaded<SchemeHoldings | undefined> = loading()
  related: Loaded<InfoLine[]> = loading()

  comparisontab: PeriodTab = '1m'
  performanceanalytics: GrowthKind = 'onetime'
  /** In thousands of rupees. */
  investPlanValue = 20
  readonly currentYear = indianToday().getFullYear()

  showContextPopUp = false
  /** What the order entry is opened with; it shows while this is set. */
  scripdata?: SchemeOrder = undefined
  readonly lists = new SchemeLists('Scrip', () => settings.watchlists)

  /** The scheme master's row, requested once. */
  private master?: MFSchemeRow = undefined
  private readonly once = oneAtATime()

  onCreate() {
    AnalyticsService.setVisitedScreen('MF SCHEME INFO', 'MF_SCHEME_INFO')
    if (this.selectedMFScrip && !this.performance.data) return this.getMFSchemePerformance()
  }

  /** A list may have been created meanwhile. */
  onWillEnter() {
    return this.lists.loadProfile()
  }

  /** A menu cannot name a scheme. */
  onDidEnter() {
    if (!this.selectedMFScrip) back()
  }

  onWillLeave() {
    this.showContextPopUp = this.lists.isMFWatchlist = false
  }

  // Figures

  /** The return that the opener shows, else the one over the longest period, rounded down. */
  get headline() {
    const { return_of_investment: given, performanceLabel } = this.selectedMFScrip ?? {}
    if (Number(given)) return { percent: Number(given), label: performanceLabel }
    const found = headlineReturn(this.performance.data, '3M')
    return found && { percent: Math.floor(found.percent), label: found.label }
  }

  /** A watchlist gives a boolean, the search "Y" or "N". */
  get takesSip() {
    const flag = (this.selectedMFScrip as { sip_flag?: unknown } | undefined)?.sip_flag
    return flag === true || isYes(flag)
  }

  get growth() {
    const { data } = this.performance
    return data ? growthOf(data, this.investPlanValue, this.performanceanalytics) : []
  }

  // Loading

  /** A tab that had no answer is asked for again. */
  segmentChanged(tab: SchemeTab) {
    this.performancetab = tab
    if (tab === 'performance' && !this.performance.data) return this.getMFSchemePerformance()
    if (tab === 'holdings' && !this.portfolio.data) return this.getMFSchemePortfolio()
    if (tab === 'fundsinfo' && !this.related.data?.length) return this.getMFSchemeRelatedData()
  }

  private get query() {
    return `?mfschemecode=${encodeURIComponent(this.selectedMFScrip?.text_scheme_code ?? '')}`
  }

  async getMFSchemePerformance() {
    this.performance = loading()
    this.performance = await CDSServicesProvider.getMFSchemePerformance(this.query).then(
      (reply) => ready(rowsOf(reply)[0]),
      failed<SchemePerformance | undefined>('The returns could not be loaded.'),
    )
  }

  async getMFSchemePortfolio() {
    this.portfolio = loading()
    this.portfolio = await CDSServicesProvider.getMFSchemePortfolio(`${this.query}&type=0`).then(
      ({ ResponseObject: { resultset } }) => ready(holdingsOf(resultset)),
      failed<SchemeHoldings | undefined>('The holdings could not be loaded.'),
    )
  }

  async getMFSchemeRelatedData() {
    this.related = loading()
    this.related = await this.readInfo().then(ready, failed<InfoLine[]>('The facts could not be loaded.'))
  }

  private async readInfo(): Promise<InfoLine[]> {
    const scheme = this.selectedMFScrip!
    const [facts] = rowsOf(await CDSServicesProvider.getMFSchemeRelatedData(this.query))
    const master = facts && (await this.getSchemeMaster())
    if (!master) return []
    const allowed = transactionTypes.filter(([flag]) => isYes(master[flag])).map(([, text]) => text)
    return [
      ['Exchange', exchangeNames[scheme.exchange_code] ?? ''],
      ['ISIN', scheme.isin],
      ['AMC Name', scheme.amc_name],
      ['Scheme Name', scheme.scheme_name],
      ['Exchange Scheme Code', scheme.text_scheme_code],
      ['Scheme Category', scheme.scheme_type],
      ['Face Value', facts.face_value],
      ['Exit Load', facts.exit_load],
      ['Transaction Type Allowed', allowed.join(', ')],
      ['Scheme Launch Date', facts.launch_date],
    ]
  }

  // Orders

  get orderMenu(): MenuEntry[] {
    const entry = (text: string, type: FundOrderType) => ({ text, run: () => this.viewMFOrderEntry(type) })
    return [
      entry('Reedem', 'redeem'),
      entry('Start SWP', 'swp'),
      entry('Start STP', 'stp'),
      entry('Switch', 'switch'),
    ]
  }

  viewMFOrderEntry(orderType: FundOrderType) {
    if (checkGuestMode()) return
    return this.once(async () => {
      const scheme = await this.getSchemeMaster().catch(() => schemeNotLoaded)
      if (this.lifespan.isAway) return
      if (!scheme) return noScheme
      if (typeof scheme === 'string') return scheme
      this.showContextPopUp = false
      this.scripdata = orderOf(scheme, orderType)
    })
  }

  closeMFOrderEntry() {
    this.scripdata = undefined
  }

  openWatchListPopUp() {
    if (this.selectedMFScrip && !checkGuestMode()) this.lists.openWatchListPopUp(this.selectedMFScrip)
  }

  private async getSchemeMaster() {
    const { amc_code, scheme_type, scheme_code, option_code } = this.selectedMFScrip!
    if (this.master) return this.master
    // Without its code the gateway would find another scheme.
    if (!scheme_code) return undefined
    const { status, data } = await TransactionService.getSchemeMaster({
      amcCode: amc_code,
      schemeType: scheme_type,
      schemeCode: scheme_code,
      optCode: option_code,
      pageNo: '',
      pageSize: '',
    })
    return (this.master = (status === 'success' && data?.[0]) || undefined)
  }
}
