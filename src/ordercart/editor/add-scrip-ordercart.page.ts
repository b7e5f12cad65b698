import { clsConstants as c } from '@/core/constants'
import { askToGoOn } from '@/core/dialogs/question'
import { AnalyticsService } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { isAtMarket } from '@/exchange/orders/order-types'
import { boxOf, lotsOf, orderQuantityOf, stepBox, type Direction } from '@/exchange/orders/quantity'
import { quotesOf } from '@/feed'
import { openOrder } from '@/orderentry/public/open-order'
import { back } from '@/ui/stack'
import { checkMarketStatus } from '../cart/after-market-marks'
import { nameOf, openCart } from '../cart/cart'
import { updateOrdercart } from '../cart/cart-line'
import { CartMargin, legDetailsObject } from '../cart/cart-margin'
import { cartOrderOf, isWhole, keyOf, quantityOf, ticketProductOf, type CartOrder } from '../cart/cart-order'
import { removeExpiredScrips } from '../cart/saved-carts'
import { forgetOrderCart } from '../public/open-cart'
import { CartActions } from './cart-actions'
import { CartPlacing } from './cart-placing'

const MARGIN_PAUSE = 500
/** The buttons stop here; a typed number may be higher. */
const MOST_CARTS = 999

const isDigits = (text: string) => /^\d*$/.test(text)

/** The editor of the open cart: a new one, a saved one, or one that the broker recommends. */
export class AddScripOrdercartPage extends Screen {
  cart = openCart()
  /** The number of carts of a recommended cart; 0 while its box is empty. */
  multiplier = 1
  readonly quotes = quotesOf(this)
  readonly margin = new CartMargin()
  readonly actions: CartActions = new CartActions(this)
  readonly placing: CartPlacing = new CartPlacing(this)
  private endMarginPause = () => {}
  private readonly askOnce = oneAtATime()

  get cartScripList() {
    return this.cart.orders
  }

  /** The position is part of the id, because a cart from another channel may hold a scrip twice. */
  get rows() {
    return this.cartScripList.map((order, index) => ({ id: `${keyOf(order)}_${index}`, order }))
  }

  get recoOrderCartFlag() {
    return Boolean(this.cart.recoId)
  }

  /** "" until the cart has been saved. */
  get ordercartName() {
    return this.cart.ordercartId ? nameOf(this.cart) : ''
  }

  /** There is nothing to save. */
  get showPlaceOrderBtn() {
    return this.recoOrderCartFlag || (Boolean(this.cart.ordercartId) && g.User.showPlaceOrderBtn)
  }

  get isShown() {
    return this.lifespan.phase === 'shown'
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('ADD Scrips to Order Cart', 'ADD_SCRIP_ORDER_CART')
  }

  onWillEnter() {
    g.User.createNewCartFlag = false
    // A push message can open another cart while the editor is on show.
    this.observe(() => g.User.ordercartItem, this.setInitialOrderData)
    return this.setInitialOrderData()
  }

  onDestroy() {
    if (g.User.ordercartItem === this.cart) forgetOrderCart()
  }

  onBack() {
    if (this.showPlaceOrderBtn || !this.cartScripList.length) return false
    void this.askOnce(async () => {
      const leaves = await askToGoOn('Edit Cart', 'Cart not saved. Do you want to continue?', ['Yes', 'No'])
      if (leaves && this.isShown) back()
    })
    return true
  }

  private setInitialOrderData() {
    if (this.cart !== openCart()) {
      this.multiplier = 1
      // The name that is being typed was meant for the other cart.
      this.actions.sheet = ''
    }
    this.cart = openCart()
    void removeExpiredScrips(this.cart)
    this.quotes.want(
      'touchline',
      this.cartScripList.map(({ scripDetail }) => scripDetail.scripDet),
    )
    this.estimateSoon()
    return checkMarketStatus(this.cartScripList)
  }

  /** Writes the last prices into the orders. Ticks themselves change nothing in the cart. */
  takeLastPrices() {
    for (const { scripDetail: scrip } of this.cartScripList) {
      const { hasQuote, LTP } = this.quotes.tick(scrip.scripDet)
      if (!hasQuote) continue
      scrip.LTP = LTP
      if (isAtMarket(scrip.OrderType)) scrip.Price = LTP
    }
  }

  /** Copies of the orders, with the quantities that would be placed. */
  ordersToPlace() {
    return this.cartScripList.map((order) => {
      const copy = cartOrderOf(order)
      const { scripDetail: scrip } = copy
      if (!isWhole(scrip)) return copy
      scrip.Quantity = this.quantityToPlace(order)
      // The exchange wants a least part of the whole order to be disclosed.
      scrip.disclosed_quantity = (Number(scrip.disclosed_quantity) || 0) * (this.multiplier || 1)
      return copy
    })
  }

  private quantityToPlace({ scripDetail }: CartOrder) {
    return quantityOf(scripDetail) * (this.multiplier || 1)
  }

  private estimateSoon() {
    this.margin.outdate()
    this.endMarginPause()
    this.endMarginPause = this.after(MARGIN_PAUSE, this.getRequiredMarginValue)
  }

  getRequiredMarginValue() {
    const orders = this.ordersToPlace()
    for (const { scripDetail: scrip } of orders) scrip.LTP = this.quotes.tick(scrip.scripDet).LTP
    return this.margin.estimate(legDetailsObject(orders, 'trigger'))
  }

  /** The text of an order's quantity box: lots, but units in a recommended cart. */
  selLot(order: CartOrder) {
    const quantity = this.quantityToPlace(order)
    return this.recoOrderCartFlag ? String(quantity) : boxOf(order.scripDetail, 'Lot', quantity)
  }

  stepQuantity(order: CartOrder, direction: Direction) {
    const scrip = order.scripDetail
    this.changeQuantity(order, stepBox(scrip, 'Lot', lotsOf(scrip, quantityOf(scrip)), direction).box)
  }

  changeQuantity({ scripDetail: scrip }: CartOrder, lots: string) {
    const quantity = orderQuantityOf(scrip, 'Lot', lots)
    if (this.recoOrderCartFlag || !isWhole(scrip) || !isDigits(lots) || quantity === quantityOf(scrip)) return
    scrip.Quantity = quantity
    g.User.showPlaceOrderBtn = false
    this.estimateSoon()
  }

  changeMultiplierValue(direction: Direction) {
    const next = this.multiplier + (direction === 'plus' ? 1 : -1)
    this.enterMultiplierValue(String(Math.min(Math.max(next, 1), MOST_CARTS)))
  }

  enterMultiplierValue(text: string) {
    if (!this.recoOrderCartFlag || !isDigits(text)) return
    this.multiplier = text ? Number(text) || 1 : 0
    this.estimateSoon()
  }

  /** Opens the order in the ticket, which writes it back into the open cart. */
  showPopUpOrderEntry(order: CartOrder) {
    if (this.recoOrderCartFlag) return
    const scrip = cartOrderOf(order).scripDetail
    if (!isWhole(scrip)) return
    openOrder(scrip.TransactionType === c.C_S_ORDER_SELL_TEXT ? 'S' : 'B', scrip, {
      pageSource: c.C_V_ORDERCART_PAGENO,
      fields: {
        orderQty: quantityOf(scrip),
        productType: ticketProductOf(scrip),
        orderType: scrip.OrderType,
        validity: scrip.validity,
        day: Number(scrip.validity_days) || 0,
        isamo: Boolean(scrip.is_amo),
        hasOwnAmo: Boolean(order.hasOwnAmo),
        discQty: Math.trunc(Number(scrip.disclosed_quantity)) || 0,
        orderPrice: Number(scrip.Price) || 0,
        orderTrigPrice: Number(scrip.TriggerPrice) || 0,
        updateCart: (changed, prices) => updateOrdercart(order, changed, prices),
      },
    })
  }
}
