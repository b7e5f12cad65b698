import { clsConstants as c } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { ordersScreen, type OrdersPageParam } from '@/orderbook/orderbook.routes'
import type { Outcome } from '@/services'
import { closeWithScreen } from '@/ui/overlays'
import { back } from '@/ui/stack'
import { multilegResultScreen, orderResultScreen } from '../multileg.routes'
import { multilegSentence, orderSentence } from './sentences'

/** How long the result stays, in milliseconds. */
const resultTime = 5000

/** A page above an order form that shows the result, and then closes together with the form. */
abstract class ResultPage extends Screen {
  protected abstract readonly record: { outcome: Outcome<unknown> } | undefined
  protected abstract readonly orders: OrdersPageParam
  private isClosing = false

  get outcome() {
    return this.record?.outcome
  }

  onWillEnter() {
    // Anything but a success stays until the user has read it.
    if (!this.outcome || this.outcome.state === 'accepted')
      this.lifespan.afterReading(resultTime, this.closeConfirmation)
  }

  /** One step back would show the form with the order that has just been sent. */
  onBack() {
    this.closeConfirmation()
    return true
  }

  closeConfirmation() {
    if (!this.isClosing) back(2)
    this.isClosing = true
  }

  gotoTransaction() {
    if (!this.record || this.isClosing) return
    this.isClosing = true
    ordersScreen.root(this.orders)
  }
}

export class OrderconfirmationPage extends ResultPage {
  protected readonly record = orderResultScreen.take()
  protected readonly orders: OrdersPageParam = { mode: 'open' }
  readonly confirmTxt = this.record ? orderSentence(this.record.reqBody) : ''

  onCreate() {
    void AnalyticsService.setVisitedScreen('ORDER CONFIRMATION', 'ORDER_CONFIRMATION')
    // The form's confirmation may still be open.
    if (this.record) closeWithScreen()
  }

  get note() {
    const request = this.record?.reqBody
    const isStopMarket =
      request && 'order_type' in request && request.order_type === c.C_S_ORDER_STOPLOSS_MARKET_TEXT
    return isStopMarket ? '(SL-Market)' : ''
  }
}

export class MultilegResultPage extends ResultPage {
  protected readonly record = multilegResultScreen.take()
  protected readonly orders: OrdersPageParam = this.record
    ? { mode: 'open', reqBody: { type: this.record.reqBody.type } }
    : ''
  readonly confirmTxt = this.record ? multilegSentence(this.record.reqBody, this.record.totallot) : ''

  onCreate() {
    void AnalyticsService.setVisitedScreen('MULTILEG RESULT', 'MULTILEG_RESULT')
  }
}
