import { computed } from 'vue'
import type { Order } from '@/account/order-rows'
import { g } from '@/core/state'
import { convertXmlToJson, TransactionService } from '@/services'

const MAX_NAME_LENGTH = 10

const identifierOf = (order: Order) => ('order_identifier' in order && order.order_identifier) || ''

/** The user's carts and the broker's recommended ones. The latter must not get into the user's own list. */
const carts = computed(() => {
  const saved = g.User.allOrdercartList.map((cart) => ({
    id: String(cart.ordercartId),
    name: cart.ordercartName ?? '',
  }))
  const recommended = g.globalRecoData
    .flatMap(({ sRecoDetails }) => convertXmlToJson(sRecoDetails))
    .filter(({ sRecoGroup }) => sRecoGroup?.includes('1D'))
    .map(({ sRecoId = '', sFormattedReco = '' }) => ({ id: sRecoId, name: sFormattedReco }))
  return [...saved, ...recommended].filter(({ id, name }) => id && name)
})

/** Returns the order with the name of the cart that it was placed from, or the order itself. */
export function withCartName(order: Order): Order {
  const identifier = String(identifierOf(order))
  if (!identifier) return order
  // An exact match comes first: the identifier "12" also contains the id of cart 1.
  const cart =
    carts.value.find(({ id }) => id === identifier) ??
    carts.value.findLast(({ id }) => identifier.includes(id))
  if (!cart) return order
  const { name } = cart
  const ordercartName = name.length > MAX_NAME_LENGTH ? `${name.slice(0, MAX_NAME_LENGTH)}...` : name
  return { ...order, ordercartName, fullCartName: name }
}

/** Requests the user's carts if these orders need their names and the login has brought none. */
export async function loadCartsFor(orders: readonly Order[]) {
  const { User } = g
  if (User.allOrdercartList.length || !orders.some(identifierOf)) return
  const reply = await TransactionService.getAllOrdercarts().catch(() => undefined)
  if (Array.isArray(reply?.data)) User.allOrdercartList = reply.data
}
