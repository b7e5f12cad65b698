import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { clsScripDetail, type clsOrderEntryFormDetl } from '@/core/records'
import { g } from '@/core/state'
import { productOf, type Exits } from '@/exchange/orders/draft'
import { QuoteHolder } from '@/feed/quotes/quote-holder'
import { nonTransactionService as gateway, type MarginPlusParamsRow } from '@/services'
import { closeTickets, logIn, openTicket, quote, scrips } from '../ticket/testing/open-ticket'
import type { PopupOrderEntry } from '../ticket/ticket.page'
import { pricePatience } from './exit-limits'
import type { ExitField } from './leg-checks'
import { limitsRow } from './testing/limits-row'

const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
const alert = vi.spyOn(AlertService, 'showAlert').mockImplementation(() => undefined as never)
const requested = vi.fn<typeof gateway.getMarginPlusParams>()
const reply = (row: MarginPlusParamsRow) => ({ status: true, result: [row] })

beforeEach(() => {
  vi.useFakeTimers()
  logIn({ TSLAllowed: c.C_V_MAPPED_NSE_CASH })
  for (const mock of [toast, alert]) mock.mockClear()
  vi.spyOn(gateway, 'getMarginPlusParams').mockImplementation(
    requested.mockReset().mockResolvedValue(reply(limitsRow)),
  )
  for (const code of ['KXQT372', 'KXQT373', 'KXQT374']) g.dMsgMaster.Add(code, `${code} {0}`)
  g.dMsgMaster.Add('KXQT220', 'KXQT220 Margin Plus')
})
afterEach(() => {
  closeTickets()
  vi.useRealTimers()
})

const settle = () => vi.advanceTimersByTimeAsync(0)

/** A purchase at 100, with the market there. */
function ticket(fields: Partial<clsOrderEntryFormDetl> = {}, scrip = scrips.nse) {
  const page = openTicket(scrip, { productType: 'MARGIN', orderPrice: 100, ...fields })
  quote(page, '100.00', '100.05')
  return page
}

async function enter({ exits }: PopupOrderEntry, { kind, ...prices }: Partial<Exits>) {
  await exits.clickAddstoploss()
  if (kind) exits.choose(kind)
  for (const [field, text] of Object.entries(prices)) exits.setEntry(field as ExitField, text)
  exits.save()
  return exits.objection?.message
}

const bracket = { kind: 'bracket', stopTrigger: '98', target: '104' } as const

test('the draft gets only legs that have passed, and a cover order none of a bracket order', async () => {
  const page = ticket()
  expect(await enter(page, { kind: 'bracket', stopTrigger: '98' })).toBe('Book Profit Price must be provided')
  expect(await enter(page, { ...bracket, stopTrigger: '96' })).toBe(
    'Entered Trigger Price not in range: 97.00 - 100.00',
  )
  expect(await enter(page, { kind: 'cover', stopTrigger: '96' })).toMatch(
    /^Entered Trigger Price not in range/,
  )
  expect(await enter(page, { ...bracket, target: '106' })).toBe(
    'Entered Profit Price not in range: 100.05 - 105.00',
  )
  expect([page.sheet, page.draft.exits]).toEqual(['exits', null])

  await enter(page, { ...bracket, stopJump: '0.5', ltpJump: '1' })
  expect(page.draft.exits).toMatchObject({
    kind: 'bracket',
    stopTrigger: '98.00',
    stopJump: '0.50',
    ltpJump: '1.00',
  })
  await enter(page, { kind: 'cover' })
  expect(page.draft.exits).toEqual({
    kind: 'cover',
    stopTrigger: '98.00',
    stopPrice: '',
    target: '',
    stopJump: '',
    ltpJump: '',
  })
  expect(requested).toHaveBeenCalledTimes(1)
})

test('legs refused at one price are asked for again at the next, and the order goes as a bracket', async () => {
  const page = ticket()
  await enter(page, bracket)
  page.pricing.setPrice('111.00')
  page.exits.validateProfitOrderPrice()
  expect(toast).toHaveBeenLastCalledWith('BRACKET ORDER not allowed for this Price')

  page.pricing.setPrice('100.50')
  await page.sending.validateConfirmation()
  expect([page.sending.stage, page.sheet]).toEqual(['form', 'exits'])
  await settle()
  page.exits.save()
  await page.sending.validateConfirmation()
  expect([page.sending.stage, productOf(page.sending.order!)]).toEqual(['confirming', 'BRACKET'])
})

test('a limit moved below the trigger stops the order, until the legs are removed', async () => {
  const page = ticket()
  await enter(page, { kind: 'cover', stopTrigger: '99' })
  page.pricing.setPrice('98.50')
  expect(page.exits.approve()).toBe(false)
  expect(page.exits.objection?.message).toBe('SL Trigger Price should be lesser than Main Leg Price.')
  page.exits.cancelCoverBracket()
  expect([page.exits.approve(), productOf(page.draft)]).toEqual([true, 'MARGIN'])
})

test('after a look at another choice the legs are there again, and hold the order back until they are checked', async () => {
  const page = ticket()
  await enter(page, bracket)
  await settle()
  const { exits, market, products } = page
  const looks = [
    () => (['SELL', 'BUY'] as const).forEach((side) => page.segmentChanged(side)),
    () => (['DELIVERY', 'MARGIN'] as const).forEach((product) => products.prodTypeSegmentChanges(product)),
    () => [scrips.bse, scrips.nse].forEach((listing) => market.moveTo(listing)),
  ]
  for (const look of looks) {
    look()
    await settle()
    expect([page.draft.exits, exits.unchecked?.target]).toEqual([null, '104.00'])
  }
  expect(exits.approve()).toBe(false)
  exits.cancelCoverBracket()
  await settle()
  expect([exits.unchecked, exits.approve()]).toEqual([null, true])
})

test('each side has the legs that were entered for it', async () => {
  const page = ticket()
  await enter(page, bracket)
  page.segmentChanged('SELL')
  page.exits.complete({ ...page.exits.entries, stopTrigger: '102.00', target: '96.00' })
  page.segmentChanged('BUY')
  expect([page.draft.exits, page.exits.unchecked?.target]).toEqual([null, '104.00'])
})

test.each<[string, (page: PopupOrderEntry) => void]>([
  ['an immediate order', ({ validity }) => validity.setValidity('IOC')],
  [
    'an order that became immediate on the other side',
    (page) => {
      page.segmentChanged('SELL')
      page.validity.setValidity('IOC')
      page.segmentChanged('BUY')
    },
  ],
  ['one with a trigger', ({ pricing }) => pricing.deliveryPriceTypeSegmentChanges(c.C_S_ORDER_SLMARKET_TEXT)],
])('%s has no legs', async (_, choose) => {
  const page = ticket()
  await enter(page, bracket)
  choose(page)
  page.pricing.deliveryPriceTypeSegmentChanges(c.C_S_ORDER_LIMIT_TEXT)
  page.validity.setValidity('DAY')
  expect([page.draft.exits, page.exits.unchecked, page.exits.approve()]).toEqual([null, null, true])
})

test.each([
  ['that was entered after it became immediate', ['IOC'], []],
  ['while its other side was immediate for a moment', [], ['IOC', 'DAY']],
])('a look at the other side takes no stop-loss from an order %s', async (_, before, meanwhile) => {
  const page = ticket()
  before.forEach(page.validity.setValidity)
  await enter(page, bracket)
  page.segmentChanged('SELL')
  meanwhile.forEach(page.validity.setValidity)
  page.segmentChanged('BUY')
  expect([page.draft.validity, page.exits.unchecked?.target, page.exits.approve()]).toEqual([
    'DAY',
    '104.00',
    false,
  ])
})

test('a trail needs its step, and the confirmation names both of its figures', async () => {
  const page = ticket()
  expect(await enter(page, { ...bracket, ltpJump: '1' })).toBe('Trailing Stop Loss must be provided')
  // Rounded, it would be one tick.
  expect(await enter(page, { ...bracket, stopJump: '0.049' })).toContain('multiple of 0.05')
  await enter(page, { ...bracket, stopJump: '0.5', ltpJump: '1' })
  await page.sending.validateConfirmation()
  expect(page.sending.lines).toEqual(
    expect.arrayContaining([
      { text: 'Trailing STOP Loss', value: '0.50' },
      { text: 'Price Change', value: '1.00' },
    ]),
  )
})

test.each([
  ['DELIVERY', false],
  ['MTF', false],
  ['MARGIN', true],
  ['COVER', true],
])('exits are offered for %s: %s', (productType, isOffered) => {
  expect(ticket({ productType }).exits.isOffered).toBe(isOffered)
})

describe('the parameters', () => {
  test('without those of a bracket order, a cover order is offered', async () => {
    requested.mockResolvedValueOnce(reply({ ...limitsRow, nIsMatching: 0 }))
    const page = ticket({ productType: 'BRACKET' })
    await enter(page, { stopTrigger: '98' })
    expect(alert).toHaveBeenCalledWith('KXQT372 BRACKET')
    expect(requested.mock.calls.map(([query]) => query.productCode)).toEqual(['B', 'MP'])
    expect([page.exits.isBracketAllowed, page.draft.product, page.draft.exits?.kind]).toEqual([
      false,
      'COVER',
      'cover',
    ])
  })

  test.each([
    { ...limitsRow, nIsMatching: 0 },
    { ...limitsRow, nProductType: '2' },
  ])('refuse the product', async (row) => {
    requested.mockResolvedValue(reply(row))
    const page = ticket({ productType: 'COVER' })
    await enter(page, { stopTrigger: '98' })
    expect(alert).toHaveBeenCalledWith('KXQT220 COVER')
    expect([page.sheet, page.draft.exits]).toEqual(['', null])
  })

  test('a failed request closes the sheet, and is repeated at the next opening', async () => {
    requested.mockResolvedValueOnce({ status: false })
    const page = ticket()
    await page.exits.clickAddstoploss()
    expect(toast).toHaveBeenCalledWith('Unable to fetch Bracket/Cover order price range.')
    expect([page.sheet, page.exits.isLoading]).toEqual(['', false])
    await enter(page, bracket)
    expect(page.draft.exits).not.toBeNull()
  })

  test('that arrive after the sheet was closed raise no alert', async () => {
    requested.mockResolvedValue(reply({ ...limitsRow, nIsMatching: 0 }))
    const page = ticket()
    const opening = page.exits.clickAddstoploss()
    page.closeAllPopup()
    await opening
    expect([alert.mock.calls, page.exits.isLoading]).toEqual([[], false])
  })

  test('another listing has its own', async () => {
    g.User.exchangeWiseProductTypes.BSE_EQ!.push('BRACKET')
    const page = ticket()
    await enter(page, bracket)
    page.market.moveTo(scrips.bse)
    quote(page, '100.00', '100.05')
    expect([page.draft.exits, page.exits.ranges, page.exits.isCoverAllowed]).toEqual([null, undefined, false])
    await enter(page, bracket)
    expect(requested.mock.lastCall![0].segment).toBe(c.C_V_MAPPED_BSE_CASH)
    expect(page.draft.exits?.kind).toBe('bracket')
  })

  test('an option waits for a new price of its underlying, and gives up on a slow feed', async () => {
    const option = Object.assign(new clsScripDetail(), scrips.future, {
      InstrumentName: 'OPTIDX',
      StrikePrice: '110',
      OptionType: 'PE',
    })
    const chain = [90, 95].map((StrikePrice) => ({ StrikePrice }))
    vi.spyOn(gateway, 'getMarginPlusParamsForOptions').mockResolvedValue({
      status: true,
      result: [[{ nAssetToken: 9, nWarningPercent: 0 }], chain],
    })
    const want = vi.spyOn(QuoteHolder.prototype, 'want')
    const page = ticket({ productType: 'BRACKET' }, option)
    void page.exits.clickAddstoploss()
    await vi.advanceTimersByTimeAsync(pricePatience)
    expect(toast).toHaveBeenCalledWith('KXQT373 BRACKET')
    expect(requested).not.toHaveBeenCalled()

    void page.exits.clickAddstoploss()
    await vi.advanceTimersByTimeAsync(1000)
    const [, [underlying], receive] = want.mock.lastCall!
    expect([underlying!.MktSegId, underlying!.token]).toEqual([c.C_V_NSE_CASH, 9])
    receive!({ LTP: '100.00' } as never)
    await settle()
    expect(requested.mock.lastCall![0]).toMatchObject({ moneyMode: 7, strike: 11000, series: '-' })
  })
})

describe('handed legs', () => {
  const recommended = { pageSource: c.C_V_RECOMMENDATION_PAGE, productType: 'BRACKET', recoSQprice: 104 }
  const repeated = {
    pageSource: c.C_V_REORDER_PAGENO,
    productType: 'COVER',
    SLTrigOrderPrice: 98,
    SLOrderPrice: 97,
  }

  test.each([
    [
      { ...recommended, recoSLprice: 98 },
      { kind: 'bracket', stopTrigger: '98.00', target: '104.00' },
    ],
    [repeated, { kind: 'cover', stopTrigger: '98.00', stopPrice: '97.00' }],
  ])('count once the first price has come and they have passed', async (fields, exits) => {
    const page = openTicket(scrips.nse, { orderPrice: 100, ...fields })
    await vi.advanceTimersByTimeAsync(500)
    expect(page.draft.exits).toBeNull()
    quote(page, '100.00', '100.05')
    await settle()
    expect(page.draft.exits).toMatchObject(exits)
  })

  test('are there again after a look at another product, to be checked', async () => {
    const { exits, products } = ticket({ ...recommended, recoSLprice: 98 })
    await settle()
    for (const product of ['DELIVERY', 'BRACKET'] as const) products.prodTypeSegmentChanges(product)
    expect(exits.unchecked).toMatchObject({ stopTrigger: '98.00', target: '104.00' })
  })

  test('wait for a correction when they are out of range', async () => {
    const page = ticket({ ...recommended, recoSLprice: 91 })
    await settle()
    expect(toast).toHaveBeenCalledWith('Entered Trigger Price not in range: 97.00 - 100.00')
    expect([page.draft.exits, page.exits.approve(), page.exits.entries.target]).toEqual([
      null,
      false,
      '104.00',
    ])
  })

  test('go with their limit to the exchange that is picked in the chooser', async () => {
    g.User.exchangeWiseProductTypes.BSE_EQ!.push('BRACKET')
    const page = ticket({ ...recommended, recoSLprice: 98 })
    await settle()
    page.market.chooser.settle(scrips.bse)
    quote(page, '101.00', '101.05')
    await settle()
    expect(page.draft).toMatchObject({ price: '100.00', exits: { stopTrigger: '98.00', target: '104.00' } })
  })

  test('are dropped by a change of side while they are being checked', async () => {
    const page = ticket({ ...recommended, recoSLprice: 98 })
    page.segmentChanged('SELL')
    await settle()
    expect([page.draft.exits, page.exits.unchecked, page.exits.isLoading]).toEqual([null, null, false])
  })
})

describe('a modification', () => {
  const pending = { pageSource: c.C_V_ORDERBOOK_PAGENO, orderQty: 5, SLTrigOrderPrice: 98 }
  const cover = { ...pending, productType: 'COVER', cover_modify_main_qty: 5 }

  test('keeps its kind and its legs after a bad entry', async () => {
    const page = ticket(cover)
    expect(await enter(page, { stopTrigger: '101' })).toMatch(/lesser than Main Leg Price/)
    page.closeAllPopup()
    page.exits.cancelCoverBracket()
    expect(page.draft.exits).toMatchObject({ kind: 'cover', stopTrigger: '98.00' })
    expect(page.exits.isBracketAllowed).toBe(false)
  })

  test('fits a partly traded entry to its stop when its limit is changed, and needs no quote otherwise', () => {
    const traded = { ...pending, productType: 'BRACKET', orderQty: 3, tradedQty: 2, profitOrderPrice: 104 }
    const page = ticket(traded)
    page.pricing.setPrice('97.00')
    expect(page.exits.approve()).toBe(false)
    expect(openTicket(scrips.nse, { ...traded, orderPrice: 100 }).exits.approve()).toBe(true)
  })

  test.each([
    ['takes no more bracket orders', reply({ ...limitsRow, nIsMatching: 0 })],
    ['does not name its limits', { status: false }],
    ["would take none at the day's highest price", reply(limitsRow)],
  ])('moves the stop-loss of a filled bracket order when the broker %s', async (_, answer) => {
    requested.mockResolvedValue(answer)
    const page = ticket({ ...pending, productType: 'BRACKET', orderQty: 0, profitOrderPrice: 115 })
    quote(page, '110.00', '110.00')
    expect(await enter(page, { stopTrigger: '108' })).toBeUndefined()
    expect(page.draft.exits?.stopTrigger).toBe('108.00')
  })

  test('moves the stop-loss of a filled bracket order while no price comes in', async () => {
    requested.mockResolvedValue({ status: false })
    const filled = { ...pending, productType: 'BRACKET', orderQty: 0, profitOrderPrice: 115 }
    const page = openTicket(scrips.nse, filled)
    expect(await enter(page, { stopTrigger: '108' })).toBeUndefined()
    expect([page.draft.exits?.stopTrigger, page.exits.approve()]).toEqual(['108.00', true])
  })

  test("measures a cover order's stop-loss leg by the side of its entry", async () => {
    const leg = {
      legIndicator: 2,
      buySell: c.C_V_ORDER_SELL,
      orderType: 'SL',
      orderPrice: 97,
      orderTrigPrice: 98,
    }
    const page = ticket({ ...cover, ...leg, SLOrderPrice: 97 })
    expect(await enter(page, { stopTrigger: '99.5', stopPrice: '99' })).toBeUndefined()
    expect(page.exits.ranges?.stopTrigger.high).toBe(100)
    expect(page.draft).toMatchObject({ trigger: '99.50', price: '99.00' })
    expect(page.flags).toMatchObject({ hasPrice: false, hasTriggerPrice: false })
  })

  test.each([
    ['has trailed past the entry', { orderPrice: 95 }],
    ['has trailed past the open part of the entry', { orderPrice: 95, orderQty: 3, tradedQty: 2 }],
    ['was cancelled and lies above the market', { SLTrigOrderPrice: 102, disable_bracket_sl_price: true }],
    ['was cancelled and has no price', { SLTrigOrderPrice: 0, disable_bracket_sl_price: true }],
  ])('changes the target of a filled bracket order whose stop %s', async (_, fields) => {
    const page = ticket({ ...pending, productType: 'BRACKET', orderQty: 0, profitOrderPrice: 104, ...fields })
    expect(await enter(page, { target: '103' })).toBeUndefined()
    expect([page.draft.exits?.target, page.exits.approve()]).toEqual(['103.00', true])
  })
})
