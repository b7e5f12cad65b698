/*
 * Checks the texts that repeat a sent order, and how the multileg result page leaves the screen.
 * The sentence tests build partial requests from shared fixtures and compare the whole text. The
 * page tests hand over a record, create the page from it and move a fake clock, then count the
 * calls of the mocked `back`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import type { MultilegOrderRequest, Outcome } from '@/services'
import { back } from '@/ui/stack'
import { multilegResultScreen } from '../multileg.routes'
import { MultilegResultPage } from './result-pages'
import { multilegSentence, orderSentence, type SingleOrderRequest } from './sentences'

// Only `back` is replaced. The route modules call the real `route` while they load, so the rest of
// the module has to stay.
vi.mock(import('@/ui/stack'), async (original) => ({ ...(await original()), back: vi.fn() }))
afterEach(() => {
  // The last test expects no call of `back`, so the call made in the "accepted" case must not be
  // carried over.
  vi.clearAllMocks()
  vi.useRealTimers()
})

const share = { exchange: 'NSE_EQ', symbol: 'SBIN', expiry_date: '', strike_price: '', option_type: '' }
const future = { ...share, exchange: 'NSE_FO', expiry_date: '26MAR2026' }
const call = { ...future, strike_price: '800', option_type: 'CE' }
/**
 * The cover and the bracket case share this stop. Its jump of 2 is expected in the bracket's text
 * only.
 */
const stop = { legs: [{ trigger_price: 1500, price: 1499 }], trail: { stoploss_jump_price: 2 } }

// prettier-ignore
test.each([
  [{ quantity: 10, order_type: 'RL-MKT' }, 'an order to BUY 10 shares of SBIN @ Market Price'],
  [{ scrip_info: call, marketLot: 50, quantity: 100, order_type: 'SL', price: 12.5, trigger_price: 12 }, 'an SL order to BUY 2 Lot (100) shares of SBIN 26 MAR OPT 800 CE @ 12.5 With SL Trigger @12'],
  [{ scrip_info: { ...future, exchange: 'BSE_FO' }, marketLot: 10, quantity: 20, order_type: 'SL-MKT' }, 'an SL order to BUY 2 Lot (20) shares of SBIN 26 MAR FUT @ Market Price'],
  [{ scrip_info: { ...future, exchange: 'MCX_FO' }, marketLot: 100, quantity: 2, order_type: 'RL', price: 5 }, 'an order to BUY 2 Lot shares of SBIN 26 MAR FUT @ 5'],
  [{ main_leg: { quantity: 5, price: '1520.50' }, stoploss_leg: stop }, 'an Intraday(CO) order to BUY 5 shares of SBIN @ 1520.50 with SL Trigger @1500 , SL @1499'],
  [{ main_leg: { quantity: 5, price: 0 }, stoploss_leg: stop, profit_leg: { legs: [{ price: 1600 }] } }, 'an Intraday(BO) order to BUY 5 shares of SBIN @ Market Price with SL Trigger @1500 , SL @1499 , Trailing SL @2 and Book Profit @1600'],
])('a single order is repeated: %#', (fields, text) => {
  // The fields come last, so a row with its own `scrip_info` replaces the share.
  const request = { scrip_info: share, transaction_type: 'BUY', ...fields } as SingleOrderRequest
  expect(orderSentence(request)).toBe(`You have placed ${text}`)
})

/**
 * There are three legs whatever the type, so the expected texts for "2L" and "SPREAD" also show
 * that the third is dropped.
 */
const requestOf = (type: string) =>
  ({
    type,
    leg_details: [future, call, future].map((scrip_info, at) => ({
      scrip_info,
      transaction_type: at ? 'BUY' : 'SELL',
      quantity: 100,
    })),
  }) as MultilegOrderRequest

// prettier-ignore
test.each([
  ['2L', "Your Multileg order consisting of SBIN 26 MAR'26 FUT & SBIN 26 MAR'26 OPT 800 CE has been placed Successfully!"],
  ['3L', "Your Multileg order consisting of SBIN 26 MAR'26 FUT, SBIN 26 MAR'26 OPT 800 CE & SBIN 26 MAR'26 FUT has been placed Successfully!"],
  ['SPREAD', "You have placed a Spread Order to SELL SBIN 26 MAR'26 FUT and BUY SBIN 26 MAR'26 OPT 800 CE for 2 Lot (100 shares)"],
])('an order of the type %s is repeated', (type, text) => {
  // The 2 lots appear only in the spread's text; its 100 shares come from the first leg's
  // quantity.
  expect(multilegSentence(requestOf(type), 2)).toBe(text)
})

/**
 * The order matters: the clock is faked before `onWillEnter` starts the timer, and the record is
 * put before `make`, because the page takes it while it is being constructed.
 */
function showResult(state: Outcome['state']) {
  vi.useFakeTimers()
  multilegResultScreen.put({ reqBody: requestOf('3L'), outcome: { state, entries: [], reason: '' } })
  const page = make(MultilegResultPage)
  page.onWillEnter()
  return page
}

test.each([
  ['accepted', [[2]]],
  ['refused', []],
] as const)('only a success closes itself together with the form: %s', async (state, steps) => {
  showResult(state)
  // Exactly the time that a result stays, so the timer of an accepted order is just due.
  await vi.advanceTimersByTimeAsync(5000)
  expect(vi.mocked(back).mock.calls).toEqual(steps)
})

test('"View Order Status" opens the open orders of this kind', async () => {
  const root = vi.spyOn(ordersScreen, 'root').mockImplementation(() => {})
  const page = showResult('accepted')
  page.gotoTransaction()
  // The timer still runs out here, but the page is already marked as closing and must not step
  // back as well.
  await vi.advanceTimersByTimeAsync(5000)
  expect(root).toHaveBeenCalledWith({ mode: 'open', reqBody: { type: '3L' } })
  expect(back).not.toHaveBeenCalled()
})
