import { markRaw } from 'vue'
import { Kind, type Order } from '@/account/order-rows'
import { Model } from '@/core/screen'
import {
  isRefused,
  TransactionService,
  type ApiResponse,
  type GTDOrderDay,
  type SipInstalment,
  type TradeBookRow,
} from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'

const NO_HISTORY = 'The order history could not be loaded.'

/** A refusal must not pass for an empty list. */
async function dataOf<Data>(request: Promise<ApiResponse<Data>>) {
  const reply = await request
  if (isRefused(reply) || !reply.data) throw new Error('The reply has no data')
  return markRaw(reply.data)
}

/** What the lists don't hold: a good-till-date order's days with their trades, and a SIP's instalments. */
export class OrderHistory extends Model {
  days: Loaded<GTDOrderDay[]> = loading()
  instalments: Loaded<SipInstalment[]> = loading()
  selectedDay?: GTDOrderDay = undefined
  dayTrades: Loaded<TradeBookRow[]> = loading()
  showDayTrades = false
  selectedInstallmentForEQSIP?: SipInstalment = undefined
  showInstallmentDetails = false
  order?: Order = undefined
  /** Counts the loads, to tell late replies. */
  private pass = 0

  /** Takes the selected order whenever it changes. After a reload of the list its history is read again. */
  async follow(order: Order | undefined) {
    const isOther = order?.id !== this.order?.id
    this.order = order
    if (isOther) this.showDayTrades = this.showInstallmentDetails = false
    if (isOther && order) [this.days, this.instalments] = [loading(), loading()]
    await this.load()
  }

  async load() {
    const { order } = this
    const pass = ++this.pass
    if (order?.kind === Kind.gtd) {
      this.days = loading(this.days)
      // Without a number the gateway might send the days of all orders.
      const id = order.gateway_order_id || order.order_id
      const request = TransactionService.getGTDOrderSummary(1, 100, id)
      const days = await dataOf(request).then(ready, failed(NO_HISTORY, this.days))
      if (pass === this.pass) this.days = days
    } else if (order?.kind === Kind.sip) {
      this.instalments = loading(this.instalments)
      const instalments = await dataOf(TransactionService.getEQSIPOrderDetails(order.sip_id)).then(
        ({ order_history }) => ready(order_history ?? []),
        failed(NO_HISTORY, this.instalments),
      )
      if (pass === this.pass) this.instalments = instalments
    }
  }

  async getGTDorderTradeHistory(day: GTDOrderDay) {
    // Without a number the gateway would name the trades of all orders.
    if (!day.gtd_order_id) return
    this.selectedDay = day
    this.showDayTrades = true
    this.dayTrades = loading()
    const request = TransactionService.getTradeBookFromOrderId(day.gtd_order_id)
    const trades = await dataOf(request).then(
      ready,
      failed<TradeBookRow[]>('The trades could not be loaded.'),
    )
    if (this.selectedDay.gtd_order_id === day.gtd_order_id) this.dayTrades = trades
  }

  showInstallmentDetailsPopup(instalment: SipInstalment) {
    this.selectedInstallmentForEQSIP = instalment
    this.showInstallmentDetails = true
  }
}
