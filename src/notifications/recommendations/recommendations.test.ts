// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { clsScripDetail, clsUser } from '@/core/records'
import { g } from '@/core/state'
import { openRecommendedCart } from '@/ordercart/public/open-recommended-cart'
import { orderTicket } from '@/orderentry/orderentry.routes'
import type { RecommendationRow } from '@/services'
import * as source from '@/services/events/recommendations'
import { orderCart } from '@/services/records/carts'
import { recommendation } from '@/services/records/reference-data'
import { TransactionService } from '@/services/transaction'
import { RecoActions } from './reco-actions'
import { RecommendationList } from './recommendation-list'

/**
 * Tokens for which the scrip lookup finds something. Hoisted because vi.mock factories run before
 * the ordinary declarations of this module.
 */
const known = vi.hoisted(() => new Set<string>())
// Only the lookup is replaced. The real keyOfRow and keyOfScrip stay, so the list still has to
// match rows with scrips by their keys.
vi.mock('@/services/scrips', async (original) => ({
  ...(await original<object>()),
  lookUpScrips: vi.fn(async (rows: RecommendationRow[]) =>
    rows
      .filter(({ nToken }) => known.has(String(nToken)))
      .map(({ nToken }) => {
        const scrip = Object.assign(new clsScripDetail(), { symbol: `S${nToken}` })
        return Object.assign(scrip, { scripDet: { MktSegId: 1, MapMktSegId: 1, token: nToken } })
      }),
  ),
}))
vi.mock('@/orderentry/public/open-order', () => ({ checkMayTrade: () => true }))
vi.mock('@/ordercart/public/open-recommended-cart', () => ({ openRecommendedCart: vi.fn() }))
const ticket = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
const { askToGoOn } = vi.hoisted(() => ({ askToGoOn: vi.fn() }))
vi.mock('@/core/dialogs/question', () => ({ askToGoOn }))
const read = vi.spyOn(source, 'getRecommendations')
vi.spyOn(console, 'error').mockImplementation(() => {})

/**
 * Builds one step as the XML that the gateway sends. Values are not escaped, so they must not
 * contain quotes or markup.
 */
const step = (fields: Record<string, string>) =>
  `<RecoChild ${Object.entries({ sRecoId: 'R1', sRecoGroup: '', ...fields })
    .map(([name, value]) => `${name}="${value}"`)
    .join(' ')}/>`
const buy = { nBuySell: '1', EnteredPrice: '100.00', SLPrice: '95.00', SQPrice: '110.00' }

let last = 0
/**
 * Each row gets the next id, R1, R2 and so on, and each claims 30 records in total, however many a
 * test supplies. Token 0 stands for a cart, which has no scrip to look up.
 */
const row = (nToken: number, ...steps: Record<string, string>[]) =>
  recommendation({
    sRecoId: `R${++last}`,
    nMarketSegmentId: nToken ? 1 : 0,
    nToken,
    sRecoDetails: `<Reco>${steps.map(step).join('')}</Reco>`,
    dExpiryDate: '31-Dec-2099',
    nTotalNoRecords: 30,
  })

/**
 * Pages are numbered from 1, and one past the last supplied comes back empty, which ends the list.
 */
async function load(...pages: RecommendationRow[][]) {
  read.mockImplementation(async (page = 1) => pages[page - 1] ?? [])
  const list = new RecommendationList()
  await list.pages.load()
  return list
}

beforeEach(() => {
  vi.clearAllMocks()
  last = 0
  known.clear()
  // Any other token, such as 8 or 9 below, is a scrip that can't be traded any more.
  for (const token of ['1', '2']) known.add(token)
  g.User = Object.assign(new clsUser(), { OCToken: 'T', productTypesList: ['INTRADAY', 'BRACKET'] })
})

const opened = () =>
  ticket.mock.calls.map(([{ buySell, productType, buyPrice, recoId }]) => [
    buySell === c.C_V_ORDER_BUY ? 'buy' : 'sell',
    productType,
    buyPrice,
    recoId,
  ])

// The first page has 25 records and loses token 9, so 30 - 1 = 29 are counted. The second has 5
// and loses token 8, which leaves 28. With 30 received the list is complete, although only 28 rows
// are shown. The row for token 2 has no steps at all and still stays.
test('scrips that are gone are not counted on any page, and carts and empty records stay', async () => {
  const cart = { nBuySell: '3', sRecoGroup: '1D1', sFormattedReco: 'MONTHLY FIVE' }
  const first = [
    row(1, buy),
    row(9, buy),
    row(0, cart),
    row(2),
    ...Array.from({ length: 21 }, () => row(1, buy)),
  ]
  const list = await load(first, [row(8, buy), ...Array.from({ length: 4 }, () => row(2, buy))])
  expect(list.recoCount).toBe(29)
  await list.pages.more()
  expect([list.recoCount, list.pages.rows.length, list.pages.hasMore]).toEqual([28, 28, false])
  expect(list.pages.rows.slice(0, 3).map(({ name }) => name)).toEqual(['S1', 'MONTHLY FIVE', 'S2'])
  list.filter.setRecoFilter('recommendationType', 'Order Cart')
  list.filter.applyRecoSortFilter()
  expect(list.recoCount).toBe(1)
  expect((await load([])).recoCount).toBe(0)
})

// The rejection is the lasting answer and the one good page is used up by the first refresh, so
// the second refresh fails. The count survives because it is written only after a page has been
// read to the end.
test('a failed load counts nothing, and a failed refresh leaves the count as it was', async () => {
  read.mockRejectedValue(new Error('offline'))
  const list = new RecommendationList()
  await list.pages.load()
  expect(list.recoCount).toBeUndefined()
  read.mockResolvedValueOnce([row(1, buy)])
  await list.refresh()
  await list.refresh()
  expect([list.recoCount, list.pages.failed]).toEqual([30, 'first'])
})

test('a renewal brings all that was loaded at once, and a failed one does so when it is repeated', async () => {
  const page = (length: number) => Array.from({ length }, () => row(1, buy))
  const pages = [page(10), page(10), page(10)]
  const list = await load(...pages)
  await list.pages.more()
  const seen: number[] = []
  // A synchronous watcher sees each change of length, so a list that shrank for a moment would
  // show up in the result.
  watch(
    () => list.pages.rows.length,
    (length) => seen.push(length),
    { flush: 'sync' },
  )
  // The renewal covers pages 1 and 2 and breaks off at the second. The next load reads both again
  // in one go, so the length stays at 20 until the third page makes it 30.
  read.mockResolvedValueOnce(pages[0]!).mockRejectedValueOnce(new Error('offline'))
  await list.renew()
  expect(list.pages.failed).toBe('first')
  await list.pages.load()
  await list.pages.more()
  expect([seen, list.pages.hasMore, list.recoCount]).toEqual([[30], false, 30])
})

// The calls need no await: for a step without a cart, the ticket opens before the action first
// waits for anything.
test('card and follow-up open a ticket for the side and prices of their own step', async () => {
  const sell = { nBuySell: '2', EnteredPrice: '0', SLPrice: '', SQPrice: '', sRecoId: 'R2' }
  const [reco] = (await load([row(1, buy, sell)])).pages.rows
  const actions = new RecoActions()
  void actions.showOrderEntry(reco!)
  void actions.showChildOrderEntry(reco!, reco!.steps[1]!)
  expect(opened()).toEqual([
    ['buy', 'BRACKET', 100, 'R1'],
    ['sell', '', 0, 'R2'],
  ])
})

test('a button that was drawn before the last day ended opens nothing', async () => {
  const [reco] = (await load([row(1, buy)])).pages.rows
  // The clock moves past the expiry of 31-Dec-2099 only after the list has loaded, so the test
  // passes only if validity is worked out at the tap and not when the row was made.
  vi.setSystemTime('2100-01-01T09:15:00+05:30')
  void new RecoActions().showOrderEntry(reco!)
  vi.useRealTimers()
  expect(opened()).toEqual([])
  expect(toast).toHaveBeenCalledWith('This recommendation is no longer valid.')
})

test('a follow-up asks before it opens the cart, and a cart that is gone opens nothing', async () => {
  const cart = (id: string) => ({ nBuySell: '3', sRecoGroup: id, sRecoId: id })
  const details = vi.spyOn(TransactionService, 'getOrdercartDetails')
  details.mockResolvedValue({ status: 'success', data: orderCart({ ordercartId: '1D1' }) })
  const [single, followed] = (await load([row(0, cart('1D1')), row(0, cart('1D3'), cart('1D2'))])).pages.rows
  const actions = new RecoActions()
  void actions.showOrderEntry(single!)
  // A second tap while the first is still fetching the cart must not fetch or open it again.
  void actions.showOrderEntry(single!)
  await vi.waitFor(() => expect(openRecommendedCart).toHaveBeenCalledOnce())
  // The first answer declines, so the number of fetches stays at one. The second agrees, and the
  // cart of the first step, 1D3, is asked for.
  askToGoOn.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await actions.showOrderEntry(followed!)
  expect(details).toHaveBeenCalledTimes(1)
  details.mockResolvedValue({ status: 'success', data: undefined })
  await actions.showOrderEntry(followed!)
  expect(details).toHaveBeenLastCalledWith('1D3')
  expect(openRecommendedCart).toHaveBeenCalledOnce()
  expect(toast).toHaveBeenCalledWith('Unable to open order cart, kindly contact administrator.')
})

// The fields of each case override those of the buy step. The entry price appears as sent, while
// target and stop loss are numbers and lose their trailing zeros: 112.50 reads 112.5. An entry of
// 0.00 reads as market. A step that reports on an earlier call, or has no side, shows neither
// target nor stop loss even though prices were sent.
test.each([
  [{}, ['Buy @\u00a0100.00', 'Target @\u00a0110', 'Stoploss @\u00a095']],
  [{ nBuySell: '2', SLPrice: '112.50', SQPrice: '' }, ['Sell @\u00a0100.00', '', 'Stoploss @\u00a0112.5']],
  [{ EnteredPrice: '0.00', SQPrice: '' }, ['Buy @ Mkt', '', 'Stoploss @\u00a095']],
  [{ sSubTypes: 'Long Call - Square Off Triggered' }, ['Buy Call - Square Off Triggered', '', '']],
  [{ nBuySell: '0', sFormattedReco: 'Hold SBIN' }, ['Hold SBIN', '', '']],
])('a step with %o reads %o', async (fields, texts) => {
  const [reco] = (await load([row(1, { ...buy, ...fields })])).pages.rows
  const { headline, target, stopLoss } = reco!.steps[0]!
  expect([headline, target, stopLoss]).toEqual(texts)
})
