// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { applicationOf } from '@/account/testing/applications'
import { toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { LocalStorageService } from '@/core/storage'
import { back } from '@/ui/stack'
import { sentBid } from '../public/pay-bid'
import { fakeFunds, httpRefusal, refusal, success } from '../testing/fake-funds'
import { FundsbidPage } from './fundsbid.page'

// Only `back` is replaced, so the tests can count how often the page closes itself while the rest
// of the stack module stays real.
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back: vi.fn() }))

let funds: ReturnType<typeof fakeFunds>
let place: ReturnType<typeof funds.fake>
// The order book starts with the same application that `confirm` hands over, so the check before
// sending passes unless a test books other rows. `sentBid.take()` keeps a handover of the
// preceding test from being read in the next one.
beforeEach(async () => {
  vi.mocked(back).mockClear()
  funds = fakeFunds()
  funds.fake('validateUPIID', {})
  book(applicationOf())
  place = funds.fake('placeIPOOrder').mockResolvedValue(success({}, { metadata: 77 }))
  sentBid.take()
  await LocalStorageService.setItem('UPIID', 'stored@bank')
})
// Restored here and not in the test, so that a failing expectation can't leave the fake clock on
// for the next one.
afterEach(() => void vi.useRealTimers())

/** What the page leaves for the list that it returns to. */
function leftBy(page: FundsbidPage) {
  // `onWillLeave` hands over only what the page has set, so undefined means that the list may stay
  // as it was.
  page.onWillLeave()
  return sentBid.take()
}

/** What the client has applied for by now. */
const book = (...rows: object[]) =>
  funds.fake('getIPOOrderBook').mockResolvedValue({ status: 'Success', data: { data: rows } })

/**
 * Brings a page as far as its confirmation; `fields` override the bid, such as its mode.
 */
async function confirm(fields = {}) {
  const Bids = [{ Qty: 60, Price: 250, Cutoff: true }]
  const ipoOEObj = { BidMode: 'N', IPOCode: 'ACME', PaymentMode: '', UpiId: '', Bids, ...fields }
  const params = {
    ipoOEObj,
    totalPayableAmount: 15000,
    OfferName: 'Acme',
    LotSize: 30,
    applications: [applicationOf()],
  }
  const page = make(FundsbidPage, { params })
  await page.onCreate()
  // `check` discards its answer while the sheet is closed, and `onProceed` would then return
  // without a bid to confirm.
  page.upi.showUPIIdPopUp = true
  await page.onProceed()
  return page
}

test('the refusal of a bid does not stand beside the next one, which is accepted', async () => {
  const withdraw = vi.spyOn(toastservice, 'withdraw')
  place.mockResolvedValueOnce(refusal('PAN does not match'))
  const page = await confirm()
  await page.onIPOConfirmOrder()
  expect([funds.toasts, withdraw.mock.calls]).toEqual([['PAN does not match'], []])
  // The toast is withdrawn as this second attempt starts, before its outcome is known.
  await page.onIPOConfirmOrder()
  expect([page.outcome?.state, withdraw.mock.calls]).toEqual(['accepted', [['PAN does not match']]])
})

test('a placed bid cannot be confirmed again, and its result closes the screen once', async () => {
  const page = await confirm()
  // 60 shares in lots of 30 make 2 lots.
  expect(page.confirmation.map(({ value }) => value)).toEqual([
    '2 Lot (60 QTY) @ ₹250 Cutoff',
    'stored@bank',
    '₹ 15,000.00',
  ])
  // The clock must be faked before the bid is accepted, because the timer that closes the result
  // starts then.
  vi.useFakeTimers()
  // The first call sets `isSending` before it waits for anything, so the second returns at once.
  // The two calls after that find an outcome and no bid left to send.
  await Promise.all([page.onIPOConfirmOrder(), page.onIPOConfirmOrder()])
  await page.onProceed()
  await page.onIPOConfirmOrder()
  expect(place.mock.calls).toMatchObject([[{ PaymentMode: 'UPI', UpiId: 'stored@bank' }]])
  expect([page.ipoOrderConfirmationText, page.applicationNo]).toEqual([
    'Bids Placed Successfully for Acme',
    77,
  ])
  expect(leftBy(page)).toEqual({})

  vi.advanceTimersByTime(5000)
  expect(back).toHaveBeenCalledOnce()
  // The screen is already closing, so `back` isn't called again, but the handover now names the
  // issue to open.
  page.viewDetails()
  expect([vi.mocked(back).mock.calls.length, leftBy(page)]).toEqual([1, { IPOCode: 'ACME' }])
})

const change = { BidMode: 'M', UpiId: 'own@bank', TransactionNo: 'T5' }

test('a modified bid keeps the UPI id that it was placed with', async () => {
  const page = await confirm({ ...change, ReferenceNo: 12 })
  // The application number is the first row for a modified bid only. The id in storage,
  // stored@bank, must not replace own@bank.
  expect([page.upi.disabledUPI, page.confirmation[0]!.value]).toEqual([true, '12'])
  await page.onIPOConfirmOrder()
  expect(place.mock.calls).toMatchObject([[{ UpiId: 'own@bank' }]])
})

// A reply that refuses the bid leaves the list as it was. A request that fails without one may
// have changed something, so the list is told to reload by {}.
test.each([
  [() => Promise.resolve({ status: 'error', message: ['First', 'Second'] }), 'First', undefined],
  [() => Promise.reject(httpRefusal('')), 'Unable to place order, kindly contact administrator.', {}],
])('a refused bid can be confirmed again (%#)', async (reply, text, left) => {
  place.mockImplementationOnce(reply)
  const page = await confirm()
  await page.onIPOConfirmOrder()
  expect([funds.toasts, page.confirmFlag, leftBy(page)]).toEqual([[text], true, left])
  await page.onIPOConfirmOrder()
  expect(page.outcome?.state).toBe('accepted')
})

test.each([
  ['a new bid', {}, [applicationOf(), applicationOf({ applicationNo: '43' })]],
  ['a change', change, [applicationOf({ bidStatusName: 'Cancelled' })]],
  ['a change', change, [applicationOf({ bids: [{ bidNo: 'BID 1', price: 810, lot: 3, cutOff: false }] })]],
])('%s returns to the list when the applications have changed (%#)', async (_, fields, rows) => {
  const page = await confirm(fields)
  // Booked after the page was made, so `params.applications` still holds the earlier state and the
  // check before sending finds the difference.
  book(...rows)
  await page.onIPOConfirmOrder()
  await page.onIPOConfirmOrder()
  expect(place).not.toHaveBeenCalled()
  // The second confirmation adds neither a toast nor a `back`, since the first one dropped the
  // bid.
  expect([vi.mocked(back).mock.calls.length, leftBy(page), funds.toasts.length]).toEqual([1, {}, 1])
})
