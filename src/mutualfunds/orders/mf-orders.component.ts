import { keepFresh } from '@/account/changes'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { OrderMode } from '@/orderbook/orderbook.routes'
import { replyText, TransactionService } from '@/services'
import { paged } from '@/ui/components'
import { FundOrderDetails } from './fund-order-details'
import { dateWindow, FundOrderFilter, narrowFundOrders } from './fund-order-filter'
import { prepareOrder, type FundOrder } from './fund-order-rows'

export interface MfOrdersProps {
  /** Orders that are placed once, or SIP, SWP and STP. */
  scrip: 'orders' | 'systematicorders'
  mode: OrderMode
}

const statusCodes = { open: 1, completed: 2, all: -1 } as const

/** The mutual fund orders of the orders screen. */
export class MfOrdersComponent extends Widget<MfOrdersProps> {
  showSearch = false
  readonly filter: FundOrderFilter = new FundOrderFilter({
    loaded: () => this.orders.rows,
    isEmpty: () => this.orders.isLoaded && !this.orders.rows.length,
    reload: () => this.orders.reset(),
  })
  readonly orders = paged<FundOrder>({
    id: ({ id }) => id,
    read: (page) => this.getMFOrderBookData(page),
    show: (rows) => narrowFundOrders(rows, this.filter.applied),
  })
  readonly details: FundOrderDetails = new FundOrderDetails({
    lifespan: this.lifespan,
    read: () => this.read(),
  })
  private readonly refresh = keepFresh(this, () => ['funds'], this.details.reload)

  onCreate() {
    this.observe(() => `${this.props.scrip} ${this.props.mode}`, this.mfsegmentChanged)
  }

  /** Orders may have changed while another screen was open. */
  onWillEnter() {
    return this.refresh()
  }

  onWillLeave() {
    this.details.end()
    this.showSearch = this.filter.showFilterPopup = this.filter.showCustomDate = false
  }

  mfsegmentChanged() {
    this.details.end()
    this.filter.forget()
    return this.orders.reset()
  }

  doRefresh() {
    this.filter.forget()
    return this.refresh()
  }

  /** Reads on to the order of an open sheet, which may come on a later page. */
  private async read() {
    const { orders, details } = this
    await orders.refresh()
    while (details.isMissingIn(orders.rows) && orders.hasMore && !orders.failed) await orders.more()
    return orders.failed ? undefined : orders.rows
  }

  private async getMFOrderBookData(page: number) {
    if (g.User.isGuestUser) return { rows: [], isLast: true }
    const { scrip, mode } = this.props
    const { isHistory, applied } = this.filter
    const size = settings.ordersPerPage
    const book = isHistory ? 'H' : 'C'
    const filter = {
      exchangeCode: 0,
      amcCode: 0,
      transactionType: 'A',
      orderStatus: 0,
      subOrderStatus: statusCodes[mode],
      pageNo: page,
      noOfRecordPerPage: size,
      ...(isHistory && dateWindow(applied)),
    }
    const reply = await (scrip === 'orders'
      ? TransactionService.getMFCurrentdayAndHistoric({ ...filter, OBType: book })
      : TransactionService.getSystematicOrder({ ...filter, subTransactionType: '0', orderBookType: book }))
    if (reply.status !== 'success') throw new Error(replyText(reply) || 'The gateway refused the order list.')
    const rows = reply.data ?? []
    return { rows: rows.map((row) => prepareOrder(row, !isHistory)), isLast: rows.length < size }
  }
}
