/*
 * Checks the calculator pages together with the expiry, spot price and margin helpers that they
 * build on. The date is held at 10 January 2024, so the days until expiry are fixed numbers.
 * Dialogs, the database lookup and the opening of the ticket are replaced by spies, which lets the
 * order path run from a picked contract to the ticket or the failure message. The span margin
 * cases call their helper directly and compare all six figures as one text.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { AlertService, toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { orderTicket } from '@/orderentry/orderentry.routes'
import type { SpanMargin } from '@/services'
import { spanMargin } from '@/services/records/span-margin'
import { CalculatorsFairvaluePage } from './calculators-fairvalue.page'
import { CalculatorsOptionvaluePage } from './calculators-optionvalue.page'
import { spotKeyOf } from './contract-days'
import { spanFigures } from './span-figures'

const alert = vi.spyOn(AlertService, 'showAlert').mockResolvedValue(undefined)
// Only Date is faked, so timers and promises still run by themselves in the asynchronous test.
beforeEach(() => vi.useFakeTimers({ now: new Date(2024, 0, 10, 12), toFake: ['Date'] }))
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

/**
 * An index future unless the fields say otherwise; they are spread last and so win over the
 * defaults.
 */
const contract = (nExpiryDate1: string, fields = {}) =>
  scrip({ sSymbol: 'NIFTY', sInstrumentName: 'FUTIDX', sExchange: 'NSE', nExpiryDate1, ...fields })
const near = contract('25JAN2024')
const far = contract('29FEB2024')
const call = contract('29FEB2024', {
  sInstrumentName: 'OPTIDX',
  sOptionType: 'CE',
  nStrikePrice1: '22000.00',
})

test('a calculation starts from the price of the share or index, never from that of the contract', () => {
  const onIndex = { nMarketSegmentId: c.C_V_MAPPED_NSE_DERIVATIVES, nAssetToken: 26000 }
  const shares = { MktSegId: c.C_V_NSE_CASH, isIndex: false, token: 3045 }
  const index = { MktSegId: c.C_V_NSE_CASH, isIndex: true, token: 26000 }
  expect(spotKeyOf(scrip())).toMatchObject(shares)
  expect(spotKeyOf(future(5))).toMatchObject(shares)
  // Both names contain FUT yet are spot prices, so the row's own token is expected and not that of
  // an underlying.
  for (const sInstrumentName of ['MCXFUTSPT', 'FUTSPT']) {
    const gold = scrip({ nMarketSegmentId: c.C_V_MAPPED_MCX_SPOT, sInstrumentName })
    expect(spotKeyOf(gold)).toMatchObject({ MktSegId: c.C_V_MCX_SPOT, token: 3045 })
  }
  expect(spotKeyOf(contract('25JAN2024', onIndex))).toMatchObject(index)
  expect(spotKeyOf({ ...call, ...onIndex })).toMatchObject(index)
  // Here no underlying is found, and the key has to be undefined instead of falling back to the
  // contract itself.
  expect(spotKeyOf({ ...near, nMarketSegmentId: c.C_V_MAPPED_NSECOMM_DERIVATIVES })).toBeUndefined()
})

test('an option brings its own expiry and strike', () => {
  const page = make(CalculatorsOptionvaluePage)
  // One contract appears twice among the sisters, yet its expiry may be offered only once.
  page.takeOver({ row: call, price: '21400', sisters: [near, far, call, near] })
  // From 10 January to 29 February 2024 is 21 days to the end of January plus 29, which makes 50.
  expect([page.spotprice, page.strikeprice, page.contract.expiryDate, page.contract.difference]).toEqual([
    '21400',
    '22000',
    "29 FEB '24",
    50,
  ])
  expect(page.contract.originalList.map(({ Date }) => Date)).toEqual(['25JAN2024', '29FEB2024'])
  // The typed text is upper-cased before matching, and as it names no entry exactly, the list is
  // filtered.
  page.contract.searchContract('25jan')
  expect(page.contract.expiryDayDiffList.map(({ Date }) => Date)).toEqual(['25JAN2024'])
})

test.each([
  [{ interestrate: '0' }, 'Please enter Interest Rate between 0.01 and 99.99'],
  [{ spotprice: '' }, 'Please Enter Valid Spot Price'],
  [{ dividend: '0' }, undefined],
])('the option calculator with %o answers %s', (fields, problem) => {
  const page = make(CalculatorsOptionvaluePage)
  page.takeOver({ row: near, price: '21500', sisters: [near] })
  // The fields of the case come last and override one valid input, so a message can only stem from
  // that input.
  Object.assign(page, { strikeprice: '22000', interestrate: '7', volatility: '13', dividend: '1' }, fields)
  expect(page.validateOptionValues()).toBe(problem)
})

test('the fair value opens a ticket for the future of its own exchange, never for a spread', async () => {
  const page = make(CalculatorsFairvaluePage)
  page.takeOver({ row: near, price: '2500', sisters: [near, far] })
  Object.assign(page, { interestrate: '7', dividend: '5' })
  // Replaces the 15 days that came with the pick. The expiry text is untouched, so it still names
  // a listed entry and validation passes.
  page.contract.difference = 30
  await page.calculateFairValue()
  expect(alert).not.toHaveBeenCalled()
  expect(page.result?.fairValue).toBe('2,509.4250')

  // Near misses placed ahead of the right row: one has the wrong exchange, the other is a spread.
  // Taking the first row would fail the test.
  const others = [{ sExchange: 'BSE' }, { nSpread: 1 }].map((fields) => contract('25JAN2024', fields))
  const find = vi.spyOn(SqliteService, 'getScrips').mockResolvedValue([...others, { ...near, nToken: 77 }])
  vi.spyOn(CommonMethods, 'isLoginAllowed').mockReturnValue(true)
  const opened = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
  await page.showPopUpOrderEntry()
  expect(opened.mock.lastCall?.[0].scripDetl?.scripDet.token).toBe(77)

  find.mockResolvedValue(others)
  const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
  await page.showPopUpOrderEntry()
  // The one call is the successful opening above; the second attempt must add none.
  expect(opened).toHaveBeenCalledOnce()
  expect(toast).toHaveBeenCalledWith('Unable to open Order Entry')
})

const margin = spanMargin({
  'Initial Margin Long': 100,
  'Initial Margin Short': 110,
  'Total Margin Long': 120,
  'Total Margin Short': 130,
  'Instrument Type': 'FUTIDX',
  CVF: 0.001,
  'Lot Size': '50',
})
// Each expected text holds initial, exposure and total margin in that order, buy before sell. An
// unknown figure is empty, so a lone space means that neither side is known. With a price of 200,
// a lot of 50 and a CVF of 0.001, the option's buyer pays 200 * 50 * 0.001 = 10.
test.each<[string, Partial<SpanMargin>, number, string]>([
  [
    'special before exposure',
    { 'Special Long Margin': '7', 'Special Short Margin': 8, 'Exposure Margin': 9 },
    0,
    '100.00 110.00|7.00 8.00|120.00 130.00',
  ],
  ['no exposure known', {}, 0, '100.00 110.00| |120.00 130.00'],
  [
    'an option costs its price',
    { 'Instrument Type': 'OPTIDX', 'Exposure Margin': 9 },
    200,
    '10.00 110.00|0.00 9.00|10.00 130.00',
  ],
  ['an option without a price', { 'Instrument Type': 'OPTIDX' }, 0, ' 110.00|0.00 | 130.00'],
])('span margins: %s', (_, fields, price, shown) => {
  const figures = Object.values(spanFigures(future(5), { ...margin, ...fields }, price))
  expect(figures.map(({ buy, sell }) => `${buy} ${sell}`).join('|')).toBe(shown)
})
