import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import type { ScreenerGroupRow } from '@/services/records'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { readFavourites } from '../public/favourites'
import { loadIndexSectors } from '../public/index-sectors'
import { openGroup } from '../public/open-group'
import { screenerPermissions } from '../public/permissions'
import { loadScanList, offeredGroups } from '../public/scan-list'

type Tab = 'My Favourites' | 'Price Based' | 'Volume Based' | 'Market Diary' | 'OI Based'

/** All screener groups by category, and before them the user's favourites. */
export class ScreenerMainPage extends Screen {
  private readonly allowed = screenerPermissions()
  readonly tabs = (
    ['My Favourites', 'Price Based', 'Volume Based', 'Market Diary', 'OI Based'] satisfies Tab[]
  )
    .filter((tab) => this.allowed.dervAllowed || tab !== 'OI Based')
    .map((tab) => ({ value: tab, text: tab }))
  selectedTab: Tab = 'My Favourites'
  favourites: Loaded<ScreenerGroupRow[]> = loading()
  groups: Loaded<ScreenerGroupRow[]> = loading()

  onCreate() {
    void AnalyticsService.setVisitedScreen('SCREENER MAIN', 'SCREENER_MAIN')
    g.logManager.writeUserAnalytics('ScreenersPage', '', 'VISIT', '')
    // The markets home may still be filling them.
    this.observe(() => g.User.favouriteScreeners.length, this.fetchFavScreeners)
    void this.getScannerList()
    return this.getAllIndexSectorList()
  }

  /** The user may have changed them on the screens above. */
  onWillEnter() {
    return this.fetchFavScreeners()
  }

  async getScannerList() {
    this.groups = loading()
    this.groups = await loadScanList().then(ready, failed('The screeners could not be loaded.'))
  }

  /** For the screens of the groups, which then open faster. */
  private getAllIndexSectorList() {
    return loadIndexSectors()
  }

  async fetchFavScreeners() {
    this.favourites = await readFavourites().then(
      ready,
      failed('Your favourites could not be read.', this.favourites),
    )
  }

  /** The groups of the selected tab. */
  get shown(): Loaded<ScreenerGroupRow[]> {
    const list = this.selectedTab === 'My Favourites' ? this.favourites : this.groups
    if (!list.data) return list
    const groups =
      list === this.favourites ? list.data : list.data.filter(({ Category }) => Category === this.selectedTab)
    return { ...list, data: offeredGroups(groups, this.allowed) }
  }

  switchTab(tab: Tab = 'My Favourites') {
    this.selectedTab = tab
  }

  retry() {
    return this.selectedTab === 'My Favourites' ? this.fetchFavScreeners() : this.getScannerList()
  }

  listItemClick(group: ScreenerGroupRow) {
    openGroup(group)
  }
}
