import { markRaw } from 'vue'
import { reportSent } from '@/account/changes'
import { send } from '@/account/send'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { askToGoOn } from '@/core/dialogs/question'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { aboveLimitText, fromPaise, isAboveLimit, shortAmount, toPaise } from '@/market/figures/money'
import { lifecycle } from '@/platform/lifecycle'
import { TransactionService, type PaymentRequest } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { go } from '@/ui/stack'
import { downtimeNotice, stillOn } from '../form/downtime'
import { ProductChoice } from '../form/product-choice'
import { recall, remember } from '../form/remembered'
import { UpiId } from '../form/upi-id'
import { goToFundsMain } from '../funds-home'
import { addFundsScreen } from '../funds.routes'
import { bankProfile } from './bank-profile'
import { forgetPayment, hasLostCheckout, navigateToNEFTUrl, pay, type PaymentEnd } from './pay'
import { noAccount, RouteChoice } from './route-choice'
import { getAllBankList, getUPIDetails, upiGatewaysOf } from './routes'

const typedAmount = (paise: number) => (paise > 0 ? String(paise / 100) : '')

export class FundsaddPage extends Screen {
  private readonly handed = addFundsScreen.take()
  readonly product = new ProductChoice(typeof this.handed === 'object' ? this.handed : undefined, shortAmount)
  readonly way = new RouteChoice(this.product)
  readonly upi = new UpiId()
  readonly FAdisclaimer = settings.funds?.FAdisclaimer
  private readonly limits = g.User.maxFundAmount ?? {}
  readonly maxlength = Math.max(
    8,
    ...[this.limits.add, this.limits.add_NB].map((limit) => String(limit ?? '').length),
  )

  /** "-" while NEFT is chosen. */
  addAmount = typeof this.handed === 'string' ? typedAmount(toPaise(this.handed)) : ''
  /** In rupees; 0 when there is none. */
  lastTransactionAmt = 0
  pgDowntimeMsg?: string
  listOfBanks: Loaded<string[]> = loading()
  availableBanks = false
  /** From the request that starts a payment until its page or checkout has closed. */
  isPaying = false
  /** What the provider has reported; the summary then replaces the form. */
  trnResult = ''
  /** The notice after the return from a UPI app. */
  upiHdfcResult = false
  private url_invoked = false
  private hasPickedMode = false
  private readonly closing = markRaw(new AbortController())

  onCreate() {
    void AnalyticsService.setVisitedScreen('ADD FUNDS', 'FUNDS_ADD')
    this.lifespan.begin(() => lifecycle.onResume(this.onResume))
    this.observe(() => this.upiHdfcResult, this.onNotice)
    void downtimeNotice('FA').then((notice) => (this.pgDowntimeMsg = notice))
    void hasLostCheckout().then((isLost) => (isLost ? this.showClosedEarly() : undefined))
    return Promise.all([this.load(), this.upi.load(), this.recallLastAmount()])
  }

  onDestroy() {
    this.closing.abort()
  }

  async load() {
    // Without the UPI gateways only that mode is missing.
    const upiGateways = getUPIDetails().catch(() => undefined)
    await this.product.load()
    const routes = this.setMode(this.way.mode)
    await upiGateways
    const mode = this.offered(settings.defaultPaymentMode || this.way.mode)
    // Setting the same mode again would take back a route that has been picked meanwhile.
    const isSettled = this.hasPickedMode || this.isPaying || mode === this.way.mode
    await (isSettled ? routes : this.setMode(mode))
  }

  private async recallLastAmount() {
    this.lastTransactionAmt = toPaise(await recall('LAST_FUNDS_ADD')) / 100
  }

  async displayAvailableBanks() {
    this.availableBanks = true
    this.listOfBanks = loading(this.listOfBanks)
    this.listOfBanks = await getAllBankList().then(ready, failed<string[]>('The banks could not be loaded.'))
  }

  // Product and mode

  get showUPICard() {
    return upiGatewaysOf(this.product.selected?.sProductId).length > 0
  }

  get modes() {
    return [
      ...(this.showUPICard ? [{ value: 'UP', text: 'UPI Apps' }] : []),
      { value: 'NB', text: 'Net Banking' },
      ...(settings.neft?.active ? [{ value: 'NEFT', text: 'NEFT' }] : []),
    ]
  }

  get isNeft() {
    return this.way.mode === 'NEFT'
  }

  setFundSelection(productId: string) {
    this.product.select(productId)
    return this.setMode((this.showUPICard && settings.defaultPaymentMode) || this.way.mode)
  }

  selectMode(mode = 'NB') {
    this.hasPickedMode = true
    return this.setMode(mode)
  }

  /** UPI and NEFT fall back to net banking where they are not offered. */
  private offered(mode: string) {
    const isMissing = ['UP', 'NEFT'].includes(mode) && !this.modes.some(({ value }) => value === mode)
    return isMissing ? 'NB' : mode
  }

  private setMode(wanted: string) {
    const mode = this.offered(wanted)
    if (mode === 'NEFT') this.addAmount = '-'
    // Not "0", which looks like the placeholder: with the caret before it, a typed 5000 would become 50000.
    else if (this.addAmount === '-') this.addAmount = ''
    return this.way.setMode(mode)
  }

  // Paying

  private get paise() {
    return toPaise(this.addAmount)
  }

  get canSubmit() {
    const isReady = this.isNeft || (this.paise > 0 && this.way.isLoaded)
    return isReady && !!this.product.selected?.sProductId && !this.pgDowntimeMsg
  }

  /** Why the payment can't be started, or undefined. */
  private get problem() {
    const { mode, route, payer } = this.way
    const limit = mode === 'NB' ? this.limits.add_NB : this.limits.add
    if (mode === 'UP' && this.paise < toPaise(settings.lowestUpiAmount))
      return `Minimum amount allowed for UPI is ${settings.lowestUpiAmount}. Please try again.`
    if (isAboveLimit(this.paise, limit)) return aboveLimitText(limit)
    if (!route) return 'No payment gateway is available for this choice.'
    if (this.way.usesAccount && bankProfile(route, mode).AccountNoSecVisible && !payer.accNo) return noAccount
    return undefined
  }

  async addFunds() {
    if (!this.canSubmit || this.isPaying) return
    const { isNeft, problem } = this
    if (!passes(isNeft ? undefined : problem, toastservice.showAtBottom)) return
    if (isNeft) navigateToNEFTUrl()
    else if (this.way.mode === 'UP') this.upi.showUPIIdPopUp = true
    else await this.startPayment('')
  }

  async onProceed() {
    if (this.isPaying) return
    const upiId = await this.upi.check()
    if (upiId && this.canSubmit && !this.problem) await this.startPayment(upiId)
  }

  private async startPayment(upiId: string) {
    const { paise, way } = this
    const request: PaymentRequest = {
      amount: fromPaise(paise),
      productId: this.product.selected!.sProductId,
      ...way.payer,
      mode: way.mode,
      route: way.route!.id,
      upiId,
    }
    this.isPaying = true
    try {
      const { state, reason, cause, reply } = await send({ from: this, restsOn: [stillOn('FA')] }, () =>
        TransactionService.addFunds(request),
      )
      const { signal } = this.closing
      // The end of the session has been told already.
      if (signal.aborted || cause === 'session-expired') return
      // This request moves no money, so another attempt is safe even when no response came.
      if (state !== 'accepted' || !reply?.data)
        return this.refuse(reason || 'The payment could not be started. Please try again.')
      const end = await pay(reply.data, paise, signal)
      // Another screen may have loaded the balances while the user was paying.
      reportSent()
      if (this.lifespan.isAway) this.tellElsewhere(end)
      if (!signal.aborted) await this.showEnd(end, request)
    } finally {
      this.isPaying = false
    }
  }

  private refuse(reason: string) {
    passes(reason, toastservice.showAtBottom)
  }

  /** A tap on a notification can cover or destroy the screen that would show the summary. */
  private tellElsewhere({ kind }: PaymentEnd) {
    if (kind === 'reported' || (kind === 'closed' && this.closing.signal.aborted))
      toastservice.showWithButton('Your payment has ended. Check its outcome in your recent transactions.')
  }

  private async showEnd(end: PaymentEnd, { amount, upiId }: PaymentRequest) {
    if (end.kind === 'cancelled') return
    if (end.kind === 'unopened') return this.refuse(end.reason)
    this.upi.showUPIIdPopUp = false
    if (end.kind === 'handed over') this.url_invoked = true
    else if (end.kind === 'closed') void this.showClosedEarly()
    else {
      this.trnResult = end.text
      if (this.hasFailed) return
      this.lastTransactionAmt = Number(amount)
      await Promise.all([remember('LAST_FUNDS_ADD', amount), upiId && remember('UPIID', upiId)])
    }
  }

  get hasFailed() {
    return /FAILED/i.test(this.trnResult)
  }

  private async showClosedEarly() {
    void this.product.load()
    const text =
      'The payment page was closed before it reported an outcome. Check your recent transactions before you pay again.'
    const leaves = await askToGoOn('Transaction Status', text, ['Funds View', 'OK'])
    if (leaves && !this.lifespan.isAway) goToFundsMain()
  }

  private onResume() {
    if (!this.url_invoked) return
    this.url_invoked = false
    this.upiHdfcResult = true
    this.addAmount = ''
    reportSent()
    void this.product.load()
  }

  /** The end of the session and another screen close the notice too. It may be unread then, and the next visit warns. */
  private onNotice(isOpen: boolean) {
    if (!isOpen && g.User.sessionId && !this.lifespan.isAway) void forgetPayment()
  }

  recentTransaction() {
    this.upiHdfcResult = false
    go('fundstransaction')
  }

  /** Returns to the form. The amount stays only after a failed payment. */
  closeResult() {
    if (!this.hasFailed) this.addAmount = ''
    this.trnResult = ''
    return this.product.load()
  }
}
