import { keepFresh } from '@/account/changes'
import { send } from '@/account/send'
import { LoaderServicesProvider, toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { shortPlainAmount, toPaise } from '@/market/figures/money'
import { RefusedRead, rowsFrom, TransactionService, type Outcome } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { ProductChoice } from '../form/product-choice'
import { goToFundsMain } from '../funds-home'
import { transferScreen } from '../funds.routes'
import { limitProblem } from './transfer-limits'

const transferFailed = 'Fund Transfer Failed'
/** The time that the back office gets to book a transfer before the balances are requested again. */
const bookingMilliseconds = 2000

export class FundstransferPage extends Screen {
  readonly product = new ProductChoice(transferScreen.take(), shortPlainAmount)
  readonly FTdisclaimer = settings.funds?.FTdisclaimer
  /** The products that money of the source may go to. */
  targetIds: Loaded<string[]> = loading()
  transferAmount = ''
  isSending = false
  /** Set once the transfer was accepted, or when its outcome is unknown. */
  outcome?: Outcome
  private targetId?: string
  private turn = 0
  private readonly refresh = keepFresh(this, () => ['balances'], this.follow)

  onCreate() {
    void AnalyticsService.setVisitedScreen('FUNDS TRANSFER', 'FUNDS_TRANSFER')
    return this.load()
  }

  onDidEnter() {
    return this.refresh()
  }

  /** The user stays until the response has said what became of the money. */
  onBack() {
    return this.isSending
  }

  async load() {
    await this.product.load()
    await this.getMappedProduct()
  }

  /** After a failed load the targets are missing too, so everything is loaded again. */
  private follow() {
    return this.product.products.state === 'failed' ? this.load() : this.product.follow()
  }

  async getMappedProduct() {
    const source = this.product.selected
    const turn = ++this.turn
    this.targetIds = loading()
    if (!source) return
    try {
      const rows = await rowsFrom(TransactionService.mappedProduct(source.sProductId))
      const ids = rows.map(({ nToProductId }) => nToProductId).filter(Boolean)
      if (rows.length && !ids.length) throw new Error('The gateway names no account for transfers.')
      if (turn === this.turn) this.targetIds = ready(ids)
    } catch (error) {
      if (turn !== this.turn) return
      if (error instanceof RefusedRead) toastservice.showAtBottom(transferFailed)
      this.targetIds = failed<string[]>('The accounts could not be loaded.')()
    }
  }

  get targets() {
    return (this.targetIds.data ?? []).flatMap((id) => this.product.find(id) ?? [])
  }

  get target() {
    return this.targets.find(({ sProductId }) => sProductId === this.targetId) ?? this.targets.at(0)
  }

  get canSubmit() {
    return (
      this.transferAmount !== '' &&
      Number(this.transferAmount) !== 0 &&
      !!this.product.selected?.sProductId &&
      this.targetIds.state !== 'loading'
    )
  }

  /** Another source starts over with its first target. */
  setFundSelection(productId: string) {
    this.product.select(productId)
    this.targetId = undefined
    return this.getMappedProduct()
  }

  selectProductForFundTransfer(productId: string | undefined) {
    this.targetId = productId
  }

  async requestForTransfer() {
    if (this.isSending || this.outcome) return
    this.isSending = true
    passes(undefined)
    try {
      passes(await this.transfer(), toastservice.showAtBottom)
    } finally {
      this.isSending = false
    }
  }

  /** Returns to the form, or after an unknown outcome to the balances, which tell what became of the transfer. */
  closeResult() {
    if (this.outcome?.state === 'accepted') this.outcome = undefined
    else goToFundsMain()
  }

  /** Returns why nothing was transferred. */
  private async transfer() {
    // Read once: the form can be edited while the day's total is being requested.
    const [amount, source, target] = [this.transferAmount, this.product.selected, this.target]
    const paise = toPaise(amount)
    const problem = await limitProblem(paise)
    if (problem) return problem
    if (paise <= 0) return 'Fund transfer amount cannot be 0. Please try again with a different value!'
    if (paise > toPaise(source?.balanceAmount))
      return 'Transfer amount should be less than the available amount'
    if (!source || !target) return 'To Transfer not available.'

    void LoaderServicesProvider.showLoader()
    try {
      const elsewhere = {
        accepted: 'Funds Transfer Request Submitted.',
        what: 'transfer',
        lookIn: 'your recent transactions',
      }
      const outcome = await send(
        { from: this, restsOn: { nothing: 'The gateway refuses more than there is.' }, elsewhere },
        () => TransactionService.transferFunds(source.sProductId, target.sProductId, amount),
      )
      if (outcome.state === 'refused') return this.lifespan.isAway ? undefined : transferFailed
      this.outcome = outcome
      if (outcome.state !== 'accepted') return undefined
      // The balance on show is that from before the transfer.
      this.product.products = loading()
      await new Promise((booked) => setTimeout(booked, bookingMilliseconds))
      await this.product.load()
      return undefined
    } finally {
      void LoaderServicesProvider.hideLoader()
    }
  }
}
