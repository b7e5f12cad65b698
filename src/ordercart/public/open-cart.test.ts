// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { clsUser, type OrderCart } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { TransactionService } from '@/services'
import { openCart, workingCopyOf } from '../cart/cart'
import { cartOrderOf } from '../cart/cart-order'
import { deleteCart, saveCart, updateGlobalCartData } from '../cart/saved-carts'
import { mayReplaceOpenCart } from './open-cart'
import { openRecommendedCart } from './open-recommended-cart'
import { SelectOrdercart } from './select-ordercart.component'

const { askToGoOn, stackBelow } = vi.hoisted(() => ({ askToGoOn: vi.fn(), stackBelow: vi.fn() }))
vi.mock('@/core/dialogs/question', () => ({ askToGoOn }))
vi.mock('@/ui/stack/moves', async (original) => ({
  ...(await original<object>()),
  ask: vi.fn(),
  stackBelow,
}))

const editor = 'add-scrip-ordercart'
const orders = [{ scripDetail: {} }]

test.each<[string, string, OrderCart, showPlaceOrderBtn: boolean, isAsked: boolean]>([
  ['a new cart', editor, { orders }, false, true],
  ['a saved cart with changes', editor, { ordercartId: '1', orders }, false, true],
  ['a saved cart', editor, { ordercartId: '1', orders }, true, false],
  ['a recommended cart', editor, { ordercartId: '1D1', recoId: 'R1', orders }, false, false],
  ['an empty cart', editor, { orders: [] }, false, false],
  ['a cart that has left the editor', 'order-cart', { ordercartId: '1', orders }, false, false],
])('%s gives way to another one', async (_, name, ordercartItem, showPlaceOrderBtn, isAsked) => {
  g.User = Object.assign(new clsUser(), { ordercartItem, showPlaceOrderBtn })
  stackBelow.mockReturnValue([{ name }])
  askToGoOn.mockReset().mockResolvedValue(false)
  expect(await mayReplaceOpenCart()).toBe(!isAsked)
  askToGoOn.mockResolvedValue(true)
  expect(await mayReplaceOpenCart()).toBe(true)
})

test('the selector keeps an unsaved cart of the editor when the client declines', async () => {
  g.User = Object.assign(new clsUser(), { ordercartItem: { orders }, showPlaceOrderBtn: false })
  stackBelow.mockReturnValue([{ name: editor }])
  askToGoOn.mockReset().mockResolvedValue(false)
  const selector = make(SelectOrdercart, { props: { scripObject: CommonMethods.getScripObject(scrip()) } })
  await selector.createNewCart()
  expect(askToGoOn).toHaveBeenCalledOnce()
  expect([g.User.ordercartItem.orders, selector.isOpen]).toEqual([orders, true])
})

test("a recommended cart never passes for the client's own, not even without its recommendation's id", () => {
  g.User = new clsUser()
  openRecommendedCart({ ordercartId: '1D1', orders: [] }, '')
  expect(g.User.ordercartItem).toMatchObject({ ordercartId: '1D1', recoId: '1D1' })
})

test("a cart whose save waits for another one is not written into the next client's", async () => {
  vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
  let answer!: (reply: { status: string }) => void
  const create = vi
    .spyOn(TransactionService, 'createOrdercart')
    .mockReturnValue(new Promise((resolve) => (answer = resolve)))
  g.User = new clsUser()
  const cart = { orders: [] }
  const saves = ['one', 'two'].map((name) => saveCart(cart, name))
  await vi.waitFor(() => expect(create).toHaveBeenCalled())
  g.User = new clsUser()
  answer({ status: 'error' })
  await Promise.all(saves)
  expect(create).toHaveBeenCalledOnce()
})

test('the carts of a slow load are shown although a later load has failed', async () => {
  g.User = new clsUser()
  let answer!: (reply: never) => void
  vi.spyOn(TransactionService, 'getAllOrdercarts')
    .mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
    .mockRejectedValueOnce(new Error())
  const loads = [updateGlobalCartData(), updateGlobalCartData()]
  answer({ status: 'success', data: [{ ordercartId: '1' }] } as never)
  expect(await Promise.all(loads)).toEqual([true, false])
  expect(g.User.allOrdercartList).toEqual([{ ordercartId: '1' }])
})

test.each([false, true])('a cart that has changed during its save is still unsaved: %s', async (changes) => {
  g.User = Object.assign(new clsUser(), { ordercartItem: { orders: [] } })
  vi.spyOn(TransactionService, 'getAllOrdercarts').mockRejectedValue(new Error())
  vi.spyOn(TransactionService, 'createOrdercart').mockImplementation(() => {
    if (changes) openCart().orders.push(cartOrderOf(orders[0]!))
    return Promise.resolve({ status: 'success', data: [{ ordercartId: '1' }] })
  })
  await saveCart(openCart(), 'one')
  expect([openCart().ordercartId, g.User.showPlaceOrderBtn]).toEqual(['1', !changes])
})

test('a cart that another device has changed is not replaced unasked while another cart is being deleted', async () => {
  vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
  const [before, changed] = ['2025-06-01', '2025-06-02'].map((modifiedAt, index) => ({
    ordercartId: '1',
    orders: orders.slice(index),
    modifiedAt,
  }))
  const other = { ordercartId: '2' }
  g.User = Object.assign(new clsUser(), { allOrdercartList: [before!, other] })
  let answer!: (reply: never) => void
  vi.spyOn(TransactionService, 'getAllOrdercarts')
    .mockResolvedValue({ status: 'success', data: [changed as never] })
    .mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  vi.spyOn(TransactionService, 'deleteOrdercart').mockResolvedValue({ status: 'success' } as never)
  askToGoOn.mockReset().mockResolvedValue(false)

  const saving = saveCart(workingCopyOf(before!))
  await deleteCart(other)
  answer({ status: 'success', data: [changed, other] } as never)
  await saving
  expect(askToGoOn).toHaveBeenCalledOnce()
  expect(g.User.allOrdercartList).toEqual([changed])
})
