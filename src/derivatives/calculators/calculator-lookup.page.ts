import type { ScripRow } from '@/core/database'
import { AnalyticsService } from '@/core/log'
import { quotesOf } from '@/feed'
import { hitList } from '@/scripmaster/public/hit-list'
import { remember } from '@/scripmaster/public/recent-searches'
import { keyOf } from '@/scrips/public/scrip-names'
import { SearchScreen } from '@/scripmaster/public/search-screen'
import { back, type ParamsOf } from '@/ui/stack'
import { fairValueCalculator, optionValueCalculator } from '../calculators.routes'
import { SpanMarginCard } from './span-margin'

const mostRecent = 5
const isSameSymbol = (one: ScripRow, other: ScripRow) => one.sSymbol.trim() === other.sSymbol.trim()

/** Finds the contract for a calculator. The margin calculator shows its result here, the others take the contract. */
export class CalculatorLookupPage extends SearchScreen<NonNullable<ParamsOf<'calculator-lookup'>[0]>> {
  protected override readonly recentList = '_recentlySearchedScripCalculator'
  instrument: 'FUT' | 'OPT' = 'FUT'
  readonly margin = new SpanMarginCard()
  readonly quotes = quotesOf(this, { fullLtp: true })

  get isForMargin() {
    return this.params.kind === 'SPANMARGIN'
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('CALCULATOR LOOKUP', 'CALCULATOR_LOOKUP')
    void this.loadRecentScripts()
    void this.getHotpursuitData()
  }

  protected listOf(text: string) {
    this.margin.close()
    return hitList(text, { withoutSpreads: true, scope: this.isForMargin ? this.instrument : undefined })
  }

  segmentChanged(instrument: 'FUT' | 'OPT') {
    this.instrument = instrument
    return this.getValues()
  }

  override clearSearch(text = '') {
    super.clearSearch(text)
    this.instrument = 'FUT'
    this.margin.close()
    this.follow([])
  }

  /** Subscribes to the last prices of the listed contracts. */
  follow(rows: readonly ScripRow[]) {
    this.quotes.want('touchline', rows.map(keyOf))
  }

  private priceOf(row: ScripRow) {
    const { LTP } = this.quotes.tick(keyOf(row))
    return Number(LTP) > 0 ? LTP : ''
  }

  async scripClick(row: ScripRow) {
    const price = this.priceOf(row)
    if (this.isForMargin) return this.margin.calculateSpanMargin(row, Number(price))
    if (this.isChosen) return
    this.isChosen = true
    const sisters = (this.found?.rows ?? []).filter(
      (one) => isSameSymbol(one, row) && one.sExchange === row.sExchange && !one.nSpread,
    )
    const calculator = this.params.kind === 'OPTION' ? optionValueCalculator : fairValueCalculator
    calculator.put({ row, price, sisters })
    back()
    await remember(row, { most: mostRecent, isSame: isSameSymbol, list: this.recentList })
  }
}
