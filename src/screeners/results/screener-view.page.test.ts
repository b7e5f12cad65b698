// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { glbEvtService } from '@/services/events'
import { scanResult, type ScanResult } from '@/services/records/screeners'
import { nonTransactionService } from '@/services/reference-data'
import { scripStore } from '@/services/scrips'
import { resultsScreen } from '../screeners.routes'
import { group, param } from '../testing/groups'
import { toRow } from './result-row'
import { ScreenerViewPage } from './screener-view.page'

/**
 * Rows price at 105.50 against a close of 100, a change of 5.50 in both rupees and percent. The
 * overrides are spread last, so a test names just what it needs.
 */
const result = (fields: Partial<ScanResult> = {}) =>
  scanResult({
    sSymbol: 'TCS',
    sInstrumentName: 'EQUITIES',
    nMarketSegmentId: 1,
    nToken: 11536,
    nLTP: '105.50',
    nClose: 100,
    nPercChange: '5.50',
    sData: '120',
    ...fields,
  })
/** Seconds since 1980, in which the year begins on 1 January at 0:00. */
const expiryOf = (day: Date) => String((day.getTime() - new Date(1980, 0, 1).getTime()) / 1000)

const reply = (rows: unknown) => ({ status: true, result: rows }) as never
/**
 * One spy serves all the tests, so each test must start by resetting its queued replies and
 * recorded calls.
 */
const analytics = vi.spyOn(nonTransactionService, 'getAnalyticsData')
const pages: ScreenerViewPage[] = []

beforeEach(async () => {
  // Months count from 0, so this is 26 June 2025 at 15:00. Faking `Date` alone leaves promises and
  // timers running normally.
  vi.useFakeTimers({ now: new Date(2025, 5, 26, 15), toFake: ['Date'] })
  await LocalStorageService.clearStorage()
  g.User = Object.assign(new clsUser(), { userId: 'A' })
  vi.spyOn(CommonMethods, 'isMktDataAllowed').mockReturnValue(true)
  vi.spyOn(CommonMethods, 'isLoginAllowed').mockReturnValue(true)
  vi.spyOn(glbEvtService, 'fetchEvents').mockResolvedValue()
  vi.spyOn(nonTransactionService, 'getIndexSectorList').mockResolvedValue({ status: true, result: [] })
  vi.spyOn(scripStore, 'getScrips').mockResolvedValue([])
  analytics.mockReset().mockResolvedValue(reply([result()]))
})
afterEach(() => {
  // `splice(0)` empties the list while handing over its pages, so no page is finished twice.
  for (const page of pages.splice(0)) page.lifespan.finish()
  vi.useRealTimers()
})

async function open(name = 'Top Gainers / Losers') {
  const scans = { ScannerId_1: 1, ScannerId_2: 2, RedisKeyPrefix_1: 'UP', RedisKeyPrefix_2: 'DOWN' }
  // The parameter has to be put before `make`, because the page takes it in a field initialiser.
  resultsScreen.put(param(group(name, scans)))
  const page = make(ScreenerViewPage)
  pages.push(page)
  // `openScrip` goes on only while the lifespan's phase is `shown`, so the page must be entered
  // for the contract test to get its messages.
  page.lifespan.enter()
  await page.onCreate()
  return page
}
const symbols = (page: ScreenerViewPage) => page.scannerItemList.data?.map(({ sSymbol }) => sSymbol)

test('a late reply of the other tab is dropped, and a failed refresh keeps the rows', async () => {
  const page = await open()
  let arrive!: (reply: never) => void
  analytics.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)))
  // Not awaited: tab 2's request takes the held promise at once, and tab 1 then asks with a higher
  // turn.
  const late = page.onScannerItemChange('2')
  analytics.mockResolvedValueOnce(reply([result({ sSymbol: 'INFY' })]))
  await page.onScannerItemChange('1')
  arrive(reply([result({ sSymbol: 'LATE' })]))
  await late
  expect(symbols(page)).toEqual(['INFY'])
  expect(analytics.mock.lastCall![0].scan).toBe('UP')
  // A false status makes `search` throw. `doRefresh` does not clear the list first, so INFY stays
  // beside the failed state.
  analytics.mockResolvedValueOnce({ status: false })
  await page.doRefresh()
  expect([page.scannerItemList.state, symbols(page)]).toEqual(['failed', ['INFY']])
})

test('"Advance / Decline" shows the rows of its own tab', async () => {
  const both = { advance: [result()], decline: [result({ sSymbol: 'ITC' })] }
  // The reply is keyed by index, with both directions in it. Tab 1 reads `advance` and tab 2 reads
  // `decline`, and each tab asks anew, hence a reply that repeats.
  analytics.mockResolvedValue(reply({ NIFTY: both, BANK: { advance: [], decline: [] } }))
  const page = await open('Advance / Decline')
  expect(symbols(page)).toEqual(['TCS'])
  await page.onScannerItemChange('2')
  expect(symbols(page)).toEqual(['ITC'])
})

test('a contract can be traded on the day of its expiry, and not after it', async () => {
  const toast = vi.spyOn(toastservice, 'showAtBottom').mockReturnValue(undefined as never)
  const page = await open()
  // The 26th is today, so the row passes the expiry check and fails only because no scrip is
  // found. The 25th is stopped before any lookup.
  for (const day of [26, 25]) {
    const row = toRow(result({ nExpiryDate: expiryOf(new Date(2025, 5, day)) }), 1)
    await page.showPopUpOrderEntry(row)
    await page.scripInfo(row)
  }
  expect(toast.mock.calls.map(([text]) => text)).toEqual([
    'Unable to open Order Entry.',
    'Unable to open Scrip Info.',
    'Selected Scrip has expired',
    'Selected Scrip has expired',
  ])
})

// `toMatchObject` compares just the fields listed. A strike of 0.00 and type XX leave the bare
// date, the scan number picks the label before 120, and 83.4525 - 83.3 = 0.1525 shows as +0.15.
test.each([
  [{ nStrikePrice: '0.00', sOptionType: 'XX' }, 1, { formattedExpiry: '26 JUN', sDataCol: '' }],
  [
    { nStrikePrice: '3000.00', sOptionType: 'CE ' },
    12,
    { formattedExpiry: '26 JUN 3000 CE', sDataCol: 'Vol: 120' },
  ],
  [
    { nExpiryDate: '0', nOpenInterest: 0 },
    3,
    { formattedExpiry: '', openInterst: '', sDataCol: '52Wk High: 120' },
  ],
  [
    { nExpiryDate: '27JUN2025', nStrikePrice: '3000.00', sOptionType: 'CE' },
    1,
    { formattedExpiry: '27 JUN 3000 CE' },
  ],
  [{ nLTP: '83.4525', nClose: 83.3 }, 1, { price: { LTP: '83.4525', NetChangeInRs: '+0.15' } }],
])('the result %j of scan %i', (fields, scan, shown) => {
  // The default expiry stands before `fields`, so a case can replace it with 0 or a written date.
  const nExpiryDate = expiryOf(new Date(2025, 5, 26))
  expect(toRow(result({ nExpiryDate, ...fields }), scan)).toMatchObject(shown)
})

test('a holding on BSE is found by the segment id of the app', () => {
  // The row has segment 8, while the holding is stored under 3, the app's id for it. The profit is
  // (105.50 - 100) × 10 = 55.00.
  g.User.HoldingHash.set('3_500', { TOTALFREEQUANTITY: 10, nBuyAvgPrice: 100 } as never)
  const { holding } = toRow(result({ nMarketSegmentId: 8, nToken: 500 }), 1)
  expect(holding).toMatchObject({ TOTALFREEQUANTITY: 10, profit: { PNL: '+55.00' } })
})
