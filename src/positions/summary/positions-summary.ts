import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { amountText, percentText, rupeeText, trendOf } from '@/market/figures/figure-texts'
import { twoDecimals } from '@/market/figures/money'
import type { SummaryPart } from '@/ui/components'
import type { NetPositions } from '../public/net-positions'
import type { Mode, Position } from '@/account/position'
import { sumCarriedValues, sumProfit, sumValues } from '../rows/totals'

export const sections = {
  ALL: { title: 'All', groups: undefined },
  EQUITY: { title: 'Equity', groups: [c.CONST_EQUITY, c.C_S_CONST_COMBINED_EQ] },
  FAO: { title: 'EQ FnO', groups: [c.CONST_EQFAO, c.C_S_CONST_COMBINED_DERV] },
  COMMODITY: { title: 'Commodity', groups: [c.CONST_COMMODITY] },
  CURRENCY: { title: 'Currency', groups: [c.CONST_CURR, c.C_S_CONST_COMBINED_CUR] },
}
export type Section = keyof typeof sections

function rowsIn(section: Section, rows: Position[]) {
  const groups: string[] | undefined = sections[section].groups
  return groups ? rows.filter((row) => groups.includes(row.groupedSegment)) : rows
}

/** The portfolio's summary card and the "Positions Summary Details" sheet, whose amounts have no digit grouping. */
export class PositionsSummary extends Model {
  showPositionSummary = false
  openSection: Section | undefined = 'ALL'
  isCardFolded: Record<Mode, boolean> = { daily: false, expiry: false }

  constructor(private readonly positions: NetPositions) {
    super()
  }

  get isOffered() {
    return !settings.hidesPositionsSummary
  }

  private get mode() {
    return this.positions.netpositionSelection
  }

  toggleCard() {
    this.isCardFolded[this.mode] = !this.isCardFolded[this.mode]
  }

  showPositionSummarydetails() {
    this.openSection = 'ALL'
    this.showPositionSummary = true
  }

  /** The list behind the sheet follows, but this choice is not stored. */
  positionSummarySegmentChanged(mode: Mode) {
    this.positions.netpositionSelection = mode
  }

  positionSummaryDisplay(section: Section) {
    this.openSection = this.openSection === section ? undefined : section
  }

  /** The traded values of the rows on show; nothing until they are loaded. */
  valuesOf(section: Section) {
    const { isLoaded, isPortfolio, shownRows } = this.positions
    const countsCarried = isPortfolio && section === 'ALL' && this.mode === 'expiry'
    return isLoaded
      ? (countsCarried ? sumCarriedValues : sumValues)(rowsIn(section, shownRows[this.mode]))
      : undefined
  }

  valueLines(section: Section) {
    const values = this.valuesOf(section)
    const line = (text: string, amount?: number) => ({ text, value: rupeeText(amount, twoDecimals) })
    return [
      line('Net Value', values?.net),
      line('Total Buy Value', values?.buy),
      line('Total Sell Value', values?.sell),
    ]
  }

  profitLines(section: Section) {
    const { isLoaded, isPortfolio, segmentRows, live } = this.positions
    const rows = rowsIn(section, segmentRows[this.mode])
    const profit = isLoaded ? sumProfit(rows, live.valuationOf) : undefined
    const isOverall = this.mode === 'expiry'
    const isAll = section === 'ALL'
    const sign = isPortfolio && isOverall && section === 'FAO' ? '₹ ' : '₹'
    // A segment without positions has a plain 0.
    const format = isAll || rows.length ? twoDecimals : String
    const line = (text: string, amount?: number): SummaryPart => ({
      text,
      value: rupeeText(amount, format, sign),
      trend: trendOf(amount, isOverall || !isAll),
    })
    if (isOverall) return [line('Todays P/L', profit?.mtm), line('Actual P/L', profit?.actual_mtm)]
    return [
      line('Realised P/L', profit?.realizedGL),
      line('Unrealised P/L', profit?.unrealizedGL),
      ...(isPortfolio && isAll ? [line('Total P/L', profit?.totalGL)] : []),
    ]
  }

  get cardLines(): SummaryPart[] {
    const profit = this.positions.profitOf(this.mode)
    const line = (text: string, amount?: number, percent?: number) => ({
      text,
      value: rupeeText(amount),
      percent: this.positions.showsPercent ? percentText(percent, amountText) : '',
      trend: trendOf(amount),
    })
    return this.mode === 'daily'
      ? [line('Realised P/L', profit?.realizedGL), line('Unrealised P/L', profit?.unrealizedGL)]
      : [
          line("Today's P/L", profit?.mtm, profit?.permtm),
          line('Overall P/L', profit?.actual_mtm, profit?.actualpermtm),
        ]
  }
}
