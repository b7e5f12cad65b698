import { SpeechService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import type { ScripRow } from '@/core/database'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { back } from '@/ui/stack'
import { isSearchable } from '../search/find-scrips'
import { HitList } from '../search/hit-list'
import { readRecent, remember } from '../search/recent-searches'

const typingPause = 500
const mostRecent = 5
const isSame = (one: ScripRow, other: ScripRow) => one.sSymbol === other.sSymbol

/** Another instrument for the chart that has opened this screen. */
export class ChartLookupPage extends Screen {
  searchText = ''
  found?: HitList
  showLoadersearch = false
  recentlySearchedScrip: ScripRow[] = []
  private latest?: HitList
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

  /** A chart shows one contract, never the difference of two. */
  get rows() {
    return this.found?.rows.filter((row) => !row.nSpread) ?? []
  }

  get noDataFound() {
    return this.found?.isLoaded && !this.rows.length
  }

  get recentlySearched() {
    return !this.found && !this.showLoadersearch && this.recentlySearchedScrip.length > 0
  }

  search() {
    this.endTyping()
    const text = this.searchText.trim().toUpperCase()
    if (isSearchable(text)) this.endTyping = this.after(typingPause, () => this.getValues(text))
    else this.clearSearch(this.searchText)
  }

  async getValues(text: string) {
    const found = (this.latest = new HitList(text))
    this.found = undefined
    this.showLoadersearch = true
    await found.fetchDetails()
    if (this.latest !== found) return
    this.found = found
    this.showLoadersearch = false
  }

  clearSearch(text = '') {
    this.endTyping()
    this.searchText = text
    this.found = this.latest = undefined
    this.showLoadersearch = false
  }

  /** A chip fills the field; very short names search nothing. */
  recentlyTrendingSearch(symbol: string) {
    this.searchText = symbol.toUpperCase().trim()
    if (this.searchText.length > 2) this.search()
  }

  async ShowVoiceModel() {
    const heard = await SpeechService.ShowVoiceModel('ChartLookupPage')
    if (!heard) return
    this.searchText = heard.toUpperCase().trim()
    this.search()
  }

  async scripClick(row: ScripRow) {
    if (this.isChosen) return
    this.isChosen = true
    await remember(row, { most: mostRecent, isSame })
    g.User.selectedScrip = CommonMethods.getScripObject(row).scripDetail
    g.User.searchScrip = true
    back()
  }
}
