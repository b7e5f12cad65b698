import { send } from '@/account/send'
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { checkDepositoryForCart } from '@/depository/public/depository-check'
import { instrumentText, refusedText } from '@/exchange/orders/wording'
import { confirmBans, noticesExpiry } from '@/orderentry/public/bans'
import { confirmCautions } from '@/orderentry/public/cautions'
import { checkMayTrade } from '@/orderentry/public/open-order'
import { TransactionService } from '@/services'
import { back } from '@/ui/stack'
import { checkMarketStatus, sameMarkets } from '../cart/after-market-marks'
import { openCart } from '../cart/cart'
import { CartMargin, legDetailsObject } from '../cart/cart-margin'
import {
  draftOf,
  getOrderCartReqBody,
  hasExpired,
  isWhole,
  type CartOrder,
  type WholeOrder,
} from '../cart/cart-order'
import { checkHoldings, heldSells } from '../cart/holdings-check'
import { checkQuantities } from '../cart/quantity-check'
import { awaitSaves, removeExpiredScrips, saveCart } from '../cart/saved-carts'
import { cartConfirmation, cartResult } from '../ordercart.routes'
import { backToCartList } from '../public/open-cart'

/** The last look at a cart's orders, their checks, and their placement as one batch. */
export class ConfirmOrdercartPage extends Screen {
  private readonly cart = openCart()
  private readonly handed = cartConfirmation.take()
  /** The orders to place. Dropping one from this list leaves the cart as it is. */
  cartScripList: CartOrder[] = (this.handed?.orders ?? this.cart.orders).filter((order) => !hasExpired(order))
  readonly margin = new CartMargin()
  /** `stopped`: a check failed, or the user declined its question. */
  stage: 'new' | 'checking' | 'stopped' | 'ready' | 'sending' | 'placed' = 'new'
  private checksExpiry = 0

  /** Incomplete orders don't pass the checks. */
  private get scrips() {
    return this.cartScripList.map(({ scripDetail }) => scripDetail).filter(isWhole)
  }

  private get isShown() {
    return this.lifespan.phase !== 'left' && this.lifespan.phase !== 'gone'
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('CONFIRM ORDER CART', 'CONFIRM_ORDERCART')
    void removeExpiredScrips(this.cart)
    const { orders, approxAmount, availableAmount } = this.handed ?? {}
    // Without an expired order the rest needs another margin.
    return approxAmount === undefined || orders?.length !== this.cartScripList.length
      ? this.getRequiredMarginValue()
      : this.margin.show(approxAmount, availableAmount)
  }

  onDidEnter() {
    if (this.stage === 'new' && this.cartScripList.length) return this.check()
  }

  /** The result of orders that are on their way must still be shown. */
  onBack() {
    return this.stage === 'sending'
  }

  getRequiredMarginValue() {
    return this.margin.estimate(legDetailsObject(this.cartScripList, 'limit'))
  }

  async check() {
    if (this.stage !== 'new' && this.stage !== 'stopped') return
    this.stage = 'checking'
    this.checksExpiry = noticesExpiry()
    let hasPassed = false
    try {
      // The marks are those of the hour at which the cart was saved or its editor opened.
      await checkMarketStatus(this.cartScripList)
      hasPassed =
        this.isShown &&
        checkQuantities(this.cartScripList) &&
        (await confirmCautions(this.scrips)) &&
        this.isShown &&
        (await confirmBans(this.scrips)) &&
        this.isShown &&
        (await this.checkEDISScripsValidations())
    } finally {
      this.stage = hasPassed ? 'ready' : 'stopped'
    }
  }

  private async checkEDISScripsValidations() {
    const holdings = await checkHoldings(this.cartScripList)
    if (!holdings || !this.isShown) return false
    const { placeable, message } = holdings
    const agrees =
      !message || (await askToGoOn(undefined, message, [placeable.length ? 'Confirm' : 'Edit', 'Cancel']))
    if (agrees && placeable.length) {
      this.cartScripList = placeable
      return true
    }
    if (!this.isShown) return false
    back()
    if (agrees) backToCartList()
    return false
  }

  async placeCartOrders() {
    if (this.stage !== 'ready' || !this.scrips.every((scrip) => checkMayTrade(scrip))) return
    if (Date.now() >= this.checksExpiry) {
      this.stage = 'stopped'
      toastservice.showWithButton('Your cart was open for long and is checked again. Please confirm anew.')
      return this.check()
    }
    this.stage = 'sending'
    const { isHeldBack } = this.cart
    try {
      if (await this.authorise()) await this.send(isHeldBack)
    } finally {
      if (this.stage === 'sending') this.stage = 'ready'
    }
  }

  private async authorise() {
    const sales = this.scrips
      .map(draftOf)
      .map(({ side, product, scrip, quantity }) => ({ side, productType: product, scrip, quantity }))
    return (await checkDepositoryForCart(sales)).goOn
  }

  /** The marks are those of now. Sells that the client no longer holds must go before the rest can be confirmed. */
  private async beginAgain(reason: string) {
    toastservice.showWithButton(reason)
    if (!this.isShown) return
    this.stage = (await this.checkEDISScripsValidations()) ? 'ready' : 'stopped'
  }

  /** The editor closes with the result, and would take with it what could not be saved before. */
  private saveAgain() {
    const { ordercartName, recoId, isHeldBack } = this.cart
    const isSaved = !this.handed || (this.cart === openCart() && g.User.showPlaceOrderBtn)
    // What the client has declined to save is not saved behind their back.
    if (ordercartName && !recoId && !isSaved && !isHeldBack) void saveCart(this.cart)
  }

  private async send(wasHeldBack = false) {
    if (!(await awaitSaves(this.cart, this))) return
    // The save's question came after the tap: its "Cancel" stops the orders too. They go out with the next tap.
    if (this.cart.isHeldBack && !wasHeldBack) return
    const { userId } = g.User
    const { ordercartId = '', ordercartName = '', recoId } = this.cart
    const requestOf = (scrip: WholeOrder) => getOrderCartReqBody(scrip, String(recoId ?? ordercartId))
    // When the holdings can't be read, the marks must not change while the client confirms again.
    const held = heldSells(this.cartScripList).recheck()
    const outcome = await send(
      { from: this, restsOn: [sameMarkets(this.cartScripList, held), { recheck: () => held }] },
      () =>
        TransactionService.placeCartOrders({
          ordercartId,
          ordercartName,
          orders: this.scrips.map(requestOf),
        }),
      this.scrips.map((scrip) => `${scrip.TransactionType} ${instrumentText(scrip)}`),
    )
    if (outcome.cause === 'session-expired') return
    // The cart is none of the next client's business.
    if (g.User.sessionId && g.User.userId !== userId) return
    if (outcome.cause === 'changed') return this.beginAgain(outcome.reason)
    const hasAnswers = Array.isArray(outcome.reply?.data) && outcome.reply.data.length > 0
    if (outcome.state === 'refused' && !hasAnswers) return toastservice.showAtBottom(refusedText)

    this.stage = 'placed'
    if (!g.User.sessionId)
      return toastservice.showWithButton(
        'Your cart was sent before you were logged out. Please check your orders.',
      )
    this.saveAgain()
    if (this.isShown) cartResult.replace(outcome)
    // Another screen, such as that of a push message, has come in between and must not be replaced.
    else cartResult.go(outcome)
  }
}
