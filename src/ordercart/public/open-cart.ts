import { askToGoOn } from '@/core/dialogs/question'
import { g } from '@/core/state'
import { backTo, current, go } from '@/ui/stack'
import { stackBelow } from '@/ui/stack/moves'
import { cartOf, type CartScrip } from './default-order'

/**
 * Shows the open cart, `g.User.ordercartItem`, in the editor. An editor that is already in the stack is reused: a
 * second one would lose the first one's state, and the back key would lead through both. Without one,
 * the editor opens above the current screen, so a screen that must not stay below it calls `back()` first.
 */
export function backToOpenCart() {
  backTo('add-scrip-ordercart')
}

/** The editor holds one cart. Asks before another one takes the place of orders that have not been saved. */
export async function mayReplaceOpenCart() {
  const { orders, ordercartId, recoId } = g.User.ordercartItem
  const isSaved = Boolean(recoId) || (Boolean(ordercartId) && g.User.showPlaceOrderBtn)
  const isInEditor = [...stackBelow(), current.value].some((screen) => screen?.name === 'add-scrip-ordercart')
  if (isSaved || !orders?.length || !isInEditor) return true
  return (await askToGoOn('Edit Cart', 'Cart not saved. Do you want to continue?', ['Yes', 'No'])) === true
}

/** Shows the list of carts, reusing the one in the stack if there is one. */
export function backToCartList() {
  backTo('order-cart')
}

/** Starts a new cart from a list of scrips, and opens the screen on which the user chooses among them. */
export function startCartFrom(scrips: readonly CartScrip[]) {
  forgetOrderCart()
  g.User.ordercartItem = cartOf(scrips)
  go('select-scrip-ordercart')
}

/** Discards the open cart, so that the search leaves its cart mode. */
export function forgetOrderCart() {
  g.User.ordercartItem = {}
  g.User.createNewCartFlag = false
}
