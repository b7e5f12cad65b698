import type { OrderCart } from '@/core/records'
import { g } from '@/core/state'
import { cartOrderOf, type CartOrder } from './cart-order'

/** The cart that is being edited or placed. Without `ordercartId` it has not been saved yet. */
export type OpenCart = Omit<OrderCart, 'orders'> & {
  orders: CartOrder[]
  /** The latest save was not made, because another device has changed or deleted the saved cart. */
  isHeldBack?: boolean
}

export const emptyCartText = 'Minimum one scrip is required in cart to place an order'

/** The records of `allOrdercartList` change only with a save, so every screen works on a copy. */
export const workingCopyOf = (cart: OrderCart): OpenCart => ({
  ...cart,
  orders: (cart.orders ?? []).map(cartOrderOf),
})

/** Returns `g.User.ordercartItem`, or an empty cart when none is open. */
export function openCart() {
  g.User.ordercartItem.orders ??= []
  return g.User.ordercartItem as OpenCart
}

export const isSameCart = (one: OrderCart, other: OrderCart) =>
  one === other || (Boolean(one.ordercartId) && String(one.ordercartId) === String(other.ordercartId))

export const nameOf = (cart: OrderCart) => (cart.ordercartName ?? '').toUpperCase()
