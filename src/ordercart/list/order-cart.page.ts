import { atMost } from '@/core/at-most'
import { AnalyticsService } from '@/core/log'
import type { OrderCart } from '@/core/records'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { offersOrderCarts } from '@/exchange/permissions'
import type { Loaded } from '@/ui/components'
import { go } from '@/ui/stack'
import { workingCopyOf } from '../cart/cart'
import { checkQuantities } from '../cart/quantity-check'
import { deleteCart, savesDone, updateGlobalCartData } from '../cart/saved-carts'
import { backToOpenCart, forgetOrderCart } from '../public/open-cart'

/** The user's saved carts. */
export class OrderCartPage extends Screen {
  readonly mayCreate = offersOrderCarts() && !g.User.isGuestUser
  showDeleteCartPopup = false
  /** The cart that the delete sheet asks about. */
  orderCartObj: OrderCart = {}
  private state: Loaded<unknown>['state'] = 'loading'
  private hasLoaded = false

  get carts(): Loaded<OrderCart[]> {
    const { state } = this
    if (state === 'ready') return { state, data: g.User.allOrdercartList }
    const data = this.hasLoaded ? g.User.allOrdercartList : undefined
    return state === 'failed'
      ? { state, data, reason: 'Your order carts could not be loaded.' }
      : { state, data }
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('ORDER CART', 'ORDER_CART')
  }

  onWillEnter() {
    g.User.createNewCartFlag = false
    return this.getAllOrdercarts()
  }

  async getAllOrdercarts() {
    this.state = 'loading'
    // A later save changes the list itself.
    await atMost(3000, savesDone())
    const isLoaded = g.User.isGuestUser || (await updateGlobalCartData())
    this.hasLoaded ||= isLoaded
    this.state = isLoaded ? 'ready' : 'failed'
  }

  /** The phone's date of the last change, "05/01/2024". */
  cartLastModifyDate({ modifiedAt }: OrderCart) {
    const date = new Date(modifiedAt ?? NaN)
    return Number.isNaN(date.getTime()) ? '-' : date.toLocaleDateString('en-GB')
  }

  createNewOrderCart() {
    forgetOrderCart()
    g.User.createNewCartFlag = true
    go('lookup')
  }

  editOrderCart(cart: OrderCart) {
    g.User.ordercartItem = workingCopyOf(cart)
    g.User.showPlaceOrderBtn = true
    backToOpenCart()
  }

  ordercartConfirm(cart: OrderCart) {
    const copy = workingCopyOf(cart)
    if (!checkQuantities(copy.orders)) return
    g.User.ordercartItem = copy
    go('confirm-ordercart')
  }

  delConfirmPopup(cart: OrderCart) {
    this.orderCartObj = cart
    this.showDeleteCartPopup = true
  }

  async deleteCart() {
    if (await deleteCart(this.orderCartObj)) await this.getAllOrdercarts()
  }
}
