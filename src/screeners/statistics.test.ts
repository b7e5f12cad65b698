// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, type Component } from 'vue'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { CDSServicesProvider } from '@/services/corporate-data'
import { glbEvtService } from '@/services/events'
import * as kinds from '@/services/records/companies/market-statistics'
import { BulkBlockDealsPage } from './deals/bulk-block-deals.page'
import DealLine from './deals/deal-line.vue'
import { isHeading, toItem } from './deals/deal-rows'
import { FiiDiiMfPage } from './institutions/fii-dii-mf.page'
import MergerCard from './mergers/merger-card.vue'
import { MergerDemergerDetailsPage } from './mergers/merger-demerger-details.page'
import { PremiumDiscountPage } from './premium/premium-discount.page'
import { bulkBlockScreen, institutionsScreen, mergersScreen, premiumScreen } from './screeners.routes'
import { group, param } from './testing/groups'

/**
 * Vitest moves `vi.mock` above the imports, so a variable its factory uses has to be hoisted as
 * well.
 */
const ask = vi.hoisted(() => vi.fn())
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: ask }))

/**
 * The record count follows the rows given, so the two cannot disagree.
 */
const reply = (resultset: unknown[]) =>
  ({ ResponseObject: { type: 'success', recordcount: resultset.length, resultset } }) as never

/**
 * Mounting renders at once, so the returned element can be read without waiting. It is never
 * attached to the document.
 */
function draw(component: Component, props: Record<string, unknown>) {
  const place = document.createElement('div')
  createApp(component, props).mount(place)
  return place
}

beforeEach(() => {
  g.User = Object.assign(new clsUser(), { userId: 'A' })
  vi.spyOn(glbEvtService, 'fetchEvents').mockResolvedValue()
  // 31 May 2021 at noon, as months count from 0. The periods in the expected paths are reckoned
  // back from this day.
  vi.useFakeTimers({ now: new Date(2021, 4, 31, 12), toFake: ['Date'] })
})
afterEach(() => void vi.useRealTimers())

test('deals: a filter changes the period or the exchange and leaves the other; removing it resets both', async () => {
  const get = vi.spyOn(CDSServicesProvider, 'getBulkBlockData').mockResolvedValue(reply([]))
  bulkBlockScreen.put(param(group('BULK/BLOCK DEALS')))
  const page = make(BulkBlockDealsPage)
  await page.onCreate()
  // Only the period is set here and only the exchange below, so the third path shows both: `bse`
  // with the quarterly start of 3 March.
  page.setIndexFilter({ sortdate: 'quarterly' })
  await page.applySortFilter()
  page.openFilter()
  page.setIndexFilter({ sortexchange: 'bse' })
  await page.applySortFilter()
  // The quarterly period still applies but has no chip.
  expect(page.chips.map(({ text }) => text)).toEqual(['BSE'])
  await page.bulkblockChanged('block')
  // Clearing brings back `nse` and the start of 16 May, but leaves the kind of deal at `block`.
  await page.clearFilter()
  expect(get.mock.calls.map(([path]) => path)).toEqual([
    'nse/bulk/16-May-2021/31-May-2021/1/10',
    'nse/bulk/03-Mar-2021/31-May-2021/1/10',
    'bse/bulk/03-Mar-2021/31-May-2021/1/10',
    'bse/block/03-Mar-2021/31-May-2021/1/10',
    'nse/block/16-May-2021/31-May-2021/1/10',
  ])
})

test('deals stand below their days; yesterday may be in another month', async () => {
  // On 1 April yesterday is 31 March, so comparing day numbers within one month would fail.
  vi.setSystemTime(new Date(2021, 3, 1, 9))
  // The month may be in capitals, and "soon" cannot be read as a date: it falls under Older with
  // its text unchanged, in the order received.
  const dates = ['31-MAR-2021', '01-Apr-2021', 'soon', '30-Mar-2021', '31-Mar-2021']
  // The parameter `Date` hides the global one inside this callback, so no date can be built there.
  const deals = dates.map((Date) => kinds.bulkBlockDeal({ Date, ScripName: Date, BuySell: 'S' }))
  vi.spyOn(CDSServicesProvider, 'getBulkBlockData').mockResolvedValue(reply(deals))
  bulkBlockScreen.put(param(group('BULK/BLOCK DEALS')))
  const page = make(BulkBlockDealsPage)
  await page.onCreate()
  const lines = page.deals.shown.map((line) => (isHeading(line) ? `${line.key}: ${line.count}` : line.date))
  expect(lines).toEqual([
    ...['Today: 1', "01 Apr'21"],
    ...['Yesterday: 2', "31 Mar'21", "31 Mar'21"],
    ...['Older: 2', 'soon', "30 Mar'21"],
  ])
})

test('a deal shows its figures as they came', () => {
  // The quantity gets no separators and the price keeps its last zero.
  const deal = kinds.bulkBlockDeal({ BuySell: 'B', QuantityShares: '125000', AveragePrice: '101.250' })
  const place = draw(DealLine, { line: toItem(deal, '1') })
  expect(place.querySelector('.color-positive')!.textContent.trim()).toBe('Bought 125000 @ 101.250')
})

test('deals come page by page, also two that are alike', async () => {
  // The first two deals are identical and must both count, which makes ten for today.
  const page10 = Array.from({ length: 10 }, (_, place) =>
    kinds.bulkBlockDeal({ Date: '31-May-2021', ScripName: place < 2 ? 'TWIN' : `S${place}` }),
  )
  vi.spyOn(CDSServicesProvider, 'getBulkBlockData')
    .mockResolvedValueOnce(reply(page10))
    .mockResolvedValueOnce(
      reply([page10[9], kinds.bulkBlockDeal({ Date: '30-May-2021', ScripName: 'NEXT' })]),
    )
  bulkBlockScreen.put(param(group('BULK/BLOCK DEALS')))
  const page = make(BulkBlockDealsPage)
  await page.onCreate()
  // A heading's `isOpen` changes with the number of days: today alone is open, and once yesterday
  // joins it both are closed.
  const heads = () => page.deals.shown.filter(isHeading).map(({ key, count, isOpen }) => [key, count, isOpen])
  expect(heads()).toEqual([['Today', 10, true]])
  await page.deals.more()
  expect(heads()).toEqual([
    ['Today', 10, false],
    ['Yesterday', 1, false],
  ])
})

test('mergers: a chip, the same chip again, and a range that is forgotten once it is applied', async () => {
  const get = vi.spyOn(CDSServicesProvider, 'getMergerDemergerData').mockResolvedValue(reply([]))
  mergersScreen.put(param(group('MERGER & ACQUISITION')))
  const page = make(MergerDemergerDetailsPage)
  await page.onCreate()
  // Each choice is made in a freshly opened popup and takes effect only when applied, as a user
  // would do it.
  const apply = async (choose: () => void) => {
    page.showFilterPopup()
    choose()
    await page.applyFilter()
  }
  await apply(() => page.setTransactionDate('LM'))
  expect(page.chips.map(({ text }) => text)).toEqual(['Transactions : Last Month'])
  // The same chip again removes the choice. The request then covers 31 May alone, not the period
  // from 2 March with which the page opened.
  await apply(() => page.setTransactionDate('LM'))
  await apply(() => page.setCustomDate({ from: new Date(2021, 0, 5), to: new Date(2021, 0, 6) }))
  // Opening the popup again shows that the applied range is neither kept for editing nor shown as
  // a chip, although it was sent in the last request.
  page.showFilterPopup()
  expect([page.customRange, page.chips]).toEqual([undefined, []])
  expect(get.mock.calls.map(([path]) => path)).toEqual([
    '02-Mar-2021/31-May-2021',
    '01-Apr-2021/30-Apr-2021',
    '31-May-2021/31-May-2021',
    '05-Jan-2021/06-Jan-2021',
  ])
})

test('a merger that the server does not name as one shows without its tag', () => {
  // The `Flag` is null here, and the card must still draw the company's name.
  const row = kinds.mergerRow({ MergedFrom_CompanyName: 'Gokul Steels', Flag: null })
  const place = draw(MergerCard, { row })
  expect(place.textContent).toContain('Gokul Steels')
})

test('the sales of mutual funds have a name of their own; a late reply never shows under another tab', async () => {
  const get = vi.spyOn(CDSServicesProvider, 'getFIIDIIMFData')
  let arrive!: (reply: never) => void
  // Holds back the first tab's reply, so that it can arrive after the second tab has its rows.
  get.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)))
  institutionsScreen.put(param(group('FII/DII/MF ACTIVITY')))
  const page = make(FiiDiiMfPage)
  const first = page.onCreate()
  get.mockResolvedValueOnce(
    reply([
      kinds.institutionalActivity.MF({
        TransactionDate: '05-Jan-2024',
        EquityGrossSale: '1234.5',
        DebtGrossPurchase: 0,
        DebtGrossSales: '0.00',
      }),
    ]),
  )
  await page.switchTab('MF')
  arrive(reply([kinds.institutionalActivity.FII({ FIIDate: '06-Jan-2024' })]))
  await first
  // A missing purchase and the number 0 both show as "0", while the text "0.00" keeps its
  // decimals. The empty object accepts any third line, but there must be one, as the array lengths
  // are compared.
  const lines = [{ equity: '0', debt: '0' }, { text: 'Gross sales', equity: '1,234.50', debt: '0.00' }, {}]
  expect(page.rows.data).toMatchObject([{ date: '05-Jan-2024', lines }])
})

test('a day without a date leaves the others readable', async () => {
  vi.spyOn(CDSServicesProvider, 'getFIIDIIMFData').mockResolvedValue(
    reply([{ FIIDate: null }, {}, { FIIDate: '05-Jan-2024' }].map(kinds.institutionalActivity.FII)),
  )
  institutionsScreen.put(param(group('FII/DII/MF ACTIVITY')))
  const page = make(FiiDiiMfPage)
  await page.onCreate()
  expect(page.rows.data!.map(({ date }) => date)).toEqual(['', '', '05-Jan-2024'])
})

test('premium: full pages go on, a discount stays negative, and a row without a scrip is not traded', async () => {
  const rows = (count: number) =>
    Array.from({ length: count }, (_, i) =>
      kinds.premiumDiscountRow({
        Symbol: ` s${i} `,
        ExpiryDate: '05-Mar-2026',
        Premium: '5',
        Discount: '-7.129',
        ScripData_NSE: '-',
        ScripData_BSE: null,
      }),
    )
  const get = vi
    .spyOn(CDSServicesProvider, 'getPremiumDiscount')
    .mockImplementation((path) => Promise.resolve(reply(path === 'premium/-/1/10/' ? rows(10) : rows(1))))
  premiumScreen.put(param(group('PREMIUM / DISCOUNT')))
  const page = make(PremiumDiscountPage)
  await page.onCreate()
  // A full page means there may be more, so page 2 is asked for.
  await page.lists.premium.more()
  await page.eventChanged('discount')
  // Going back to premium uses the rows already loaded, so no fourth path appears.
  await page.eventChanged('premium')
  expect(get.mock.calls.map(([path]) => path)).toEqual([
    ...['premium/-/1/10/', 'premium/-/2/10/', 'discount/-/1/10/'],
  ])
  // The symbol is trimmed and put in capitals, and 5 gets two decimals. Below, -7.129 is rounded
  // to -7.13 with its sign kept.
  expect(page.lists.premium.rows[0]).toMatchObject({ Symbol: 'S0', difference: '5.00', expiry: "05 Mar'26" })
  expect(page.lists.discount.rows[0]?.difference).toBe('-7.13')

  // The scrip data is "-" for one exchange and null for the other, so neither names a scrip and
  // the user gets a question instead of an order.
  await page.scripInfo(page.lists.premium.rows[0]!)
  expect(ask.mock.lastCall?.[0]).toBe('Order Error!')
})
