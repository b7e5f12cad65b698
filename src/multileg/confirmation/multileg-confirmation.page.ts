import { newDayText } from '@/account/facts/same-day'
import { send, type Grounds } from '@/account/send'
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { AnalyticsService } from '@/core/log'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { refusedText } from '@/exchange/orders/wording'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { indianDay } from '@/platform/indian-time'
import { TransactionService, type Outcome } from '@/services'
import type { ConfirmInput, ConfirmStage } from '../public/open-confirmation'
import { multilegSentence } from '../results/sentences'
import { spreadContract } from '../spread/spread-name'
import { multilegRequestOf } from './multileg-request'

/** How long the result of an accepted order stays, in milliseconds. */
const resultTime = 2000

/** Reviews a spread or multileg order, sends it and shows the result. Only a refusal leads back to the review. */
export class MultilegConfirmationPage extends Widget<
  { scrip: ConfirmInput },
  { close: [result?: undefined]; stage: [stage: ConfirmStage] }
> {
  readonly order = this.props.scrip
  readonly reqBody = multilegRequestOf(this.order)
  /** The bit of value 1 belongs to the order forms. */
  readonly isOrderMargin = (Number(settings.display?.showmargin) & 2) === 2
  stage: ConfirmStage = 'review'
  /** The day on which the form checked the order. Overnight a contract can expire, and a price leave its band. */
  private readonly day = indianDay()
  /** Why the last attempt was refused. */
  errorMessage = ''
  /** Set once the order has been accepted, or may have been. */
  outcome: Outcome<unknown> | undefined

  onCreate() {
    void AnalyticsService.setVisitedScreen('MULTILEG CONFIRMATION', 'MULTILEG_CONFIRMATION')
    this.listen('SESSIONEXPIRE_GATEWAY', this.leave)
    if (this.order.margin.isStale) void this.order.margin.refreshMargin()
  }

  /** The order needs more margin than is available. */
  get marginColor() {
    const { figures, isStale } = this.order.margin
    return !isStale && figures?.available !== undefined && figures.required > figures.available
  }

  get disableConfirm() {
    return this.stage !== 'review'
  }

  get confirmTxt() {
    const { order } = this
    if (order.isSpread && order.modify) {
      const { mainlegsymbol: symbol, mainleginstrumentname: instrument, legs } = order.legdetails
      const contract = spreadContract(legs, instrument)
      return `Your order modification request for ${symbol} ${contract} has been submitted`
    }
    const first = order.isSpread ? order.legdetails.legs[0] : undefined
    const lots = Number(first?.totallegLot)
    return multilegSentence(this.reqBody, lots, first && lots * first.originallegLot)
  }

  async confirmOrder() {
    if (this.disableConfirm) return
    if (indianDay() !== this.day) {
      toastservice.showWithButton(newDayText)
      return this.emit('close')
    }
    this.errorMessage = ''
    this.moveTo('sending')
    const outcome = await send(this.grounds, this.sendOrder)
    if (this.stage !== 'sending') return
    if (this.pending?.sameOrder.changed) {
      this.moveTo('outdated')
      await askToGoOn('Modify Order', outcome.reason, ['Ok'])
      return this.emit('close')
    }
    if (outcome.state === 'refused') {
      this.errorMessage = outcome.reason || refusedText
      return this.moveTo('review')
    }
    this.orderResultDetails(outcome)
  }

  private get pending() {
    return this.order.isSpread ? this.order.modify : undefined
  }

  private get grounds(): Grounds {
    const { pending } = this
    return {
      from: this,
      restsOn: pending
        ? [pending.sameOrder]
        : { nothing: 'A new order has no after-market mark, and closes nothing.' },
      // The end of the session closes the review even while it is sending.
      elsewhere: { accepted: this.confirmTxt, what: 'order', lookIn: 'your orders' },
    }
  }

  private sendOrder() {
    const { pending } = this
    if (!pending) return TransactionService.placeMultiLegOrder(this.reqBody)
    const [time, number] = [encodeURIComponent(pending.ordertime), encodeURIComponent(pending.gatewayNo)]
    return TransactionService.modifyOrCancelSpreadOrder(this.reqBody, time, number)
  }

  private orderResultDetails(outcome: Outcome<unknown>) {
    this.outcome = outcome
    this.moveTo(outcome.state === 'accepted' ? 'accepted' : 'unknown')
    // An unknown outcome stays until the user has read it.
    if (outcome.state === 'accepted') this.lifespan.afterReading(resultTime, this.closeConfirmation)
  }

  closeConfirmation() {
    if (this.stage !== 'sending' && this.stage !== 'left') this.emit('close')
  }

  gotoTransaction() {
    if (this.stage === 'left') return
    this.leave()
    ordersScreen.root({ mode: 'all', reqBody: { type: this.reqBody.type } })
  }

  private leave() {
    this.moveTo('left')
    this.emit('close')
  }

  private moveTo(stage: ConfirmStage) {
    this.stage = stage
    this.emit('stage', stage)
  }
}
