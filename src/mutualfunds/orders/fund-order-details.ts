import { reportSent } from '@/account/changes'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { oneAtATime } from '@/core/one-at-a-time'
import { Model, type Screen } from '@/core/screen'
import { noFigure } from '@/market/figures/figure-texts'
import { ConfirmedActions } from '@/orderactions/public/confirmed-actions'
import { TransactionService, type FundInstalment } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { openPaymentPage } from '../public/pay-order'
import { changeOrder, type SchemeOrder } from '../public/scheme-order'
import { cancellationOf, isPlan, type FundOrder } from './fund-order-rows'

const pageSize = 10
/** A gateway that ignores the page number would be asked for ever. */
const mostPages = 100

/** All instalments of a plan. */
async function instalmentsOf({ sip_registration_number }: FundOrder) {
  const SIPRegNo = String(sip_registration_number).trim() || '0'
  const found: FundInstalment[] = []
  for (let pageNo = 1; pageNo <= mostPages; pageNo++) {
    const filter = { SIPRegNo, pageNo, noOfRecordPerPage: pageSize }
    const { status, data } = await TransactionService.getSystematicOrderDetail(filter)
    if (status !== 'success') throw new Error('The gateway refused the instalments.')
    const rows = data?.SIPChildOrders ?? []
    found.push(...rows)
    if (rows.length < pageSize) break
  }
  return found
}

/** Unknown when one of its parts is. */
function sumText(rows: readonly FundInstalment[], field: 'units' | 'installment_amount', decimals: number) {
  const sum = rows.reduce((sum, row) => sum + (row[field] ?? NaN), 0)
  return Number.isNaN(sum) ? noFigure : sum.toFixed(decimals)
}

interface Host extends Pick<Screen, 'lifespan'> {
  /** Reads the list again; undefined when that fails. */
  read(): Promise<readonly FundOrder[] | undefined>
}

/** The sheet of one fund order or plan, and what can be done with it. */
export class FundOrderDetails extends Model {
  /** It outlasts its sheet, which would otherwise be empty while it slides out. */
  selectedMFOrder?: FundOrder = undefined
  showPopup = false
  /** "Pay Now" looks whether the order still awaits its payment. Whatever else the client chooses meanwhile ends it. */
  isChecking = false
  /** The instalments of a plan. */
  selectedMFOrderHistory: Loaded<FundInstalment[]> = loading()
  showMore = false
  /** What the order entry is opened with, to change the order. */
  scripdata?: SchemeOrder = undefined
  readonly dialogs: ConfirmedActions<FundOrder>
  private readonly once = oneAtATime((reason) => toastservice.showWithButton(reason))

  constructor(private readonly host: Host) {
    super()
    this.dialogs = new ConfirmedActions<FundOrder>({
      lifespan: host.lifespan,
      closeDetails: () => this.closeMFDetailPopUp(),
      reload: () => this.reload(),
    })
  }

  async viewMFOrderDetails(order: FundOrder) {
    this.selectedMFOrder = order
    this.showMore = this.isChecking = false
    this.showPopup = true
    if (isPlan(order)) await this.loadHistory()
  }

  async loadHistory() {
    const order = this.selectedMFOrder
    if (!order) return
    this.selectedMFOrderHistory = loading()
    const history = await instalmentsOf(order).then(
      ready,
      failed<FundInstalment[]>('The instalments could not be loaded.'),
    )
    if (this.selectedMFOrder?.id === order.id) this.selectedMFOrderHistory = history
  }

  /** Units with four decimals, the amount with two. */
  get totals() {
    const rows = this.selectedMFOrderHistory.data ?? []
    const done = rows.filter(
      ({ order_status_text }) => order_status_text.toUpperCase() === c.C_S_MF_ORDER_STATUS_COMPLETED,
    )
    const areStatesKnown = rows.every(({ order_status_text }) => order_status_text)
    return {
      totalUnits: sumText(rows, 'units', 4),
      totalAmount: sumText(rows, 'installment_amount', 2),
      totalredeemedUnits: areStatesKnown ? sumText(done, 'units', 4) : noFigure,
    }
  }

  isMissingIn(rows: readonly FundOrder[]) {
    return this.showPopup && !rows.some(({ id }) => id === this.selectedMFOrder?.id)
  }

  async reload() {
    const rows = await this.host.read()
    if (rows) this.follow(rows)
  }

  /** An order that lapsed overnight must not be paid any more. */
  private follow(rows: readonly FundOrder[]) {
    const now = rows.find(({ id }) => id === this.selectedMFOrder?.id)
    if (now) this.selectedMFOrder = now
    else this.closeMFDetailPopUp()
  }

  closeMFDetailPopUp() {
    this.showPopup = false
  }

  /** Purchases and redemptions only. */
  modifyMFOrder() {
    this.isChecking = false
    return this.once(async () => {
      const order = this.selectedMFOrder
      if (!order?.modifyCancelbutton.isModifyAllow) return
      const isPurchase = order.transaction_type.toUpperCase() === c.C_S_MF_TRANSACTION_TYPE_PURCHASE
      const found = await changeOrder(order, isPurchase ? 'lumpsum' : 'redeem')
      if (!this.showPopup || this.isChecking || this.selectedMFOrder?.id !== order.id) return
      if (!found) return 'Scheme data not available for selected scheme'
      this.showPopup = false
      this.scripdata = found
    })
  }

  /** The order may have been changed. */
  closeMFOrderEntry() {
    this.scripdata = undefined
    void this.reload()
  }

  showConfirmCancelMFOrder() {
    const order = this.selectedMFOrder
    if (!order?.modifyCancelbutton.isCancelAllow) return
    this.isChecking = false
    const { transaction_type: type, scheme_name } = order
    this.dialogs.ask({
      title: 'Cancel Order',
      text: isPlan(order)
        ? `Pausing of ${type} shall result in Stopping of ${type} permanently. Are you sure you want to Stop selected ${type}`
        : 'Are you sure you want to cancel the following order?',
      subject: order,
      button: 'Cancel Order',
      send: () => TransactionService.cancelMFOrder(cancellationOf(order), type),
      restsOn: { nothing: 'A cancellation states its whole effect.' },
      message: `Your Order for ${scheme_name} has been cancelled!`,
      isShowOrderStatusButton: true,
      statusButtonText: 'View Order Status',
      failure: 'Unable to cancel order.',
    })
  }

  /** The order may be paid when the user comes back, so the sheet closes and the list is loaded again. */
  async payNow() {
    if (!this.selectedMFOrder?.pg_exchange_url || !this.showPopup || this.isChecking) return
    this.isChecking = true
    // No event tells that an order was rejected, cancelled or paid elsewhere.
    const rows = await this.host.read()
    const isWanted = this.isChecking && this.showPopup
    this.isChecking = false
    if (rows) this.follow(rows)
    if (!isWanted) return
    if (!rows)
      return toastservice.showWithButton('Unable to check the state of your order, please try again.')
    const now = rows.find(({ id }) => id === this.selectedMFOrder?.id)
    if (!now?.PayBtn)
      return toastservice.showWithButton(
        'This order no longer awaits its payment. Please check your mutual fund orders.',
      )
    this.showPopup = false
    openPaymentPage(now.pg_exchange_url, () => {
      // The reply of a moment ago would still say that the order awaits its payment.
      reportSent()
      return this.reload()
    })
  }

  /** When the screen is left. */
  end() {
    this.showPopup = false
    this.dialogs.end()
  }
}
