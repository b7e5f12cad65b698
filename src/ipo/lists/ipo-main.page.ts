import { changesOf, keepFresh } from '@/account/changes'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import {
  fetchIPOList,
  getCmotIpoDetails,
  issueKey,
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
  /** Also pulls in what has become of an application while the client looks at it. */
  readonly load = keepFresh(this, () => (this.cmotIpoMode ? [] : ['bids']), this.fetch)
  private readonly cmotIpoMode = issueSource().cmotIpoMode
  issues: Loaded<IssueLists> = loading()
  private requests = 0
  private changesSeen?: number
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
    if (!this.cmotIpoMode && this.changesSeen !== changesOf(['bids'])) return this.load()
  }

  private async fetch() {
    this.changesSeen = changesOf(['bids'])
    const request = ++this.requests
    this.issues = loading(this.issues)
    const issues = await (this.cmotIpoMode ? getCmotIpoDetails() : fetchIPOList()).then(
      ready,
      failed<IssueLists>('The IPOs could not be loaded.', this.issues),
    )
    if (request !== this.requests) return
    this.issues = issues
    if (issues.state !== 'ready') return
    const { orderDetailsObj: open } = this
    const all = [...issues.data.currFutipoList, ...issues.data.pastIPOList]
    // An open sheet goes on with the issue as it is now.
    this.orderDetailsObj = open
      ? (all.find((issue) => issueKey(issue) === issueKey(open)) ?? open)
      : issueToReopen(issues.data)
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
