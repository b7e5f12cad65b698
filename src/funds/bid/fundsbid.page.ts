import { bids } from '@/account/bids'
import { noOtherApplication, sameApplication } from '@/account/facts/same-applications'
import { send } from '@/account/send'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { token } from '@/core/kinds'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { amountText } from '@/market/figures/figure-texts'
import { TransactionService, type IPOBidRequest, type Outcome } from '@/services'
import { back } from '@/ui/stack'
import { UpiId } from '../form/upi-id'
import type { BidHandover } from '../funds.routes'
import type { Figure } from '../limit-lines'
import { sentBid } from '../public/pay-bid'

/** How long the result of a placed bid and the reason for a refusal are shown. */
const shownMilliseconds = 5000

/** Takes the UPI id for an IPO bid, confirms the bid and places it. */
export class FundsbidPage extends Screen<BidHandover> {
  readonly isModifyBid = this.params.ipoOEObj.BidMode === c.C_S_IPO_MODIFY_ORDER
  readonly totalPayableAmount = amountText(this.params.totalPayableAmount)
  readonly upi = new UpiId(this.isModifyBid ? this.params.ipoOEObj.UpiId : undefined)
  /** The bid with its checked UPI id. It is dropped once it has been placed, or may have been. */
  private ipoOEObj?: IPOBidRequest
  confirmFlag = false
  isSending = false
  /** Set once the bid was accepted, or when its outcome is unknown. */
  outcome?: Outcome
  private isClosing = false
  /** For the list that the bid came from, which is out of date. */
  private left?: { IPOCode?: string }

  onCreate() {
    void AnalyticsService.setVisitedScreen('ADD FUNDS', 'FUNDS_ADD')
    return this.upi.load()
  }

  /** The user stays until the response has said what became of the bid. */
  onBack() {
    return this.isSending
  }

  onWillLeave() {
    if (this.left) sentBid.put(this.left)
  }

  async onProceed() {
    const UpiId = await this.upi.check()
    if (UpiId === undefined || this.outcome || this.isSending) return
    const bid = this.params.ipoOEObj
    this.ipoOEObj = this.isModifyBid ? bid : { ...bid, UpiId, PaymentMode: c.C_S_UPI }
    this.confirmFlag = true
  }

  /** The rows of the confirmation. */
  get confirmation(): Figure[] {
    const { ipoOEObj, LotSize } = this.params
    return [
      ...(this.isModifyBid ? [{ label: 'Application No.', value: String(ipoOEObj.ReferenceNo) }] : []),
      ...ipoOEObj.Bids.map(({ Qty, Price, Cutoff }, at) => ({
        label: `Bid ${at + 1}`,
        value: `${Qty / LotSize} Lot (${Qty} QTY) @ ₹${Price}${Cutoff ? ' Cutoff' : ''}`,
      })),
      { label: 'UPI', value: this.ipoOEObj?.UpiId ?? this.upi.UPIID },
      { label: 'Amount Payable', value: `₹ ${this.totalPayableAmount}` },
    ]
  }

  async onIPOConfirmOrder() {
    const bid = this.ipoOEObj
    if (!bid || this.isSending) return
    passes(undefined)
    this.isSending = true
    const { applications } = this.params
    const fact = this.isModifyBid
      ? sameApplication(bid.TransactionNo, applications)
      : noOtherApplication(bid.IPOCode, applications)
    const elsewhere = {
      accepted: this.ipoOrderConfirmationText,
      what: 'bid',
      lookIn: 'your IPO applications',
    }
    const outcome = await send({ from: this, restsOn: [fact], elsewhere }, () =>
      TransactionService.placeIPOOrder(bid),
    )
    this.isSending = false
    if (outcome.state === 'refused') return this.showRefusal(outcome)

    this.ipoOEObj = undefined
    this.confirmFlag = this.upi.showUPIIdPopUp = false
    this.outcome = outcome
    this.left = {}
    if (outcome.state === 'accepted') this.lifespan.afterReading(shownMilliseconds, this.closeResult)
  }

  private showRefusal({ reason, reply, cause }: Outcome) {
    if (!reply) this.left = {}
    if (this.lifespan.isAway) return
    const show = (text: string) => toastservice.showWithButton(text, undefined, 'Ok', shownMilliseconds)
    // Back to the list, which shows what has changed. If that could not be read, the client may try again.
    if (cause === 'changed' && bids.loaded.state === 'ready') {
      this.ipoOEObj = undefined
      this.confirmFlag = this.upi.showUPIIdPopUp = false
      this.closeResult()
      // No objection: the form below, which closes too, would withdraw it.
      show(reason)
    } else passes(reason || 'Unable to place order, kindly contact administrator.', show)
  }

  get ipoOrderConfirmationText() {
    return this.isModifyBid ? 'Bid Modified!' : `Bids Placed Successfully for ${this.params.OfferName}`
  }

  get applicationNo() {
    return token(this.outcome?.reply?.metadata)
  }

  /** The list that the bid came from opens its issue again. */
  viewDetails() {
    this.left = { IPOCode: this.params.ipoOEObj.IPOCode }
    this.closeResult()
  }

  closeResult() {
    if (!this.isClosing) back()
    this.isClosing = true
  }
}
