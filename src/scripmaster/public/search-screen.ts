import { SpeechService } from '@/core/browser'
import type { ScripRow } from '@/core/database'
import { Screen } from '@/core/screen'
import type { Paged } from '@/ui/components'
import { isSearchable, typingPause } from './find-scrips'
import { readRecent } from './recent-searches'
import { trendingSymbols } from './trending-symbols'

const shortestSuggestion = 3

/** A screen that searches for one scrip, by typing, by voice or by a suggestion. `SearchView` shows it. */
export abstract class SearchScreen<Params extends object = object> extends Screen<Params> {
  searchText = ''
  /** The results of the latest search. A late response to an earlier one fills a list that is no longer shown. */
  found?: Paged<ScripRow>
  recentlySearchedScrip: ScripRow[] = []
  /** Symbols; one may come twice. */
  trendingScrips: string[] = []
  /** Where the scrips picked here are kept, if not in the list of the scrip search. */
  protected readonly recentList?: string
  /** The first tap on a result counts, because it opens or closes a screen. */
  protected isChosen = false
  private endTyping = () => {}

  /** The results for a text. */
  protected abstract listOf(text: string): Paged<ScripRow>

  async loadRecentScripts() {
    this.recentlySearchedScrip = (await readRecent(this.recentList)) ?? []
  }

  async getHotpursuitData() {
    this.trendingScrips = await trendingSymbols()
  }

  /** The list may have several contracts of one symbol. */
  get recentSymbols() {
    return [...new Set(this.recentlySearchedScrip.map(({ sSymbol }) => sSymbol))]
  }

  search() {
    this.endTyping()
    const text = this.searchText.trim().toUpperCase()
    if (isSearchable(text)) this.endTyping = this.after(typingPause, () => this.getValues(text))
    else this.clearSearch(this.searchText)
  }

  async getValues(text = this.searchText.trim().toUpperCase()) {
    this.found = this.listOf(text)
    await this.found.load()
  }

  clearSearch(text = '') {
    this.endTyping()
    this.searchText = text
    this.found = undefined
  }

  /** A suggestion fills the field; a very short one searches nothing. */
  recentlyTrendingSearch(symbol: string) {
    this.searchText = symbol.toUpperCase().trim()
    if (this.searchText.length >= shortestSuggestion) this.search()
  }

  async ShowVoiceModel() {
    this.clearSearch()
    this.searchVoiceText(await SpeechService.ShowVoiceModel(this.constructor.name))
  }

  searchVoiceText(heard?: string) {
    if (!heard) return
    this.searchText = heard.toUpperCase().trim()
    this.search()
  }
}
