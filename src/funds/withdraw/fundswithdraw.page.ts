import { keepFresh } from '@/account/changes'
import { send } from '@/account/send'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { knows } from '@/core/kinds'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { aboveLimitText, isAboveLimit, shortPlainAmount, toPaise } from '@/market/figures/money'
import { TransactionService, type Outcome } from '@/services'
import { AccountChoice } from '../form/account-choice'
import { downtimeNotice, stillOn } from '../form/downtime'
import { ProductChoice } from '../form/product-choice'
import { withdrawScreen } from '../funds.routes'

export class FundswithdrawPage extends Screen {
  readonly product = new ProductChoice(withdrawScreen.take(), shortPlainAmount)
  readonly account = new AccountChoice(this.product, ({ bWithdrawAllowed }) => bWithdrawAllowed)
  readonly FWdisclaimer = settings.funds?.FWdisclaimer
  readonly fundsWithdrawalSuccess = settings.withdrawalDone
  addAmount = ''
  pgDowntimeMsg?: string
  isSending = false
  /** Set once the request was accepted, or when its outcome is unknown. */
  outcome?: Outcome
  private readonly refresh = keepFresh(this, () => ['balances'], this.product.follow)

  onCreate() {
    void AnalyticsService.setVisitedScreen('FUNDS WITHDRAWAL', 'FUNDS_WITHDRAW')
    void downtimeNotice('FW').then((notice) => (this.pgDowntimeMsg = notice))
    return Promise.all([this.product.load(), this.account.fillBankAccList()])
  }

  onDidEnter() {
    return this.refresh()
  }

  /** The user stays until the response has said what became of the money. */
  onBack() {
    return this.isSending
  }

  get paise() {
    return toPaise(this.addAmount)
  }

  /** In paise: what can still be withdrawn after this request. NaN when the balance is unknown. */
  get pendingAmt() {
    const free = toPaise(this.product.selected?.balanceAmount) - toPaise(settings.withdrawalReserve)
    return free - this.paise
  }

  get canSubmit() {
    const { selected: product } = this.product
    const { selected: bank, accounts } = this.account
    // The request names the product and the account.
    const isNamed = !!product && knows(product, 'sProductId', 'sProductName')
    const hasAccount = bank ? knows(bank, 'sBankId', 'sAccountNo') : settings.withdrawalKey !== '1'
    return this.paise > 0 && isNamed && hasAccount && accounts.state !== 'loading' && !this.pgDowntimeMsg
  }

  /** Another product starts over with its default account. */
  setFundSelection(productId: string) {
    this.product.select(productId)
    this.account.onBankAccChanges()
  }

  async requestForWithdrawal() {
    if (this.isSending || this.outcome) return
    if (!this.checkAmount() || !this.canSubmit) return
    const { sProductId, sProductName } = this.product.selected!
    const bank = this.account.selected
    // The form can be edited while its facts are read.
    const amount = this.addAmount
    this.isSending = true
    const elsewhere = {
      accepted: this.fundsWithdrawalSuccess,
      what: 'withdrawal',
      lookIn: 'your recent transactions',
    }
    const outcome = await send({ from: this, restsOn: [stillOn('FW')], elsewhere }, () =>
      TransactionService.withdrawFunds({
        amount,
        productId: sProductId,
        bankId: bank?.sBankId ?? '',
        accNo: bank?.sAccountNo ?? '',
        productName: sProductName,
        appWithdrawKey: settings.withdrawalKey,
        sRef: bank?.sRef ?? '',
      }),
    )
    this.isSending = false
    if (outcome.state !== 'refused') this.outcome = outcome
    // The end of the session has been told already.
    else if (!this.lifespan.isAway && outcome.cause !== 'session-expired') this.showRefusal(outcome)
  }

  /** Returns true for an amount that may be sent; otherwise tells the user why not. */
  private checkAmount() {
    const { withdraw, withdraw_min } = g.User.maxFundAmount ?? {}
    const { showAtMiddle, showAtBottom } = toastservice
    if (this.paise <= 0) return passes('Please enter amount.', showAtMiddle)
    if (this.pendingAmt < 0)
      return passes('Withdrawal request is greater than the available funds.', showAtMiddle)
    if (isAboveLimit(this.paise, withdraw)) return passes(aboveLimitText(withdraw), showAtBottom)
    const isTooLittle = withdraw_min && this.paise < toPaise(withdraw_min)
    const text = `Minimum amount allowed for fund withdrawal is ${withdraw_min ?? ''}. Please try again.`
    return passes(isTooLittle ? text : undefined, showAtBottom)
  }

  private showRefusal({ reason, reply, cause }: Outcome) {
    if (reason && (reply || cause === 'changed' || /FAILED/i.test(reason))) passes(reason)
    else passes('Oops!! Please try again...', toastservice.showAtMiddle)
  }
}
