/*
 * Drives the page with a replaced list request and checks which lists it asks for, keeps and
 * shows. The symbol in a reply's single row tells which request it came from. Mocks, user and
 * saved filter are shared by the tests, so they are set anew before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { nonTransactionService } from '@/services'
import { VisTrelPage } from './vis-trel.page'

vi.mock('@/core/log', async (real) => ({ ...(await real<object>()), logError: vi.fn() }))
vi.spyOn(nonTransactionService, 'getIndexSectorList').mockResolvedValue({ status: true, result: [] } as never)
const allowed = vi.spyOn(CommonMethods, 'isLoginAllowed')
const visTrelData = vi.spyOn(nonTransactionService, 'visTrelData')
const rows = (sSymbol: string) => ({ status: 1, result: [{ sSymbol }] }) as never

async function open() {
  const page = make(VisTrelPage)
  await page.onCreate()
  return page
}

beforeEach(async () => {
  visTrelData.mockReset()
  allowed.mockReturnValue(true)
  g.User = new clsUser()
  // A picked filter outlives its page, so it could otherwise decide which index a later test opens
  // with.
  await LocalStorageService.remove('visTrelFilter')
})

test('each exchange keeps its filter, and a list that is known is not asked for again', async () => {
  visTrelData.mockImplementation(async (segment, index) => rows(`${segment} ${index}`))
  const page = await open()
  page.showfilter()
  page.setIndexSelected('NIFTY 50')
  // Picking an index only prepares the change; the filter in force stays 'All' until
  // `onFilterChange`.
  expect(page.selSegmentName).toBe('All')
  await page.onFilterChange()
  await page.segmentChanged(c.C_V_MAPPED_BSE_CASH)
  await page.segmentChanged(c.C_V_MAPPED_NSE_CASH)
  expect(page.rows.data).toEqual([{ sSymbol: '1 NIFTY 50' }])
  // Four lists were shown for three requests: the return to NSE finds both its filter and its rows
  // kept.
  expect(visTrelData.mock.calls).toEqual([
    [1, 'All'],
    [1, 'NIFTY 50'],
    [8, 'All'],
  ])
  expect((await open()).selSegmentName).toBe('NIFTY 50')
})

test('a late list does not replace the one on show, and a failed one can be loaded again', async () => {
  visTrelData.mockResolvedValueOnce(rows('NSE'))
  const page = await open()
  let answer = (_: never) => {}
  // A promise runs its callback at once, so `answer` is the real resolver before the page asks.
  visTrelData.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const late = page.segmentChanged(c.C_V_MAPPED_BSE_CASH)
  await page.segmentChanged(c.C_V_MAPPED_NSE_CASH)
  answer(rows('BSE'))
  await late
  expect(page.rows.data).toEqual([{ sSymbol: 'NSE' }])

  page.setIndexSelected('NIFTY IT')
  visTrelData.mockRejectedValueOnce(new Error('offline'))
  await page.onFilterChange()
  expect(page.rows).toEqual({ state: 'failed', reason: 'No information available' })
  visTrelData.mockResolvedValueOnce(rows('INFY'))
  // The failure was not kept as a list, so the same filter sends a new request.
  await page.getVisTrelData()
  expect(page.rows.data).toEqual([{ sSymbol: 'INFY' }])
})

test('a list that was left open overnight is asked for again', async () => {
  // The replies are handed out in this order, so seeing 'NEW' proves a second request.
  visTrelData.mockResolvedValueOnce(rows('OLD')).mockResolvedValueOnce(rows('NEW'))
  const page = await open()
  // The clock moves on by 24 × 3,600,000 = 86,400,000 ms, one day after the first list.
  vi.useFakeTimers({ now: Date.now() + 86_400_000 })
  g.pubsub.publish('APPRESUME')
  await vi.advanceTimersByTimeAsync(2000)
  vi.useRealTimers()
  await page.onWillEnter()
  expect(page.rows.data).toEqual([{ sSymbol: 'NEW' }])
})

test('a client of BSE alone begins there', async () => {
  allowed.mockImplementation((segment) => segment === c.C_V_BSE_CASH)
  visTrelData.mockResolvedValue(rows('BSE'))
  const page = await open()
  expect(page.exchanges.map(({ text }) => text)).toEqual(['BSE'])
  // The single call shows that NSE is not tried first.
  expect(visTrelData).toHaveBeenCalledExactlyOnceWith(c.C_V_MAPPED_BSE_CASH, 'All')
})
