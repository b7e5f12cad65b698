import {
  isMultileg,
  isNamedSip,
  isWholeSip,
  Kind,
  type MultilegOrder,
  type Order,
  type SipOrder,
} from '@/account/order-rows'
import { toastservice } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { Widget } from '@/core/screen'
import { hasLot, noLotText } from '@/exchange/orders/quantity'
import { spreadTicket } from '@/multileg/multileg.routes'
import { orderTicket, sipModifyScreen } from '@/orderentry/orderentry.routes'
import { OrderHistory } from '../details/order-history'
import { ConfirmedActions } from '../public/confirmed-actions'
import type { OrdersHost } from '../public/orders-host'
import { offers, type ActionName } from './buttons'
import { cancelOrder, exitOrder, pauseOrderEQSIP, stopOrderEQSIP } from './confirmations'
import { multilegRecordOf } from './multileg-records'
import { checkSegment, checkSipFacility } from './permissions'
import { scripOf, ticketRecordOf, type Purpose } from './ticket-records'

const NO_SCRIP = 'Unable to get scrip details.'

/** The sheet of the selected order, and what its buttons do. */
export class OrderActions extends Widget<{ host: OrdersHost }> {
  /** The selected order, or the last one while the sheet slides out. */
  shown?: Order = undefined
  /** The action for which the scrip is being looked up. */
  preparing?: Purpose = undefined
  readonly history = new OrderHistory()
  readonly dialogs: ConfirmedActions<Order> = new ConfirmedActions<Order>({
    lifespan: this.lifespan,
    closeDetails: () => this.selection.close(),
    reload: () => this.props.host.reload(),
  })

  get selection() {
    return this.props.host.selection
  }

  onCreate() {
    this.observe(() => this.selection.order, this.follow)
  }

  onWillLeave() {
    this.dialogs.end()
  }

  /** A confirmation shows its order as the list has it now, and its own copy once the order has left the list. */
  latestOf(order: Order) {
    return this.shown?.id === order.id ? this.shown : order
  }

  isDisabled(action: ActionName) {
    if (action === 'convert') return false
    if (this.preparing || this.dialogs.isSending) return true
    const isSip = this.selection.order?.kind === Kind.sip
    return isSip && action !== 'reorder' && !this.props.host.hasSIPTransactionAllowed
  }

  /** A tap on one of the sheet's buttons. */
  async run(action: ActionName) {
    const { order } = this.selection
    if (!order || !offers(order, action) || this.isDisabled(action) || this.dialogs.isAsking) return
    if (order.kind === Kind.sip) {
      if (action !== 'reorder') return this.changeSip(order, action)
    } else if (action === 'cancel') return this.dialogs.ask(cancelOrder(order))

    if (action === 'modify' || action === 'reorder') {
      if (checkGuestMode('order') || !checkSegment(order)) return
      return isMultileg(order) ? this.openLegs(order, action) : this.openTicket(order, action)
    }
    if (order.kind !== Kind.normal) return
    if (action === 'exit') this.dialogs.ask(exitOrder(order, () => this.selection.lastQuote(order)))
    else this.props.host.positions.convertBracketOrderPosition(order, this.onConverted)
  }

  private changeSip(sip: SipOrder, action: ActionName) {
    if (action === 'modify') {
      if (isWholeSip(sip) && checkSipFacility()) this.leaveFor(sipModifyScreen, sip)
    } else if (isNamedSip(sip)) {
      const question = { cancel: cancelOrder, pause: pauseOrderEQSIP, stop: stopOrderEQSIP }
      if (action in question) this.dialogs.ask(question[action as keyof typeof question](sip))
    }
  }

  private follow(order: Order | undefined) {
    this.shown = order ?? this.shown
    return this.history.follow(order)
  }

  private async openTicket(tapped: Exclude<Order, MultilegOrder>, purpose: Purpose) {
    this.preparing = purpose
    const scrip = await scripOf(tapped).catch(() => undefined)
    this.preparing = undefined
    // Meanwhile the sheet may have been closed, or more of the order filled.
    const { order } = this.selection
    if (order?.id !== tapped.id || isMultileg(order) || !offers(order, purpose)) return
    if (order.kind === Kind.sip && !isWholeSip(order)) return
    if (!scrip) return toastservice.showAtBottom(NO_SCRIP)
    // The ticket would count its units as lots.
    if (!hasLot(scrip)) return toastservice.showAtBottom(noLotText)
    const { hasQuote, LTP } = this.selection.tick(order)
    const record = ticketRecordOf(order, purpose, scrip, hasQuote ? LTP : 0)
    if (record) this.leaveFor(orderTicket, record)
  }

  private openLegs(order: MultilegOrder, purpose: Purpose) {
    const record = multilegRecordOf(order, purpose)
    if (record) this.leaveFor(order.kind === Kind.spread ? spreadTicket : orderTicket, record)
    else toastservice.showAtBottom(NO_SCRIP)
  }

  /** A sheet would stay above the next screen. */
  private leaveFor<Value>(screen: { go(record: Value): void }, record: Value) {
    this.selection.close()
    screen.go(record)
  }

  private onConverted() {
    this.selection.close()
    return this.props.host.reload()
  }
}
