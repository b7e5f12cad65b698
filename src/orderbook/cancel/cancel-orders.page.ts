import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf } from '@/feed'
import { outcomeOf, TransactionService, type Outcome } from '@/services'
import { paged, type Page } from '@/ui/components'
import { back } from '@/ui/stack'
import { narrowOrders, noChoices } from '../filter/narrow-orders'
import { withCartName } from '../list/cart-names'
import { readPage } from '../list/read-page'
import { cancelOrdersScreen, type CancelOrdersParam } from '../orderbook.routes'
import { isMultileg, Kind, scripKeyOf } from '../public/order-rows'
import { isCancellable, type CancellableOrder } from './cancellable'

/** Opened by its name, the screen reads the open normal orders itself. */
const nothingHanded = (): CancelOrdersParam => ({
  kind: Kind.normal,
  orders: [],
  choices: noChoices(),
  count: 0,
  pageNo: 0,
  hasMore: true,
})

/** Always names the orders (flag 1). The gateway's "all open orders" would also take stop-loss legs and hidden rows. */
function sendCancellation(orders: readonly CancellableOrder[]) {
  const multileg = orders.filter(isMultileg)
  if (!multileg.length)
    return TransactionService.cancelOrders(
      orders.map(({ exchange, id }) => ({ exchange, order_id: id })),
      1,
    )
  return TransactionService.cancelAllMultilegOrders(
    multileg.map(({ gateway_order_no, ordertime }) => ({ gateway_order_no, ordertime })),
    1,
    multileg[0]!.kind === Kind.spread ? 'spread' : 'multileg',
  )
}

export class CancelOrdersPage extends Screen {
  private readonly handed = cancelOrdersScreen.take() ?? nothingHanded()
  readonly quotes = quotesOf(this)
  readonly pages = paged<CancellableOrder>({ id: ({ id }) => id, read: this.read })
  /** "Select All" is in force: it includes the orders of pages that are still to come. */
  private isAllSelected = false
  private checkedIds = new Set<string>()
  /** "Done" waits for the remaining pages. */
  isPreparing = false
  showCancelOrdersPopup = false
  /** The orders that the confirmation lists. Exactly these are sent. */
  toCancel: readonly CancellableOrder[] = []
  isCancelOrderClick = false
  /** Set when the request may or may not have been carried out. */
  unknownOutcome?: Outcome

  get cancelOrderData() {
    return this.pages.rows
  }

  /** The gateway's count includes orders that can't be cancelled here, so it serves only until all rows are known. */
  get orderbookcount() {
    const { length } = this.cancelOrderData
    return this.pages.hasMore ? Math.max(this.handed.count, length) : length
  }

  get checkedOrders() {
    return this.cancelOrderData.filter(this.isChecked)
  }

  get cancelOrderCheckCount() {
    return this.isAllSelected ? this.orderbookcount : this.checkedOrders.length
  }

  get selectAll() {
    return this.checkedOrders.length > 0 && this.checkedOrders.length === this.cancelOrderData.length
  }

  get isIndeterminate() {
    return this.checkedOrders.length > 0 && !this.selectAll
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('CANCEL ORDERS', 'CANCEL_ORDERS')
    this.observe(
      () => this.cancelOrderData.filter(({ kind }) => kind === Kind.normal),
      (orders) =>
        this.quotes.want(
          'touchline',
          orders.map((order) => scripKeyOf(order)),
        ),
    )
    return this.pages.load()
  }

  onWillLeave() {
    this.showCancelOrdersPopup = false
  }

  isChecked({ id }: CancellableOrder) {
    return this.isAllSelected || this.checkedIds.has(id)
  }

  checkUncheckOrder(order: CancellableOrder) {
    const ids = new Set(this.checkedOrders.map(({ id }) => id))
    if (!ids.delete(order.id)) ids.add(order.id)
    this.checkedIds = ids
    this.isAllSelected = false
  }

  async selectAllOrders(isOn: boolean | undefined) {
    this.isAllSelected = isOn === true
    this.checkedIds = new Set()
    await this.loadSelectedPages()
  }

  /** Opens the confirmation. It is not opened on a part of "all": the list then says that a page is missing. */
  async confirm() {
    if (this.isPreparing) return
    this.isPreparing = true
    await this.loadSelectedPages()
    this.isPreparing = false
    if (this.lifespan.phase === 'gone') return
    if (this.isAllSelected && this.pages.hasMore)
      return toastservice.showAtBottom('Not all open orders could be loaded. Please try again.')
    this.toCancel = this.checkedOrders
    this.showCancelOrdersPopup = this.toCancel.length > 0
  }

  async cancelAllOrders() {
    if (this.isCancelOrderClick || !this.showCancelOrdersPopup || this.unknownOutcome) return
    this.isCancelOrderClick = true
    const { User } = g
    const outcome = await outcomeOf(() => sendCancellation(this.toCancel))
    this.isCancelOrderClick = false
    if (outcome.state === 'refused') {
      this.showCancelOrdersPopup = false
      if (outcome.cause !== 'session-expired')
        toastservice.showWithButton(outcome.reason || 'Unable to cancel order. Kindly contact administrator.')
      return
    }
    User.totalBuyingPower = undefined
    User.fundsDetails = {}
    if (outcome.state !== 'accepted') return void (this.unknownOutcome = outcome)
    toastservice.showAtBottom('Your order cancellation request has been submitted.')
    this.goBack()
  }

  /** After an unknown outcome the rows here can't be trusted, so closing leads back to the list, which reloads. */
  closeCancelOrderPopup() {
    if (this.isCancelOrderClick || !this.showCancelOrdersPopup) return
    if (this.unknownOutcome) this.goBack()
    this.showCancelOrdersPopup = false
  }

  private goBack() {
    this.showCancelOrdersPopup = false
    if (this.lifespan.phase === 'shown') back()
  }

  private async loadSelectedPages() {
    while (this.isAllSelected && this.pages.hasMore && this.lifespan.phase !== 'gone') {
      await this.pages.more()
      if (this.pages.failed) return
    }
  }

  /** The handed orders are the first page. Further ones pass the same filter that they have passed. */
  private async read(page: number): Promise<Page<CancellableOrder>> {
    const { kind, orders, choices, pageNo, hasMore } = this.handed
    if (page === 1) return { rows: orders, isLast: !hasMore }
    const { rows, isLast } = await readPage({ kind, mode: 'open' }, pageNo + page - 1)
    return { rows: narrowOrders(rows.map(withCartName), choices).filter(isCancellable), isLast }
  }
}
