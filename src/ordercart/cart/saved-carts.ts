import { toRaw } from 'vue'
import { atMost } from '@/core/at-most'
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import type { OrderCart } from '@/core/records'
import type { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { replyText, TransactionService, type ApiResponse } from '@/services'
import { tell } from '@/ui/overlays'
import { isSameCart, nameOf, type OpenCart } from './cart'
import { cartOrderOf, getCartScripObject, hasExpired } from './cart-order'

// The user's carts on the gateway. None of these functions rejects: the service logs a failure, and a toast reports it.

/** The writes that have not ended. */
const writes = new Set<{ cart: OrderCart; end: Promise<unknown> }>()
let deletions = 0

/** Resolves when all writes so far have ended, or only those of `cart`. */
export const savesDone = (cart?: OrderCart) =>
  Promise.all([...writes].filter((write) => !cart || isSameCart(write.cart, cart)).map(({ end }) => end))

/** How long a cart's orders wait for its saves, in milliseconds. After that the prices have moved. */
const patience = 10_000

/**
 * Waits for the saves of a cart that is about to be placed: a new one has its id only then. Returns whether the screen
 * may go on. When that takes too long, the client is asked to confirm again.
 */
export async function awaitSaves(cart: OpenCart, { lifespan }: Pick<Screen, 'lifespan'>) {
  const begun = Date.now()
  const isSaved = Boolean(await atMost(patience, savesDone(cart)))
  if (lifespan.phase === 'gone') return false
  // A phone that sleeps stops its timers too.
  const isInTime = isSaved && Date.now() - begun <= patience
  if (!isInTime) toastservice.showAtBottom('Your cart is still being saved. Please confirm again.')
  return isInTime
}

/**
 * Returns the reply if it reports success. When it was lost, `madeAllTheSame` looks for the change among the carts, which
 * have been reloaded, and returns what the reply would have had.
 */
async function write<Data>(
  verb: string,
  send: () => Promise<ApiResponse<Data>>,
  madeAllTheSame: () => Data | undefined,
) {
  const reply = await send().catch(async (): Promise<ApiResponse<Data> | undefined> => {
    const data = (await updateGlobalCartData()) ? madeAllTheSame() : undefined
    return data && { status: 'success', data }
  })
  if (reply?.status === 'success') return reply
  toastservice.showAtBottom(`Unable to ${verb} ordercart, please try again later.`)
  return undefined
}

/** A cart is written whole, so its writes go out one after another. The next client doesn't get those that still wait. */
function inTurn<Result>(cart: OrderCart, work: () => Promise<Result>) {
  const user = toRaw(g.User)
  const result = savesDone(cart).then(() => (toRaw(g.User) === user ? work() : undefined))
  const write = { cart, end: result.catch(() => undefined) }
  writes.add(write)
  void write.end.then(() => writes.delete(write))
  return result
}

const timeOf = ({ modifiedAt }: OrderCart) => new Date(modifiedAt ?? 0).getTime() || 0

/** Reloads `g.User.allOrdercartList`, newest first. Returns whether that succeeded. */
export async function updateGlobalCartData(): Promise<boolean> {
  const { User } = g
  const before = deletions
  const reply = await TransactionService.getAllOrdercarts().catch(() => undefined)
  if (reply?.status !== 'success') return false
  // It would bring back a cart that has been deleted meanwhile.
  if (before !== deletions) return updateGlobalCartData()
  User.allOrdercartList = [...(reply.data ?? [])].sort((a, b) => timeOf(b) - timeOf(a))
  return true
}

const recordOf = (name: string, orders: string) => ({
  ordercartName: name.toUpperCase(),
  orders,
  version: '1',
  createdBy: g.User.userId,
  modifiedBy: g.User.userId,
  executedNoTime: 0,
})

type CartRecord = ReturnType<typeof recordOf> & Pick<OrderCart, 'ordercartId'>

const storedOrders = ({ orders }: Pick<OpenCart, 'orders'>) =>
  JSON.stringify(orders.map(({ scripDetail }) => ({ scripDetail: getCartScripObject(scripDetail) })))

/** Orders in one form, whether they are about to be saved or come from the gateway. */
const contentOf = (some: readonly object[]) => storedOrders({ orders: some.map(cartOrderOf) })

/** The ids of the saved carts with this name and these orders; undefined when there is none. */
function savedAs({ ordercartName, orders }: CartRecord) {
  const content = contentOf(JSON.parse(orders) as object[])
  const found = g.User.allOrdercartList.flatMap(({ ordercartId, ...saved }) =>
    ordercartId && nameOf(saved) === ordercartName && contentOf(saved.orders ?? []) === content
      ? [{ ordercartId }]
      : [],
  )
  return found.length ? found : undefined
}

const update = (record: CartRecord) =>
  write(
    'update',
    () => TransactionService.updateOrdercart(record),
    () => savedAs(record),
  )

/** The version that the cart's next save replaces. It is unknown if the carts cannot be read. */
async function takeVersion(cart: OpenCart) {
  const isRead = await updateGlobalCartData()
  cart.modifiedAt = isRead ? savedVersionOf(cart)?.modifiedAt : undefined
}

const savedVersionOf = (cart: OrderCart) => g.User.allOrdercartList.find((saved) => isSameCart(saved, cart))

/** Whether a save may replace the saved cart. The client decides about one that another device has changed. */
async function mayReplace(cart: OpenCart) {
  const { modifiedAt } = cart
  const before = savedVersionOf(cart)
  const user = toRaw(g.User)
  const isRead = Boolean(modifiedAt) && (await updateGlobalCartData())
  // The client has logged out meanwhile, and the next one may be there.
  if (toRaw(g.User) !== user) return false
  if (!isRead) return true
  const saved = savedVersionOf(cart)
  if (!saved) {
    // The next save makes it a new cart.
    cart.ordercartId = undefined
    toastservice.showWithButton('This cart has been deleted on another device. Save it again to keep it.')
    return false
  }
  if (saved.modifiedAt === modifiedAt) return true
  // A gateway may also date a cart anew when it counts that it has been placed.
  const isSame = JSON.stringify(saved.orders) === JSON.stringify(before?.orders)
  if (isSame && before?.modifiedAt === modifiedAt) return true
  // An earlier save has got through although it seemed to fail.
  if (contentOf(saved.orders ?? []) === contentOf(JSON.parse(storedOrders(cart)) as object[])) return true
  const question = 'This cart has been changed on another device. Do you want to replace it with this one?'
  return (await askToGoOn('Edit Cart', question, ['Replace', 'Cancel'])) ?? false
}

/** Creates the cart, or updates it if it has an id. With `name` it also gets that name. */
export function saveCart(cart: OpenCart, name?: string) {
  const orders = storedOrders(cart)
  // A new cart is placed under its name even if it cannot be saved.
  if (name && !cart.ordercartId) cart.ordercartName = name
  cart.isHeldBack = false
  return inTurn(cart, async () => {
    const { ordercartId } = cart
    if (ordercartId && !(await mayReplace(cart))) {
      cart.isHeldBack = true
      return
    }
    const ordercartName = name ?? cart.ordercartName ?? ''
    const record = recordOf(ordercartName, orders)
    const created = ordercartId
      ? undefined
      : await write(
          'create',
          () => TransactionService.createOrdercart(record),
          () => savedAs(record),
        )
    const reply = ordercartId ? await update({ ...record, ordercartId }) : created
    if (!reply) return

    cart.ordercartName = ordercartName
    cart.ordercartId = ordercartId ?? created?.data?.[0]?.ordercartId
    // Changes made while the request was under way are still unsaved.
    if (cart === g.User.ordercartItem && orders === storedOrders(cart)) g.User.showPlaceOrderBtn = true
    if (replyText(reply)) toastservice.showAtBottomWithTimeOption(replyText(reply), 1000)
    // The cart's orders wait for its save, but not for this.
    cart.modifiedAt = undefined
    void takeVersion(cart)
  })
}

/** Returns whether the cart was deleted. */
export const deleteCart = (cart: OrderCart) =>
  inTurn(cart, async () => {
    const { User } = g
    const reply = await write(
      'delete',
      () => TransactionService.deleteOrdercart(cart.ordercartId ?? ''),
      () => (User.allOrdercartList.some((saved) => isSameCart(saved, cart)) ? undefined : {}),
    )
    if (!reply) return false
    deletions++
    User.allOrdercartList = User.allOrdercartList.filter((saved) => !isSameCart(saved, cart))
    if (replyText(reply)) toastservice.showAtBottom(replyText(reply))
    return true
  })

/**
 * Drops the expired futures and options from the open cart and from its saved version, and tells the user. Unsaved
 * changes of the open cart are not saved by this.
 */
export async function removeExpiredScrips(cart: OpenCart) {
  const expiredScripCount = cart.orders.filter(hasExpired).length
  if (!expiredScripCount) return
  cart.orders = cart.orders.filter((order) => !hasExpired(order))

  const isDone = await inTurn(cart, async () => {
    if (cart.recoId || !cart.ordercartId) return true
    const saved = (await updateGlobalCartData()) ? savedVersionOf(cart) : undefined
    // What another device has changed since the cart was opened stays: the next save asks about it.
    if (!saved || saved.modifiedAt !== cart.modifiedAt) return true
    const remaining = (saved.orders ?? []).filter((order) => !hasExpired(cartOrderOf(order)))
    const record = { ...recordOf(nameOf(saved), JSON.stringify(remaining)), ordercartId: saved.ordercartId }
    if (!(await update(record))) return false
    saved.orders = remaining
    await takeVersion(cart)
    return true
  })
  if (!isDone) return
  const message = `This cart has found ${expiredScripCount} expired FNO orders and it has been deleted.`
  void tell(message, 'Expired Scrip Alert', 'Ok')
}
