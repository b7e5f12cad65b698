import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import {
  fetchIPOList,
  getCmotIpoDetails,
  issueSource,
  issueToReopen,
  keptIssues,
  type Issue,
  type IssueLists,
} from '../public/issues'

/** With more closed issues than this, only the first three show at first. */
const mostClosed = 4

/** The public issues, with the client's applications. */
export class IpoMainPage extends Screen {
  private readonly cmotIpoMode = issueSource().cmotIpoMode
  issues: Loaded<IssueLists> = loading()
  private requests = 0
  showSearch = false
  showFullClosedIPOList = false
  /** The issue whose sheet is open. */
  orderDetailsObj?: Issue

  onCreate() {
    void AnalyticsService.setVisitedScreen('IPO MAIN', 'IPO_MAIN')
    const kept = this.cmotIpoMode ? keptIssues() : undefined
    if (kept) this.issues = ready(kept)
    else void this.load()
  }

  /** After a bid, neither its form nor the old list may stay: the client would apply a second time. */
  onWillEnter() {
    if (g.IPOOrderConfirm) return this.refresh()
  }

  async load() {
    const request = ++this.requests
    this.issues = loading(this.issues)
    const issues = await (this.cmotIpoMode ? getCmotIpoDetails() : fetchIPOList()).then(
      ready,
      failed<IssueLists>('The IPOs could not be loaded.', this.issues),
    )
    if (request !== this.requests) return
    this.issues = issues
    if (issues.state === 'ready') this.orderDetailsObj ??= issueToReopen(issues.data)
  }

  private refresh() {
    g.IPOOrderConfirm = false
    this.orderDetailsObj = undefined
    // Should the new list not come, the old one would show the issue as not applied for.
    this.issues = loading()
    return this.load()
  }

  get onGoingIPOList() {
    return this.issues.data?.currFutipoList ?? []
  }

  get allPastIPOList() {
    return this.issues.data?.pastIPOList ?? []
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

  IPODetails(issue: Issue) {
    this.orderDetailsObj = issue
  }

  receiveMessage({ isRefreshIPOOrdBook }: { isRefreshIPOOrdBook: boolean }) {
    this.orderDetailsObj = undefined
    if (isRefreshIPOOrdBook) return this.refresh()
  }
}
