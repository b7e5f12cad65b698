import { SpeechService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import type { ScripRow } from '@/core/database'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { isSearchable, typingPause } from '@/scripmaster/public/find-scrips'
import { hitList } from '@/scripmaster/public/hit-list'
import { readRecent, remember } from '@/scripmaster/public/recent-searches'
import { trendingSymbols } from '@/scripmaster/public/trending-symbols'
import { keyOfRow } from '@/services/scrips'
import type { Paged } from '@/ui/components'
import { openNewAlert } from '../public/open-alert'

const recentList = '_recentlySearchedScripAlert'
const mostRecent = 5
const shortestTrending = 3

/** Picks the scrip for a new price alert. */
export class AlertLookupPage extends Screen {
  searchText = ''
  /** The results of the latest search. A late reply to an earlier one fills a list that is no longer shown. */
  lookupData?: Paged<ScripRow>
  recentlySearchedScrip: ScripRow[] = []
  /** Symbols; one may come twice. */
  trendingScrips: string[] = []
  private endTyping = () => {}
  /** A double tap opens one form. */
  private isChosen = false

  onCreate() {
    void this.loadRecentScripts()
    void this.getHotpursuitData()
  }

  onWillEnter() {
    this.isChosen = false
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

  /** An alert watches one contract, never the difference of two. */
  async getValues(text: string) {
    this.lookupData = hitList(text, { withoutSpreads: true, withIndices: true })
    await this.lookupData.load()
  }

  clearSearch(text = '') {
    this.endTyping()
    this.searchText = text
    this.lookupData = undefined
  }

  /** A chip fills the field; very short names search nothing. */
  recentlyTrendingSearch(symbol: string) {
    this.searchText = symbol.toUpperCase().trim()
    if (this.searchText.length >= shortestTrending) this.search()
  }

  async ShowVoiceModel() {
    this.clearSearch()
    this.searchVoiceText(await SpeechService.ShowVoiceModel('AlertLookupPage'))
  }

  searchVoiceText(heard?: string) {
    if (!heard) return
    this.searchText = heard.toUpperCase().trim()
    this.search()
  }

  /** Guests may search, but the form's opener stops them. */
  async scripClick(row: ScripRow) {
    if (row.nIsIndex || this.isChosen) return
    // A guest gets a prompt and may go on searching.
    this.isChosen = !g.User.isGuestUser
    const isSame = (one: ScripRow, other: ScripRow) => keyOfRow(one) === keyOfRow(other)
    openNewAlert(CommonMethods.getScripObject(row).scripDetail)
    await remember(row, { most: mostRecent, isSame, list: recentList })
    await this.loadRecentScripts()
  }
}
