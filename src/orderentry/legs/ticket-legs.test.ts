import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { future } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { g } from '@/core/state'
import { legOfRow, type SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { clsTouchlineResponse } from '@/feed/records'
import { openConfirmation } from '@/multileg/public/open-confirmation'
import { openLookup } from '@/multileg/public/open-lookup'
import { nonTransactionService, TransactionService } from '@/services'
import { lookUpScrips } from '@/services/scrips'
import { feedKeyOfLeg } from '../public/legs/leg-facts'
import { closeTickets, logIn, openTicket, scrips } from '../ticket/testing/open-ticket'
import { mixedExchanges, type TicketLegs } from './ticket-legs'

vi.mock('@/multileg/public/open-confirmation')
vi.mock('@/multileg/public/open-lookup')
vi.mock(import('@/ui/stack'), async (original) => ({ ...(await original()), settled: async () => {} }))
vi.mock('@/services/scrips/look-up', () => ({ lookUpScrips: vi.fn() }))
vi.mock('@/core/dialogs/question')
const confirmation = vi.mocked(openConfirmation)
const said = vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => undefined)
const margin = vi.spyOn(TransactionService, 'getOrderMarginInfo').mockResolvedValue({} as never)
const secondLeg = vi.spyOn(TransactionService, 'getScripForSecondLeg')
const settle = () => new Promise((resolve) => setTimeout(resolve))

const rows = [future(5), future(35), future(65)]
const band = {
  market_segment_id: c.C_V_NSE_DERIVATIVES,
  instrument_type: 'FUT',
  scrip_instrument: 'ALL',
  symbol: '',
  symbol_wise: 0,
  lower_ltp: 0,
  higher_ltp: 1e9,
  additional_validation_for: '',
  validation_type: 'PERCENTAGE',
  worst_price_range: 300,
  favourable_price_range: 0,
  alert_type: 'RESTRICTIVE',
}

beforeEach(() => {
  vi.clearAllMocks()
  logIn()
  g.arrLTPPriceBandMaster = [band as never]
  secondLeg.mockResolvedValue({ status: 'SUCCESS', data: rows[1] } as never)
  vi.mocked(lookUpScrips).mockResolvedValue([])
})
afterEach(() => {
  closeTickets()
  vi.useRealTimers()
})

async function open(spread?: SpreadLegDetail[], row = rows[0]!) {
  const page = openTicket(CommonMethods.getScripObject(row).scripDetail, {
    productType: 'MULTILEGORDER',
    spread,
  })
  page.lifespan.enter()
  await settle()
  return page
}
const three = () => rows.map((row) => legOfRow(row))
const sidesOf = (legs: TicketLegs) => legs.MultilegsDetails.map((leg) => leg.legbuysell)

/** Quotes each leg with a bid of one rupee less and an offer of one more. */
function quote(legs: TicketLegs, ...prices: number[]) {
  prices.forEach((LTP, at) => {
    const fields = {
      Scrip: feedKeyOfLeg(legs.MultilegsDetails[at]!),
      LTP,
      BuyPrice: LTP - 1,
      SellPrice: LTP + 1,
    }
    legs.receiveTouchlineResponse(Object.assign(new clsTouchlineResponse(), fields))
  })
}

function setLimit(legs: TicketLegs, at: number, price: string) {
  const leg = legs.MultilegsDetails[at]!
  legs.openCloseLeg(leg)
  legs.legPriceChange('limitlegPrice', leg)
  legs.setLimit(price, leg)
}

test('only a new order for a contract has the tab, and nothing is requested until it is chosen', () => {
  const hasTab = (...order: Parameters<typeof openTicket>) =>
    openTicket(...order).products.arrProductTypes.includes('MULTILEGORDER')
  expect(hasTab(scrips.future)).toBe(true)
  expect(hasTab(scrips.nse)).toBe(false)
  expect(hasTab(scrips.future, { pageSource: c.C_V_ORDERBOOK_PAGENO })).toBe(false)
  expect(hasTab(scrips.future, { pageSource: c.C_V_ORDERCART_PAGENO })).toBe(false)
  expect(secondLeg).not.toHaveBeenCalled()
})

test('the proposed leg takes the other side, and each leg is priced by its side', async () => {
  const nExpiryDate = (new Date(2099, 5, 4, 15).getTime() - new Date(1980, 0, 1).getTime()) / 1000
  const { legs } = await open(
    undefined,
    future(5, { nExpiryDate, sOptionType: 'CE', nStrikePrice1: '82.10' }),
  )
  expect(secondLeg.mock.lastCall![0]).toMatchObject({
    expiryDate: '2099-6-04',
    strikeprice: 8210,
    optiontype: 'CE',
  })
  expect(sidesOf(legs)).toEqual(['BUY', 'SELL'])
  quote(legs, 100)
  expect(margin).not.toHaveBeenCalled()
  quote(legs, 100, 200)
  quote(legs, 100, 210)
  expect(legs.MultilegsDetails.map((leg) => leg.legprice)).toEqual(['101.00', '209.00'])
  expect(margin).toHaveBeenCalledOnce()
  legs.legBuySellChange('BUY', legs.MultilegsDetails[1]!)
  expect([legs.MultilegsDetails[1]!.legprice, legs.margin.isStale]).toEqual(['211.00', true])
})

test('without a second leg nothing can be placed, and it can be requested again', async () => {
  secondLeg.mockResolvedValueOnce({ status: 'SUCCESS' } as never)
  const { legs } = await open()
  await legs.openMultilegConfirm()
  expect([legs.secondLeg, confirmation.mock.calls]).toEqual(['failed', []])
  await legs.getScripForSecondLeg()
  expect([legs.secondLeg, legs.hasEnoughLegs]).toEqual(['', true])
})

test('a second leg that comes without locator and tick has those of the first', async () => {
  const data = { ...rows[1]!, nPriceBdAttribute: '', nPriceTick: '' }
  secondLeg.mockResolvedValueOnce({ status: 'SUCCESS', data } as never)
  const { legs } = await open()
  expect(legs.MultilegsDetails[1]).toMatchObject({ legDecimalLocator: 100, legpricetick: 5 })
})

test('handed legs keep their sides and lots; the switch in the header starts over with two', async () => {
  const page = await open(rows.map((row) => legOfRow(row, { legbuysell: 'SELL', totallegLot: 4 })))
  expect(secondLeg).not.toHaveBeenCalled()
  expect([page.shownSide, ...sidesOf(page.legs)]).toEqual(['SELL', 'SELL', 'SELL', 'SELL'])
  page.legs.legBuySellChange('BUY', page.legs.MultilegsDetails[0]!)
  expect([page.shownSide, ...sidesOf(page.legs)]).toEqual(['BUY', 'BUY', 'SELL', 'SELL'])
  page.segmentChanged('SELL')
  expect([page.shownSide, ...sidesOf(page.legs)]).toEqual(['SELL', 'SELL', 'BUY'])
})

test('a single order and the legs each have a side of their own', async () => {
  const page = await open(three())
  page.products.prodTypeSegmentChanges('CARRYFORWARD')
  page.segmentChanged('SELL')
  page.products.prodTypeSegmentChanges('MULTILEGORDER')
  expect([page.shownSide, ...sidesOf(page.legs)]).toEqual(['BUY', 'BUY', 'BUY', 'BUY'])
  page.legs.legBuySellChange('SELL', page.legs.MultilegsDetails[0]!)
  page.segmentChanged('BUY')
  expect([page.shownSide, page.draft.side]).toEqual(['BUY', 'SELL'])
})

test('legs that were picked before the latest scrip master came take its lots', async () => {
  const listed = (nRegularLot: number) =>
    rows.map((row) => CommonMethods.getScripObject({ ...row, nRegularLot }).scripDetail)
  vi.mocked(lookUpScrips).mockResolvedValue(listed(750))
  const { legs } = await open(three())
  const lots = () => legs.MultilegsDetails.map((leg) => leg.originallegLot)
  expect(lots()).toEqual([750, 750, 750])
  vi.mocked(lookUpScrips).mockResolvedValue(listed(500))
  g.dbBuildVersion = 'the next'
  await settle()
  expect(lots()).toEqual([500, 500, 500])
})

test('after the first of three legs is removed, the others keep their own prices', async () => {
  const { legs } = await open(three())
  quote(legs, 100, 200, 300)
  legs.removeLeg()
  legs.selectLeg(0)
  legs.deleteLeg()
  expect(legs.MultilegsDetails.map((leg) => leg.legprice)).toEqual(['201.00', '301.00'])
  expect(margin.mock.lastCall![0].NoOfLegs).toBe(2)
})

test.each([
  ['', 'Price must be provided'],
  ['0.00', 'Price cannot be Zero for Limit'],
  ['245.33', '0.05'],
])('the limit "%s" stops the order, also after the header has closed its card', async (price, objection) => {
  const page = await open(three())
  const { legs } = page
  setLimit(legs, 1, price)
  legs.openCloseLeg(legs.MultilegsDetails[0]!)
  expect(legs.MultilegsDetails.map((leg) => leg.legopenclose)).toEqual([false, true, false])
  page.segmentChanged('SELL')
  await settle()
  await legs.openMultilegConfirm()
  expect(said.mock.calls).toEqual(Array(2).fill([expect.stringContaining(objection)]))
  expect(confirmation).not.toHaveBeenCalled()
})

test.each([
  ['100', true],
  ['110', false],
])('a first leg at %s is measured against its own last price', async (price, passes) => {
  const { legs } = await open(three())
  quote(legs, 100, 200, 300)
  setLimit(legs, 0, price)
  await legs.openMultilegConfirm()
  expect(vi.mocked(askToGoOn).mock.calls.length).toBe(passes ? 0 : 1)
  expect(confirmation.mock.calls).toMatchObject(
    passes ? [[{ validity: 'IOC', legdetails: [{ legprice: '100.00' }, {}, {}] }]] : [],
  )
})

test.each([
  ['2 s after the tap', 2000, 0],
  ['too late', 5000, 1],
])('price bands that come %s hold the legs back for 3 s at most', async (_, delay, confirmations) => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  g.arrLTPPriceBandMaster = []
  let come!: (reply: never) => void
  const fetchBands = vi.spyOn(nonTransactionService, 'getLTPPriceBandMaster')
  fetchBands.mockReturnValue(new Promise((resolve) => (come = resolve)))
  const { legs } = await open(three())
  quote(legs, 100, 200, 300)
  setLimit(legs, 0, '110')

  // The form has been open for long.
  await vi.advanceTimersByTimeAsync(10_000)
  void legs.openMultilegConfirm()
  setTimeout(() => {
    g.arrLTPPriceBandMaster = [band as never]
    come({} as never)
  }, delay)
  await vi.advanceTimersByTimeAsync(3000)
  expect(confirmation).toHaveBeenCalledTimes(confirmations)
  fetchBands.mockRestore()
})

test('legs on two exchanges are refused', async () => {
  const { legs } = await open()
  const onBSE = legOfRow(future(5, { nMarketSegmentId: c.C_V_MAPPED_BSE_DERIVATIVES }))
  vi.mocked(openLookup).mockResolvedValue([...legs.MultilegsDetails, onBSE])
  await legs.addLeg()
  await legs.openMultilegConfirm()
  expect(said).toHaveBeenCalledWith(mixedExchanges)
  expect(confirmation).not.toHaveBeenCalled()
})

test('the legs follow the ticket to another exchange', async () => {
  g.User.exchangeWiseProductTypes.BSE_FO = ['CARRYFORWARD']
  g.User.exchangesList.push('BSE_FO')
  const page = await open(three())
  page.products.prodTypeSegmentChanges('CARRYFORWARD')
  const onBSE = future(5, { nMarketSegmentId: c.C_V_MAPPED_BSE_DERIVATIVES })
  page.setScrip(CommonMethods.getScripObject(onBSE).scripDetail)
  await settle()
  page.products.prodTypeSegmentChanges('MULTILEGORDER')
  await settle()
  expect(page.legs.MultilegsDetails.map((leg) => leg.legexchangename)).toEqual(['BSE', 'BSE'])
})

test('a contract that replaces a leg takes its side', async () => {
  const { legs } = await open(rows.slice(0, 2).map((row) => legOfRow(row, { legbuysell: 'SELL' })))
  vi.mocked(openLookup).mockResolvedValue({ _source: rows[2]! })
  await legs.legopenlookup(1)
  expect(legs.MultilegsDetails[1]).toMatchObject({ legToken: rows[2]!.nToken, legbuysell: 'SELL' })
})

test('a late proposal is dropped once its first leg has been replaced', async () => {
  let reply!: (value: never) => void
  secondLeg.mockReturnValueOnce(new Promise((resolve) => (reply = resolve)))
  const { legs } = await open()
  vi.mocked(openLookup).mockResolvedValue({ _source: rows[1]! })
  await legs.legopenlookup(0)
  reply({ status: 'SUCCESS', data: rows[1] } as never)
  await settle()
  expect([legs.MultilegsDetails.length, legs.disableMain]).toEqual([1, true])
})

test('a ticket that was covered while its order went out closes on return, and sends nothing more', async () => {
  const page = await open(three())
  confirmation.mockImplementationOnce(async () => (page.lifespan.leave(), 'Success'))
  await page.legs.openMultilegConfirm()
  const close = vi.spyOn(page, 'closePopUp').mockImplementation(() => {})
  page.lifespan.enter()
  page.legs.onWillEnter()
  await page.legs.openMultilegConfirm()
  expect([close.mock.calls.length, confirmation.mock.calls.length]).toEqual([1, 1])
})
