import { beforeEach, expect, test, vi } from 'vitest'
import { canCancel } from '@/account/bids'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { CDSServicesProvider, TransactionService } from '@/services'
import { issueGroup } from '@/services/records/companies/corporate-issues'
import { ipoBidRow } from '@/services/records/public-issue-bids'
import { ipoListItem, ipoLists } from '@/services/records/public-issues'
import { corporateIssues, fetchIPOList, issueSource } from './issues'

vi.mock('@/core/dialogs')

const issues = (...codes: string[]) =>
  codes.map((IPOCode) => ipoListItem({ IPOCode, StartDate: '2024-03-05', EndDate: null }))
const applications = (...codes: string[]) => ({
  status: 'Success',
  data: { data: codes.map((ipoCode, at) => ipoBidRow({ ipoCode, transactionNo: 'T', applicationNo: at })) },
})
const getIPOOrderBook = vi.spyOn(TransactionService, 'getIPOOrderBook')

beforeEach(() => {
  g.User = new clsUser()
  vi.spyOn(TransactionService, 'getIPOList').mockResolvedValue({
    status: 'success',
    data: {
      CurrentIPOList: issues('A', 'B', 'C'),
      FutureIPOList: issues('D', 'E'),
      PastIPOList: issues('F'),
    },
  })
})

test('issues with applications come first in their list, and no issue is lost', async () => {
  getIPOOrderBook.mockResolvedValue(applications('C', 'E', 'B', 'C'))
  const { currFutipoList, pastIPOList } = await fetchIPOList()
  const shown = currFutipoList.map(({ IPOCode, OrderBookData = [] }) =>
    [IPOCode, ...OrderBookData.map(({ applicationNo }) => applicationNo)].join(' '),
  )
  expect(shown).toEqual(['C 0 3', 'B 2', 'A', 'E 1', 'D'])
  expect(pastIPOList).toMatchObject([
    { IPOCode: 'F', isclosedIpo: true, displayStartDate: "05 MAR '24", displayEndDate: '-' },
  ])
})

test('an application that the gateway has parked is in process, so it can still be cancelled', async () => {
  const reply = applications('A')
  reply.data.data[0]!.bidStatusName = 'Parked'
  getIPOOrderBook.mockResolvedValue(reply)
  const [application] = (await fetchIPOList()).currFutipoList[0]!.OrderBookData!
  expect([application!.bidStatusName, canCancel(application!)]).toEqual(['Inprocess', true])
})

test('the bids of an application are also read from its numbered fields', async () => {
  const reply = applications('A')
  const first = { price1: 90, quantity1: 30, cutOffIndicator1: 0 }
  const third = { price3: 95, quantity3: 15, cutOffIndicator3: 1 }
  const row = { ...first, price2: '', ...third, marketLotBIDQty: 15 }
  reply.data.data = [ipoBidRow({ ...reply.data.data[0], ...row })]
  getIPOOrderBook.mockResolvedValue(reply)
  const [application] = (await fetchIPOList()).currFutipoList[0]!.OrderBookData!
  expect(application).toMatchObject({ BidPlaced: 2, Highestbid: 95, MaxQuantity: 30 })
  expect(application!.bids).toMatchObject([
    { bidNo: 'BID 1', price: 90, lot: 2, cutOff: false },
    { bidNo: 'BID 3', price: 95, lot: 1, cutOff: true },
  ])
})

test('an issue without a date and a list sent as null hide no other issue', async () => {
  getIPOOrderBook.mockResolvedValue(applications())
  const data = ipoLists({ CurrentIPOList: [{ IPOCode: 'A', StartDate: null }], FutureIPOList: null })
  vi.mocked(TransactionService.getIPOList).mockResolvedValue({ status: 'success', data })
  expect((await fetchIPOList()).currFutipoList).toMatchObject([{ IPOCode: 'A', displayStartDate: '-' }])
})

test('an application that does not name its issue counts as unreadable, not as none', async () => {
  getIPOOrderBook.mockResolvedValue(applications('A', ''))
  expect((await fetchIPOList()).applicationsFailed).toBe(true)
})

test('issues whose applications could not be loaded say so', async () => {
  getIPOOrderBook.mockRejectedValue(new Error('offline'))
  expect(await fetchIPOList()).toMatchObject({ applicationsFailed: true, currFutipoList: { length: 5 } })
})

test('the corporate-data server’s groups become the two lists, and are asked for once', async () => {
  const issue = { OPENDATE: '12-Mar-2024', CLOSDATE: null, ISSUEPRICE: '90', ISSUEPRI2: '0', Lotsize: '10' }
  const getAllIpoList = vi.spyOn(CDSServicesProvider, 'getAllIpoList').mockResolvedValue({
    ResponseObject: {
      type: 'success',
      recordcount: 3,
      resultset: [
        { event: 'Closed-IPO', data: [{ ...issue, Lname: 'Old' }] },
        { event: 'Forthcoming-IPOs', data: [{ ...issue, lname: 'Next' }] },
        { event: 'Open-IPOs', data: [{ ...issue, lname: 'Now' }] },
      ].map(issueGroup),
    },
  })
  const { currFutipoList, pastIPOList } = await corporateIssues()
  expect([currFutipoList, pastIPOList].map((list) => list.map(({ OfferName }) => OfferName))).toEqual([
    ['Now', 'Next'],
    ['Old'],
  ])
  await corporateIssues()
  expect(getAllIpoList).toHaveBeenCalledOnce()
})

test.each([
  [1, 'FALSE', false, '0', false],
  [2, 'FALSE', false, '1', true],
  [2, 'TRUE', true, '0', true],
  [2, 'TRUE', false, '1', false],
  [2, 'TRUE', false, '0', true],
])(
  'source with mode %i, IPOs %s, guest %s and facility %s',
  (mode, offered, isGuestUser, facility, cmotIpoMode) => {
    g.CMOTMode = mode
    g.dConfigMaster.Add('APP_SHOW_IPO', offered)
    g.User.isGuestUser = isGuestUser
    g.User.ClientFacilityTemplate.Add('IPO', facility)
    expect(issueSource().cmotIpoMode).toBe(cmotIpoMode)
  },
)
