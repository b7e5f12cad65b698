// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { future as listedFuture } from '@/core/database/testing/sample-rows'
import { clsScripDetail } from '@/core/records'
import { LocalStorageService } from '@/core/storage'
import { checkQuantity } from '@/exchange/orders/checks'
import { scripStore } from '@/services/scrips'
import { writeFavouriteUnit } from '../public/favourite-unit'
import { confirmationLines } from '../sending/confirmation-lines'
import { closeTickets, logIn, openTicket, quote, scrips } from './testing/open-ticket'

vi.spyOn(console, 'error').mockImplementation(() => {})
const { nse, lotShare, future, gold, dollar } = scrips

beforeEach(async () => {
  logIn()
  await LocalStorageService.clearStorage()
  vi.useFakeTimers()
})
afterEach(() => {
  closeTickets()
  vi.useRealTimers()
})

test.each([
  ['one share', nse, 1, undefined, ['Quantity', '1', 1]],
  ['one lot of shares', lotShare, 1, undefined, ['Quantity', '600', 600]],
  ['a holding of two lots', lotShare, 1200, undefined, ['Quantity', '1200', 1200]],
  ['two lots of a future', future, 150, undefined, ['Lot', '2', 150]],
  ['the same in the favourite unit', future, 150, 'Quantity', ['Quantity', '150', 150]],
  ['a commodity in units', gold, 3, 'Quantity', ['Quantity', '300', 3]],
  ['an empty amount', nse, 1, 'Amount', ['Amount', '1', 0]],
  ['a handed quantity in spite of the favourite', nse, 40, 'Amount', ['Quantity', '40', 40]],
] as const)('starts with %s', async (_name, scrip, orderQty, favourite, expected) => {
  if (favourite) await writeFavouriteUnit(scrip.ExchangeName, scrip.InstrumentName, favourite, true)
  const { size, draft } = openTicket(scrip, { orderQty })
  await vi.advanceTimersByTimeAsync(0)
  expect([size.orderPriceCaption, size.selLot, draft.quantity]).toEqual(expected)
})

test.each([
  ['a holding', c.C_V_STOCKVIEW_PAGENO],
  ['a repeated order', c.C_V_REORDER_PAGENO],
])('%s of less than a lot is not raised to one, and cannot be sent', async (_name, pageSource) => {
  const fields = { pageSource, buySell: c.C_V_ORDER_SELL, productType: 'DELIVERY', orderQty: 100 }
  const { size, draft } = openTicket(lotShare, fields)
  await vi.advanceTimersByTimeAsync(0)
  expect([size.selLot, draft.quantity]).toEqual(['100', 100])
  expect(checkQuantity(lotShare, draft.quantity)?.message).toBe('Minimum Quantity/Lot required 600')
})

test('a sale of shares of which none are free starts empty', async () => {
  const fields = { pageSource: c.C_V_STOCKVIEW_PAGENO, buySell: c.C_V_ORDER_SELL, productType: 'DELIVERY' }
  const { size, draft } = openTicket(lotShare, { ...fields, orderQty: 0 })
  await vi.advanceTimersByTimeAsync(0)
  expect([size.selLot, draft.quantity]).toEqual(['', 0])
})

test('a contract is counted and valued as the scrip master of today says', async () => {
  const row = listedFuture(1, { nToken: 4, nRegularLot: 65, nAVMBuyMargin: 1000 })
  vi.spyOn(scripStore, 'getScrips').mockResolvedValueOnce([row])
  const { size, draft } = openTicket(Object.assign(new clsScripDetail(), future), { orderQty: 150 })
  await vi.advanceTimersByTimeAsync(0)
  expect([size.selLot, draft.quantity, draft.scrip.genNumerator]).toEqual(['2', 130, 1000])
})

test('the favourite is not applied to a modification, nor once the user has typed', async () => {
  await writeFavouriteUnit('NSE', 'FUTIDX', 'Quantity', true)
  const pages = [openTicket(future, { pageSource: c.C_V_ORDERBOOK_PAGENO, orderQty: 75 }), openTicket(future)]
  pages[1]!.size.qtyChange('2')
  await vi.advanceTimersByTimeAsync(0)
  expect(pages.map(({ size }) => size.orderPriceCaption)).toEqual(['Lot', 'Lot'])
})

test.each([
  [future, '002', 150, '150'],
  [gold, '3', 3, '300'],
  [dollar, '1', 1, '1000'],
])('a change of unit keeps the size of the order (%#)', (scrip, lots, quantity, units) => {
  const { size, draft } = openTicket(scrip)
  size.qtyChange(lots)
  expect([size.selLot, draft.quantity]).toEqual([String(Number(lots)), quantity])
  size.selectFavoriteType('Quantity')
  expect([size.selLot, draft.quantity]).toEqual([units, quantity])
  size.qtyChange(units)
  expect(draft.quantity).toBe(quantity)
})

test('two lots stay two lots on a listing whose orders count lots, not units', () => {
  const page = openTicket(future, { orderQty: 150 })
  page.setScrip(gold)
  expect([page.size.selLot, page.draft.quantity]).toEqual(['2', 2])
})

test('units that an amount has replaced do not become lots on another listing', () => {
  const page = openTicket(future, { orderQty: 150 })
  page.size.selectFavoriteType('Amount')
  page.setScrip(gold)
  page.size.selectFavoriteType('Lot')
  expect([page.size.selLot, page.draft.quantity]).toEqual(['1', 1])
})

test.each([
  [10, 10, ''],
  [6, 10, ''],
  [6, 3, '3'],
])('a pending order with %i lots open and %i disclosed can be changed', (orderQty, discQty, disclosed) => {
  const { draft, size } = openTicket(gold, { pageSource: c.C_V_ORDERBOOK_PAGENO, orderQty, discQty })
  expect([draft.disclosed, size.discQuantityError]).toEqual([disclosed, ''])
})

test('the quantity of a partly traded order is marked as its open part, also on the confirmation', () => {
  const { draft, size } = openTicket(nse, { pageSource: c.C_V_ORDERBOOK_PAGENO, orderQty: 6, tradedQty: 4 })
  expect(size.openNote).toBe('Open part. Already traded: 4 share(s)')
  expect(confirmationLines(draft)).toContainEqual({ text: 'Already Traded', value: '4 share(s)' })
})

test('a look at the amount does not shrink a pending order', async () => {
  const { size, draft } = openTicket(nse, { pageSource: c.C_V_ORDERBOOK_PAGENO, orderQty: 500 })
  size.selectFavoriteType('Amount')
  await nextTick()
  size.selectFavoriteType('Quantity')
  await nextTick()
  expect([size.selLot, draft.quantity]).toEqual(['500', 500])
})

test('a look at a stop-loss order does not disclose the whole of a pending one', () => {
  const terms = { productType: 'DELIVERY', orderType: 'RL', orderPrice: 100, orderQty: 500, discQty: 50 }
  const { draft, pricing, size } = openTicket(nse, { ...terms, pageSource: c.C_V_ORDERBOOK_PAGENO })
  function look() {
    pricing.deliveryPriceTypeSegmentChanges(c.C_S_ORDER_SLLIMIT_TEXT)
    expect(draft.disclosed).toBe('')
    pricing.deliveryPriceTypeSegmentChanges(c.C_S_ORDER_LIMIT_TEXT)
    return draft.disclosed
  }
  expect(look()).toBe('50')
  for (const typed of ['60', '']) {
    size.discQtyChange(typed)
    expect(look()).toBe(typed)
  }
})

test('the disclosed quantity is judged after typing, and again when the quantity changes', () => {
  const { size } = openTicket(nse, { orderQty: 100 })
  size.discQtyChange('5')
  expect(size.discQuantityError).toBe('')
  size.discQuantityOnLostFocus()
  expect(size.discQuantityError).toBe('Enter Disclosed Quantity Between min 10-100')
  size.qtyChange('50')
  expect(size.discQuantityError).toBe('')
})

describe('an amount', () => {
  /** A ticket for 10,000 rupees at a limit of 100, where a share needs its price as margin. */
  async function byAmount() {
    const page = openTicket(nse, { orderPrice: 100 })
    const margin = vi.fn((): Promise<number | undefined> => Promise.resolve(Number(page.draft.price)))
    page.fundsRequiredPerLot = margin
    quote(page, '99.95', '100.00')
    page.size.selectFavoriteType('Amount')
    page.size.selAmount = '10000'
    await vi.advanceTimersByTimeAsync(300)
    expect([page.draft.quantity, page.size.amountSubtext]).toEqual([100, '(Approx. Qty = 100)'])
    return { page, margin }
  }

  test('buys less at a higher limit, and nothing can be sent meanwhile', async () => {
    const { page } = await byAmount()
    page.pricing.setPrice('250')
    await nextTick()
    expect(page.canSubmit).toBe(false)
    await vi.advanceTimersByTimeAsync(300)
    expect([page.draft.quantity, page.canSubmit]).toEqual([40, true])
  })

  test.each(['0.00', '-5', ''])('of "%s" buys nothing', async (amount) => {
    const { page } = await byAmount()
    page.size.selAmount = amount
    await vi.advanceTimersByTimeAsync(300)
    expect([page.draft.quantity, page.canSubmit]).toEqual([0, false])
  })

  test('ignores the margin for an earlier price, and one that comes after a change of unit', async () => {
    const { page, margin } = await byAmount()
    const slowly = (funds: number) => () => new Promise<number>((resolve) => setTimeout(resolve, 1000, funds))
    margin.mockImplementationOnce(slowly(50)).mockImplementationOnce(slowly(250))
    for (const price of ['50', '250']) {
      page.pricing.setPrice(price)
      await vi.advanceTimersByTimeAsync(300)
    }
    await vi.advanceTimersByTimeAsync(800)
    expect([page.draft.quantity, page.canSubmit]).toEqual([0, false])
    await vi.advanceTimersByTimeAsync(200)
    expect(page.draft.quantity).toBe(40)

    margin.mockImplementationOnce(slowly(50))
    page.pricing.setPrice('50')
    await vi.advanceTimersByTimeAsync(300)
    page.size.selectFavoriteType('Quantity')
    await vi.advanceTimersByTimeAsync(1000)
    expect([page.size.selLot, page.draft.quantity]).toEqual(['1', 1])
  })

  test('says so when the margin cannot be fetched, and can be tried again', async () => {
    const { page, margin } = await byAmount()
    margin.mockResolvedValueOnce(undefined)
    page.size.selAmount = '5000'
    await vi.advanceTimersByTimeAsync(300)
    expect([page.size.amountState, page.canSubmit]).toEqual(['failed', false])
    await page.size.amountOnLostFocus()
    expect([page.size.amountState, page.draft.quantity]).toEqual(['ready', 50])
  })

  test('asks for a quantity where the order needs no margin, unless it sells holdings', async () => {
    const { page, margin } = await byAmount()
    margin.mockResolvedValue(0)
    page.segmentChanged('SELL')
    page.size.selAmount = '50'
    await vi.advanceTimersByTimeAsync(300)
    expect([page.size.amountError, page.draft.quantity]).toEqual(['', 0])
    page.products.prodTypeSegmentChanges('MARGIN')
    await vi.advanceTimersByTimeAsync(300)
    expect([page.size.amountError, page.canSubmit]).toEqual([expect.stringContaining('no margin'), false])
  })

  test('gives way to a quantity that is set, such as the most that can be sliced', async () => {
    const { page } = await byAmount()
    page.setQuantity(36)
    await vi.advanceTimersByTimeAsync(300)
    expect([page.size.orderPriceCaption, page.size.selLot, page.draft.quantity]).toEqual([
      'Quantity',
      '36',
      36,
    ])
  })
})
