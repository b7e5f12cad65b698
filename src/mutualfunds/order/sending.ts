import { send, type Grounds } from '@/account/send'
import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { TransactionService, type Outcome } from '@/services'
import { openPaymentPage } from '../public/pay-order'
import { isPurchase, type ConfirmedOrder } from './confirmation'
import type { MfOrderentryComponent } from './mf-orderentry.component'
import { openFundOrder } from './open-order'

/**
 * The exchange's page for an order that has to be paid, or "". A SIP without an instalment today has none. Undefined
 * when no answer has come, or when the order's number is missing, without which the page cannot be asked for.
 */
async function paymentLink(order: string | number | undefined) {
  if (!order) return undefined
  const reply = await TransactionService.getExchangePgUrl({
    ClientRefNo: 0,
    GatewayOrderNumber: order,
  }).catch(() => undefined)
  return reply && ((reply.status === 'success' && reply.data?.pg_url) || '')
}

const paymentNote =
  'It is carried out only once it has been paid. Its status tells whether the payment went through.'

const unopenedNote =
  'Its payment page could not be loaded. If it has to be paid, it is carried out only after that: please check it in your mutual fund orders.'

/** Takes an order from its confirmation to the result. What was confirmed is sent, and only once. */
export class FundOrderSending extends Model {
  stage: 'form' | 'confirming' | 'sending' | 'result' = 'form'
  order?: ConfirmedOrder = undefined
  outcome?: Outcome<unknown> = undefined
  /** Follows the success text of an order that still has to be paid: the payment may fail, or never be made. */
  note = ''

  constructor(private readonly entry: MfOrderentryComponent) {
    super()
  }

  confirm(order: ConfirmedOrder) {
    if (this.stage !== 'form') return
    this.order = order
    this.stage = 'confirming'
  }

  /** The confirmation also reports its closing when the order is on its way. */
  closeConfirmPopup() {
    if (this.stage === 'confirming') this.stage = 'form'
  }

  async onConfirmOrder() {
    const { order, entry } = this
    if (this.stage !== 'confirming' || !order) return
    this.stage = 'sending'
    const { orderType } = order.draft
    const outcome = await send({ from: entry, restsOn: this.restsOn }, () =>
      TransactionService.placeMFOrderEntry(order.request, orderType),
    )
    if (outcome.state === 'refused') {
      this.stage = 'form'
      // The user knows already when the phone is offline, and leaves when the session has ended.
      if (!outcome.cause || outcome.cause === 'changed' || !outcome.reason)
        entry.refuse(outcome.reason || this.failureText)
      return
    }
    const isBought = outcome.state === 'accepted' && isPurchase(orderType)
    const link = isBought ? await paymentLink(outcome.reply?.data?.gatewayOrderNo) : ''
    this.outcome = outcome
    this.note = link === undefined ? unopenedNote : link && paymentNote
    this.stage = 'result'
    if (entry.lifespan.isAway) this.tellElsewhere()
    else if (link) openPaymentPage(link)
  }

  private get restsOn(): Grounds['restsOn'] {
    const { isModifyOE, schemeData } = this.entry
    if (isModifyOE && schemeData.orderFields) return [openFundOrder(schemeData.orderFields)]
    return { nothing: 'The gateway refuses what no longer fits.' }
  }

  private get failureText() {
    const [placing, place] = this.entry.isModifyOE ? ['modifying', 'modify'] : ['placing', 'place']
    return `Error occured while ${placing} order; kindly ${place} your order again or contact with broker.`
  }

  get acceptedText() {
    const { schemeData, nfoPage, placeOrModify } = this.entry
    const { scheme_name, scheme_type } = schemeData
    if (nfoPage) return `Your order for ${scheme_name} has been placed successfully !`
    const type = this.order?.draft.orderType.toUpperCase() ?? ''
    return `Your Mutual Fund ${type} Order for ${scheme_name} ${scheme_type} has been ${placeOrModify} successfully !`
  }

  /** A tap on a notification covers the host, and hides this sheet, even while an order is on its way. */
  private tellElsewhere() {
    const unknown =
      'The outcome of your order is unknown. Check your mutual fund orders before you send it again.'
    toastservice.showWithButton(
      this.outcome?.state === 'accepted' ? `${this.acceptedText} ${this.note}`.trim() : unknown,
    )
  }

  viewOrderStatus() {
    if (this.stage !== 'result' || !this.order) return
    const isOnce = ['lumpsum', 'redeem', 'switch'].includes(this.order.draft.orderType)
    this.entry.closePopUp()
    ordersScreen.root({
      type: 'mutualfund',
      reqBody: {},
      mode: 'all',
      scrip: isOnce ? 'orders' : 'systematicorders',
      ...(this.entry.isModifyOE && { openMFOE: false }),
    })
  }
}
