import { toastservice } from '@/core/dialogs'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { replace } from '@/ui/stack'
import { nameOf, openCart } from '../cart/cart'
import { cartOrderOf } from '../cart/cart-order'
import type { ChooserParams } from '../ordercart.routes'
import { emptyCart } from '../public/default-order'
import { backToOpenCart } from '../public/open-cart'

/** Chooses which orders of the open cart stay in it, or go into its clone. Nothing changes before "Next". */
export class SelectScripOrdercartPage extends Screen<ChooserParams> {
  readonly removeScripFlag = this.params.purpose === 'remove'
  private readonly cart = openCart()
  readonly scripList = this.cart.orders
  readonly ordercartName = (this.params.purpose !== 'clone' && nameOf(this.cart)) || 'Order Cart'
  ticked = this.scripList.map(() => !this.removeScripFlag)

  get selectScrips() {
    return this.ticked.filter(Boolean).length
  }

  get selectedAll() {
    return this.selectScrips > 0 && this.selectScrips === this.scripList.length
  }

  selectItem(index: number) {
    this.ticked[index] = !this.ticked[index]
  }

  selectAll() {
    this.ticked.fill(!this.selectedAll)
  }

  scriplistOrdercart() {
    const { purpose } = this.params
    const kept = this.scripList.filter((_, index) => this.ticked[index] !== this.removeScripFlag)
    const most = settings.ordersPerCart
    if (!kept.length) return toastservice.showAtBottom('Can not remove all scrips from cart')
    if (kept.length > most)
      return toastservice.showAtBottom(`You cannot add more than ${most} scrip in single cart.`)

    if (purpose === 'clone') g.User.ordercartItem = { ...emptyCart(), orders: kept.map(cartOrderOf) }
    else g.User.ordercartItem = Object.assign(this.cart, { orders: kept })
    g.User.showPlaceOrderBtn = false
    // Going back to the watchlist first would make it discard the open cart.
    if (purpose) backToOpenCart()
    else replace('add-scrip-ordercart')
  }
}
