import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { back } from '@/ui/stack'
import { FundListEdit } from './fund-list-edit'
import type { FundListParams, ScripListParams } from './reorder.routes'
import { ScripListEdit } from './scrip-list-edit'

/** Takes scrips or funds out of a list and puts them in another order. */
export class WatchlistRemoveReorderPage extends Screen<ScripListParams | FundListParams> {
  readonly scrips = this.params.mfSegmentSelected ? undefined : new ScripListEdit(this.params)
  readonly funds = this.params.mfSegmentSelected ? new FundListEdit(this.params) : undefined
  /** The title has moved from the content into the header. */
  showExpandHeader = false

  get list() {
    return (this.scrips ?? this.funds)!
  }

  get title() {
    return `${this.list.title} ${this.list.unit}`
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('WATCHLIST REMOVE REORDER', 'WATCHLIST_REMOVE_REORDER')
    void this.list.load()
  }

  onDestroy() {
    this.list.isClosed = true
  }

  /** Nothing is saved. */
  goBack() {
    back()
  }

  scrollContent(top: number) {
    if (top > 130) this.showExpandHeader = true
    else if (top < 50) this.showExpandHeader = false
  }
}
