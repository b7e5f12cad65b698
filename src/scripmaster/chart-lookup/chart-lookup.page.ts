import { SpeechService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import type { ScripRow } from '@/core/database'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import type { Paged } from '@/ui/components'
import { back } from '@/ui/stack'
import { isSearchable, typingPause } from '../public/find-scrips'
import { hitList } from '../public/hit-list'
import { readRecent, remember } from '../public/recent-searches'

const mostRecent = 5
const isSame = (one: ScripRow, other: ScripRow) => one.sSymbol === other.sSymbol

/** Picks another instrument for the chart that opened this screen. */
export class ChartLookupPage extends Screen {
  searchText = ''
  /** The results of the latest search. A late reply to an earlier one fills a list that is no longer shown. */
  found?: Paged<ScripRow>
  recentlySearchedScrip: ScripRow[] = []
  private endTyping = () => {}
  /** The first tap counts: the screen is closing then. */
  private isChosen = false

  onCreate() {
    AnalyticsService.setVisitedScreen('CHART LOOKUP', 'CHART_LOOKUP')
    void this.loadRecentScripts()
  }

  async loadRecentScripts() {
    this.recentlySearchedScrip = (await readRecent()) ?? []
  }

  /** The scrip search may have put several contracts of one symbol there. */
  get recentSymbols() {
    return [...new Set(this.recentlySearchedScrip.map(({ sSymbol }) => sSymbol))]
  }

  search() {
    this.endTyping()
    const text = this.searchText.trim().toUpperCase()
    if (isSearchable(text)) this.endTyping = this.after(typingPause, () => this.getValues(text))
    else this.clearSearch(this.searchText)
  }

  /** A chart shows one contract, never the difference of two. */
  async getValues(text: string) {
    this.found = hitList(text, { withoutSpreads: true })
    await this.found.load()
  }

  clearSearch(text = '') {
    this.endTyping()
    this.searchText = text
    this.found = undefined
  }

  /** A chip fills the field; very short names search nothing. */
  recentlyTrendingSearch(symbol: string) {
    this.searchText = symbol.toUpperCase().trim()
    if (this.searchText.length > 2) this.search()
  }

  async ShowVoiceModel() {
    this.clearSearch()
    this.searchVoiceText(await SpeechService.ShowVoiceModel('ChartLookupPage'))
  }

  searchVoiceText(heard?: string) {
    if (!heard) return
    this.searchText = heard.toUpperCase().trim()
    this.search()
  }

  scripClick(row: ScripRow) {
    if (this.isChosen) return
    g.User.selectedScrip = CommonMethods.getScripObject(row).scripDetail
    g.User.searchScrip = this.isChosen = true
    back()
    return remember(row, { most: mostRecent, isSame })
  }
}
