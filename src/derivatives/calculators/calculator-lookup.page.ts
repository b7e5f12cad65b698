import { SpeechService } from '@/core/browser'
import type { ScripRow } from '@/core/database'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { quotesOf } from '@/feed'
import { isSearchable, typingPause } from '@/scripmaster/public/find-scrips'
import { hitList } from '@/scripmaster/public/hit-list'
import { readRecent, remember } from '@/scripmaster/public/recent-searches'
import { keyOf } from '@/scripmaster/public/scrip-names'
import { trendingSymbols } from '@/scripmaster/public/trending-symbols'
import type { Paged } from '@/ui/components'
import { back, type ParamsOf } from '@/ui/stack'
import { fairValueCalculator, optionValueCalculator } from '../calculators.routes'
import { SpanMarginCard } from './span-margin'

const recentList = '_recentlySearchedScripCalculator'
const mostRecent = 5
const isSameSymbol = (one: ScripRow, other: ScripRow) => one.sSymbol.trim() === other.sSymbol.trim()

/** Finds the contract for a calculator. The margin calculator shows its result here, the others take the contract. */
export class CalculatorLookupPage extends Screen<NonNullable<ParamsOf<'calculator-lookup'>[0]>> {
  searchText = ''
  /** The results of the latest search. A late reply to an earlier one fills a list that is no longer shown. */
  found?: Paged<ScripRow>
  instrument: 'FUT' | 'OPT' = 'FUT'
  recentlySearchedScrip: ScripRow[] = []
  trendingScrips: string[] = []
  readonly margin = new SpanMarginCard()
  readonly quotes = quotesOf(this, { fullLtp: true })
  private endTyping = () => {}
  private isChosen = false

  get isForMargin() {
    return this.params.kind === 'SPANMARGIN'
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('CALCULATOR LOOKUP', 'CALCULATOR_LOOKUP')
    void this.loadRecentScripts()
    void this.getHotpursuitData()
  }

  async loadRecentScripts() {
    this.recentlySearchedScrip = (await readRecent(recentList)) ?? []
  }

  async getHotpursuitData() {
    this.trendingScrips = await trendingSymbols()
  }

  search() {
    this.endTyping()
    const text = this.searchText.trim().toUpperCase()
    if (isSearchable(text)) this.endTyping = this.after(typingPause, () => this.getValues(text))
    else this.clearSearch(this.searchText)
  }

  async getValues(text = this.searchText.trim().toUpperCase()) {
    this.margin.close()
    this.found = hitList(text, {
      withoutSpreads: true,
      scope: this.isForMargin ? this.instrument : undefined,
    })
    await this.found.load()
  }

  segmentChanged(instrument: 'FUT' | 'OPT') {
    this.instrument = instrument
    return this.getValues()
  }

  clearSearch(text = '') {
    this.endTyping()
    this.searchText = text
    this.found = undefined
    this.instrument = 'FUT'
    this.margin.close()
    this.follow([])
  }

  /** Subscribes to the last prices of the listed contracts. */
  follow(rows: readonly ScripRow[]) {
    this.quotes.want('touchline', rows.map(keyOf))
  }

  /** A chip fills the field; very short names search nothing. */
  recentlyTrendingSearch(symbol: string) {
    this.searchText = symbol.toUpperCase().trim()
    if (this.searchText.length > 2) this.search()
  }

  async ShowVoiceModel() {
    this.clearSearch()
    const heard = await SpeechService.ShowVoiceModel('CalculatorLookupPage')
    if (!heard) return
    this.searchText = heard.toUpperCase().trim()
    this.search()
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
    await remember(row, { most: mostRecent, isSame: isSameSymbol, list: recentList })
  }
}
