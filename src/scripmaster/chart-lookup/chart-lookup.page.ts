import { CommonMethods } from '@/core/common'
import type { ScripRow } from '@/core/database'
import { AnalyticsService } from '@/core/log'
import { g } from '@/core/state'
import { back } from '@/ui/stack'
import { hitList } from '../public/hit-list'
import { remember } from '../public/recent-searches'
import { SearchScreen } from '../public/search-screen'

const mostRecent = 5
const isSame = (one: ScripRow, other: ScripRow) => one.sSymbol === other.sSymbol

/** Picks another instrument for the chart that opened this screen. */
export class ChartLookupPage extends SearchScreen {
  onCreate() {
    AnalyticsService.setVisitedScreen('CHART LOOKUP', 'CHART_LOOKUP')
    void this.loadRecentScripts()
  }

  /** A chart shows one contract, never the difference of two. */
  protected listOf(text: string) {
    return hitList(text, { withoutSpreads: true })
  }

  scripClick(row: ScripRow) {
    if (this.isChosen) return
    g.User.selectedScrip = CommonMethods.getScripObject(row).scripDetail
    g.User.searchScrip = this.isChosen = true
    back()
    return remember(row, { most: mostRecent, isSame })
  }
}
