import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import type { MarketPrices } from '@/exchange/orders/draft'
import { isAtMarket } from '@/exchange/orders/order-types'
import { scaled } from '@/exchange/orders/prices'
import { marginLegsOf, marginRequest } from '@/exchange/orders/value'
import { rupeeText } from '@/market/figures/figure-texts'
import { fetchMargin } from '@/orderentry/public/margin/order-margin'
import type { MarginLeg } from '@/services'
import { draftOf, isDeliverySell, isWhole, quantityOf, type CartOrder } from './cart-order'

const LEGS_PER_REQUEST = 10

/** A market order's `Price` is the last price that the cart has seen. */
const pricesOf = (scrip: clsScripDetail): MarketPrices => ({
  last: Number(scrip.LTP) || (isAtMarket(scrip.OrderType) ? scrip.Price : 0),
})

/**
 * One leg per order that needs margin. `stopLossAt` is the price at which a stop-loss limit order counts. Undefined when
 * the margin of one of the orders cannot be told.
 */
export function legDetailsObject(orders: readonly CartOrder[], stopLossAt: 'trigger' | 'limit') {
  const scrips = orders.map(({ scripDetail }) => scripDetail)
  if (!scrips.every(isWhole)) return undefined
  return scrips
    .filter((scrip) => quantityOf(scrip) && !isDeliverySell(scrip))
    .map((scrip, index): MarginLeg => {
      const draft = draftOf(scrip)
      // Other channels write PTST. Only the ticket's name for it has the code by which margin is asked for.
      if (draft.product === c.C_S_PRODUCTTYPE_PTST_MAIN_TEXT) draft.product = c.C_S_PRODUCTTYPE_PTST_TEXT
      const leg = { ...marginLegsOf(draft, pricesOf(scrip))[0]!, LegNo: index + 1 }
      if (stopLossAt === 'trigger' && scrip.OrderType === c.C_S_ORDER_STOPLOSS_TEXT)
        leg.Price = scaled(scrip, scrip.TriggerPrice ?? 0)
      return leg
    })
}

/** The margin of a whole cart. A part of the sum is never shown. */
export class CartMargin extends Model {
  /** `stale`: the orders have changed, and the figures on show belong to the earlier ones. */
  state: 'stale' | 'ready' | 'failed' = 'stale'
  approxAmount: number | undefined
  availableAmount: number | undefined
  private turn = 0

  get approxAmountDisplay() {
    return rupeeText(this.approxAmount)
  }

  get availableAmountDisplay() {
    return rupeeText(this.availableAmount)
  }

  /** The orders need more margin than is available, so that some of them will be refused. */
  get isShort() {
    return this.availableAmount !== undefined && (this.current ?? 0) > this.availableAmount
  }

  /** The required margin, if it is that of the present orders. */
  get current() {
    return this.state === 'ready' ? this.approxAmount : undefined
  }

  /** Marks the figures as outdated, and discards the replies that are under way. */
  outdate() {
    this.state = 'stale'
    return ++this.turn
  }

  show(approxAmount?: number, availableAmount?: number) {
    this.approxAmount = approxAmount
    this.availableAmount = availableAmount
    this.state = 'ready'
  }

  async estimate(legs: MarginLeg[] | undefined) {
    const turn = this.outdate()
    if (!legs) return this.show()
    const batches = Array.from({ length: Math.ceil(legs.length / LEGS_PER_REQUEST) }, (_, at) =>
      legs.slice(at * LEGS_PER_REQUEST, (at + 1) * LEGS_PER_REQUEST),
    )
    const replies = await Promise.all(
      batches.map((batch) => fetchMargin(marginRequest(batch, c.C_S_MESSAGETYPE_BASKET_ORDER))),
    )
    if (turn !== this.turn) return
    const figures = replies.filter((reply) => reply !== undefined)
    if (figures.length < replies.length) {
      this.approxAmount = this.availableAmount = undefined
      this.state = 'failed'
      return
    }
    // Every reply states the same available margin.
    this.show(
      figures.reduce((sum, { required }) => sum + required, 0),
      figures[0]?.available,
    )
  }
}
