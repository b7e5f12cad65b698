import { keepFresh } from '@/account/changes'
import { isMultileg, isTillDate, Kind, scripKeyOf, type Order } from '@/account/order-rows'
import { send } from '@/account/send'
import { toastservice } from '@/core/dialogs'
import { objections } from '@/core/dialogs/objection'
import { askToGoOn } from '@/core/dialogs/question'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { quotesOf } from '@/feed'
import { gtdWarning } from '@/orderactions/public/gtd-warning'
import { TransactionService, type Outcome } from '@/services'
import { paged, type Page, type Paged } from '@/ui/components'
import { back } from '@/ui/stack'
import { narrowOrders, noChoices } from '../filter/narrow-orders'
import { withCartName } from '../list/cart-names'
import { readPages } from '../list/read-page'
import { cancelOrdersScreen, type CancelOrdersParam } from '../orderbook.routes'
import { isCancellable, type CancellableOrder } from './cancellable'

const unconfirmed = 'The outcome of the cancellation is unknown. Check your orders before you repeat it.'

/** Opened by its name, the screen reads the open normal orders itself. */
const nothingHanded = (): CancelOrdersParam => ({
  kind: Kind.normal,
  orders: [],
  choices: noChoices(),
  count: 0,
  pageNo: 0,
  hasMore: true,
})

const isGoodTillDate = (order: CancellableOrder) => order.kind === Kind.normal && isTillDate(order)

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
  readonly pages: Paged<CancellableOrder> = paged<CancellableOrder>({ id: ({ id }) => id, read: this.read })
  /** The last of the gateway's pages that has been read, and its count of open orders. */
  private pageNo = this.handed.pageNo
  private openCount = this.handed.count
  /** Counts the reloads, to tell late replies. */
  private pass = 0
  /** Orders go on filling while the user chooses. */
  private readonly refresh = keepFresh(
    this,
    () => ['orders', 'fills'],
    async () => {
      // "Done" reads the list itself. What changes meanwhile is read after it.
      await this.preparing
      await this.pages.refresh()
    },
  )
  /** "Select All" is in force: it includes the orders of pages that are still to come. */
  private isAllSelected = false
  private checkedIds = new Set<string>()
  /** "Done" waits for all pages. */
  private preparing?: Promise<void>
  showCancelOrdersPopup = false
  /** The orders that the confirmation lists. Exactly these are sent. */
  toCancel: readonly CancellableOrder[] = []
  isCancelOrderClick = false
  private isWarning = false
  private readonly passes = objections()
  /** Set when the request may or may not have been carried out. */
  unknownOutcome?: Outcome

  get isPreparing() {
    return !!this.preparing
  }

  get cancelOrderData() {
    return this.pages.rows
  }

  /** The gateway's count includes orders that can't be cancelled here, so it serves only until all rows are known. */
  get orderbookcount() {
    const { length } = this.cancelOrderData
    return this.pages.hasMore ? Math.max(this.openCount, length) : length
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
    this.observe(() => this.cancelOrderData, this.updateConfirmation)
    return this.pages.load()
  }

  /** The handed rows may have missed the latest event. */
  onDidEnter() {
    // Read above another screen. The rows are loaded again now.
    if (!this.showCancelOrdersPopup) this.unknownOutcome = undefined
    return this.refresh()
  }

  /** Another screen can open at any time, but the user must still learn the outcome of what was sent. */
  onWillLeave() {
    if (!this.isCancelOrderClick && !this.unknownOutcome) this.showCancelOrdersPopup = false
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
    await (this.preparing = this.readSelected())
    this.preparing = undefined
    if (this.lifespan.phase === 'gone') return
    const { hasMore, failed } = this.pages
    if (this.isAllSelected && (hasMore || (failed && this.pageNo > 1)))
      return toastservice.showAtBottom('Not all open orders could be loaded. Please try again.')
    this.toCancel = this.checkedOrders
    this.showCancelOrdersPopup = this.toCancel.length > 0
  }

  async cancelAllOrders() {
    if (this.isCancelOrderClick || this.isWarning || !this.showCancelOrdersPopup || this.unknownOutcome)
      return
    if (this.toCancel.some(isGoodTillDate) && !(await this.acceptsReturn())) return
    this.isCancelOrderClick = true
    this.passes(undefined)
    const orders = this.toCancel
    const outcome = await send(
      { from: this, restsOn: { nothing: 'It names the orders, and closes whatever of them is open.' } },
      () => sendCancellation(orders),
    )
    this.isCancelOrderClick = false
    if (outcome.state === 'refused') {
      this.showCancelOrdersPopup = false
      if (outcome.cause !== 'session-expired')
        this.passes(outcome.reason || 'Unable to cancel order. Kindly contact administrator.')
      return
    }
    if (outcome.state !== 'accepted') {
      this.unknownOutcome = outcome
      if (this.lifespan.phase === 'gone') toastservice.showWithButton(unconfirmed)
      return
    }
    toastservice.showAtBottom('Your order cancellation request has been submitted.')
    this.goBack()
  }

  /** Good-till-date orders are placed again on the next trading day, which the user must know. */
  private async acceptsReturn() {
    const { title, text } = gtdWarning('Cancelled only for the current day')
    this.isWarning = true
    const goesOn = await askToGoOn(title, text, ['Yes', 'No'])
    this.isWarning = false
    // Another screen can have opened, and the question was answered there.
    if (goesOn && !this.showCancelOrdersPopup)
      toastservice.showWithButton('Unable to cancel order. Please try again.')
    return goesOn && this.showCancelOrdersPopup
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

  /** The confirmation loses the orders that are no longer open, and never gains one. */
  private updateConfirmation() {
    if (this.isCancelOrderClick || this.unknownOutcome) return
    const listed = new Set(this.toCancel.map(({ id }) => id))
    this.toCancel = this.cancelOrderData.filter(({ id }) => listed.has(id))
    if (!this.toCancel.length) this.showCancelOrdersPopup = false
  }

  /**
   * When an order fills, those behind it move up: the first of the next page is then on one that was read already. So
   * once all pages are known, they are read again at once.
   */
  private async readSelected() {
    await this.loadSelectedPages()
    if (!this.isAllSelected || this.pages.hasMore || this.pageNo < 2) return
    await this.pages.refresh()
    await this.loadSelectedPages()
  }

  private async loadSelectedPages() {
    while (this.isAllSelected && this.pages.hasMore && this.lifespan.phase !== 'gone') {
      await this.pages.more()
      if (this.pages.failed) return
    }
  }

  /**
   * The handed orders are the first page. A reload replaces them with all pages read so far, and one more if a row is
   * missing: new orders may have pushed it there. Everything passes the filter that the handed orders have passed.
   */
  private async read(page: number): Promise<Page<CancellableOrder>> {
    const { kind, orders, choices, hasMore } = this.handed
    if (!this.pages.isLoaded) return { rows: orders, isLast: !hasMore }
    if (page === 1) this.pass++
    const { pass } = this
    const rows: Order[] = []
    let pageNo = page === 1 ? 0 : this.pageNo
    const lacksRow = () => this.cancelOrderData.some(({ id }) => !rows.some((row) => row.id === id))
    // With "all", the page that new orders may have begun comes with the others: a fill in between would hide an order.
    const last = this.isAllSelected ? this.pageNo + 1 : this.pageNo
    let reply
    do {
      reply = await readPages({ kind, mode: 'open' }, pageNo, last)
      // The list drops this reply. Were its page counted, the next one would be skipped.
      if (pass !== this.pass) return { rows: [], isLast: true }
      pageNo = reply.pageNo
      rows.push(...reply.rows.map(withCartName))
    } while (!reply.isLast && (pageNo < this.pageNo || (pageNo === this.pageNo && lacksRow())))
    this.pageNo = pageNo
    this.openCount = Number(reply.counts?.open_records) || 0
    return { rows: narrowOrders(rows, choices).filter(isCancellable), isLast: reply.isLast }
  }
}
