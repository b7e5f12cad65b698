import { toastservice } from '@/core/dialogs'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { back } from '@/ui/stack'
import { nameOf, workingCopyOf, type OpenCart } from '../cart/cart'
import { cartOrderOf, keyOf } from '../cart/cart-order'
import { updateGlobalCartData } from '../cart/saved-carts'
import { alreadyInCart, defaultOrder, emptyCart, refusalOf, type CartScrip } from './default-order'
import { backToOpenCart, mayReplaceOpenCart } from './open-cart'

export interface SelectOrdercartProps {
  scripObject: CartScrip | CartScrip[]
}
export interface SelectOrdercartEvents {
  closeEvent: [result: { closePopUp: true }]
}

/** Adds scrips to a saved cart or to a new one, and leaves the host screen for the editor. Nothing is saved here. */
export class SelectOrdercart extends Widget<SelectOrdercartProps, SelectOrdercartEvents> {
  isOpen = true
  selectedId?: string

  /** The carts may be those of the login, and another device may have changed them since. */
  onCreate() {
    void updateGlobalCartData()
  }

  get options() {
    return g.User.allOrdercartList.map((cart) => ({ value: String(cart.ordercartId), text: nameOf(cart) }))
  }

  get selectedOrderCart() {
    return g.User.allOrdercartList.find((cart) => String(cart.ordercartId) === this.selectedId)
  }

  private get scrips() {
    return [this.props.scripObject].flat()
  }

  private get orders() {
    return this.scrips.map(defaultOrder).map(cartOrderOf)
  }

  closeCartListPopUp() {
    if (!this.isOpen) return
    this.isOpen = false
    this.emit('closeEvent', { closePopUp: true })
  }

  async addToCart() {
    if (!this.selectedOrderCart) return
    const cart = workingCopyOf(this.selectedOrderCart)
    const { orders } = this
    const most = settings.ordersPerCart
    if (cart.orders.length + orders.length > most)
      return toastservice.showAtBottom(`You cannot add more than ${most} order(s) in single cart.`)
    const held = cart.orders.map(keyOf)
    if (orders.some((order) => held.includes(keyOf(order)))) return toastservice.showAtBottom(alreadyInCart)
    await this.edit({ ...cart, orders: [...cart.orders, ...orders] })
  }

  createNewCart() {
    return this.edit({ ...emptyCart(), orders: this.orders })
  }

  private async edit(cart: OpenCart) {
    if (!this.isOpen) return
    const refusal = this.scrips.map(refusalOf).find(Boolean)
    if (refusal) return toastservice.showAtBottom(refusal)
    // The editor may lie below with another cart, or with changes of this one that the saved version lacks.
    if (!(await mayReplaceOpenCart()) || !this.isOpen) return
    g.User.ordercartItem = cart
    g.User.showPlaceOrderBtn = false
    this.closeCartListPopUp()
    back()
    backToOpenCart()
  }
}
