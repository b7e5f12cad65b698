import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { ShownIssues } from '../public/shown-issues'

/** With more closed issues than this, only the first three show at first. */
const mostClosed = 4

/** The public issues, with the client's applications. */
export class IpoMainPage extends Screen {
  readonly issues = new ShownIssues(this)
  showSearch = false
  showFullClosedIPOList = false

  onCreate() {
    void AnalyticsService.setVisitedScreen('IPO MAIN', 'IPO_MAIN')
  }

  onWillEnter() {
    return this.issues.enter()
  }

  get onGoingIPOList() {
    return this.issues.lists.data?.currFutipoList ?? []
  }

  get allPastIPOList() {
    return this.issues.lists.data?.pastIPOList ?? []
  }

  get hasMoreClosed() {
    return this.allPastIPOList.length > mostClosed
  }

  get closedIPOList() {
    return this.hasMoreClosed && !this.showFullClosedIPOList
      ? this.allPastIPOList.slice(0, mostClosed - 1)
      : this.allPastIPOList
  }

  toggleClosed() {
    this.showFullClosedIPOList = !this.showFullClosedIPOList
  }
}
