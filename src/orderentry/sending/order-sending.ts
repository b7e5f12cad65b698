import { watch } from 'vue'
import { keepFresh } from '@/account/changes'
import { marketMarks } from '@/account/facts/market-marks'
import { sameDay } from '@/account/facts/same-day'
import type { OpenOrder } from '@/account/facts/same-order'
import { holdingOf } from '@/account/holdings'
import type { Fact, Grounds } from '@/account/send'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { askToGoOn } from '@/core/dialogs/question'
import { Model } from '@/core/screen'
import { checkDepository, reportAuthorisation } from '@/depository/public/depository-check'
import { checkOrder } from '@/exchange/orders/checks'
import { productOf, type OrderDraft } from '@/exchange/orders/draft'
import { checkPriceBand } from '@/exchange/orders/prices'
import { sliceCapOf, slicingOf, type Slicing } from '@/exchange/orders/slicing'
import { orderValueOf } from '@/exchange/orders/value'
import { refusedText, resultSentence } from '@/exchange/orders/wording'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { backToOpenCart } from '@/ordercart/public/open-cart'
import type { GTDOrderRow, Outcome } from '@/services'
import { confirmCaution } from '../public/cautions'
import { checkMayTrade } from '../public/open-order'
import { pledgeForMarginFunding } from '../public/pledge'
import { bandHeadingOf, confirmPriceBand } from '../public/price-band-question'
import { isSlicingOn } from '../public/slicing-switches'
import { confirmationLines } from './confirmation-lines'
import { FollowedOrder } from './followed-order'
import { isOnShow, type SendingHost } from './host'
import { followsMarket, ScripNotices } from './scrip-notices'
import { sendOrder } from './send-order'
import { TicketMargin } from './ticket-margin'

/** How long the result of an accepted order stays, in milliseconds. */
const resultTime = { placed: 5000, modified: 3000 }

function freeQuantityOf({ scrip }: OrderDraft) {
  const holding = holdingOf(scrip)
  return holding && Math.trunc(Number(holding.TOTALFREEQUANTITY) || 0)
}

/**
 * Takes the ticket's order from the button to the result. It works on a copy of the draft, so what the confirmation
 * shows is what is sent. Only a refusal leads back to a stage from which the order can be sent again.
 */
export class OrderSending extends Model {
  stage: 'form' | 'checking' | 'confirming' | 'sending' | 'result' | 'done' = 'form'
  order: OrderDraft | undefined
  slicing: Slicing | undefined
  /** Tells how the order is split, or that it was cut down to the broker's number of slices. */
  orderSlicingInfo: string[] = []
  /** Why the last attempt was refused. */
  errorMessage = ''
  outcome: Outcome<unknown> | undefined
  /** What the order being confirmed rests on, where it rests on that. */
  private sameOrder: OpenOrder<GTDOrderRow> | undefined
  private day: Fact | undefined

  readonly notices: ScripNotices
  readonly margin: TicketMargin
  private readonly followed: FollowedOrder
  private readonly refreshFunds: () => Promise<void>

  constructor(private readonly host: SendingHost) {
    super()
    this.notices = new ScripNotices(host, () => this.isSent, this.onBanDeclined)
    this.margin = new TicketMargin(host, () => (this.showConfirmBuySell && this.order) || host.draft)
    this.followed = new FollowedOrder(host)
    this.refreshFunds = this.margin.followFunds(host)
  }

  /** Follows the draft from now on. Call it while the screen is being created. */
  start() {
    const { draft, lifespan } = this.host
    this.followed.start()
    lifespan.begin(() => watch(() => String(draft.scrip.scripDet), this.notices.load, { immediate: true }))
    keepFresh(this.host, () => ['markets'], this.notices.followMarket)
    lifespan.begin(() => watch(() => this.margin.due, this.margin.getMarginUtilization, { immediate: true }))
  }

  /** Meanwhile the market and the available margin may have changed. */
  onWillEnter() {
    void this.notices.followMarket()
    void this.refreshFunds()
  }

  get busy() {
    return this.stage !== 'form'
  }

  /** The order is on its way, or has a result. */
  private get isSent() {
    return this.stage === 'sending' || this.outcome !== undefined
  }

  get showConfirmBuySell() {
    return this.stage === 'confirming' || this.stage === 'sending'
  }

  get showOrderResult() {
    return this.stage === 'result'
  }

  get lines() {
    return this.order ? confirmationLines(this.order) : []
  }

  get orderValue() {
    return this.order ? orderValueOf(this.order, this.host.prices) : 0
  }

  get confirmCaption() {
    if (this.host.mode.isOrderCart) return 'Swipe to update'
    if (!this.order) return ''
    return this.order.original ? 'Swipe to modify' : `Swipe to ${this.order.side.toLowerCase()}`
  }

  get confirmTxt() {
    const { order } = this
    if (order?.closesPosition) return 'Square Off order has been submitted.'
    return order ? resultSentence(order) : ''
  }

  /** The order button: runs every check and question, then opens the confirmation. */
  async validateConfirmation() {
    if (this.stage !== 'form' || !checkMayTrade(this.host.draft.scrip)) return
    this.stage = 'checking'
    let prepared: OrderDraft | undefined
    try {
      prepared = await this.prepare()
    } finally {
      if (this.stage === 'checking') this.stage = prepared ? 'confirming' : 'form'
    }
    if (!prepared) return
    this.order = prepared
    this.errorMessage = ''
    const { order } = this
    void this.notices.updateMark(order, () => this.stage === 'confirming' && this.order === order)
    if (this.margin.isStale || !this.margin.figures) void this.margin.refreshMargin()
  }

  /** Returns the order to confirm, or undefined when a step has stopped it. */
  private async prepare() {
    const { draft } = this.host
    const listing = String(draft.scrip.scripDet)
    const isCurrent = () =>
      this.stage === 'checking' &&
      isOnShow(this.host) &&
      this.host.isSingleOrder &&
      listing === String(draft.scrip.scripDet)
    await this.notices.settled()
    const order: OrderDraft = { ...draft, exits: draft.exits && { ...draft.exits } }
    // Overnight the scrip of a new order may have been banned, which the client is asked about before the confirmation.
    // The days of a good-till-date order are counted from today.
    this.day = !order.original || order.validity === c.C_S_VALUE_GTD ? sameDay() : undefined
    const steps = [this.askCaution, this.check, this.isAsBooked, this.askPriceBand, this.pledge, this.slice]
    for (const step of steps) if (!isCurrent() || !(await step(order))) return undefined
    return isCurrent() ? order : undefined
  }

  private async askCaution({ scrip }: OrderDraft) {
    const { caution } = this.notices
    return !caution || confirmCaution(scrip, caution)
  }

  private check(order: OrderDraft) {
    const objection = checkOrder(order)
    if ((!objection || objection.field === 'exits') && !this.host.exits.approve()) return false
    return passes(objection?.message, toastservice.showAtBottom)
  }

  /** Returns whether the order that is being modified still has the open quantity and the terms that the ticket knows. */
  private async isAsBooked(order: OrderDraft) {
    const { original } = order
    this.sameOrder = original ? this.followed.factOf(order, original) : undefined
    if (!this.sameOrder) return true
    const change = await this.sameOrder.recheck().catch(() => undefined)
    if (change === undefined)
      this.refuse('Unable to check the state of your order. The modification was not sent, please try again.')
    else if (change) await this.takeOver(order, change)
    return change === ''
  }

  private groundsOf(order: OrderDraft): Grounds {
    // Cover and bracket requests have no place for an after-market mark.
    const isMarked = followsMarket(order) && !order.exits
    const facts = [this.sameOrder, isMarked && marketMarks([order]), this.day]
    const [first, ...others] = facts.filter((fact): fact is Fact => !!fact)
    return {
      from: this.host,
      restsOn: first ? [first, ...others] : { nothing: 'The client has decided all that the request says.' },
      elsewhere: { accepted: this.confirmTxt, what: 'order', lookIn: 'your orders' },
    }
  }

  /** Nothing was sent, because the account is no longer as the ticket knew it. The client sees how it is, and confirms again. */
  private async takeOver(order: OrderDraft, change: string) {
    const { host } = this
    const { original } = order
    const booked = this.sameOrder?.changed
    if (!isOnShow(host)) return this.refuse(change)
    if (original && booked) {
      await askToGoOn('Modify Order', change, ['Ok'])
      if (!this.followed.takeOver(order.quantity, original, booked)) return this.leave()
      this.stage = 'form'
    } else if (this.day && (await this.day.recheck())) {
      this.stage = 'form'
      passes(change, toastservice.showWithButton)
    } else {
      host.draft.isAmo = order.isAmo
      this.refuse(change)
    }
  }

  /** Says why nothing was carried out: in the confirmation when that is open, otherwise in a toast. */
  private refuse(reason: string) {
    if (!this.showConfirmBuySell) return toastservice.showAtBottom(reason)
    // Over another screen, such as another order's ticket, the confirmation must not offer the order again.
    if (!isOnShow(this.host)) {
      this.stage = 'form'
      return void toastservice.showWithButton(reason)
    }
    this.errorMessage = reason
    this.stage = 'confirming'
  }

  private askPriceBand(order: OrderDraft) {
    return confirmPriceBand([
      { heading: bandHeadingOf(order), check: checkPriceBand(order, this.host.prices) },
    ])
  }

  /** A modification pledges only what it adds to the order. */
  private async pledge(order: OrderDraft) {
    const isFundedBuy = order.side === c.C_S_ORDER_BUY_TEXT && productOf(order) === c.C_S_PRODUCTTYPE_MTF_TEXT
    if (!isFundedBuy || this.host.mode.isOrderCart) return true
    return pledgeForMarginFunding(order.scrip, order.quantity - (order.original?.quantity ?? 0))
  }

  private async slice(order: OrderDraft) {
    const { mode } = this.host
    const isOn = !mode.isOrderCart && (await isSlicingOn(order.scrip.scripDet.MktSegId))
    this.slicing = slicingOf(order, isOn)
    this.orderSlicingInfo = this.slicing?.lines ?? []
    const cap =
      this.slicing && !mode.isFromNetposition && !mode.isHolding && sliceCapOf(order.scrip, this.slicing)
    if (!cap) return true
    if (!(await askToGoOn('Confirmation', cap.message, ['Confirm', 'Cancel']))) return false
    order.quantity = cap.quantity
    this.host.setQuantity(cap.quantity)
    this.slicing = slicingOf(order, isOn)
    this.orderSlicingInfo = [cap.line, cap.disclaimer]
    return true
  }

  /** The sheet also reports its closing when the result has taken its place. */
  closeConfirmationSheet() {
    if (this.stage === 'confirming') this.stage = 'form'
  }

  /** The confirmation's swipe. */
  async placeOrder() {
    const { order } = this
    if (this.stage !== 'confirming' || !order || !checkMayTrade(order.scrip)) return
    this.errorMessage = ''
    this.stage = 'sending'
    if (this.host.mode.isOrderCart) return this.writeToCart(order)

    const { scrip, side, quantity, original } = order
    const productType = productOf(order)
    const depository = await checkDepository(
      { side, productType, scrip, quantity },
      { isAMO: order.isAmo, lastPendingQty: original?.quantity, freeQty: freeQuantityOf(order) },
    )
    if (!depository.goOn)
      return this.refuse('The order was not sent, because the sale is not authorised at the depository.')
    const { outcome, clientOrderNumber = '' } = await sendOrder(order, this.slicing, this.groundsOf(order))
    if (this.host.lifespan.isAway) this.endElsewhere(outcome)
    else if (outcome.cause === 'changed') return this.takeOver(order, outcome.reason)
    else if (outcome.state === 'refused') return this.refuse(outcome.reason || refusedText)
    else this.showResult(outcome)
    if (outcome.state !== 'accepted') return
    const orderId = outcome.entries[0]?.orderId || (original?.orderId ?? '')
    const isModification = original !== null
    reportAuthorisation(depository.record, {
      orderId,
      clientOrderNumber,
      quantity,
      productType,
      isModification,
    })
  }

  private async writeToCart(order: OrderDraft) {
    const { objOEDetail, prices } = this.host
    if (!objOEDetail.updateCart) throw new Error('The order came without its cart')
    const objection = await objOEDetail.updateCart(order, prices)
    if (objection) {
      this.stage = 'form'
      return toastservice.showAtBottom(objection)
    }
    this.leave()
    backToOpenCart()
  }

  /** The client has been told on the screen where they are. Back on the ticket, only a refused order can be sent again. */
  private endElsewhere(outcome: Outcome<unknown>) {
    if (outcome.state === 'refused') return void (this.stage = 'form')
    this.outcome = outcome
    this.stage = 'done'
  }

  private showResult(outcome: Outcome<unknown>) {
    this.outcome = outcome
    this.stage = 'result'
    // Anything but a plain success stays until the user has read it.
    if (outcome.state !== 'accepted') return
    this.host.lifespan.afterReading(
      resultTime[this.order?.original ? 'modified' : 'placed'],
      this.closeConfirmation,
    )
  }

  /** Closes the result and leaves the ticket, so that an order of unknown outcome is not simply sent again. */
  closeConfirmation() {
    if (this.stage === 'result') this.leave()
  }

  gotoTransaction() {
    if (this.stage !== 'result') return
    this.stage = 'done'
    ordersScreen.root({ mode: 'all' })
  }

  /** An order that is already on its way must still show its result. */
  private onBanDeclined() {
    if (!this.isSent) this.leave()
  }

  private leave() {
    this.stage = 'done'
    this.host.closePopUp()
  }
}
