import { markRaw } from 'vue'
import { send } from '@/account/send'
import { LoaderServicesProvider, toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { oneAtATime } from '@/core/one-at-a-time'
import { Model, type Screen } from '@/core/screen'
import { RefusedRead, rowsFrom, TransactionService, type FundsReportRequest } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { toRow, type TransactionRow, type WholeTransaction } from './transaction'

/** A list of funds movements with its details sheet, from which a withdrawal can be cancelled. */
export class Transactions extends Model {
  fundsTransactions: Loaded<TransactionRow[]> = loading()
  selFundsItem?: TransactionRow
  showTransactionDetl = false
  private turn = 0
  private readonly once = oneAtATime()

  /** `reload` runs after a cancellation that went through, or may have. */
  constructor(
    private readonly owner: Pick<Screen, 'lifespan'>,
    private readonly request: () => FundsReportRequest,
    private readonly reload: () => unknown,
  ) {
    super()
  }

  async getTransactionReport() {
    const turn = ++this.turn
    this.fundsTransactions = loading(this.fundsTransactions)
    try {
      const rows = await rowsFrom(TransactionService.recentTransaction(this.request()))
      if (turn === this.turn) this.fundsTransactions = ready(markRaw(rows.map(toRow)))
    } catch (error) {
      if (turn !== this.turn) return
      if (error instanceof RefusedRead && error.message) toastservice.showAtBottom(error.message)
      this.fundsTransactions = failed('Transactions could not be loaded.', this.fundsTransactions)()
    }
  }

  showTransactionPopup(row: TransactionRow) {
    this.selFundsItem = row
    this.showTransactionDetl = true
  }

  cancelRequest(row: WholeTransaction) {
    this.showTransactionDetl = false
    return this.once(async () => {
      const question = 'Are you sure you want to cancel request?'
      const goesOn = await askToGoOn('Withdraw Cancel', question, ['Yes', 'No'])
      if (goesOn && !this.owner.lifespan.isAway) return this.cancel(row)
    })
  }

  private async cancel({ sProductId, nAmount, nTxnRefNo }: WholeTransaction) {
    // The overlay also holds the back key: a screen entered meanwhile would keep the old figures.
    void LoaderServicesProvider.showLoader()
    const { state, reason } = await send(
      { from: this.owner, restsOn: { nothing: 'It states its whole effect.' } },
      () =>
        TransactionService.cancelWithdraw({ productId: sProductId, amount: nAmount, TxnRefNo: nTxnRefNo }),
    )
    void LoaderServicesProvider.hideLoader()
    if (state === 'refused') return reason || 'The withdrawal could not be cancelled.'
    this.reload()
    if (state === 'unknown')
      return 'The outcome of the cancellation is unknown. Check the status of the withdrawal in your transactions.'
  }
}
