/*
 * Manages a client's named order carts and places their orders. Carts live in client.carts, where
 * names are unique regardless of case, and row turns them into the shape of the reply. Their
 * orders are kept as they were sent and are not checked on saving. Placing works on the orders in
 * the request, not on those in the cart, and hands them to placeAll.
 */
import type { Client } from '../../accounts/client'
import { clock } from '../../clock'
import { recommendedCarts } from '../../corporate/recommendations'
import { newCart, type Cart } from '../../exchange/carts'
import { Refusal } from '../../http/router'
import { fieldsOf, listOf, refusal, success, textOf } from '../gateway'
import { placeAll } from './orders.routes'
import { trading } from './requests'

const row = (cart: Cart) => ({
  ordercartId: cart.id,
  ordercartName: cart.name,
  orders: cart.orders,
  version: '1',
  createdBy: cart.createdBy,
  modifiedBy: cart.modifiedBy,
  executedNoTime: cart.timesPlaced,
  modifiedAt: new Date(cart.modifiedAt).toISOString(),
})

/** The orders come as JSON text. */
function ordersOf(value: unknown): unknown[] {
  if (typeof value !== 'string') return listOf(value)
  try {
    // Empty text counts as an empty list, as JSON.parse would fail on it.
    return listOf(JSON.parse(value || '[]'))
  } catch {
    throw new Refusal(400, 'orders is not valid')
  }
}

const own = ({ carts }: Client, id: unknown) => carts.find((cart) => cart.id === textOf(id))

/**
 * An update passes the cart's own id, so that a cart may keep its name; a new cart is compared
 * with all. "Morning" clashes with "MORNING".
 */
const isTaken = ({ carts }: Client, name: string, id?: string) =>
  carts.some((cart) => cart.id !== id && cart.name.toUpperCase() === name.toUpperCase())

export const routes = [
  trading('GET', 'v1/ordercart', (_call, { carts }) => success(carts.map(row))),
  /** Carts that the broker recommends are found by their number, and are on nobody's list. */
  trading('GET', 'v1/ordercart/:id', ({ params }, client) => {
    const cart = own(client, params.id) ?? recommendedCarts().find(({ id }) => id === params.id)
    return success(cart ? row(cart) : {})
  }),
  trading('POST', 'v1/ordercart', ({ body }, client) => {
    const { ordercartName, orders } = fieldsOf(body)
    const name = textOf(ordercartName)
    if (!name || isTaken(client, name)) return refusal('There is another cart of this name')
    // The orders are parsed before the push, so unreadable text leaves no half-made cart behind.
    const cart = newCart(name, ordersOf(orders), client.userId)
    client.carts.push(cart)
    return success([{ ordercartId: cart.id }], { message: 'Cart created successfully' })
  }),
  trading('PUT', 'v1/ordercart', ({ body }, client) => {
    const { ordercartId, ordercartName, orders } = fieldsOf(body)
    const cart = own(client, ordercartId)
    if (!cart) throw new Refusal(404, 'There is no such cart')
    // An empty or missing name keeps the present one.
    const name = textOf(ordercartName) || cart.name
    if (isTaken(client, name, cart.id)) return refusal('There is another cart of this name')
    // The cart is changed in place, so its id, creator and count of placings survive. The new
    // orders replace the old ones entirely.
    Object.assign(cart, {
      name,
      orders: ordersOf(orders),
      modifiedBy: client.userId,
      modifiedAt: clock.now(),
    })
    return success([{ ordercartId: cart.id }], { message: 'Cart updated successfully' })
  }),
  trading('DELETE', 'v1/ordercart/:id', ({ params }, client) => {
    if (!own(client, params.id)) throw new Refusal(404, 'There is no such cart')
    client.carts = client.carts.filter(({ id }) => id !== params.id)
    return success(undefined, { message: 'Cart deleted successfully' })
  }),
  trading('POST', 'v1/ordercart/placecartorders', ({ body }, client) => {
    const { ordercartId, orders } = fieldsOf(body)
    const cart = own(client, ordercartId)
    // Counts one placing per request, however many orders it holds and whether or not they
    // succeed. An id that isn't among the client's own, such as a recommended cart's, is not
    // counted, but its orders are placed all the same.
    if (cart) cart.timesPlaced++
    return { status: true, message: '', data: placeAll(client, orders) }
  }),
]
