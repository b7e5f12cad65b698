/*
 * Tests the editor, the list, the chooser and the selector of order carts against the practice
 * broker, from quantities and margin to saving beside a second phone. There are three copies of a
 * cart to keep apart: the one open in `g.User.ordercartItem`, the app's list read by `saved`, and
 * the broker's. A direct call to `TransactionService` plays the other phone, since it changes the
 * broker's copy behind the app's back, and `updateGlobalCartData` brings the list up to date.
 * Saved carts last for the whole file, so some tests depend on how an earlier one leaves them.
 */
import './cart-screens'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { openCart } from '@/ordercart/cart/cart'
import { deleteCart, saveCart, savesDone, updateGlobalCartData } from '@/ordercart/cart/saved-carts'
import { SelectScripOrdercartPage } from '@/ordercart/chooser/select-scrip-ordercart.page'
import { OrderCartPage } from '@/ordercart/list/order-cart.page'
import { cartOf, type CartScrip } from '@/ordercart/public/default-order'
import { openRecommendedCart } from '@/ordercart/public/open-recommended-cart'
import { SelectOrdercart } from '@/ordercart/public/select-ordercart.component'
import { openTicket } from '@/orderentry/ticket/testing/open-ticket'
import { nonTransactionService, TransactionService } from '@/services'
import { go } from '@/ui/stack'
import { share } from '../../../sandbox/accounts/practice-clients'
import { cause } from '../app'
import { nifty, part } from '../order-drafts'
import { scripOf } from '../sample-scrips'
import {
  ask,
  back,
  backTo,
  confirmation,
  contract,
  editor,
  enter,
  lastingToast,
  margins,
  openWith,
  placements,
  saved,
  scrip,
  symbolsOf,
  tell,
  toast,
  toConfirmation,
  toTicket,
  updates,
} from './cart-screens'
import { account, send } from './ticket-on-broker'

describe('quantities', () => {
  // The buttons go to the next multiple of the lot: from 120 up to 150 or down to 100, and not
  // below 0. Typed numbers count lots, so "3" gives 3 × 50 = 150. An empty field is 0, while "1.5"
  // and "x" leave the quantity alone.
  test.each([
    [120, 'plus', 150],
    [120, 'minus', 100],
    [50, 'minus', 0],
    [0, 'minus', 0],
    [50, '3', 150],
    [50, '', 0],
    [50, '1.5', 50],
    [50, 'x', 50],
  ] as const)('with a lot of 50, %i and "%s" give %i', async (Quantity, input, expected) => {
    // The lot is overridden, so that the numbers above hold whatever the real contract's lot is.
    openWith({ scripDetail: scripOf(nifty()) }, { MarketLot: 50, Quantity })
    const page = await editor()
    const order = page.cartScripList[0]!
    if (input === 'plus' || input === 'minus') page.stepQuantity(order, input)
    else page.changeQuantity(order, input)
    expect(order.scripDetail.Quantity).toBe(expected)
  })

  test('a broken lot or a zero stops the placement', async () => {
    const page = await editor('BROKENLOT')
    await page.placing.openCartSavePopup()
    // Emptying the field gives 0, which is a multiple of any lot and therefore needs a check of
    // its own.
    page.changeQuantity(page.cartScripList[0]!, '')
    await page.placing.openCartSavePopup()
    expect(lastingToast.mock.calls.flat()).toEqual([
      `NIFTY : Quantity should be a multiple of ${nifty().nRegularLot}`,
      'The entered quantity should not be zero.',
    ])
    expect(toConfirmation).not.toHaveBeenCalled()
    // The saved cart still has its two lots and 20: editing changes a separate copy until it is
    // saved.
    expect(saved('BROKENLOT').orders![0]).toMatchObject({
      scripDetail: { Quantity: 2 * nifty().nRegularLot + 20 },
    })
  })
})

test('the list and "Rename Cart" lead no broken lot to the confirmation', async () => {
  // From the list there is no editor in between, so the list has to check the lots itself.
  make(OrderCartPage).ordercartConfirm(saved('BROKENLOT'))
  expect(go).not.toHaveBeenCalled()

  openWith(scrip('SBIN'), { Quantity: 0 })
  const { actions } = await editor()
  actions.askName(true)
  actions.cartNewName = 'zero'
  await actions.saveOrderCart()
  // One from the list and one from the renaming.
  expect(lastingToast).toHaveBeenCalledTimes(2)
  expect(toConfirmation).not.toHaveBeenCalled()
})

describe('after-market marks', () => {
  // Spying again on a spied method returns the same spy, so it can be restored here without a
  // reference. `clearAllMocks` alone would leave the replaced market status in place.
  afterEach(() => void vi.spyOn(nonTransactionService, 'marketStatus').mockRestore())
  const reply = (marketStatus: string) => ({
    status: 'SUCCESS',
    data: [{ exchangeSegment: 'NSE_EQ', marketStatus }],
  })

  test.each([
    [true, 'OPEN', false],
    [false, 'AMO', true],
  ])('saved as %s and placed from the list while the market is %s: %s', async (is_amo, state, expected) => {
    vi.spyOn(nonTransactionService, 'marketStatus').mockResolvedValue(reply(state))
    // The stored mark contradicts the market in both rows, so a mark that was merely passed on
    // would fail.
    for (const { scripDetail } of saved('LONG').orders as CartScrip[]) scripDetail.is_amo = is_amo
    await (await confirmation('LONG')).placeCartOrders()
    // The mark is worked out anew from the market's status when a cart is placed from the list.
    expect(placements.mock.lastCall![0].orders[0]!.is_amo).toBe(expected)
  })

  test('a mark that the client has set in the ticket stays', async () => {
    vi.spyOn(nonTransactionService, 'marketStatus').mockResolvedValue(reply('AMO'))
    openWith(scrip('SBIN'))
    const page = await editor()
    const order = page.cartScripList[0]!
    // Set by the app, because the market reports AMO.
    expect(order.scripDetail.is_amo).toBe(true)
    page.showPopUpOrderEntry(order)
    // The move to the ticket is mocked, so its record is taken from the call and the ticket is
    // opened with it by hand.
    const [record] = toTicket.mock.lastCall!
    const ticket = openTicket(record.scripDetl!, record)
    // The ticket is still loading its notices; the draft is changed only after they have settled.
    await ticket.sending.notices.settled()
    // `hasOwnAmo` marks the choice as the client's own. The market still reports AMO, and the
    // `false` must survive that up to the request.
    Object.assign(ticket.draft, { isAmo: false, hasOwnAmo: true })
    await send(ticket)
    await enter(page)
    await page.placing.ordercartConfirm()
    await (await confirmation()).placeCartOrders()
    expect(placements.mock.lastCall![0].orders[0]!.is_amo).toBe(false)
  })
})

describe('margin', () => {
  test('batches number their legs on, and the available margin is that of one reply', async () => {
    const page = await editor('LONG')
    await page.getRequiredMarginValue()
    // The eleven orders go out as ten and one. The second request continues with leg 11, and only
    // the first is a BASKET.
    const [first, last] = margins.mock.calls.map(([request]) => request)
    expect(first).toMatchObject({ NoOfLegs: 10, MessageType: 'BASKET' })
    expect(last).toMatchObject({ Mode: 'N', LegDetails: [{ LegNo: 11 }] })
    expect(last).not.toHaveProperty('MessageType')
    // The spies keep the promises of the real replies, so the expected sums come from the broker's
    // own figures.
    const results = (await Promise.all(margins.mock.results.map(({ value }) => value))).map(
      ({ data }) => data.result,
    )
    // Required margins add up over the batches. The available margin describes the account and is
    // in each reply, so adding it up would count the same money twice.
    expect(page.margin.current).toBe(Number(results[0].ApproxMargin) + Number(results[1].ApproxMargin))
    expect(page.margin.availableAmount).toBe(Number(results[0].AvailableMargin))
  })

  test('a failed batch leaves no figure, and the margin of earlier orders is not handed on', async () => {
    const page = await editor('LONG')
    // One of the two batches fails, and the sum of the other alone must not be shown as the
    // margin.
    await cause('fault', { call: 'getOrderMarginInfo', status: 400, times: 1 })
    await page.getRequiredMarginValue()
    expect([page.margin.state, page.margin.approxAmountDisplay]).toEqual(['failed', '–'])

    // The quantity changes while this request is under way, so its reply belongs to the orders as
    // they were before.
    const late = page.getRequiredMarginValue()
    page.stepQuantity(page.cartScripList[0]!, 'plus')
    await late
    await page.placing.openCartSavePopup()
    // The confirmation gets no amount rather than an outdated one.
    expect(toConfirmation.mock.lastCall![0].approxAmount).toBeUndefined()
  })

  test('a short future needs margin, a sell of shares none', async () => {
    openWith({ scripDetail: scripOf(nifty()) }, { TransactionType: 'SELL' })
    expect((await confirmation()).margin.current).toBeGreaterThan(0)
    openWith(scrip('ITC'), { TransactionType: 'SELL' })
    expect((await confirmation()).margin.current).toBe(0)
  })
})

describe('a recommended cart', () => {
  async function recommended() {
    // 'R7' comes back below as the `order_identifier` of the placed orders.
    openRecommendedCart((await TransactionService.getOrdercartDetails('1D3')).data!, 'R7')
    const page = await editor()
    return { page, lot: page.cartScripList[0]!.scripDetail.MarketLot }
  }

  test('is placed at base × carts, also after a return from the confirmation, and is never saved', async () => {
    const { page, lot } = await recommended()
    page.enterMultiplierValue('3')
    await page.placing.openCartSavePopup()
    await confirmation()
    // If the return multiplied quantities that were already multiplied, 3 and then 4 carts would
    // give 12 lots instead of 4.
    await enter(page)
    page.changeMultiplierValue('plus')
    expect(page.selLot(page.cartScripList[0]!)).toBe(String(4 * lot))
    await page.placing.openCartSavePopup()
    await (await confirmation()).placeCartOrders()
    expect(placements.mock.lastCall![0].orders[0]).toMatchObject({
      quantity: 4 * lot,
      order_identifier: 'R7',
    })
    // A recommended cart must not reach the client's saved carts, although it passes through the
    // same save step.
    expect(updates).not.toHaveBeenCalled()

    page.onDestroy()
    // Leaving the editor clears the open cart, so that the next one does not start with the
    // recommended orders.
    expect(g.User.ordercartItem).toEqual({})
  })

  // A typed 0 becomes 1, but an empty field counts as 0 and stops the placement. "plus" ends at
  // 999, while 5000 can still be typed.
  test.each([
    ['0', '', 1],
    ['5000', '', 5000],
    ['999', 'plus', 999],
    ['', '', 0],
    ['', 'plus', 1],
  ] as const)('"%s" %s gives %i carts', async (typed, step, expected) => {
    const { page } = await recommended()
    page.enterMultiplierValue(typed)
    if (step) page.changeMultiplierValue(step)
    await page.placing.openCartSavePopup()
    expect([page.multiplier, toConfirmation.mock.calls.length]).toEqual([expected, expected ? 1 : 0])
  })

  test('discloses the same part of an order, however many carts are placed', async () => {
    const { page, lot } = await recommended()
    page.cartScripList[0]!.scripDetail.disclosed_quantity = lot
    page.enterMultiplierValue('3')
    // The disclosed quantity is multiplied like the quantity: one lot in the base gives three for
    // three carts.
    expect(page.ordersToPlace()[0]!.scripDetail.disclosed_quantity).toBe(3 * lot)
  })

  test('is customised into an unsaved cart with the base quantities', async () => {
    const { page, lot } = await recommended()
    // Set to 3 so that the last check can tell: the customised cart must have one lot, not three.
    page.enterMultiplierValue('3')
    const chooser = make(SelectScripOrdercartPage, { params: { purpose: 'clone' } })
    chooser.selectItem(1)
    chooser.scriplistOrdercart()
    await enter(page)
    // `showPlaceOrderBtn` is true only while the open cart has no unsaved changes, here and in the
    // tests below.
    expect(page).toMatchObject({ recoOrderCartFlag: false, ordercartName: '', showPlaceOrderBtn: false })
    expect(page.ordersToPlace()).toMatchObject([{ scripDetail: { Quantity: lot } }])
  })
})

describe('editing and saving', () => {
  test('an order from the ticket keeps its terms through a save', async () => {
    const data = [{ exchangeSegment: 'NSE_EQ', marketStatus: 'AMO' }]
    // Replaced for one call only; later questions about the market get the broker's answer.
    vi.spyOn(nonTransactionService, 'marketStatus').mockResolvedValueOnce({ status: 'SUCCESS', data })
    const Price = part(share('SBIN'), 0.98)
    const terms = {
      OrderType: 'RL',
      Price,
      validity: 'GTD',
      validity_days: 5,
      sSurvMeasureDescription: 'ASM',
    }
    openWith(scrip('SBIN'), terms)
    const page = await editor()
    const order = page.cartScripList[0]!
    // The AMO mark comes from the market here, and the ticket takes it away below.
    expect(order.scripDetail.is_amo).toBe(true)
    page.actions.askName(false)
    page.actions.cartNewName = 'gtd'
    await page.actions.saveOrderCart()
    expect(page.showPlaceOrderBtn).toBe(true)

    page.showPopUpOrderEntry(order)
    const [record] = toTicket.mock.lastCall!
    const ticket = openTicket(record.scripDetl!, record)
    await ticket.sending.notices.settled()
    ticket.draft.isAmo = false
    await send(ticket)
    await enter(page)
    expect(page.showPlaceOrderBtn).toBe(false)

    // The cart has a name already, so this saves it in the background, and `savesDone` waits for
    // that.
    await page.placing.openCartSavePopup()
    await savesDone()
    // Read from the broker's account, not from the app's list, to see what was really stored.
    const [stored] = (await account()).carts.find(({ name }) => name === 'GTD')!.orders as CartScrip[]
    // The editor holds the price as a number; it is stored as text with two decimals.
    expect(stored!.scripDetail).toMatchObject({ ...terms, Price: Price.toFixed(2), is_amo: false })
    expect(Object.keys(stored!)).toEqual(['scripDetail'])
    // What the screens add for themselves must not be stored. A new field in `scripDetail` makes
    // this count fail and has to be decided on.
    expect(Object.keys(stored!.scripDetail)).toHaveLength(26)
  })

  test('of two orders for one scrip the ticket changes the one that was opened', async () => {
    openWith(scrip('SBIN'), { Quantity: 10 })
    // A second order for the same scrip, on the other side, so the scrip alone cannot tell which
    // one the ticket belongs to.
    const [sale] = cartOf([scrip('SBIN')]).orders
    Object.assign(sale!.scripDetail, { TransactionType: 'SELL', Quantity: 3 })
    g.User.ordercartItem.orders!.push(sale!)
    const page = await editor()
    page.showPopUpOrderEntry(page.cartScripList[0]!)
    const [record] = toTicket.mock.lastCall!
    const ticket = openTicket(record.scripDetl!, record)
    await ticket.sending.notices.settled()
    ticket.setQuantity(12)
    await send(ticket)
    expect(page.cartScripList.map(({ scripDetail: one }) => [one.TransactionType, one.Quantity])).toEqual([
      ['BUY', 12],
      ['SELL', 3],
    ])
  })

  test('expired contracts are not dropped from a cart that another phone has changed since', async () => {
    const { orders = [] } = saved('EXPIRED')
    // The first order is doubled, which makes the other phone's version one order longer than the
    // app's list.
    const elsewhere = [...orders, ...orders.slice(0, 1)]
    await TransactionService.updateOrdercart({
      ...saved('EXPIRED'),
      orders: JSON.stringify(elsewhere),
    } as never)
    await editor('EXPIRED')
    // The notice shows that the editor has found the expired contract; only then can the untouched
    // cart below prove anything.
    await vi.waitFor(() => expect(tell).toHaveBeenCalled())
    await updateGlobalCartData()
    // The other phone's orders are all there, the expired one included, because removing it from
    // the old copy would have lost the added one.
    expect(saved('EXPIRED').orders).toHaveLength(elsewhere.length)
    // Puts the cart back as it was, since the next test starts from it.
    await TransactionService.updateOrdercart({ ...saved('EXPIRED'), orders: JSON.stringify(orders) } as never)
    await updateGlobalCartData()
  })

  test('expired contracts leave the saved cart, and unsaved changes are not saved with that', async () => {
    const selector = make(SelectOrdercart, { props: { scripObject: { scripDetail: scripOf(nifty()) } } })
    selector.selectedId = String(saved('EXPIRED').ordercartId)
    // Adds the future to the open cart only; the saved one does not have it yet.
    await selector.addToCart()
    const page = await editor()
    await vi.waitFor(() => expect(tell.mock.lastCall![0]).toContain('found 1 expired FNO orders'))
    // The expired contract is gone and the added future is there, but only the removal may be
    // saved.
    expect(symbolsOf(page.cartScripList)).toEqual(['SBIN', 'NIFTY'])
    expect(page.showPlaceOrderBtn).toBe(false)
    await updateGlobalCartData()
    // Without the added NIFTY: the clean-up is saved on its own.
    expect(symbolsOf(saved('EXPIRED').orders)).toEqual(['SBIN'])
  })

  // Names are compared without regard to case: "long" collides with LONG. "mixed" is the cart's
  // own name, raises no objection and is saved with one update.
  test.each([
    ['long', 'Looks like this cart name is already exists. Try using a different name.'],
    ['A-B', 'Special characters are not allowed.'],
    [' ', 'Please enter cart name.'],
    ['mixed', undefined],
  ])('renaming MIXED to "%s"', async (name, objection) => {
    const { actions } = await editor('MIXED')
    actions.askName(true)
    actions.cartNewName = name
    await actions.saveOrderCart()
    expect([toast.mock.lastCall?.[0], updates.mock.calls.length]).toEqual([objection, objection ? 0 : 1])
    expect(toConfirmation).not.toHaveBeenCalled()
  })

  test('a failed load is not an empty list, and a failed delete keeps the cart', async () => {
    const page = make(OrderCartPage)
    // The fault names no method, so one failure meets the loading of the list and the other the
    // deletion.
    await cause('fault', { call: 'v1/ordercart', status: 400, times: 2 })
    await page.onWillEnter()
    // `data` stays undefined, which the screen can tell from an empty list.
    expect(page.carts).toMatchObject({ state: 'failed', data: undefined })
    page.delConfirmPopup(saved('LONG'))
    await page.deleteCart()
    expect(toast).toHaveBeenCalledWith('Unable to delete ordercart, please try again later.')
    expect(saved('LONG')).toBeDefined()
  })

  test('a change whose reply was lost is looked for before it is called a failure', async () => {
    // The broker carries the change out but its answer never arrives, so the app has to look at
    // the broker's carts to learn what happened.
    const lose = (method: string) =>
      cause('fault', { call: 'v1/ordercart', method, loseReply: true, times: 1 })
    openWith(scrip('SBIN'))
    const page = await editor()
    page.actions.askName(false)
    page.actions.cartNewName = 'lost'
    await lose('POST')
    await page.actions.saveOrderCart()
    // The cart found at the broker gives the open one its id. Without it the next save would
    // create a second cart.
    expect(g.User.ordercartItem.ordercartId).toBe(saved('LOST').ordercartId)

    page.stepQuantity(page.cartScripList[0]!, 'plus')
    await lose('PUT')
    await saveCart(openCart())
    expect(page.showPlaceOrderBtn).toBe(true)

    await lose('DELETE')
    // The cart is no longer at the broker, so the deletion counts as done despite the lost reply.
    expect(await deleteCart(saved('LOST'))).toBe(true)
    expect(toast).not.toHaveBeenCalled()
  })

  // The time of the last change gets known only some time after a save. Later saves compare it
  // with the broker's to notice another phone, so the tests wait for it.
  const versionKnown = () => vi.waitFor(() => expect(openCart().modifiedAt).toBeTruthy())

  test.each([
    ['keeps', false],
    ['replaces', true],
  ])('a save %s what another phone has changed in the cart, as the client decides', async (_, replaces) => {
    const page = await editor('LONG')
    page.stepQuantity(page.cartScripList[0]!, 'plus')
    await saveCart(openCart())
    await versionKnown()
    // The other phone saves the same orders again: the cart has a newer time but the same content,
    // which must raise no question.
    await TransactionService.updateOrdercart({
      ...saved('LONG'),
      orders: JSON.stringify(saved('LONG').orders),
    } as never)
    await saveCart(openCart())
    await versionKnown()
    expect(ask).not.toHaveBeenCalled()

    const { ordercartId, ordercartName = '', orders } = saved('LONG')
    // Now the content differs too: the first order is missing.
    const elsewhere = { ordercartId, ordercartName, orders: JSON.stringify(orders!.slice(1)) }
    await TransactionService.updateOrdercart({ ...saved('LONG'), ...elsewhere } as never)
    ask.mockResolvedValue(replaces)
    await saveCart(openCart())
    expect(ask.mock.lastCall![1]).toContain('changed on another device')
    await updateGlobalCartData()
    // Replacing restores the full number; keeping leaves one less. The length is read afresh in
    // each row because the first row shortens the cart: 11 orders become 10, and the second row
    // goes from 10 to 9 and back to 10.
    expect(saved('LONG').orders).toHaveLength(orders!.length - (replaces ? 0 : 1))
  })

  test('an own save that seemed to fail is no change on another phone', async () => {
    const page = await editor('LONG')
    page.stepQuantity(page.cartScripList[0]!, 'plus')
    // The save goes through but its reply is lost, and the lists that could show this fail as
    // well. The app can only report a failure.
    await cause('fault', { call: 'v1/ordercart', method: 'GET', status: 400, times: 2 })
    await cause('fault', { call: 'v1/ordercart', method: 'PUT', loseReply: true, times: 1 })
    await saveCart(openCart())
    expect(toast).toHaveBeenCalledWith('Unable to update ordercart, please try again later.')
    await saveCart(openCart())
    // The broker's cart is now newer than the version the app knows, but the change is its own and
    // must not be asked about.
    expect(ask).not.toHaveBeenCalled()
    expect(page.showPlaceOrderBtn).toBe(true)
  })

  test('a save that outlasts its session does not go out in the next one', async () => {
    make(OrderCartPage).editOrderCart(saved('LONG'))
    const { User } = g
    // The session changes while the save is still looking up the carts, and the look-up then
    // fails. The save must end there and not send the old client's cart under the new user.
    vi.spyOn(TransactionService, 'getAllOrdercarts').mockImplementationOnce(() => {
      g.User = new clsUser()
      return Promise.reject(new Error('Timeout'))
    })
    await saveCart(openCart())
    // The original user has to be back for the tests that follow.
    g.User = User
    expect(updates).not.toHaveBeenCalled()
  })

  test('a cart that another phone has deleted is kept as a new one', async () => {
    openWith(scrip('SBIN'))
    await saveCart(openCart(), 'gone')
    await versionKnown()
    // Deleted directly at the broker, so the app still has the id of a cart that no longer exists.
    await TransactionService.deleteOrdercart(openCart().ordercartId!)
    await saveCart(openCart())
    expect(lastingToast).toHaveBeenCalledWith(expect.stringContaining('deleted on another device'))
    // The orders stayed in the open cart, so they can be saved under a name as a new cart.
    await saveCart(openCart(), 'gone')
    await versionKnown()
    expect(saved('GONE').ordercartId).toBe(openCart().ordercartId)
  })

  test('"Cancel" to a save that the orders wait for stops them too, and nothing is lost', async () => {
    openWith(scrip('SBIN'))
    await saveCart(openCart(), 'asked')
    await versionKnown()
    const page = await editor()
    page.stepQuantity(page.cartScripList[0]!, 'plus')
    // The other phone empties the cart, so the waiting save meets a conflict and has to ask.
    await TransactionService.updateOrdercart({ ...saved('ASKED'), orders: '[]' } as never)
    let answer!: (replaces: boolean) => void
    // Left open until the test calls `answer`, so that the placement can start while the question
    // is on the screen.
    const answered = new Promise<boolean>((resolve) => (answer = resolve))
    // Only the question about the conflict waits; the others are answered with yes at once.
    ask.mockImplementation((title?: string) => (title === 'Edit Cart' ? answered : Promise.resolve(true)))

    await page.placing.openCartSavePopup()
    const last = await confirmation()
    // Not awaited: it cannot finish before the question is answered.
    const placing = last.placeCartOrders()
    const question = ['Edit Cart', expect.anything(), expect.anything()]
    await vi.waitFor(() => expect(ask).toHaveBeenCalledWith(...question))
    answer(false)
    await placing
    expect(placements).not.toHaveBeenCalled()
    // The changed quantity is still in the editor, marked as unsaved.
    expect(page.showPlaceOrderBtn).toBe(false)

    // A second tap places the orders without asking for the save again.
    await last.placeCartOrders()
    await savesDone()
    expect(placements).toHaveBeenCalledOnce()
    await updateGlobalCartData()
    // The other phone's version was never overwritten.
    expect(saved('ASKED').orders).toEqual([])
  })

  test('the chooser keeps at least one scrip and at most the limit', () => {
    const most = settings.ordersPerCart
    // One order over the limit, put in directly because the screens would refuse it.
    g.User.ordercartItem = cartOf(Array.from({ length: most + 1 }, () => scrip('SBIN')))
    make(SelectScripOrdercartPage).scriplistOrdercart()
    const removing = make(SelectScripOrdercartPage, { params: { purpose: 'remove' } })
    removing.selectAll()
    removing.scriplistOrdercart()
    expect(toast.mock.calls.flat()).toEqual([
      `You cannot add more than ${most} scrip in single cart.`,
      'Can not remove all scrips from cart',
    ])
    // Both refusals leave the open cart as it was.
    expect(g.User.ordercartItem.orders).toHaveLength(most + 1)
  })
})

describe('the selector', () => {
  async function add(scripObject: CartScrip[], name: string) {
    const selector = make(SelectOrdercart, { props: { scripObject } })
    selector.selectedId = String(saved(name).ordercartId)
    // Two taps at once must add the scrip once.
    await Promise.all([selector.addToCart(), selector.addToCart()])
  }

  // MIXED has three orders, so 18 more make 21, one over the limit of 20. They are also scrips
  // that the cart already has, but the message about the limit wins.
  test.each([
    ['a scrip that the cart has', () => [scrip('ITC')], 'Order already exist'],
    ['a currency contract', () => [scrip('TCS'), contract('USDINR', 'FUTCUR')], 'Currency and Commodity'],
    [
      'more than the limit',
      () => Array.from({ length: 18 }, () => scrip('ITC')),
      '20 order(s) in single cart',
    ],
  ])('refuses %s', async (_, scrips, text) => {
    await add(scrips(), 'MIXED')
    expect(toast.mock.lastCall![0]).toContain(text)
    expect(backTo).not.toHaveBeenCalled()
  })

  test('adds a leg at its price to a copy of the cart, once', async () => {
    await add([{ ...contract('SBIN', 'OPTSTK'), legprice: 12.5 }], 'MIXED')
    // `slice(3)` skips the cart's own orders; what remains is a single leg despite the two taps,
    // with 12.5 written as "12.50".
    expect(g.User.ordercartItem.orders!.slice(3)).toMatchObject([{ scripDetail: { Price: '12.50' } }])
    expect(saved('MIXED').orders).toHaveLength(3)
    // The selector closes once and then returns to the editor once.
    expect([back.mock.calls, backTo.mock.calls]).toEqual([[[]], [['add-scrip-ordercart']]])
  })
})
