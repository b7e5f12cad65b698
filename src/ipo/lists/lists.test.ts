// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { reportSent } from '@/account/changes'
import { fundHoldings } from '@/account/fund-holdings'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { sentBid } from '@/funds/public/pay-bid'
import { openOrder } from '@/orderentry/public/open-order'
import { nonTransactionService, TransactionService } from '@/services'
import { fundHoldings as schemeHoldings } from '@/services/records/mutual-funds/fund-orders'
import { ipoListItem, ipoLists, nfoScheme, ofsScrip } from '@/services/records/public-issues'
import { NfoDetails } from '../details/nfo-details.component'
import { OfsDetails } from '../details/ofs-details.component'
import type { NewFund } from '../public/new-funds'
import { IpoMainPage } from './ipo-main.page'
import IpoMain from './ipo-main.page.vue'
import { NfoMainPage } from './nfo-main.page'
import { OfsMainPage } from './ofs-main.page'

vi.mock('@/core/dialogs')
vi.mock('@/orderentry/public/open-order')

beforeEach(() => {
  g.User = new clsUser()
  g.CMOTMode = 0
})

/**
 * The codes count up from I0, so the issues of one list can be told apart.
 */
const issues = (count: number) => Array.from({ length: count }, (_, at) => ipoListItem({ IPOCode: `I${at}` }))

test('after a bid the open sheet closes and the list is loaded again', async () => {
  const data = { CurrentIPOList: issues(2), FutureIPOList: [], PastIPOList: issues(5) }
  const getIPOList = vi.spyOn(TransactionService, 'getIPOList').mockResolvedValue({ status: 'success', data })
  vi.spyOn(TransactionService, 'getIPOOrderBook').mockResolvedValue({ status: 'Success', data: { data: [] } })
  const page = make(IpoMainPage)
  const { issues: shown } = page
  await page.onWillEnter()
  shown.showDetails(page.onGoingIPOList[0]!)
  // Entering again with no bid in between keeps the list and the open sheet.
  await page.onWillEnter()
  expect([page.onGoingIPOList.length, shown.orderDetailsObj?.IPOCode]).toEqual([2, 'I0'])

  // What was requested before the bid would show the issue as not applied for.
  let answer!: (reply: { status: string; data: typeof data }) => void
  // This reply is held back, so that a request from before the bid is still under way when the
  // page is entered after it.
  getIPOList.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  void page.onWillEnter()
  sentBid.put({})
  const entered = page.onWillEnter()
  // Checked before anything is awaited: the sheet and the old list must go at once, not when the
  // new list arrives.
  expect([shown.orderDetailsObj, shown.lists.data]).toEqual([undefined, undefined])
  // The second request checks, while it is being made, that the late answer to the first one has
  // not been put on show.
  getIPOList.mockImplementationOnce(async () => {
    expect(shown.lists.data).toBeUndefined()
    return { status: 'success', data }
  })
  answer({ status: 'success', data })
  await entered
  expect([page.onGoingIPOList.length, shown.orderDetailsObj]).toEqual([2, undefined])

  // A bid that names its issue opens the sheet of that issue once the list has been read.
  sentBid.put({ IPOCode: 'I1' })
  await page.onWillEnter()
  expect(shown.orderDetailsObj?.IPOCode).toBe('I1')

  // Five closed issues are more than mostClosed, which is 4, so the first three show until
  // toggled. Four are within the limit and show in full, with nothing more to unfold.
  expect(page.closedIPOList).toHaveLength(3)
  page.toggleClosed()
  expect(page.closedIPOList).toHaveLength(5)
  data.PastIPOList = issues(4)
  await shown.load()
  expect([page.closedIPOList.length, page.hasMoreClosed]).toEqual([4, false])
})

test('the closed issues keep their heading when there are none', async () => {
  // Record functions fill in what is left out, so this reply stands for lists without any issue.
  vi.spyOn(TransactionService, 'getIPOList').mockResolvedValue({ status: 'success', data: ipoLists({}) })
  const page = document.createElement('div')
  createApp(IpoMain).mount(page)
  await vi.waitFor(() => expect(page.textContent).toContain("No IPO's available"))
  expect(page.textContent).toContain("Closed IPO's")
})

/**
 * Prices are in hundredths, so 12,345 becomes 123.45 and a tick of 5 becomes 0.05. The date has
 * its day first, and the blanks after the symbol have to be gone in the ticket.
 */
const offer = ofsScrip({
  token: 7,
  marketSegmentId: 13,
  symbol: 'NHPC  ',
  series: 'IS',
  isin: 'IN1',
  floorPrice: 12_345,
  faceValue: 1000,
  priceTick: 5,
  issueStartDate: '05/11/2023',
})

test('an offer’s prices are converted once, and its ticket gets the tick as received', async () => {
  const getOFSScrips = vi
    .spyOn(nonTransactionService, 'getOFSScrips')
    .mockResolvedValue({ status: 'SUCCESS', data: [offer] })
  // Two pages show the same offers from one request. If the second page converted them again,
  // 123.45 would be divided once more.
  const pages = [make(OfsMainPage), make(OfsMainPage)]
  for (const page of pages) await page.load()
  expect(pages.map(({ ofsList }) => ofsList.data?.[0])).toMatchObject(
    Array(2).fill({
      floorPrice: '123.45',
      priceTickInRs: '0.05',
      biddingDate: "05 Nov'23",
      biddingTime: '-',
    }),
  )
  expect(getOFSScrips).toHaveBeenCalledOnce()

  const sheet = make(OfsDetails, { props: { ofsOrder: pages[0]!.ofsList.data![0]! } })
  sheet.showPopUpOrderEntry()
  // The ticket needs the tick as received, 5, and not the 0.05 that the list shows.
  const [side, scrip] = vi.mocked(openOrder).mock.lastCall!
  expect([side, scrip]).toMatchObject([
    'B',
    {
      symbol: 'NHPC',
      PriceTick: 5,
      MarketLot: 1,
      StrikePrice: '-1',
      OptionType: 'NA',
      DecimalLocator: '100',
    },
  ])
})

test('after an empty list only a new screen asks for the offers again', async () => {
  const getOFSScrips = vi
    .spyOn(nonTransactionService, 'getOFSScrips')
    .mockResolvedValueOnce({ status: 'SUCCESS', data: [] })
    .mockResolvedValue({ status: 'SUCCESS', data: [offer] })
  // A method that is already spied on keeps its recorded calls. Clearing them makes the counts
  // below start at zero, while the queued replies stay.
  getOFSScrips.mockClear()
  const [early, late] = [make(OfsMainPage), make(OfsMainPage)]
  await early.onWillEnter()
  // An empty list is an answer too, so the same page does not ask again on its second entry.
  await early.onWillEnter()
  expect([early.ofsList.data, getOFSScrips.mock.calls.length]).toEqual([[], 1])
  await late.onWillEnter()
  expect([late.ofsList.data?.length, getOFSScrips.mock.calls.length]).toEqual([1, 2])
})

// Both moments fall on 27 June in India, at 09:30 and at 20:00. In Los Angeles it is still the
// 26th, at 21:00, and in Auckland already the 28th, at 02:30, so a status taken from the device's
// own day would be off by one.
test.each([
  ['America/Los_Angeles', '2025-06-27T04:00:00Z'],
  ['Pacific/Auckland', '2025-06-27T14:30:00Z'],
])('in %s offers open on the day in India, and one without a date stays', async (zone, now) => {
  vi.stubEnv('TZ', zone)
  // Only Date is faked; real timers keep running, so that loading is not held up.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(now) })
  const days = ['26/06/2025', '27/06/2025', '28/06/2025', null]
  const data = days.map((issueStartDate) => ofsScrip({ ...offer, issueStartDate }))
  vi.spyOn(nonTransactionService, 'getOFSScrips').mockResolvedValue({ status: 'SUCCESS', data })
  const page = make(OfsMainPage)
  await page.load()
  // The offer without a date gets an empty status, and its place in the list does not change.
  expect(page.ofsList.data?.map(({ bidStatus }) => bidStatus)).toEqual(['CLOSED', 'ONGOING', 'UPCOMING', ''])
  expect(page.ofsList.data?.[3]?.biddingDate).toBe('-')
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test('after a night the offers on show are read again', async () => {
  vi.useFakeTimers({ now: new Date('2025-06-27T10:00:00Z') })
  const getOFSScrips = vi
    .spyOn(nonTransactionService, 'getOFSScrips')
    .mockResolvedValue({ status: 'SUCCESS', data: [ofsScrip({ ...offer, issueStartDate: '27/06/2025' })] })
  const getNFOWatchList = vi
    .spyOn(TransactionService, 'getNFOWatchList')
    .mockResolvedValue({ status: 'success', data: { CurrentNFO: [], ForthComingNFO: [nfoScheme({})] } })
  getOFSScrips.mockClear()
  const [offers, funds] = [make(OfsMainPage), make(NfoMainPage)]
  for (const page of [offers, funds]) {
    // The pages have to count as entered, since the test is about offers on show when the app
    // resumes.
    page.lifespan.enter()
    await page.onWillEnter()
    await page.onWillEnter()
  }
  const shown = () => [offers.ofsList.data?.[0]?.bidStatus, funds.NFOPastData.data?.[0]?.type]
  expect(shown()).toEqual(['ONGOING', 'Upcoming'])

  // This is 08:30 on 28 June in India, so the offer of the 27th has closed. The fund's new group
  // comes from the reply instead, which now lists it as current.
  vi.setSystemTime('2025-06-28T03:00:00Z')
  const CurrentNFO = [nfoScheme({})]
  getNFOWatchList.mockResolvedValue({ status: 'success', data: { CurrentNFO, ForthComingNFO: [] } })
  g.pubsub.publish('APPRESUME')
  // The reading after a resume is not immediate, so the clock is moved on by a little over two
  // seconds.
  await vi.advanceTimersByTimeAsync(2100)
  expect(shown()).toEqual(['CLOSED', 'Current'])
  // Two requests each: one on the first entry and one after the night. The second entry on the
  // same day added none.
  expect([getOFSScrips, getNFOWatchList].map(({ mock }) => mock.calls.length)).toEqual([2, 2])
  for (const page of [offers, funds]) page.lifespan.finish()
  vi.useRealTimers()
})

test('a new fund is bought with the free units that the client holds of it', async () => {
  const scheme = { scheme_code: 'T9', scheme_name: 'New', launch_date: '2024-03-05', end_date: '' }
  vi.spyOn(TransactionService, 'getNFOWatchList').mockResolvedValue({
    status: 'success',
    data: { CurrentNFO: [], ForthComingNFO: [nfoScheme(scheme)] },
  })
  const getSchemeMaster = vi
    .spyOn(TransactionService, 'getSchemeMaster')
    .mockResolvedValue({ status: 'success', data: [{ scheme_code: '9' }] } as never)
  // Of 10 units 2.5 are blocked, which leaves 7.5 free; at a nav of 12 they are worth 90. These
  // are the two portfolio figures expected below.
  const units = { actual_units: 0, total_unit: 10, physical_blocked_units: 2.5 }
  const holding = { scheme_code: '9', transaction_mode: 'P', nav: 12, ...units }
  // The units are held under 9, the code that the scheme master returns, while the offer itself
  // carries T9. The second holding has that code but no units, and must not be the one that is
  // found.
  vi.spyOn(TransactionService, 'getSchemeHolding').mockResolvedValue({
    status: 'success',
    data: schemeHoldings({ SchemeWiseHolding: [holding, { scheme_code: 'T9' }] }),
  })
  await fundHoldings.read()

  const page = make(NfoMainPage)
  await page.load()
  const [fund] = page.NFOPastData.data as [NewFund]
  expect(fund).toMatchObject({ type: 'Upcoming', launch_date: "05 Mar '24", end_date: '-' })

  const sheet = make(NfoDetails, { props: { nfoOrder: fund } })
  // A guest is stopped before the scheme is looked up, so no request may have been made.
  g.User.isGuestUser = true
  await sheet.viewMFOrderEntry('lumpsum')
  expect(getSchemeMaster).not.toHaveBeenCalled()
  g.User.isGuestUser = false
  await sheet.viewMFOrderEntry('lumpsum')
  // The offer's code travels as txtSchemeCode, and schemeCode stays empty.
  expect(getSchemeMaster.mock.lastCall).toMatchObject([{ txtSchemeCode: 'T9', schemeCode: '' }])
  expect(sheet.scripdata).toMatchObject({
    page_name: 'nfo',
    orderType: 'lumpsum',
    portfolio: [{ actual_order_units: '7.5000', actual_order_amount: '90.0000' }],
  })
  // Going back closes just the order entry and returns true, as there was something to close; the
  // sheet itself stays.
  expect([sheet.onBack(), sheet.scripdata, sheet.isShown]).toEqual([true, undefined, true])
})

test.each([false, true])('a new fund’s sheet tells its host whether something was bought: %s', (isBought) => {
  vi.useFakeTimers()
  const emit = vi.fn()
  // The sheet remembers the state of the fund changes when it is made, so it has to exist before
  // reportSent. Its report compares that with the state on leaving, and reads nothing of the
  // offer, which can therefore be empty.
  const sheet = make(NfoDetails, { props: { nfoOrder: {} as NewFund }, emit })
  if (isBought) reportSent()
  sheet.closePopUp()
  sheet.onDismissed()
  vi.runOnlyPendingTimers()
  expect(emit.mock.calls).toEqual([['messageEvent', { closePopUp: true, isRefreshNFOOrdBook: isBought }]])
  vi.useRealTimers()
})
