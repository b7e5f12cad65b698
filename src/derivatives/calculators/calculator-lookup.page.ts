/*
 * Looks up a contract by typed text for the calculator that `params.kind` names. For SPANMARGIN a
 * tapped row gets its margin on a card here, which closes at the next search. Otherwise the row
 * goes into the calculator's handover, with its sister contracts and the price of what it is on,
 * and the screen returns.
 */
import type { ScripRow } from '@/core/database'
import { AnalyticsService } from '@/core/log'
import type { clsScripKey } from '@/core/records'
import { quotesOf } from '@/feed'
import { hitList } from '@/scripmaster/public/hit-list'
import { remember } from '@/scripmaster/public/recent-searches'
import { SearchScreen } from '@/scripmaster/public/search-screen'
import { keyOf } from '@/scrips/public/scrip-names'
import { back, type ParamsOf } from '@/ui/stack'
import { fairValueCalculator, optionValueCalculator } from '../calculators.routes'
import { spotKeyOf } from './contract-days'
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

  /** Subscribes to the last prices of the listed contracts and of what they are on. */
  follow(rows: readonly ScripRow[]) {
    // A row gives up to two keys, its own and its spot's; the spot key can be undefined and is
    // dropped.
    const keys = [...rows.map(keyOf), ...rows.map(spotKeyOf)].filter((key) => key !== undefined)
    this.quotes.want(
      'touchline',
      keys.filter(({ isIndex }) => !isIndex),
    )
    this.quotes.want(
      'index',
      keys.filter(({ isIndex }) => isIndex),
    )
  }

  private priceOf(key?: clsScripKey) {
    const price = key ? this.quotes.tick(key).LTP : ''
    // A missing, zero or unreadable price becomes '', which the margin branch of scripClick turns
    // into 0.
    return Number(price) > 0 ? price : ''
  }

  async scripClick(row: ScripRow) {
    if (this.isForMargin) return this.margin.calculateSpanMargin(row, Number(this.priceOf(keyOf(row))))
    if (this.isChosen) return
    // A second tap during the return would call back() again and leave one screen too many. Margin
    // taps return earlier, so they can be repeated.
    this.isChosen = true
    // The tapped row is among its own sisters if the search found it; without search results the
    // list is empty.
    const sisters = (this.found?.rows ?? []).filter(
      (one) => isSameSymbol(one, row) && one.sExchange === row.sExchange && !one.nSpread,
    )
    const calculator = this.params.kind === 'OPTION' ? optionValueCalculator : fairValueCalculator
    // Put before back(), because the calculator takes the contract when it is returned to.
    calculator.put({ row, price: this.priceOf(spotKeyOf(row)), sisters })
    back()
    await remember(row, { most: mostRecent, isSame: isSameSymbol, list: this.recentList })
  }
}
