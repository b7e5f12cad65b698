/*
 * Holds the state and the openers that the cart tests share. Navigation is mocked, so `editor` and
 * `confirmation` do its work: they put the cart in place, make the page and call its entry hooks
 * in order. The pages pass through `shown`, which notes them for the clean-up after each test. One
 * sign-in and one set of saved carts serve a whole test file, so changes to a saved cart at the
 * broker outlast the test that made them.
 */
import { afterEach, beforeAll, beforeEach, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { make, type Screen } from '@/core/screen'
import { g } from '@/core/state'
import { savesDone, updateGlobalCartData } from '@/ordercart/cart/saved-carts'
import { AddScripOrdercartPage } from '@/ordercart/editor/add-scrip-ordercart.page'
import { OrderCartPage } from '@/ordercart/list/order-cart.page'
import { cartConfirmation, cartResult } from '@/ordercart/ordercart.routes'
import { ConfirmOrdercartPage } from '@/ordercart/placement/confirm-ordercart.page'
import { cartOf, type CartScrip } from '@/ordercart/public/default-order'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { closeTickets } from '@/orderentry/ticket/testing/open-ticket'
import { TransactionService } from '@/services'
import { share } from '../../../sandbox/accounts/practice-clients'
import { instruments } from '../../../sandbox/market/instruments'
import { cause, configure, logIn } from '../app'
import { scripOf } from '../sample-scrips'

// Sets up the cart screens' classes against the practice broker. Begin with `import './cart-screens'`: it mocks the
// screens' moves and dialogs.

const { ask, tell, back, backTo } = vi.hoisted(() => ({
  ask: vi.fn(),
  tell: vi.fn(),
  back: vi.fn(),
  backTo: vi.fn(),
}))
// Vitest lifts `vi.mock` above the imports, so its factories may use only what `vi.hoisted` has
// created before them.
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: ask }))
// Everything but `tell` stays real.
vi.mock('@/ui/overlays', async (original) => ({ ...(await original<object>()), tell }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back, backTo, go: vi.fn() }))
vi.spyOn(console, 'error').mockImplementation(() => {})
export const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
export const lastingToast = vi.spyOn(toastservice, 'showWithButton').mockReturnValue(undefined)
vi.spyOn(toastservice, 'showAtBottomWithTimeOption').mockImplementation(() => {})
export const toConfirmation = vi.spyOn(cartConfirmation, 'go').mockImplementation(() => {})
export const toResult = vi.spyOn(cartResult, 'replace').mockImplementation(() => {})
export const toTicket = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
/**
 * These three spies have no replacement: the calls still reach the broker and are only recorded.
 */
export const margins = vi.spyOn(TransactionService, 'getOrderMarginInfo')
export const updates = vi.spyOn(TransactionService, 'updateOrdercart')
export const placements = vi.spyOn(TransactionService, 'placeCartOrders')

export const userId = 'ZOLT02'
/**
 * Reads the app's own list, which knows of changes made directly at the broker only after
 * `updateGlobalCartData`.
 */
export const saved = (name: string) => g.User.allOrdercartList.find((cart) => cart.ordercartName === name)!
export const symbolsOf = (orders: object[] = []) =>
  (orders as CartScrip[]).map((one) => one.scripDetail.symbol)
export const scrip = (symbol: string) => ({ scripDetail: scripOf(share(symbol)) })
export const contract = (symbol: string, kind: string) => ({
  scripDetail: scripOf(instruments.bySymbol(symbol).find((row) => row.sInstrumentName === kind)!),
})

const opened: Screen[] = []
export function shown<Page extends Screen>(page: Page) {
  opened.push(page)
  page.lifespan.enter()
  return page
}

export async function enter(page: AddScripOrdercartPage) {
  // Plays the return from another screen; `shown` has already entered the page once.
  page.lifespan.leave()
  page.lifespan.enter()
  await page.onWillEnter()
  return page
}

export function editor(name?: string) {
  // With a name the list screen opens the saved cart; without one the editor takes the cart
  // already open in `g.User`.
  if (name) make(OrderCartPage).editOrderCart(saved(name))
  return enter(shown(make(AddScripOrdercartPage)))
}

/** The confirmation after its checks: of a cart of the list, or else of what the editor has handed over. */
export async function confirmation(name?: string) {
  // The mocked `go` delivers nothing, so the record of its last call is put in by hand below.
  const [handed] = toConfirmation.mock.lastCall ?? []
  if (name) make(OrderCartPage).ordercartConfirm(saved(name))
  else if (handed) cartConfirmation.put(handed)
  const page = shown(make(ConfirmOrdercartPage))
  await page.onCreate()
  await page.onDidEnter()
  return page
}

/** Opens a new cart with one order, which has these fields. */
export function openWith(one: CartScrip, fields: object = {}) {
  const cart = cartOf([one])
  // Set after `cartOf` has filled in its defaults, so that these fields win.
  Object.assign(cart.orders[0]!.scripDetail, fields)
  g.User.ordercartItem = cart
}

beforeAll(async () => {
  await configure()
  await logIn(userId)
  await cause('scenario', { userId, name: 'carts' })
  // Eleven orders are one more than a margin request takes, which makes the editor send two
  // batches.
  await cause('scenario', { userId, name: 'long-cart', count: 11 })
})
beforeEach(async () => {
  await cause('faults/clear')
  await cause('client', { userId, cash: 1e8 })
  // Fetched before the mocks are cleared, so that this request counts in no test.
  await updateGlobalCartData()
  vi.clearAllMocks()
  // `clearAllMocks` keeps implementations, so `ask` is reset as well; otherwise a refusal set by
  // one test would answer in the next.
  ask.mockReset().mockResolvedValue(true)
})
afterEach(async () => {
  // Real timers come back first, since the waiting below may depend on them.
  vi.useRealTimers()
  // `splice(0)` empties the list while handing out its pages, so none is finished twice.
  opened.splice(0).forEach((page) => page.lifespan.finish())
  closeTickets()
  // Keeps a save still under way from reaching into the next test.
  await savesDone()
})

export { ask, back, backTo, tell }
