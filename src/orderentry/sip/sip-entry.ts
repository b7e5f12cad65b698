import { sameDay } from '@/account/facts/same-day'
import { sipPlan, type SipPlanFact } from '@/account/facts/sip-plan'
import { send, type Fact } from '@/account/send'
import type { SideText } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Model, type Screen } from '@/core/screen'
import { refusedText } from '@/exchange/orders/wording'
import type { quotesOf } from '@/feed'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { TransactionService, type EQSIPOrderRow, type Outcome } from '@/services'
import { fetchContentFile } from '@/shell/public/broker/content-file'
import { checkMayTrade } from '../public/open-order'
import { SipPlan } from './plan'
import { resultSentence, summaryLines, type SipRequest } from './wording'

/** The screen on which a plan is entered. */
interface SipHost {
  readonly lifespan: Screen['lifespan']
  readonly quotes: ReturnType<typeof quotesOf>
  closePopUp(): void
  /** The plan that is being changed has become another one. */
  takeOver?(plan: EQSIPOrderRow): void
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
  /** Of a plan that is being changed. */
  private stored?: SipPlanFact = undefined
  /** The day on which the plan was confirmed, which its start and its next instalment depend on. */
  private day: Fact = sameDay()
  terms: 'closed' | 'loading' | 'open' = 'closed'
  termsAndConditionEQSIPData = ''

  constructor(
    readonly host: SipHost,
    stored?: EQSIPOrderRow,
  ) {
    super()
    this.plan = new SipPlan(stored?.sip_id)
    this.stored = stored && sipPlan(stored)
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
    this.day = sameDay()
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
    const grounds = {
      from: this.host,
      restsOn: [this.day, ...(this.stored ? [this.stored] : [])] as const,
      elsewhere: { accepted: this.confirmTxt, what: 'SIP', lookIn: 'your SIP orders' },
    }
    const outcome = await send(grounds, () => {
      const tick = this.host.quotes.tick(order.scrip.scripDet)
      const ltp = tick.hasQuote ? tick.LTP.replaceAll(',', '') : '0.00'
      return TransactionService.placeEQSIPOrder({ ...order.request, ltp })
    })
    // The client has gone on to another screen, and has been told there.
    if (this.host.lifespan.isAway) this.stage = outcome.state === 'refused' ? 'form' : 'done'
    else if (outcome.cause === 'changed') this.takeOver(outcome.reason)
    else if (outcome.state === 'refused') {
      this.errorMessage = outcome.reason || refusedText
      this.stage = 'confirming'
    } else this.orderResultDetailsEQ(outcome)
  }

  /** Nothing was sent. The form shows the plan and the dates as they are now, and the client confirms again. */
  private takeOver(change: string) {
    this.stage = 'form'
    passes(change)
    const plan = this.stored?.changed
    if (!plan) return
    this.stored = sipPlan(plan)
    this.host.takeOver?.(plan)
  }

  private orderResultDetailsEQ(outcome: Outcome<unknown>) {
    this.outcome = outcome
    this.stage = 'result'
    // An unknown outcome stays until the user has read it.
    if (outcome.state !== 'accepted') return
    this.host.lifespan.afterReading(resultTime[this.isChange ? 'modified' : 'placed'], this.closeConfirmation)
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
