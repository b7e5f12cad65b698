// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { back } from '@/ui/stack'
import { fakeFunds, httpRefusal, success } from '../testing/fake-funds'
import { FundsbidPage } from './fundsbid.page'

vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back: vi.fn() }))

let funds: ReturnType<typeof fakeFunds>
let place: ReturnType<typeof funds.fake>
beforeEach(async () => {
  vi.mocked(back).mockClear()
  funds = fakeFunds()
  funds.fake('validateUPIID', {})
  place = funds.fake('placeIPOOrder').mockResolvedValue(success({}, { metadata: 77 }))
  Object.assign(g, { IPOOrderConfirm: false, viewDetailsClicked: false, ipoList: undefined })
  await LocalStorageService.setItem('UPIID', 'stored@bank')
})
afterEach(() => void vi.useRealTimers())

async function confirm(fields = {}) {
  const Bids = [{ Qty: 60, Price: 250, Cutoff: true }]
  const ipoOEObj = { BidMode: 'N', IPOCode: 'ACME', PaymentMode: '', UpiId: '', Bids, ...fields }
  const params = {
    ipoOEObj,
    totalPayableAmount: 15000,
    OfferName: 'Acme',
    LotSize: '30',
  }
  const page = make(FundsbidPage, { params })
  await page.onCreate()
  page.upi.showUPIIdPopUp = true
  await page.onProceed()
  return page
}

test('a placed bid cannot be confirmed again, and its result closes the screen once', async () => {
  const page = await confirm()
  expect(page.confirmation.map(({ value }) => value)).toEqual([
    '2 Lot (60 QTY) @ ₹250 Cutoff',
    'stored@bank',
    '₹ 15,000.00',
  ])
  vi.useFakeTimers()
  await Promise.all([page.onIPOConfirmOrder(), page.onIPOConfirmOrder()])
  await page.onProceed()
  await page.onIPOConfirmOrder()
  expect(place.mock.calls).toMatchObject([[{ PaymentMode: 'UPI', UpiId: 'stored@bank' }]])
  expect([page.ipoOrderConfirmationText, page.applicationNo]).toEqual([
    'Bids Placed Successfully for Acme',
    77,
  ])
  expect(g).toMatchObject({ IPOOrderConfirm: true, ipocode: 'ACME', ipoList: '' })

  vi.advanceTimersByTime(5000)
  expect(back).toHaveBeenCalledOnce()
  page.viewDetails()
  expect([vi.mocked(back).mock.calls.length, g.viewDetailsClicked]).toEqual([1, true])
})

test('a modified bid keeps the UPI id that it was placed with', async () => {
  const page = await confirm({ BidMode: 'M', UpiId: 'own@bank', ReferenceNo: 12 })
  expect([page.upi.disabledUPI, page.confirmation[0]!.value]).toEqual([true, '12'])
  await page.onIPOConfirmOrder()
  expect(place.mock.calls).toMatchObject([[{ UpiId: 'own@bank' }]])
})

test.each([
  [() => Promise.resolve({ status: 'error', message: ['First', 'Second'] }), 'First', false],
  [() => Promise.reject(httpRefusal('')), 'Unable to place order, kindly contact administrator.', true],
])('a refused bid can be confirmed again (%#)', async (reply, text, IPOOrderConfirm) => {
  place.mockImplementationOnce(reply)
  const page = await confirm()
  await page.onIPOConfirmOrder()
  expect([funds.toasts, page.confirmFlag, g.IPOOrderConfirm]).toEqual([[text], true, IPOOrderConfirm])
  await page.onIPOConfirmOrder()
  expect(page.outcome?.state).toBe('accepted')
})
