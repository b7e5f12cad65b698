/*
 * Follows a cart from the confirmation screen to its result, with real requests to the practice
 * broker and mocked dialogs and navigation. A test opens a cart by name or with `openWith`, gets
 * the checked page from `confirmation`, taps `placeCartOrders` and then reads the recorded calls:
 * `placements` for what went out, `toResult` for the outcome shown, `ask` for the questions.
 * Failures are arranged at the broker with `cause` or by a spy that fails once. The first import
 * has to stay first, because it sets up the mocks that the screens are loaded with.
 */
import './cart-screens'
import { describe, expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { savesDone, updateGlobalCartData } from '@/ordercart/cart/saved-carts'
import { cartResult } from '@/ordercart/ordercart.routes'
import { OrderplacedOrdercartPage } from '@/ordercart/placement/orderplaced-ordercart.page'
import { TransactionService } from '@/services'
import { share } from '../../../sandbox/accounts/practice-clients'
import { cause } from '../app'
import { part } from '../order-drafts'
import {
  ask,
  confirmation,
  contract,
  editor,
  openWith,
  placements,
  saved,
  scrip,
  shown,
  symbolsOf,
  toast,
  toResult,
  userId,
} from './cart-screens'
import { control } from './ticket-on-broker'

describe('placing', () => {
  test('from the list: a sell that is not held is dropped, and a request body is what goes out', async () => {
    const page = await confirmation('MIXED')
    expect(ask.mock.lastCall![1]).toContain('not available for scrip(s): ITC. DELIVERY SELL')
    // Two taps at once and a third after the outcome must together send one request.
    await Promise.all([page.placeCartOrders(), page.placeCartOrders()])
    await page.placeCartOrders()
    const order_identifier = saved('MIXED').ordercartId
    // Arrays must match in length here, so this stands for one request with two orders; the sell
    // of ITC is not among them.
    expect(placements.mock.calls.map(([{ orders }]) => orders)).toMatchObject([
      [
        { scrip_info: { symbol: 'NIFTY', strike_price: '' }, product_type: 'DELIVERY', order_identifier },
        {
          scrip_info: { symbol: 'INFY', expiry_date: '' },
          order_type: 'RL',
          quantity: 7,
          trigger_price: '0.00',
        },
      ],
    ])
    expect(toResult.mock.lastCall![0].state).toBe('accepted')
    // The sell was dropped from the request only; the open cart still has its three orders.
    expect(g.User.ordercartItem.orders).toHaveLength(3)
  })

  test('a stop-loss market order with the last price, under the product MARGIN, is accepted', async () => {
    // The price is the last one and the trigger lies 2% above it, both rounded to the tick.
    const [Price, TriggerPrice] = [part(share('TCS'), 1), part(share('TCS'), 1.02)]
    openWith(scrip('TCS'), { OrderType: 'SL-MKT', ProductType: 'MARGIN', Price, TriggerPrice })
    await (await confirmation()).placeCartOrders()
    // MARGIN is the cart's own word; the request carries INTRADAY instead.
    expect(placements.mock.lastCall![0].orders).toMatchObject([{ product_type: 'INTRADAY' }])
    expect(toResult.mock.lastCall![0].state).toBe('accepted')
  })

  test('a new cart that could not be saved is placed all the same, and saved after that', async () => {
    openWith(scrip('TCS'))
    const { actions } = await editor()
    actions.askName(false)
    actions.cartNewName = 'later'
    // Fails one POST, so the save below leaves the cart without a record at the broker, and the
    // next attempt succeeds.
    await cause('fault', { call: 'v1/ordercart', method: 'POST', status: 400, times: 1 })
    await actions.saveOrderCart()
    await (await confirmation()).placeCartOrders()
    expect(toResult.mock.lastCall![0].state).toBe('accepted')
    // The placement does not wait for the save, so the test does before it reads the list.
    await savesDone()
    await updateGlobalCartData()
    // Typed as "later", stored in capitals.
    expect(symbolsOf(saved('LATER').orders)).toEqual(['TCS'])
  })

  test('a result that comes under another screen is shown to the client who placed the cart', async () => {
    // `go` opens the result on top of another screen, while `toResult` watches `replace`, which
    // takes the place of the confirmation itself.
    const above = vi.spyOn(cartResult, 'go').mockImplementation(() => {})
    for (const nextUser of [userId, 'ZOLT01']) {
      openWith(scrip('TCS'))
      const page = await confirmation()
      // Ends the page while its request is under way. In the second round another user has signed
      // in by then, so the result must not be shown.
      placements.mockImplementationOnce(async () => {
        page.lifespan.finish()
        g.User.userId = nextUser
        return { status: true, data: [] }
      })
      await page.placeCartOrders()
      // Back to the first client, so that the next round and the clean-up run under the right
      // user.
      g.User.userId = userId
    }
    // Two rounds, one result: only the round with the unchanged user shows it, and neither
    // replaces the finished page.
    expect([above.mock.calls.length, toResult.mock.calls.length]).toEqual([1, 0])
  })

  test('holdings that cannot be loaded are not taken for none', async () => {
    vi.spyOn(TransactionService, 'getHoldingsDataForWatchList').mockRejectedValueOnce(new Error('offline'))
    const page = await confirmation('MIXED')
    // No question about sells that are not held may come up, since nothing is known about the
    // holdings.
    expect([page.stage, ask.mock.calls]).toEqual(['stopped', []])
    // The spy rejected only once, so this check gets the real holdings.
    await page.check()
    expect(page.stage).toBe('ready')
  })

  test('a declined caution or ban places nothing, and only the confirmation records the answer', async () => {
    const cautions = async () => (await control<{ cautions: unknown[] }>('log')).cautions
    // The broker's log is never reset between tests, so the test counts from here.
    const before = (await cautions()).length
    ask.mockResolvedValue(false)
    for (const one of [contract('SAIL', 'FUTSTK'), scrip('SBIN')]) {
      openWith(one, { sSurvMeasureDescription: 'ASM STAGE I' })
      const page = await editor()
      await page.placing.openCartSavePopup()
      // A declined question must not open the sheet for saving either.
      expect(page.actions.sheet).toBe('')
      await (await confirmation()).placeCartOrders()
    }
    // Two scrips, each asked about in the editor and again at the confirmation, give four
    // questions. Only the confirmation of the future words its question as "place order?".
    expect(ask.mock.calls.map(([, message]) => /continue\?|place order\?/.exec(message)![0])).toEqual([
      'continue?',
      'place order?',
      'continue?',
      'continue?',
    ])
    expect(placements).not.toHaveBeenCalled()
    // Of the four answers one is recorded. It is sent without being waited for, hence the polling.
    await vi.waitFor(async () => expect(await cautions()).toHaveLength(before + 1))
  })

  test('a confirmation that was left open is checked again before anything goes out', async () => {
    openWith(scrip('TCS'))
    const page = await confirmation()
    // Moves the clock on by 3,700 seconds, a little over an hour. Only `Date` is faked, so timers
    // and requests go on working.
    vi.useFakeTimers({ now: Date.now() + 3_700_000, toFake: ['Date'] })
    // This tap only repeats the checks; the next one sends.
    await page.placeCartOrders()
    expect([page.stage, placements.mock.calls.length]).toEqual(['ready', 0])
    await page.placeCartOrders()
    expect(placements).toHaveBeenCalledOnce()
  })

  test('a refused request can be sent again; refused orders are shown with their reasons', async () => {
    const page = await confirmation('LONG')
    await cause('fault', { call: 'placecartorders', status: 400, times: 1 })
    // Not awaited yet, so that the back key is tried while the request is under way. `true` means
    // that the page keeps the key to itself.
    const placing = page.placeCartOrders()
    expect(page.onBack()).toBe(true)
    await placing
    expect(toast).toHaveBeenCalledWith('Unable to place order, please try again later.')

    // Without cash the broker answers the request but refuses the orders, unlike the failed
    // request before.
    await cause('client', { userId, cash: 0 })
    await page.placeCartOrders()
    const [outcome] = toResult.mock.lastCall!
    expect(outcome.state).toBe('refused')
    // The eleventh and last order of the cart, so reasons are kept down to the end of the list.
    expect(outcome.entries[10]).toMatchObject({ reason: expect.stringContaining('funds') })
  })

  test.each([
    ['accepted', 1],
    ['partial', 0],
    ['refused', 0],
    ['unknown', 0],
  ] as const)('the result "%s" moves on by itself %i times', (state, moves) => {
    // Faked before the page opens, so that a timer it starts runs on the clock that the test
    // advances.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const toOrders = vi.spyOn(ordersScreen, 'root').mockImplementation(() => {})
    cartResult.put({ state, entries: [] })
    shown(make(OrderplacedOrdercartPage)).onWillEnter()
    vi.advanceTimersByTime(5000)
    expect(toOrders).toHaveBeenCalledTimes(moves)
  })
})
