import { canCancel, stands } from '@/account/bids'
import { BrowserService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { askToGoOn } from '@/core/dialogs/question'
import { checkGuestMode } from '@/core/guest-gate'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { DetailsSheet } from '@/core/widgets/details-sheet'
import type { IPOBidRow, Outcome } from '@/services'
import { isWhole, type WholeIssue } from '../bid/bids'
import { takesPreBids } from '../public/issue-texts'
import { issueSource, type Issue } from '../public/issues'
import { Cancellation } from './cancellation'
import { IssueFacts } from './issue-facts'

const secondApplication =
  'You have already applied for this issue. Several applications under one PAN may all be rejected. Do you want to place another one?'

/** How long the result of a cancellation is shown. */
const shownMilliseconds = 5000

export interface IpoDetailsProps {
  order: Issue
}
export interface IpoDetailsEvents {
  /** With `isRefreshIPOOrdBook` an application was cancelled, or may have been, and the host loads its issues again. */
  messageEvent: [message: { isRefreshIPOOrdBook: boolean }]
}

/** One public issue and the client's applications for it. */
export class IpoDetails extends DetailsSheet<IpoDetailsProps, IpoDetailsEvents> {
  statusmode: 'OPENORDER' | 'PASTORDERS' | 'IPODETAILS' = 'OPENORDER'
  readonly facts = new IssueFacts(this.props.order)
  readonly cancellation = new Cancellation(this, this.onCancelled)
  /** The earlier application whose sheet is open. */
  pastOrderDetails?: IPOBidRow
  /** The form of a new application, or of the change of one, while it is open. */
  bidEntry?: { order: WholeIssue; application?: IPOBidRow }

  onCreate() {
    void this.facts.load()
  }

  /** The latest application; the others are the past ones. */
  get ipoOrderBook() {
    return this.props.order.OrderBookData?.[0]
  }

  get orderBookObj() {
    return this.props.order.OrderBookData?.slice(1) ?? []
  }

  get tabs() {
    return [
      { value: 'OPENORDER' as const, text: 'Recent Order' },
      ...(this.orderBookObj.length ? [{ value: 'PASTORDERS' as const, text: 'Past Orders' }] : []),
      { value: 'IPODETAILS' as const, text: 'IPO Details' },
    ]
  }

  private get hasIssueClosed() {
    const { isclosedIpo, bidStatus } = this.props.order
    return isclosedIpo || bidStatus.toUpperCase() === c.C_S_IPO_ORDERSTATUS_CLOSED
  }

  /** An open issue may have another status than "ONGOING". */
  private get takesBids() {
    const { order } = this.props
    if (this.hasIssueClosed || !order.bidStatus) return false
    return order.bidStatus.toUpperCase() !== c.C_S_IPO_ORDERSTATUS_UPCOMMING || takesPreBids(order)
  }

  /** Bids can be placed and changed here. */
  get placeModifyBid() {
    return this.takesBids && isWhole(this.props.order) && issueSource().ipoOnOff
  }

  /** Issues of the corporate-data server are applied for on a page of the broker. */
  private get ipoLinkAvailable() {
    const { IPOCode, bidStatus } = this.props.order
    return !IPOCode && Boolean(settings.publicIssueLink) && bidStatus === c.C_S_IPO_ORDERSTATUS_ONGOING
  }

  /** A guest is asked to log in or to register. */
  get showsBidButton() {
    return this.placeModifyBid || (this.takesBids && (g.User.isGuestUser || this.ipoLinkAvailable))
  }

  get bidButtonText() {
    return takesPreBids(this.props.order) && !this.ipoOrderBook ? 'Pre Bid' : 'Place Bid'
  }

  /** A cancellation needs only the application, however little is known of its issue. */
  mayCancel(application: IPOBidRow) {
    return !this.hasIssueClosed && issueSource().ipoOnOff && canCancel(application)
  }

  /** Enters a new application, or the change of an existing one. */
  async placeipoOrderEntry(application?: IPOBidRow) {
    if (checkGuestMode()) return
    if (this.ipoLinkAvailable)
      return BrowserService.openBrowser(
        'IPO Link',
        CommonMethods.createDynamicUrl(settings.publicIssueLink),
        1,
      )
    const isSecond = !application && this.props.order.OrderBookData?.some(stands)
    if (isSecond && !(await askToGoOn('Place Bid', secondApplication, ['Yes', 'No']))) return
    // The sheet may have been left, or its issue read again, while the question was open.
    const { order } = this.props
    if (this.isShown && this.placeModifyBid && isWhole(order)) this.bidEntry = { order, application }
  }

  closeOrderEntryPopup() {
    this.bidEntry = undefined
  }

  getPastOrderDetails(application: IPOBidRow) {
    this.pastOrderDetails = application
  }

  closePastOrderDetails() {
    this.pastOrderDetails = undefined
  }

  private onCancelled({ state }: Outcome) {
    this.pastOrderDetails = undefined
    if (state === 'accepted') this.lifespan.afterReading(shownMilliseconds, this.closePopUp)
  }

  showLinks(url: string) {
    return BrowserService.openBrowser('', url, 1)
  }

  protected report() {
    this.emit('messageEvent', { isRefreshIPOOrdBook: this.cancellation.outcome !== undefined })
  }
}
