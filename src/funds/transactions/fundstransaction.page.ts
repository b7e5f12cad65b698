import { changesOf, keepFresh } from '@/account/changes'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { isUpsideDown } from '@/core/widgets/amount-range'
import { indianToday } from '@/platform/indian-time'
import { rangeText, type AppliedChip, type DayRange } from '@/ui/components'
import {
  calculateFinancialYear,
  fundTypeNames,
  hasAmounts,
  monthPresets,
  noAmounts,
  noFilter,
  reportRequest,
  type Period,
  type ReportFilter,
} from './report-filter'
import { Transactions } from './transactions'

export class FundstransactionPage extends Screen {
  /** The filter of the list on show. */
  applied = noFilter()
  /** The choices in the open sheet. Closing it drops them, so the chips always describe the list. */
  draft = noFilter()
  showFilter = false
  showCustomdatePopup = false
  readonly list: Transactions = new Transactions(
    this,
    () => reportRequest(this.applied),
    () => this.list.getTransactionReport(),
  )
  private readonly load = keepFresh(this, () => ['balances'], this.read)
  private changesSeen?: number

  onCreate() {
    void AnalyticsService.setVisitedScreen('FUNDS TRANSACTION', 'FUNDS_TRANSACTION')
    return this.load()
  }

  /** The report stays while another screen covers it, unless money has moved meanwhile. */
  onWillEnter() {
    if (this.changesSeen !== changesOf(['balances'])) return this.load()
  }

  private read() {
    this.changesSeen = changesOf(['balances'])
    return this.list.getTransactionReport()
  }

  get periods() {
    return [...monthPresets, ...calculateFinancialYear(indianToday())]
  }

  get chips() {
    const { period, custom, dblMinAmt, dblMaxAmt, fundType } = this.applied
    const chips: AppliedChip[] = []
    const add = (text: string, cleared: Partial<ReportFilter>) =>
      chips.push({ text, clear: () => this.apply({ ...this.applied, ...cleared }) })
    if (hasAmounts(this.applied)) add(`Funds : Min ₹${dblMinAmt} - Max ₹${dblMaxAmt}`, noAmounts)
    if (period) add(`Transactions : ${period.name}`, { period: undefined })
    if (custom) add(`Transactions : ${rangeText(custom)}`, { custom: undefined })
    if (fundType) add(`Funds : ${fundTypeNames[fundType]}`, { fundType: '' })
    return chips
  }

  get canApply() {
    return !isUpsideDown({ min: this.draft.dblMinAmt, max: this.draft.dblMaxAmt })
  }

  showFilterPopup() {
    this.draft = { ...this.applied }
    this.showFilter = true
  }

  /** Choosing the chosen period again drops it. */
  setPeriod(period: Period) {
    this.draft.custom = undefined
    this.draft.period = this.draft.period?.name === period.name ? undefined : period
  }

  openCustomDate() {
    this.draft.period = undefined
    this.showCustomdatePopup = true
  }

  setCustomDate(range: DayRange | undefined) {
    this.draft.custom = range
  }

  setFundsType(type: ReportFilter['fundType']) {
    this.draft.fundType = this.draft.fundType === type ? '' : type
  }

  applyFilter() {
    this.showFilter = false
    return this.apply({ ...this.draft, ...(!hasAmounts(this.draft) && noAmounts) })
  }

  clearAllFilter() {
    this.draft = noFilter()
    return this.apply(noFilter())
  }

  private apply(filter: ReportFilter) {
    this.applied = filter
    return this.list.getTransactionReport()
  }
}
