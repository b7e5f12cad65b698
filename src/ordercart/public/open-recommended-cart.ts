import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import type { OrderCart } from '@/services'
import { workingCopyOf } from '../cart/cart'
import { backToOpenCart } from './open-cart'

/**
 * Opens a cart that the broker recommends, as `getOrdercartDetails` returns it. Its orders are placed with `recoId` as
 * their identifier. The cart itself is never saved; the user can customise a copy.
 */
export function openRecommendedCart(cart: Partial<OrderCart>, recoId: Numeric) {
  // A push message may lack the id. Without any, the cart would pass for the client's own, to be saved and deleted.
  const identifier = String(recoId || cart.ordercartId || '')
  g.User.ordercartItem = { ...workingCopyOf(cart), recoId: identifier }
  backToOpenCart()
}
