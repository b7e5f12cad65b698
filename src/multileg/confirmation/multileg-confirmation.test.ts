/*
 * Follows an order from the tap on confirm to its result: what is sent, which stage each reply
 * leads to and when the review closes. Most tests use the two-leg order and the page built before
 * each of them on a fake clock. The page reports through `emit`, so the order of its calls shows
 * the stages.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { future } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsExchManager } from '@/exchange'
import { legOfRow } from '@/exchange/orders/spread-leg'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { TransactionService } from '@/services'
import type { ConfirmInput, SpreadConfirmInput } from '../public/open-confirmation'
import { MultilegConfirmationPage } from './multileg-confirmation.page'

const place = vi.spyOn(TransactionService, 'placeMultiLegOrder')
const emit = vi.fn()
let page: MultilegConfirmationPage

beforeEach(() => {
  // This forgets recorded calls but not replies, so each test that sends sets its own.
  vi.clearAllMocks()
  vi.useFakeTimers()
  g.ExchManager = new clsExchManager()
  // The first leg has a price but no limit, so it goes at market; the second has a limit of
  // 643.50.
  const legdetails = [
    legOfRow(future(5), { legprice: '640.00' }),
    legOfRow(future(35), { legpricetoggle: 'limitlegPrice', legprice: '643.50', legbuysell: 'SELL' }),
  ]
  // 12,000 required against 9,000 available turns `marginColor` on, and figures that are not stale
  // keep `onCreate` from refreshing them.
  const margin = { figures: { required: 12_000, available: 9000 }, isStale: false } as ConfirmInput['margin']
  const scrip: ConfirmInput = { margin, isSpread: false, legdetails, validity: 'IOC' }
  page = make(MultilegConfirmationPage, { props: { scrip }, emit })
  page.onCreate()
})
afterEach(() => {
  // The page's lifespan holds the timer that closes an accepted order, so it ends before the real
  // clock returns.
  page.lifespan.finish()
  vi.useRealTimers()
})

test('a double tap sends once, and a market leg goes out without its live price', async () => {
  place.mockResolvedValue({ status: 'success', data: { orderId: '7' } } as never)
  // The first call reaches the stage 'sending' before it first waits, so the second finds
  // confirming disabled and returns.
  const taps = [page.confirmOrder(), page.confirmOrder()]
  page.closeConfirmation()
  await Promise.all(taps)
  expect(emit).not.toHaveBeenCalledWith('close')
  expect(place.mock.calls).toMatchObject([[{ type: '2L', leg_details: [{ price: 0 }, { price: 643.5 }] }]])
  expect(page.marginColor).toBe(true)
})

test('a changed spread order is not announced as a new one', () => {
  const legs = [legOfRow(future(5)), legOfRow(future(35), { legbuysell: 'SELL' })]
  const legdetails = { mainlegsymbol: 'SBIN', mainleginstrumentname: 'FUTSTK', legs, isLimit: false }
  const modify = { gatewayNo: 'G1' }
  const scrip = { isSpread: true, legdetails, validity: 'DAY', modify } as SpreadConfirmInput
  // `onCreate` is left out because it would read the margin, which this order lacks.
  const { confirmTxt } = make(MultilegConfirmationPage, { props: { scrip }, emit })
  expect(confirmTxt).toMatch(/^Your order modification request for SBIN .+ FUT has been submitted$/)
})

test('after a night nothing is sent, and the form has to check the order anew', async () => {
  const notice = vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => undefined)
  // The page noted its day when it was built, so 24 hours later the days differ.
  vi.setSystemTime(Date.now() + 24 * 3_600_000)
  await page.confirmOrder()
  expect([place.mock.calls, notice.mock.calls.length, emit.mock.calls]).toEqual([[], 1, [['close']]])
})

// The status decides, not the order number: an error with an `orderId` is still a refusal, and a
// success without one is accepted. A reply without a status settles nothing.
test.each([
  [{ status: 'success', data: { orderId: '7' } }, 'accepted', true],
  [{ status: 'success' }, 'accepted', true],
  [{ status: 'error', message: 'No funds', data: { orderId: '7' } }, 'review', false],
  [{}, 'unknown', false],
])('the reply %j leads to the stage %s', async (reply, stage, closesItself) => {
  place.mockResolvedValue(reply as never)
  await page.confirmOrder()
  expect(emit).toHaveBeenLastCalledWith('stage', stage)
  expect([page.errorMessage, page.disableConfirm]).toEqual(
    stage === 'review' ? ['No funds', false] : ['', true],
  )
  await vi.advanceTimersByTimeAsync(2000)
  expect(emit.mock.calls.some(([event]) => event === 'close')).toBe(closesItself)
})

test('"View Order Status" opens the orders of this kind, and the timer closes nothing more', async () => {
  const root = vi.spyOn(ordersScreen, 'root').mockImplementation(() => {})
  place.mockResolvedValue({ status: 'success' } as never)
  await page.confirmOrder()
  page.gotoTransaction()
  await vi.advanceTimersByTimeAsync(2000)
  expect(root).toHaveBeenCalledWith({ mode: 'all', reqBody: { type: '2L' } })
  // Once the stage is 'left', `closeConfirmation` does nothing, so these two events stay the last.
  expect(emit.mock.calls.slice(-2)).toEqual([['stage', 'left'], ['close']])
})

test('the end of the session closes it, even while sending', async () => {
  place.mockResolvedValue({ status: 'success' } as never)
  const sending = page.confirmOrder()
  // The stage becomes 'left' before the reply is handled, so `confirmOrder` stops there and shows
  // no result.
  g.pubsub.publish('SESSIONEXPIRE_GATEWAY', 'Session expired')
  await sending
  expect(emit.mock.calls.slice(-2)).toEqual([['stage', 'left'], ['close']])
})

test('an order refused after a notice has closed the review says why', async () => {
  const notice = vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => undefined)
  place.mockResolvedValue({ status: 'error', message: 'No funds' } as never)
  const sending = page.confirmOrder()
  // Only the lifespan ends here and the stage stays 'sending', so the reason has to reach the user
  // as a notice.
  page.lifespan.finish()
  await sending
  expect(notice.mock.calls).toEqual([['No funds']])
})
