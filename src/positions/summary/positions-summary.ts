import type { Mode, Position } from '@/account/position'
import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { percentText, rupeeText, trendOf } from '@/market/figures/figure-texts'
import type { SummaryPart } from '@/ui/components'
import type { NetPositions } from '../public/net-positions'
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

/** The sheet's amounts have no digit grouping. */
const ungrouped = (amount: string) => amount.replaceAll(',', '')
const line = (text: string, amount?: number): SummaryPart => ({ text, value: ungrouped(rupeeText(amount)) })
const profitLine = (text: string, profit?: number, zeroIsLoss = false): SummaryPart => ({
  text,
  value: ungrouped(rupeeText(profit)),
  trend: trendOf(profit, zeroIsLoss),
})
const cardLine = (text: string, profit?: number): SummaryPart => ({
  text,
  value: rupeeText(profit),
  trend: trendOf(profit),
})

/** The portfolio's summary card and the "Positions Summary Details" sheet. */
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
    return [
      line('Net Value', values?.net),
      line('Total Buy Value', values?.buy),
      line('Total Sell Value', values?.sell),
    ]
  }

  profitLines(section: Section) {
    const { isLoaded, isPortfolio, segmentRows, live } = this.positions
    const profit = isLoaded ? sumProfit(rowsIn(section, segmentRows[this.mode]), live.valuationOf) : undefined
    if (this.mode === 'expiry')
      return [profitLine('Todays P/L', profit?.mtm, true), profitLine('Actual P/L', profit?.actual_mtm, true)]
    return [
      profitLine('Realised P/L', profit?.realizedGL, section !== 'ALL'),
      profitLine('Unrealised P/L', profit?.unrealizedGL, section !== 'ALL'),
      ...(isPortfolio && section === 'ALL' ? [profitLine('Total P/L', profit?.totalGL)] : []),
    ]
  }

  get cardLines(): SummaryPart[] {
    const profit = this.positions.profitOf(this.mode)
    if (this.mode === 'daily')
      return [cardLine('Realised P/L', profit?.realizedGL), cardLine('Unrealised P/L', profit?.unrealizedGL)]
    const percent = (value?: number) => (this.positions.showsPercent ? percentText(value) : '')
    return [
      { ...cardLine("Today's P/L", profit?.mtm), percent: percent(profit?.permtm) },
      { ...cardLine('Overall P/L', profit?.actual_mtm), percent: percent(profit?.actualpermtm) },
    ]
  }
}
