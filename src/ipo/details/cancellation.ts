/*
 * Carries one cancellation from question to outcome. The question sets the application, cancelBid
 * sends its transaction number, and the host's callback gets the outcome unless it is a refusal,
 * which ends in a toast. A refusal keeps the application and sets no outcome, so the same question
 * can be answered again; after another outcome no new question opens.
 */
import { send } from '@/account/send'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { token } from '@/core/kinds'
import { Model, type Screen } from '@/core/screen'
import { TransactionService, type IPOBidRow, type Outcome } from '@/services'

const messageMilliseconds = 5000

/** Cancels one application, after a question. */
export class Cancellation extends Model {
  /** The application that the question is about. */
  application?: IPOBidRow
  isSending = false
  /** Set once it was cancelled, or when the outcome is unknown. */
  outcome?: Outcome
  /** Of what was cancelled. */
  applicationNo = ''

  constructor(
    private readonly from: Pick<Screen, 'lifespan'>,
    private readonly done: (outcome: Outcome) => unknown,
  ) {
    super()
  }

  showCancelPopUp(application: IPOBidRow) {
    if (!this.isSending && !this.outcome) this.application = application
  }

  closeCancelpopup() {
    if (!this.isSending) this.application = undefined
  }

  async cancelBid() {
    const { application } = this
    if (!application || this.isSending) return
    if (application.appCategoryCode.toUpperCase() === c.C_S_IPO_APP_CATEGORY_NIB)
      return toastservice.showWithButton('Bid cancellation is not allowed for HNI category')
    // Set before the first await, so a second call made meanwhile returns at the guard above and
    // sends nothing.
    this.isSending = true
    const elsewhere = {
      accepted: 'Bid Cancelled!',
      what: 'cancellation',
      lookIn: 'your IPO applications',
    }
    const outcome = await send(
      { from: this.from, restsOn: { nothing: 'It states its whole effect.' }, elsewhere },
      () => TransactionService.cancelBid(application.transactionNo),
    )
    this.isSending = false
    if (outcome.state === 'refused') {
      if (this.from.lifespan.isAway) return
      const text = outcome.reason || 'Unable to cancel Bid, kindly contact administrator.'
      return toastservice.showWithButton(text, undefined, 'Ok', messageMilliseconds)
    }
    const { data, metadata } = outcome.reply ?? {}
    // The number in the data comes first; without one it is taken from the metadata, so no data
    // and metadata 2 give "2".
    this.applicationNo = String(data?.ApplicationNo || token(metadata))
    this.application = undefined
    this.outcome = outcome
    this.done(outcome)
  }
}
