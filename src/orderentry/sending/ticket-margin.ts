import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { checkQuantity, isFilledIn } from '@/exchange/orders/checks'
import { limitOf, productOf, triggerOf, type OrderDraft } from '@/exchange/orders/draft'
import { isOutsideBand, marketPriceOf } from '@/exchange/orders/prices'
import { quantityStep } from '@/exchange/orders/quantity'
import { brokerageLegOf, marginLegsOf, marginRequest } from '@/exchange/orders/value'
import { fetchMargin, OrderMargin } from '../public/margin/order-margin'
import type { SendingHost } from './host'

function basisOf(host: SendingHost, order: OrderDraft) {
  const { scrip, side, priceTab, quantity, exits } = order
  const isComplete = order.product && isFilledIn(order) && !checkQuantity(scrip, quantity)
  if (g.User.isGuestUser || !host.isSingleOrder || !isComplete) return ''
  const terms = [productOf(order), side, priceTab, quantity, limitOf(order), triggerOf(order)]
  return [String(scrip.scripDet), ...terms, exits?.stopTrigger, exits?.stopPrice].join('|')
}

/** The margin of a single order. A new scrip, product or price tab fetches it; other edits leave that to the user. */
export class TicketMargin extends OrderMargin {
  private fetchedKind = ''

  /** `order` returns the order on show: the one being confirmed, otherwise the draft. */
  constructor(
    private readonly host: SendingHost,
    private readonly order: () => OrderDraft,
  ) {
    super({
      scrip: () => order().scrip,
      basis: () => basisOf(host, order()),
      request: () => marginRequest(marginLegsOf(order(), host.prices)),
      brokerageLegs: () => [brokerageLegOf(order(), host.prices)],
    })
  }

  /** A market order's first quote counts as a change, because until then its margin is asked for without a price. */
  private get kind() {
    const order = this.order()
    const isUnquoted =
      order.priceTab === c.C_S_ORDER_MARKET_TEXT && !marketPriceOf(order.side, this.host.prices)
    return [String(order.scrip.scripDet), productOf(order), order.priceTab, isUnquoted].join('|')
  }

  /** The kind of order whose margin should be fetched now; "" when there is none. */
  get due() {
    const limit = limitOf(this.order())
    const isOutside = limit !== 0 && isOutsideBand(limit, this.host.prices)
    return this.canFetch && !isOutside && this.kind !== this.fetchedKind ? this.kind : ''
  }

  async getMarginUtilization() {
    if (!this.due) return
    this.fetchedKind = this.kind
    await this.refreshMargin()
  }

  /** The margin for one lot of the draft as it is; undefined when it cannot be fetched. */
  async fundsPerLot() {
    const { draft, prices } = this.host
    const oneLot = { ...draft, quantity: quantityStep(draft.scrip), original: null }
    const figures = await fetchMargin(marginRequest(marginLegsOf(oneLot, prices)))
    // The quantity that follows from this reply gets its figures without a tap.
    this.fetchedKind = ''
    return figures?.required
  }
}
