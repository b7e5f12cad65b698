import type { Numeric } from '@/market/numbers'
import { path } from '../gateway'
import type { BatchResult, CartPlacement, OrderCart, OrderCartToSave } from '../records'
import { get, post, put, remove } from './calls'

const address = 'v1/ordercart'

export const createOrdercart = (cart: OrderCartToSave) =>
  post<Pick<OrderCart, 'ordercartId'>[]>('createOrdercart', address, cart)

export const updateOrdercart = (cart: OrderCartToSave) => put('updateOrdercart', address, cart)

export const getAllOrdercarts = () => get<OrderCart[]>('getAllOrdercarts', address)

/** An empty record when there is no such cart. */
export const getOrdercartDetails = (cartId: Numeric) =>
  get<Partial<OrderCart>>('getOrdercartDetails', path`v1/ordercart/${cartId}`)

export const deleteOrdercart = (cartId: Numeric) => remove('deleteOrdercart', path`v1/ordercart/${cartId}`)

export const placeCartOrders = (cart: CartPlacement) =>
  post<BatchResult[]>('placeCartOrders', `${address}/placecartorders`, cart)
