import { asking } from '@/core/http'
import type { Numeric } from '@/market/numbers'
import { path } from '../gateway'
import type { BatchResult, CartPlacement, OrderCart, OrderCartToSave } from '../records'
import { get, post, put, remove } from './calls'

const address = 'v1/ordercart'

export const createOrdercart = (cart: OrderCartToSave) =>
  post<Pick<OrderCart, 'ordercartId'>[]>('createOrdercart', address, cart)

export const updateOrdercart = (cart: OrderCartToSave) => put('updateOrdercart', address, cart)

// Carts are never read from the cache: a cart is saved as a whole, so an old copy would undo newer changes.
export const getAllOrdercarts = () => get<OrderCart[]>('getAllOrdercarts', asking(address))

/** An empty record when there is no such cart. */
export const getOrdercartDetails = (cartId: Numeric) =>
  get<Partial<OrderCart>>('getOrdercartDetails', asking(path`v1/ordercart/${cartId}`))

export const deleteOrdercart = (cartId: Numeric) => remove('deleteOrdercart', path`v1/ordercart/${cartId}`)

export const placeCartOrders = (cart: CartPlacement) =>
  post<BatchResult[]>('placeCartOrders', `${address}/placecartorders`, cart)
