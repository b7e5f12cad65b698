import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'
import { path, unread } from '../gateway'
import type { CartPlacement, OrderCartToSave } from '../records'
import { cartIfAny, createdCart, orderCart } from '../records/carts'
import { batchResults } from '../records/orders'
import { get, post, put, remove } from './calls'

const address = 'v1/ordercart'

export const createOrdercart = (cart: OrderCartToSave) =>
  post('createOrdercart', address, cart, { data: rows(createdCart) })

export const updateOrdercart = (cart: OrderCartToSave) => put('updateOrdercart', address, cart, unread)

// Carts are never read from the cache: a cart is saved as a whole, so an old copy would undo newer changes.
export const getAllOrdercarts = () => get('getAllOrdercarts', asking(address), { data: rows(orderCart) })

/** No data when there is no such cart. */
export const getOrdercartDetails = (cartId: Numeric) =>
  get('getOrdercartDetails', asking(path`v1/ordercart/${cartId}`), { data: cartIfAny })

export const deleteOrdercart = (cartId: Numeric) =>
  remove('deleteOrdercart', path`v1/ordercart/${cartId}`, unread)

export const placeCartOrders = (cart: CartPlacement) =>
  post('placeCartOrders', `${address}/placecartorders`, cart, batchResults)
