import { keepFresh } from '@/account/changes'
import { Model, type Screen } from '@/core/screen'
import { sentBid } from '@/funds/public/pay-bid'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { corporateIssues, fetchIPOList, issueKey, issueSource, type Issue, type IssueLists } from './issues'

/** The public issues on a screen, with the client's applications, and the sheet of one of them. */
export class ShownIssues extends Model {
  private readonly isCorporate = issueSource().cmotIpoMode
  lists: Loaded<IssueLists> = loading()
  /** The issue whose sheet is open. */
  orderDetailsObj?: Issue
  /** Also runs when something may have become of an application while the client looks at it. */
  readonly load: () => Promise<void>
  private requests = 0
  /** The issue to show again as soon as the lists have come. */
  private awaited?: string

  constructor(owner: Pick<Screen, 'lifespan'>) {
    super()
    this.load = keepFresh(owner, () => [this.isCorporate ? 'day' : 'bids'], this.fetch)
  }

  /** After a bid, neither its form nor the old list may stay: the client would apply a second time. */
  enter() {
    const bid = sentBid.take()
    return bid ? this.refresh(bid.IPOCode) : this.load()
  }

  refresh(awaited?: string) {
    this.requests++
    this.orderDetailsObj = undefined
    this.lists = loading()
    this.awaited = awaited
    return this.load()
  }

  private async fetch() {
    const request = ++this.requests
    this.lists = loading(this.lists)
    const lists = await (this.isCorporate ? corporateIssues() : fetchIPOList()).then(
      ready,
      failed<IssueLists>('The IPOs could not be loaded.', this.lists),
    )
    // Lists that were requested before a bid would show its issue as not applied for.
    if (request !== this.requests) return
    this.lists = lists
    if (lists.state === 'ready') this.showAgain(lists.data)
  }

  showDetails(issue: Issue) {
    this.orderDetailsObj = issue
  }

  /** An open sheet goes on with the issue as it is now. */
  private showAgain({ currFutipoList, pastIPOList }: IssueLists) {
    const { orderDetailsObj: open, awaited } = this
    this.awaited = undefined
    if (open)
      this.orderDetailsObj =
        [...currFutipoList, ...pastIPOList].find((issue) => issueKey(issue) === issueKey(open)) ?? open
    else if (awaited)
      this.orderDetailsObj = currFutipoList.find(
        ({ IPOCode, OrderBookData }) => IPOCode === awaited || OrderBookData?.[0]?.sIPOCode === awaited,
      )
  }

  receiveMessage({ isRefreshIPOOrdBook }: { isRefreshIPOOrdBook?: boolean }) {
    this.orderDetailsObj = undefined
    if (isRefreshIPOOrdBook) return this.refresh()
  }
}
