// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import type { UserPreference } from '@/core/records'
import { g } from '@/core/state'
import { checkOrder } from '@/exchange/orders/checks'
import type { Exits } from '@/exchange/orders/draft'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { indianToday } from '@/platform/indian-time'
import { sipSettings } from '@/services/records/equity-sips'
import { recommendedOrder } from '../public/recommended-order'
import { FormattedEqsipDatePipe, ProductDescriptionPipe } from './pipes'
import { closeTickets, logIn, openTicket, quote, scrips } from './testing/open-ticket'
import type { PopupOrderEntry } from './ticket.page'

const { back, choose } = vi.hoisted(() => ({ back: vi.fn(), choose: vi.fn() }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back }))
vi.mock('@/ui/overlays', async (original) => ({ ...(await original<object>()), choose }))
vi.spyOn(console, 'error').mockImplementation(() => {})
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

const { nse, bse, future, gold, offer } = scrips
const [limit, market] = [c.C_S_ORDER_LIMIT_TEXT, c.C_S_ORDER_MARKET_TEXT] as const
const [stopLimit, stopMarket] = [c.C_S_ORDER_SLLIMIT_TEXT, c.C_S_ORDER_SLMARKET_TEXT] as const
const modify = {
  pageSource: c.C_V_ORDERBOOK_PAGENO,
  orderType: 'RL',
  orderQty: 6,
  orderPrice: 100,
  validity: 'DAY',
}
const reorder = { pageSource: c.C_V_REORDER_PAGENO }
const holding = { pageSource: c.C_V_STOCKVIEW_PAGENO, productType: 'DELIVERY' }
const sale = { buySell: c.C_V_ORDER_SELL }
const cover: Exits = {
  kind: 'cover',
  stopTrigger: '95',
  stopPrice: '',
  target: '',
  stopJump: '',
  ltpJump: '',
}

const enabled = (options: { value: string; disabled?: boolean }[]) =>
  options.filter((option) => !option.disabled).map((option) => option.value)
const chooseTab = (page: PopupOrderEntry, ...tabs: (typeof page.draft.priceTab)[]) =>
  tabs.forEach((tab) => page.pricing.deliveryPriceTypeSegmentChanges(tab))
const prefer = (sExchange: string) => (g.User.userPreference = { sExchange } as UserPreference)

beforeEach(() => {
  vi.clearAllMocks()
  g.dConfigMaster.Clear()
  logIn({ eqsipSettingDetails: sipSettings({ allowed_transaction_type: ['BUY'] }) })
  g.User.ClientFacilityTemplate.Add('SIPORSWP', '1')
})
afterEach(closeTickets)

describe('products', () => {
  test.each([
    ['the first one', nse, {}, 'DELIVERY'],
    ['the twin of a handed one', nse, { ...reorder, productType: 'Intraday' }, 'MARGIN'],
    ['the twin for contracts', future, { productType: 'DELIVERY' }, 'CARRYFORWARD'],
    ["a pending order's own, granted or not", bse, { ...modify, productType: 'MTF' }, 'MTF'],
    ['a repeated SIP', nse, { ...reorder, productType: 'SIP' }, 'SIP'],
    ['that of an offer for sale', offer, {}, 'OFS'],
  ])('starts with %s', (_name, scrip, fields, product) => {
    expect(openTicket(scrip, fields).draft.product).toBe(product)
    expect(said).not.toHaveBeenCalled()
  })

  test('a handed product that is not granted is reported and replaced, and the tabs are free', () => {
    const { draft, products } = openTicket(bse, { ...reorder, productType: 'BRACKET' })
    expect(said).toHaveBeenCalledExactlyOnceWith(
      'BRACKET product type is restricted, Please select from available product types.',
    )
    expect([draft.product, enabled(products.arrProductTypesUI)]).toEqual(['DELIVERY', ['DELIVERY', 'MARGIN']])
  })

  test('a sale of holdings stays a delivery where that is not granted', () => {
    logIn({ exchangeWiseProductTypes: { NSE_EQ: ['MARGIN'] } })
    expect(openTicket(nse, { ...holding, ...sale }).draft.product).toBe('DELIVERY')
  })

  test("the user's defaults come before the broker's, and only for a plain new order", () => {
    g.dConfigMaster.Add('APP_DEFAULT_PRODUCT', '{"NSE_EQ":"INTRADAY","BSE_EQ":"MTF"}')
    prefer('{}')
    expect([nse, bse].map((scrip) => openTicket(scrip).draft.product)).toEqual(['MARGIN', 'DELIVERY'])
    prefer('[{"marketSegmentId":1,"productType":"MTF","orderType":"RL-MKT","protection":"2.00"}]')
    expect(openTicket(nse).draft).toMatchObject({ product: 'MTF', priceTab: market, protection: '2' })
    expect(openTicket(nse, { orderPrice: 99.5 }).draft).toMatchObject({ priceTab: limit, price: '99.50' })
  })

  test.each([
    ['has chosen one', nse, '[{"marketSegmentId":"1","productType":"MTF"}]', 'MTF'],
    ['has chosen only an order type', nse, '[{"marketSegmentId":1,"productType":""}]', 'DELIVERY'],
    [
      'has chosen nothing, on an older app',
      nse,
      '[{"marketSegmentId":1,"productType":"Select Product Type"}]',
      'DELIVERY',
    ],
    [
      'has chosen one for another segment',
      future,
      '[{"marketSegmentId":1,"productType":"MTF"}]',
      'CARRYFORWARD',
    ],
  ])('a recommended order of a client who %s', (_name, scrip, preferences, product) => {
    g.dConfigMaster.Add('APP_DEFAULT_PRODUCT', '{"NSE_EQ":"DELIVERY","NSE_FO":"DELIVERY"}')
    prefer(preferences)
    const order = recommendedOrder('BUY', { scrip: '', price: '95' }, scrip)
    expect(openTicket(scrip, order).draft).toMatchObject({ product, price: '95.00' })
    expect(said).not.toHaveBeenCalled()
  })

  test.each([
    ['a modification', { ...modify, productType: 'INTRADAY' }, ['MARGIN'], 'MARGIN'],
    ['a sale of holdings', { ...holding, ...sale }, ['DELIVERY'], 'DELIVERY'],
    ['a re-order', { ...reorder, productType: 'MTF' }, ['DELIVERY', 'MTF'], 'DELIVERY'],
  ])('in %s neither a tap nor a swipe reaches a locked tab', (_name, fields, open, afterSwipe) => {
    const { draft, products } = openTicket(nse, fields)
    expect(enabled(products.arrProductTypesUI)).toEqual(open)
    products.prodTypeSegmentChanges('COVER')
    products.onProductTypeSwipe(1)
    products.onProductTypeSwipe(-1)
    expect(draft.product).toBe(afterSwipe)
  })

  test('that of a re-order stays open after a visit to another exchange', () => {
    const { products, setScrip } = openTicket(nse, { ...reorder, productType: 'MARGIN' })
    products.prodTypeSegmentChanges('DELIVERY')
    for (const listing of [bse, nse]) setScrip(listing)
    expect(enabled(products.arrProductTypesUI)).toEqual(['DELIVERY', 'MARGIN'])
  })

  test('cover and bracket orders have no stop-loss tab, validity or disclosed quantity', () => {
    const page = openTicket(bse, { orderType: 'SL', productType: 'MARGIN', validity: 'IOC' })
    page.setScrip(nse)
    page.products.prodTypeSegmentChanges('BRACKET')
    expect(page.draft).toMatchObject({ priceTab: limit, validity: 'DAY' })
    expect(enabled(page.pricing.tabs)).toEqual([limit, market])
    expect(page.flags).toMatchObject({ hasValidity: false, hasDiscQty: false })
    page.products.prodTypeSegmentChanges('COVER')
    expect(page.draft.priceTab).toBe(market)
  })

  test.each([
    ['COVER', limit, '95.00'],
    ['COVER', stopMarket, ''],
    ['BRACKET', stopLimit, ''],
  ] as const)('after a look at %s an order on the tab %s is still one', (product, tab, price) => {
    const page = openTicket(nse, { productType: 'MARGIN', orderPrice: 95 })
    chooseTab(page, tab)
    page.products.prodTypeSegmentChanges(product)
    expect(page.draft.priceTab).not.toBe(tab)
    page.products.prodTypeSegmentChanges('MARGIN')
    expect(page.draft).toMatchObject({ priceTab: tab, price, trigger: '' })
  })

  test('a cover order that becomes a plain one on another exchange has the limit from before', () => {
    const page = openTicket(nse, { productType: 'MARGIN' })
    page.pricing.setPrice('95.00')
    page.products.prodTypeSegmentChanges('COVER')
    expect(page.draft.priceTab).toBe(market)
    page.setScrip(bse)
    expect(page.draft).toMatchObject({ product: 'DELIVERY', priceTab: limit, price: '95.00' })
  })

  test('a stop-loss order that was looked at as a cover order is one again on the preferred exchange', () => {
    const page = openTicket(nse, { productType: 'MARGIN' })
    chooseTab(page, stopLimit)
    page.products.prodTypeSegmentChanges('COVER')
    page.setScrip(bse, limit)
    expect(page.draft).toMatchObject({ product: 'DELIVERY', priceTab: stopLimit })
  })

  test('an exchange without products leads to one that has some', async () => {
    logIn({ exchangeWiseProductTypes: { NSE_EQ: [], BSE_EQ: ['MARGIN'] } })
    const page = openTicket(nse, { orderPrice: 100 })
    expect(page.canSubmit).toBe(false)
    choose.mockResolvedValue(true)
    await page.products.offerOtherExchange([nse, bse], page.setScrip)
    expect(page.draft).toMatchObject({ scrip: bse, product: 'MARGIN', validity: 'EOSESS' })
  })

  test('a user without any products is told so and sent back', async () => {
    logIn({ exchangeWiseProductTypes: {} })
    await openTicket(nse).products.showNoProductTypePopup()
    expect(choose).toHaveBeenCalledOnce()
    expect(back).toHaveBeenCalledOnce()
  })
})

describe('prices', () => {
  test('the limit takes the opposite best price once, and again for the other side', () => {
    const page = openTicket(nse)
    expect(page.canSubmit).toBe(false)
    quote(page, '50.00', '50.05', bse)
    quote(page, '99.95', '100.00')
    quote(page, '101.00', '101.05')
    expect([page.draft.price, page.canSubmit]).toEqual(['100.00', true])
    page.segmentChanged('SELL')
    expect(page.draft.price).toBe('101.00')
  })

  test('that of a cover order stays on the other side, also when it is first shown there', () => {
    const [shown, typed, late] = [0, 1, 2].map(() => openTicket(nse, { productType: 'DELIVERY' }))
    for (const page of [shown!, typed!, late!]) {
      quote(page, '99.95', '100.00')
      page.products.prodTypeSegmentChanges('COVER')
    }
    for (const page of [shown!, typed!]) chooseTab(page, limit)
    typed!.pricing.setPrice('95.00')
    for (const page of [shown!, typed!, late!]) page.segmentChanged('SELL')
    chooseTab(late!, limit)
    expect([shown!, typed!, late!].map(({ draft }) => draft.price)).toEqual(['100.00', '95.00', '100.00'])
  })

  test('a stop-loss order asks for its trigger anew on the other side, where it would trade at once', () => {
    const page = openTicket(nse, { productType: 'MARGIN' })
    chooseTab(page, stopMarket)
    page.pricing.setTrigger('101.00')
    expect(page.canSubmit).toBe(true)
    page.segmentChanged('SELL')
    expect([page.draft.priceTab, page.draft.trigger, page.canSubmit]).toEqual([stopMarket, '', false])
  })

  test('a late depth leaves a handed price alone, and a field that the user has entered', () => {
    const [handed, entered] = [openTicket(nse, { orderPrice: 95 }), openTicket(nse)]
    entered.pricing.priceOnFocus()
    for (const page of [handed, entered]) quote(page, '99.95', '100.00')
    expect([handed.draft.price, entered.draft.price]).toEqual(['95.00', ''])
  })

  test('a limit that is left empty takes the first price of the market, unless it was emptied later', () => {
    const [before, during, emptied] = [openTicket(nse), openTicket(nse), openTicket(nse, { orderPrice: 95 })]
    for (const { pricing } of [before, during]) pricing.priceOnFocus()
    before.pricing.priceOnLostFocus()
    for (const page of [before, during, emptied]) quote(page, '99.95', '100.00')
    emptied.pricing.setPrice('')
    for (const { pricing } of [during, emptied]) pricing.priceOnLostFocus()
    expect([before, during, emptied].map(({ draft }) => draft.price)).toEqual(['100.00', '100.00', ''])
  })

  test('the limit tab gets back the price with which it was last left', () => {
    const page = openTicket(nse, { orderPrice: 100 })
    chooseTab(page, market, limit)
    page.pricing.setPrice('95')
    chooseTab(page, market, stopLimit)
    page.pricing.setPrice('80')
    chooseTab(page, limit)
    expect(page.draft.price).toBe('95')
  })

  test.each([
    [limit, false, '2,725.05', { price: '2725.05', trigger: '' }],
    [limit, false, '-', { price: '100.00', trigger: '' }],
    [market, false, '99.00', { price: '', trigger: '' }],
    [stopLimit, true, '99.00', { price: '', trigger: '99.00' }],
    [stopMarket, false, '99.00', { price: '', trigger: '99.00' }],
  ] as const)('on %s (trigger row: %s) a tap on %s in the depth', (tab, forTrigger, tapped, expected) => {
    const page = openTicket(nse, { orderPrice: 100 })
    chooseTab(page, tab)
    page.pricing.clickMarketDepth(forTrigger)
    page.pricing.priceSelected(tapped)
    expect(page).toMatchObject({ sheet: '', draft: expected })
  })

  test('a limit of 0.00 counts only for commodities', () => {
    const pages = [openTicket(nse), openTicket(gold)]
    for (const page of pages) page.pricing.setPrice('0.00')
    expect(pages.map((page) => page.canSubmit)).toEqual([false, true])
  })

  test('another listing brings its own price and band, and drops the exits', () => {
    const page = openTicket(nse, { productType: 'MTF' })
    quote(page, '99.95', '100.00')
    page.exits.complete(cover)
    page.setScrip(bse)
    expect(page.draft).toMatchObject({ price: '', exits: null, product: 'DELIVERY' })
    expect(page.prices).toMatchObject({ low: '-', high: '-', last: undefined })
    quote(page, '100.10', '100.20')
    expect(page.draft.price).toBe('100.20')
  })
})

describe('validity', () => {
  test.each([
    [nse, 'DELIVERY', 'RL', ['DAY', 'IOC', 'GTD']],
    [nse, 'MARGIN', 'RL', ['DAY', 'IOC']],
    [nse, 'DELIVERY', 'RL-MKT', ['DAY', 'IOC']],
    [bse, 'MARGIN', 'SL-MKT', ['EOSESS', 'EOTODY']],
    [gold, 'INTRADAY', 'RL-MKT', ['DAY', 'IOC', 'GTD', 'GTC', 'EOS']],
  ])('on offer by segment, product and order type (%#)', (scrip, productType, orderType, offered) => {
    expect(openTicket(scrip, { productType, orderType }).validity.arrValidity).toEqual(offered)
  })

  test('limit, then stop-loss, then IOC keeps the trigger', () => {
    const page = openTicket(nse)
    chooseTab(page, stopLimit)
    page.pricing.setTrigger('101.00')
    page.validity.setValidity('IOC')
    expect(page).toMatchObject({
      draft: { trigger: '101.00', validity: 'IOC' },
      flags: { hasTriggerPrice: true },
    })
  })

  test('GTD asks for a day between tomorrow and the limit, and ends with a product that has none', () => {
    const { validity, draft, products } = openTicket(nse)
    validity.setValidity('GTD')
    const daysFor = (days: number) => {
      validity.onCurrentDateChanged(indianToday(days))
      return validity.GTDNoOfDays
    }
    expect([-2, 0, 1, 31, 30].map(daysFor)).toEqual([0, 0, 1, 0, 30])
    products.prodTypeSegmentChanges('MARGIN')
    expect(draft).toMatchObject({ validity: 'DAY' })
  })

  test('starts over with the product and with the market and stop-loss tabs, and can be chosen there', () => {
    const page = openTicket(gold, { productType: 'CARRYFORWARD', validity: 'GTD', day: 5 })
    const { validity, draft } = page
    const looks = [
      () => page.products.prodTypeSegmentChanges('INTRADAY'),
      () => chooseTab(page, market),
      () => chooseTab(page, stopLimit),
    ]
    for (const look of looks) {
      validity.setValidity('GTD')
      expect(draft).toMatchObject({ validity: 'GTD', lastDay: indianToday(5) })
      look()
      expect(draft).toMatchObject({ validity: 'DAY' })
    }
    chooseTab(page, limit)
    expect(draft.validity).toBe('DAY')
  })

  test.each<[string, (page: PopupOrderEntry) => void]>([
    ['any validity', (page) => page.validity.setValidity('DAY')],
    ['a stop-loss tab', (page) => chooseTab(page, stopLimit, limit)],
  ])('choosing %s starts over with the disclosed quantity', (_, choose) => {
    const page = openTicket(nse, { orderQty: 100 })
    page.size.discQtyChange('100')
    page.size.plusminusDisclosedQty('plus')
    expect(page.size.discQuantityError).toContain('10-100')
    choose(page)
    expect([page.draft.disclosed, page.size.discQuantityError]).toEqual(['', ''])
  })

  test('exits make it a day order, and only an immediate one drops them', async () => {
    const page = openTicket(nse, { validity: 'GTD', day: 5, discQty: 1 })
    page.exits.complete(cover)
    await nextTick()
    expect(page.draft).toMatchObject({ validity: 'DAY', disclosed: '' })
    for (const validity of ['GTD', 'DAY']) {
      page.validity.setValidity(validity)
      expect(page).toMatchObject({ sheet: '', draft: { validity: 'DAY', exits: cover } })
    }
    page.validity.setValidity('IOC')
    expect(page.draft).toMatchObject({ validity: 'IOC', exits: null })
  })
})

describe('a modification', () => {
  test('starts with what is still open, and keeps its terms, side and scrip', () => {
    const terms = { productType: 'DELIVERY', validity: 'GTD', day: 5, discQty: 2, isamo: true, tradedQty: 4 }
    const page = openTicket(nse, { ...modify, ...terms })
    quote(page, '104.95', '105.00')
    page.segmentChanged('SELL')
    page.setScrip(bse)
    expect(page.draft).toMatchObject({
      scrip: nse,
      side: 'BUY',
      quantity: 6,
      price: '100.00',
      disclosed: '2',
    })
    chooseTab(page, stopLimit)
    expect(page.draft).toMatchObject({
      validity: 'GTD',
      lastDay: indianToday(5),
      isAmo: true,
      original: { tradedQuantity: 4 },
    })
  })

  test.each([
    ['in five days', 15, 'Wed Jun 25 2025', 5],
    ['today', 10, 'Fri Jun 20 2025', 0],
    ['in three days, if the gateway tells what is left', 3, 'Mon Jun 23 2025', 3],
  ])('a good-till-date order that ends %s is sent back with the days from today', (_, day, last, days) => {
    vi.setSystemTime(new Date(2025, 5, 20, 10))
    onTestFinished(() => void vi.useRealTimers())
    const terms = { productType: 'DELIVERY', validity: 'GTD', day, orderTime: '2025-06-10 14:00:00' }
    const { validity, draft } = openTicket(nse, { ...modify, ...terms })
    expect([validity.GTDDate, validity.GTDNoOfDays, checkOrder(draft)]).toEqual([last, days, undefined])
    validity.onCurrentDateChanged(new Date(2025, 6, 20))
    expect([validity.GTDDate, validity.GTDNoOfDays]).toEqual(['Sun Jul 20 2025', 30])
  })

  test.each([
    [nse, 'DELIVERY'],
    [gold, 'CARRYFORWARD'],
  ])(
    'of a good-till-date order is one again after a look at the market tab, unless the day was chosen (%#)',
    (scrip, productType) => {
      const page = openTicket(scrip, { ...modify, productType, validity: 'GTD', day: 5 })
      chooseTab(page, market)
      expect(page.draft).toMatchObject({ validity: 'DAY' })
      chooseTab(page, limit)
      expect(page.draft).toMatchObject({ price: '100.00', validity: 'GTD', lastDay: indianToday(5) })
      chooseTab(page, market)
      page.validity.setValidity('DAY')
      chooseTab(page, limit)
      expect(page.draft.validity).toBe('DAY')
    },
  )

  test('of a day order into a good-till-date one asks for its day', () => {
    const { draft, validity } = openTicket(nse, { ...modify, productType: 'DELIVERY' })
    validity.setValidity('GTD')
    expect(checkOrder(draft)?.field).toBe('days')
  })

  test('keeps a validity that a new order could not have', () => {
    const { draft } = openTicket(nse, { ...modify, productType: 'MTF', validity: 'GTD', day: 5 })
    expect(draft).toMatchObject({ validity: 'GTD', lastDay: indianToday(5) })
  })

  test('of a day order on BSE does not become one for the session', () => {
    expect(openTicket(bse, { ...modify, productType: 'DELIVERY' }).draft.validity).toBe('EOTODY')
  })

  test.each([
    [{ productType: 'BRACKET', orderQty: 0 }, false],
    [{ productType: 'COVER' }, false],
    [{ productType: 'COVER', cover_modify_main_qty: 6 }, true],
  ])('%o: the main leg can be edited: %s', (fields, isOpen) => {
    const { flags, draft } = openTicket(nse, { ...modify, ...fields, SLTrigOrderPrice: 95 })
    expect([flags.hasQty, flags.hasPrice, flags.hasOrderType]).toEqual([isOpen, isOpen, isOpen])
    expect(draft.exits).toMatchObject({ kind: fields.productType.toLowerCase(), stopTrigger: '95.00' })
  })
})

describe('closing', () => {
  const put = vi.spyOn(ordersScreen, 'put')
  const root = vi.spyOn(ordersScreen, 'root').mockImplementation(() => {})

  test('the back key closes the sheet first, then ends the editing of a cart line', () => {
    const page = openTicket(nse, { pageSource: c.C_V_ORDERCART_PAGENO })
    page.validity.setValidity('GTD')
    page.onBack()
    expect(back).not.toHaveBeenCalled()
    page.onBack()
    expect([back.mock.calls.length, put.mock.calls.length]).toEqual([1, 0])
  })

  test('the orders screen stays as it was, or shows the SIPs', () => {
    openTicket(nse, modify).closePopUp()
    expect(put).toHaveBeenCalledExactlyOnceWith('stop')
    openTicket(nse, { ...reorder, productType: 'SIP' }).closePopUp()
    expect(root).toHaveBeenCalledExactlyOnceWith({ type: 'SIP', mode: 'all' })
  })
})

test('display texts', () => {
  expect(['  DELIVERY ', 'OFS', 'delivery'].map(ProductDescriptionPipe)).toEqual([
    'Hold Long term',
    'Offer for Sale',
    '',
  ])
  expect([new Date(2009, 11, 31), new Date(NaN)].map(FormattedEqsipDatePipe)).toEqual(["31st Dec'09", ''])
})
