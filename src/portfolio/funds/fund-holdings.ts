import { fundHoldings } from '@/account/fund-holdings'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { Model, type Screen } from '@/core/screen'
import { g } from '@/core/state'
import { toNumber, type Numeric } from '@/market/figures/numbers'
import { TransactionService, type MFHoldingRow } from '@/services'
import { failed, loading, ready, type AppliedChip, type Loaded } from '@/ui/components'
import type { Totals } from '../totals'

/** A scheme can be held in several folios and modes, so its code alone does not identify a row. */
export type FundHolding = MFHoldingRow & { key: string; option_name: string }

/** Tells apart the rows of a scheme that is held more than once. Empty for units in demat. */
export const folioOf = ({ transaction_mode, client_account_no }: FundHolding) =>
  transaction_mode === c.C_S_MF_TRANSMODE_PHYSICAL_VALUE && client_account_no
    ? `Folio ${client_account_no}`
    : ''

const planNames: Record<string, string> = { G: 'Growth', D: 'IDCW' }
const getOptionName = (code: string) => planNames[code] ?? code

const fundFilters = [
  { kind: 'amcFilter', heading: 'AMC', field: 'amc_code' },
  { kind: 'assetFilter', heading: 'Asset', field: 'scheme_type' },
  { kind: 'planFilter', heading: 'Plan', field: 'option_name' },
] as const
type FilterKind = (typeof fundFilters)[number]['kind']

const titleCase = (text: string) => text.toLowerCase().replace(/(^|\s)\S/g, (first) => first.toUpperCase())

type GatewayTotals = Record<
  'market_value' | 'investment_value' | 'overall_gain_loss' | 'day_gain_loss',
  Numeric | undefined
>

function totalsOf(sums: GatewayTotals | undefined, percent: Numeric | undefined): Totals {
  const figure = (value: Numeric | undefined) => (sums ? toNumber(value) : 0)
  return {
    currentValue: figure(sums?.market_value),
    investedValue: figure(sums?.investment_value),
    overall: figure(sums?.overall_gain_loss),
    overallPercent: figure(percent),
    today: figure(sums?.day_gain_loss),
  }
}

/** The user's mutual funds, their totals and their filter, which is not stored. */
export class FundHoldings extends Model {
  loaded: Loaded<FundHolding[]> = loading()
  totals: Totals = {}
  portfolioFilterObject: Partial<Record<FilterKind, string>> = {}
  sortFilterPopupPortfolio = false
  private latestLoad = 0

  constructor(private readonly screen: Screen) {
    super()
  }

  get portfolioData() {
    return this.loaded.data ?? []
  }

  /** A choice counts at once, so closing the sheet in any way applies it. */
  get filterMFPortfolioData() {
    const chosen = this.portfolioFilterObject
    return this.portfolioData.filter((row) =>
      fundFilters.every(({ kind, field }) => chosen[kind] === undefined || chosen[kind] === row[field]),
    )
  }

  get chips(): AppliedChip[] {
    return fundFilters.flatMap(({ kind, heading }) => {
      const value = this.portfolioFilterObject[kind]
      if (value === undefined) return []
      return [{ text: `${heading} : ${titleCase(value)}`, clear: () => this.removePortfolioFilter(kind) }]
    })
  }

  get isPortfolioFilterApply() {
    return this.chips.length > 0
  }

  /** The sheet offers what the whole list holds, also while a filter is applied. */
  get filterOptions() {
    return fundFilters.map(({ kind, heading, field }) => ({
      kind,
      heading,
      values: [...new Set(this.portfolioData.map((row) => row[field]))].filter(Boolean),
    }))
  }

  /** Never rejects: a failure keeps the rows and says so. */
  async getMFSchemeWiseHolding() {
    const load = ++this.latestLoad
    const { User } = g
    this.loaded = loading(this.loaded)
    const held = await fundHoldings.read()
    if (load !== this.latestLoad || User !== g.User || this.screen.lifespan.phase === 'gone') return
    if (!held) {
      this.loaded = failed('Your mutual funds could not be loaded.', this.loaded)()
      return
    }
    const { SchemeWiseHolding: rows, SchemeWiseHoldingTotal: sums } = held
    // Without any funds the totals are 0; those that are missing beside funds are unknown.
    const [total] = sums
    this.totals = rows.length && !total ? {} : totalsOf(rows.length ? total : undefined, total?.gl_percentage)
    this.loaded = ready(
      rows.map((row, place) => ({
        ...row,
        key: `${row.scheme_code}_${place}`,
        option_name: getOptionName(row.option_code),
      })),
    )
  }

  /** Fills the card before the list has come. */
  async getPortfolioSummary() {
    const { User } = g
    const list = this.loaded.data
    const { status, data } = await TransactionService.getPortfolioSummary()
    // A list that has come meanwhile has brought newer ones.
    if (status === 'success' && data && User === g.User && list === this.loaded.data)
      this.totals = totalsOf(data.OverallSummary, data.OverallSummary?.percentage)
  }

  showMFFilterForHolding() {
    if (this.portfolioData.length) this.sortFilterPopupPortfolio = true
    else toastservice.showAtBottom('No Holdings data available to Filter.')
  }

  setPortfolioFilter(kind: FilterKind, value: string) {
    this.portfolioFilterObject[kind] = value
  }

  removePortfolioFilter(kind: FilterKind) {
    this.portfolioFilterObject[kind] = undefined
  }

  clearPortfolioFilter() {
    this.portfolioFilterObject = {}
  }
}
