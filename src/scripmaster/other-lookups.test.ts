/*
 * Runs three lookup screens against stubbed services: the chart's scrip search, the choice of an
 * index, and the search among an index's constituents. Each test makes a page without rendering
 * it, calls its methods as taps and typing would, then looks at what left the page:
 * `g.User.selectedScrip`, local storage, a toast, or a call of `go` or `back`. The stubs are set
 * up once for the whole module, and timers are faked so that the typing pause passes at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { HttpService } from '@/core/http'
import { faults, make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { back, go } from '@/ui/stack'
import { ChartLookupPage } from './chart-lookup/chart-lookup.page'
import { IndexviewdetailslookupPage } from './constituents/constituents.page'
import { IndicelookupPage } from './indices-lookup/indices-lookup.page'
import type { IndexConstituentRow } from './public/constituent-row'
import { readRecent } from './public/recent-searches'
import { constituentsLookup } from './scripmaster.routes'

// Only `go` and `back` are replaced. The rest of the module stays real, because the route files
// call `route` from it while they load.
vi.mock('@/ui/stack', async (real) => ({ ...(await real<object>()), go: vi.fn(), back: vi.fn() }))
const openTicket = vi.spyOn(orderTicket, 'go')
const getScrips = vi.fn()
vi.spyOn(SqliteService, 'getScrips').mockImplementation(getScrips)
vi.spyOn(faults, 'report').mockImplementation(() => {})
vi.spyOn(CommonMethods, 'isLoginAllowed').mockReturnValue(true)
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

// Faking just these two leaves promises and `Date` real.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
afterEach(() => {
  // Clearing forgets the recorded calls but keeps the stubbed implementations, which the next test
  // still needs.
  vi.useRealTimers()
  vi.clearAllMocks()
})

test("the chart's search reads on past a page of spreads, and hands over the first hit that is tapped", async () => {
  // 25 rows are exactly one `pageSize`, so the page does not count as the last, though none of its
  // rows may be shown. The next page has 2 rows and ends the list.
  const spreads = Array.from({ length: 25 }, (_, nToken) => future(5, { nSpread: 1, nToken }))
  getScrips.mockResolvedValueOnce(spreads).mockResolvedValueOnce([future(5), scrip()])
  const page = make(ChartLookupPage)
  page.searchVoiceText('sbin')
  // Equals `typingPause`; before that no search has started.
  await vi.advanceTimersByTimeAsync(500)
  expect(page.found!.shown).toHaveLength(2)
  // Both rows are tapped before either tap has finished. Only the first, token 50005, may be
  // selected, stored and followed by `back`.
  await Promise.all(page.found!.shown.map(async (row) => page.scripClick(row)))
  expect(g.User).toMatchObject({
    searchScrip: true,
    selectedScrip: { scripDet: { MktSegId: 2, token: 50_005 } },
  })
  expect(back).toHaveBeenCalledOnce()
  expect(await readRecent()).toMatchObject([{ nToken: 50_005 }])
})

const index = (nMarketSegmentId: number, nToken: number, sIndexDesc: string) => ({
  nMarketSegmentId,
  nToken,
  sIndexDesc,
})
const [nifty, bank, sensex, metals] = [
  index(1, 1, 'Nifty 50'),
  index(1, 2, 'Nifty Bank'),
  index(8, 1, 'SENSEX'),
  index(512, 9, 'METALS'),
]

test('indices that could not be loaded are a failure that can be retried, not an empty list', async () => {
  const gateway = vi.spyOn(HttpService, 'getJson').mockRejectedValueOnce(new Error('503'))
  const page = make(IndicelookupPage)
  await page.onCreate()
  expect([page.isLoading, page.hasFailed]).toEqual([false, true])
  // An answer without `result` is a success with nothing in it, so it clears the failure.
  gateway.mockResolvedValueOnce({ status: true })
  await page.loadIndices()
  expect(page.hasFailed).toBe(false)
})

test('an index that is chosen goes to the chart, and to the front of its strip unless it is there', async () => {
  vi.spyOn(HttpService, 'getJson').mockResolvedValue({
    status: true,
    result: [nifty, bank, nifty, sensex, metals],
  })
  vi.spyOn(CommonMethods, 'isMktDataAllowed').mockImplementation(
    (segment) => segment !== c.C_V_MCX_DERIVATIVES,
  )
  const key = `${g.User.userId}_${c.LOCAL_STORAGE_DEFAULT_INDICES_CHART}`
  await LocalStorageService.setObject(key, { indices: [nifty, bank], lastselindex: 1 })
  const strip = async () => JSON.parse((await LocalStorageService.getItem<string>(key))!) as unknown

  const page = make(IndicelookupPage)
  await page.onCreate()
  // Five rows give three choices: the repeated Nifty 50 and METALS drop out, which leaves SENSEX
  // last.
  const [first, , last] = page.choices
  expect(page.choices.map(({ text }) => text)).toEqual(['Nifty 50', 'Nifty Bank', 'SENSEX'])
  await page.setSelectedIndices(first!.value)
  // Nifty 50 is in the strip already, so the stored record stays untouched, `lastselindex`
  // included.
  expect(await strip()).toEqual({ indices: [nifty, bank], lastselindex: 1 })
  // It has the token of another exchange's index.
  await page.setSelectedIndices(last!.value)
  // SENSEX and Nifty 50 both have token 1, in segments 8 and 1, so a comparison by token alone
  // would take SENSEX for known. It goes in front and Nifty Bank makes room.
  expect(await strip()).toMatchObject({ indices: [sensex, nifty], lastselindex: 0 })
  expect(g.User.selectedScrip).toMatchObject({ scripDet: { MktSegId: 3, token: 1 }, spotIndex: 1 })
  expect(go).toHaveBeenLastCalledWith('advance-chart-iq')

  page.showSearchPopupChooseIndices()
  page.searchTextChooseIndices = 'bank'
  page.searchChooseIndices()
  await vi.advanceTimersByTimeAsync(500)
  expect(page.choices.map(({ text }) => text)).toEqual(['Nifty Bank'])
  // The first call is used up by the open search; the second finds nothing to close.
  expect([page.onBack(), page.onBack()]).toEqual([true, false])
})

test('a constituent is traded as the scrip master has it, and only while its search is in view', async () => {
  // The rows have to be handed over before the page is made.
  constituentsLookup.put(
    ['TCS', 'SBIN'].map((Symbol) => ({ Symbol, nToken: 3045, nMarketSegmentId: 3 }) as IndexConstituentRow),
  )
  const page = make(IndexviewdetailslookupPage)
  page.lifespan.enter()
  // Matches inside SBIN, in either case, and without a typing pause: `found` is read straight
  // away.
  page.searchVoiceText('bi')
  const [row] = page.found
  expect(page.found).toMatchObject([{ Symbol: 'SBIN' }])

  getScrips.mockResolvedValue([])
  await page.showPopUpOrderEntry(row!)
  expect(said).toHaveBeenCalledWith('Unable to get scrip details.')
  getScrips.mockResolvedValue([scrip({ nMarketSegmentId: 8 })])
  await page.showPopUpOrderEntry(row!)
  // The constituent's segment 3 is asked for as BSE_EQ, and the master's row with segment 8
  // becomes `MktSegId` 3 again on the ticket.
  expect(getScrips.mock.lastCall![1]).toMatchObject({ scrips: [{ mkt: 'BSE_EQ', token: 3045 }] })
  expect(openTicket.mock.lastCall?.[0]).toMatchObject({
    buySell: c.C_V_ORDER_BUY,
    scripDetl: { scripDet: { MktSegId: 3 } },
  })

  // The tap begins in view and ends after `leave`, so it must not navigate. The one recorded call
  // comes from the order ticket opened above.
  const late = page.scripClick(row!)
  page.lifespan.leave()
  await late
  expect(vi.mocked(go).mock.calls).toEqual([['orderentry']])
})
