import { askToGoOn } from '@/core/dialogs/question'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { confirmBans } from '@/orderentry/public/bans'
import { confirmCautions } from '@/orderentry/public/cautions'
import { checkHoldings } from '../cart/holdings-check'
import { checkQuantities } from '../cart/quantity-check'
import { awaitSaves, saveCart } from '../cart/saved-carts'
import { cartConfirmation } from '../ordercart.routes'
import type { AddScripOrdercartPage } from './add-scrip-ordercart.page'

const banTexts = {
  question: 'Above Security is in banned list, do you want to continue?',
  failure: 'Something went wrong, please try again later.',
}

/** The way from the editor's button to the confirmation: checks, saving, holdings. */
export class CartPlacing extends Model {
  isBusy = false

  constructor(private readonly page: AddScripOrdercartPage) {
    super()
  }

  private get scrips() {
    return this.page.cartScripList.map(({ scripDetail }) => scripDetail)
  }

  async openCartSavePopup() {
    if (this.isBusy || !this.page.multiplier) return
    const { cart } = this.page
    this.isBusy = true
    try {
      // A push message may have put another cart in its place, which nobody has asked to place.
      if ((await this.check()) && this.page.cart === cart) await this.saveAndPlaceOrderData()
    } finally {
      this.isBusy = false
    }
  }

  private async check() {
    const { page } = this
    return (
      // Whether the cart needs a name or a save is known only once earlier saves have ended.
      (await awaitSaves(page.cart, page)) &&
      page.isShown &&
      this.checkQuantities() &&
      (await confirmCautions(this.scrips, { recordsAnswer: false })) &&
      (await confirmBans(this.scrips, banTexts)) &&
      page.isShown
    )
  }

  checkQuantities() {
    const { cartScripList } = this.page
    if (checkQuantities(cartScripList)) return true
    if (cartScripList.length) g.User.showPlaceOrderBtn = false
    return false
  }

  private async saveAndPlaceOrderData() {
    const { page } = this
    if (!page.cart.ordercartId && !page.recoOrderCartFlag) return page.actions.askName(false)
    page.takeLastPrices()
    if (!page.showPlaceOrderBtn) void saveCart(page.cart)
    await this.ordercartConfirm()
  }

  /** Sells that exceed the holdings are left out of the placement, but stay in the cart. */
  async ordercartConfirm() {
    const { page } = this
    const { cart } = page
    const isStillOpen = () => page.isShown && page.cart === cart
    const approxAmount = page.margin.current
    const holdings = await checkHoldings(page.ordersToPlace())
    if (!holdings || !isStillOpen()) return
    const { placeable, message } = holdings
    if (message) {
      const agrees = await askToGoOn(
        undefined,
        message,
        placeable.length ? ['Place Order', 'Edit'] : ['Edit'],
      )
      if (!agrees || !placeable.length || !isStillOpen()) return
    }
    cartConfirmation.go({ orders: placeable, approxAmount, availableAmount: page.margin.availableAmount })
  }
}
