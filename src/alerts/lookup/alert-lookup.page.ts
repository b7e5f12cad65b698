import { CommonMethods } from '@/core/common'
import type { ScripRow } from '@/core/database'
import { g } from '@/core/state'
import { hitList } from '@/scripmaster/public/hit-list'
import { remember } from '@/scripmaster/public/recent-searches'
import { SearchScreen } from '@/scripmaster/public/search-screen'
import { keyOfRow } from '@/services/scrips'
import { openNewAlert } from '../public/open-alert'

const mostRecent = 5
const isSame = (one: ScripRow, other: ScripRow) => keyOfRow(one) === keyOfRow(other)

/** Picks the scrip for a new price alert. */
export class AlertLookupPage extends SearchScreen {
  protected override readonly recentList = '_recentlySearchedScripAlert'

  onCreate() {
    void this.loadRecentScripts()
    void this.getHotpursuitData()
  }

  onWillEnter() {
    this.isChosen = false
  }

  /** An alert watches one contract, never the difference of two. */
  protected listOf(text: string) {
    return hitList(text, { withoutSpreads: true, withIndices: true })
  }

  /** Guests may search, but the form's opener stops them. */
  async scripClick(row: ScripRow) {
    if (row.nIsIndex || this.isChosen) return
    // A guest gets a prompt and may go on searching.
    this.isChosen = !g.User.isGuestUser
    openNewAlert(CommonMethods.getScripObject(row).scripDetail)
    await remember(row, { most: mostRecent, isSame, list: this.recentList })
    await this.loadRecentScripts()
  }
}
