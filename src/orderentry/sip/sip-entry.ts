import type { SideText } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Model, type Screen } from '@/core/screen'
import type { quotesOf } from '@/feed'
import { markFundsChanged } from '@/account/balances'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { outcomeOf, TransactionService, type Outcome } from '@/services'
import { fetchContentFile } from '@/shell/public/broker/content-file'
import { checkMayTrade } from '../public/open-order'
import { SipPlan } from './plan'
import { resultSentence, summaryLines, type SipRequest } from './wording'

/** The screen on which a plan is entered. */
interface SipHost {
  readonly lifespan: Screen['lifespan']
  readonly quotes: ReturnType<typeof quotesOf>
  closePopUp(): void
}

export type SipChooser = 'frequency' | 'date' | 'day' | 'start'

export const showSipOrders = () => ordersScreen.root({ type: 'SIP', mode: 'all' })

/** How long the result of an accepted plan stays, in milliseconds. */
const resultTime = { placed: 5000, modified: 2000 }

/** Takes a new or a changed plan from its form to the result. What was confirmed is sent, and only once. */
export class SipEntry extends Model {
  readonly plan: SipPlan
  chooser: SipChooser | '' = ''
  stage: 'form' | 'confirming' | 'sending' | 'result' | 'done' = 'form'
  /** What the confirmation shows. Later changes of the form or of the ticket's exchange do not reach it. */
  order?: { scrip: clsScripDetail; request: SipRequest; lines: ReturnType<typeof summaryLines> } = undefined
  /** Why the plan was refused. It can be sent again only after another look at the form. */
  errorMessage = ''
  outcome?: Outcome<unknown> = undefined
  sipTermsSelected = false
  terms: 'closed' | 'loading' | 'open' = 'closed'
  termsAndConditionEQSIPData = ''

  constructor(
    readonly host: SipHost,
    sipid = '',
  ) {
    super()
    this.plan = new SipPlan(sipid)
  }

  get isChange() {
    return this.plan.sipid !== ''
  }

  get showConfirmBuySellEQ() {
    return this.stage === 'confirming' || this.stage === 'sending'
  }

  get canPlace() {
    return this.stage === 'confirming' && !this.errorMessage && (this.isChange || this.sipTermsSelected)
  }

  get confirmTxt() {
    return this.order ? resultSentence(this.order.request) : ''
  }

  /** A sheet reports its closing after the next has opened, so only the open one is closed. */
  setChooser(chooser: SipChooser, isOpen: boolean) {
    if (isOpen) this.chooser = chooser
    else if (this.chooser === chooser) this.chooser = ''
  }

  openEQSSIPConfirm(scrip: clsScripDetail, side: SideText) {
    const { plan } = this
    if (this.stage !== 'form') return
    if (!passes(plan.objection(), toastservice.showAtBottom)) return
    // The form may have been open since yesterday. A changed plan keeps a start that has passed.
    if (!this.isChange) plan.dateChangedEQ(plan.SIPDate)
    const request = plan.requestFor(scrip, side)
    this.order = { scrip, request, lines: summaryLines(request, plan.SIPDate) }
    this.errorMessage = ''
    this.sipTermsSelected = false
    this.stage = 'confirming'
  }

  /** The confirmation also reports its closing when the result has taken its place. */
  closeConfirmationSheet() {
    if (this.stage === 'confirming') this.stage = 'form'
    this.closeTerms()
  }

  /** A trade message can open another screen at any time. Only a result that is no success stays on top of it. */
  onWillLeave() {
    this.chooser = ''
    this.closeConfirmationSheet()
    if (this.stage === 'result' && this.outcome?.state === 'accepted') this.stage = 'done'
  }

  async showTermsconditions() {
    if (this.terms !== 'closed') return
    this.terms = 'loading'
    const text = await fetchContentFile('v1/eqsiptermsandconditions.txt').catch((error: unknown) => {
      logError('SipEntry', 'showTermsconditions', error)
      return undefined
    })
    if (this.terms !== 'loading') return
    this.terms = text && this.stage === 'confirming' ? 'open' : 'closed'
    if (text) this.termsAndConditionEQSIPData = text
    else toastservice.showAtBottom('Unable to load the terms and conditions, please try again.')
  }

  acceptTerms(isAccepted = false) {
    this.sipTermsSelected = isAccepted
  }

  closeTerms() {
    this.terms = 'closed'
  }

  async placeOrderEQ() {
    const { order } = this
    if (!this.canPlace || !order || !checkMayTrade(order.scrip)) return
    this.stage = 'sending'
    const outcome = await outcomeOf(() => {
      const tick = this.host.quotes.tick(order.scrip.scripDet)
      const ltp = tick.hasQuote ? tick.LTP.replaceAll(',', '') : '0.00'
      return TransactionService.placeEQSIPOrder({ ...order.request, ltp })
    })
    if (outcome.state === 'refused') {
      this.errorMessage = outcome.reason || 'Unable to place order, please try again later.'
      this.stage = 'confirming'
    } else this.orderResultDetailsEQ(outcome)
    if (this.host.lifespan.phase === 'gone') this.tellElsewhere(outcome)
  }

  /** A tap on a notification replaces the screen even while it is sending. */
  private tellElsewhere({ state, cause }: Outcome<unknown>) {
    if (cause === 'session-expired') return
    const unknown = 'The outcome of your SIP is unknown. Check your SIP orders before you send it again.'
    toastservice.showWithButton(state === 'accepted' ? this.confirmTxt : this.errorMessage || unknown)
  }

  private orderResultDetailsEQ(outcome: Outcome<unknown>) {
    this.outcome = outcome
    this.stage = 'result'
    markFundsChanged()
    // An unknown outcome stays until the user has read it.
    if (outcome.state !== 'accepted') return
    this.host.lifespan.after(resultTime[this.isChange ? 'modified' : 'placed'], this.closeConfirmation)
  }

  /**
   * Closes the result and leaves the screen, so that a plan of unknown outcome is not simply sent again. A screen that
   * is covered leaves when the user returns to it.
   */
  closeConfirmation() {
    if (this.stage !== 'result') return
    this.stage = 'done'
    if (!this.host.lifespan.isAway) this.host.closePopUp()
  }

  gotoTransaction() {
    if (this.stage !== 'result') return
    this.stage = 'done'
    showSipOrders()
  }
}
