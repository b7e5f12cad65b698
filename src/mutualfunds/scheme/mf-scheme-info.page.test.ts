import { beforeEach, expect, test, vi } from 'vitest'
import { fundHoldings } from '@/account/fund-holdings'
import { toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { TransactionService, WatchlistService } from '@/services'
import { CDSServicesProvider } from '@/services/corporate-data'
import { schemePerformance, schemePortfolio } from '@/services/records/mutual-funds/fund-analytics'
import { fundHoldings as schemeHoldings } from '@/services/records/mutual-funds/fund-orders'
import { fundScheme } from '@/services/records/mutual-funds/fund-schemes'
import { schemeInfoScreen } from '../mutualfunds.routes'
import { noScheme, schemeOrder } from '../public/scheme-order'
import { growthOf } from './growth'
import { MfSchemeInfoPage } from './mf-scheme-info.page'
import { holdingsOf } from './scheme-holdings'

vi.mock('@/core/dialogs')

const scheme = fundScheme({
  scheme_code: '7',
  text_scheme_code: 'A&B',
  scheme_name: 'Hilltop',
  exchange_code: 3,
})
const rows = (resultset: object[]) => ({
  ResponseObject: { type: 'success', recordcount: resultset.length, resultset },
})
const returns = (fields: object) => schemePerformance({ mf_scheme_code: 'A&B', ...fields })

beforeEach(() => {
  vi.restoreAllMocks()
  g.User.isGuestUser = false
})

async function open(fields: object) {
  vi.spyOn(CDSServicesProvider, 'getMFSchemePerformance').mockResolvedValue(rows([returns(fields)]) as never)
  schemeInfoScreen.put({ scheme })
  const page = make(MfSchemeInfoPage)
  page.lifespan.enter()
  await page.onCreate()
  return page
}

test.each([
  [
    { three_year: 0, one_year: 12.7 },
    { percent: 12, label: '1Y' },
  ],
  [
    { three_month: 9, six_month: -2.5 },
    { percent: -3, label: '6M' },
  ],
  [{}, undefined],
])('the headline of %j', async (fields, headline) => {
  expect((await open(fields)).headline).toEqual(headline)
})

test('growth: simple interest for one payment, compound for instalments, nothing without a return', () => {
  const all = { one_month: 12, three_month: 12, six_month: 12, one_year: 12, five_year: 12 }
  expect(growthOf(returns(all), 20, 'onetime')).toEqual([20.2, 20.6, 21.2, 22.4, 32])
  expect(growthOf(returns(all), 20, 'sip')).toEqual([20.2, 61.21, 124.27, 256.19, 1649.73])
  expect(growthOf(returns({ one_month: 0, one_year: 0, five_year: '' }), 20, 'sip')).toEqual([
    20,
    null,
    null,
    240,
    null,
  ])
})

test('the sectors beyond six are summed up without stray decimals', () => {
  const percents = [25.1, 20.2, 15.3, 12.4, 10.5, 8.2, 5]
  const portfolio = schemePortfolio({
    scheme_wise_sector_holding_list: percents.map((perc_hold, at) => ({
      sector_code: '',
      sector_name: `${at}`,
      perc_hold,
    })),
    scheme_wise_mcap_holding_list: [{ mcaptype: 'Small Cap', perc_hold: 10.9 }],
    scheme_list: [],
  })
  const { sectors, caps } = holdingsOf(portfolio)!
  expect(sectors.at(-1)).toMatchObject({ name: 'Others', percent: '8.30%' })
  expect(caps[0]).toMatchObject({ text: 'Small Cap 10%', share: 24 })
})

test('every order type gets the holdings, and the scheme is looked up once', async () => {
  const page = await open({})
  const master = vi
    .spyOn(TransactionService, 'getSchemeMaster')
    .mockResolvedValue({ status: 'success', data: [scheme] })
  const holding = { total_unit: 100, nav: 25.5, transaction_mode: 'D', demat_blocked_units: 10 }
  vi.spyOn(TransactionService, 'getSchemeHolding').mockResolvedValue({
    status: 'success',
    data: schemeHoldings({ SchemeWiseHolding: [{ scheme_code: '7', ...holding }] }),
  })
  await fundHoldings.read()
  for (const type of ['redeem', 'lumpsum'] as const) {
    await page.viewMFOrderEntry(type)
    expect(page.scripdata).toMatchObject({
      orderType: type,
      portfolio: [{ actual_order_units: '90.0000', actual_order_amount: '2295.0000' }],
    })
    page.closeMFOrderEntry()
  }
  expect(master).toHaveBeenCalledTimes(1)
})

test('an unknown scheme is told from one that could not be loaded', async () => {
  const page = await open({})
  const master = vi.spyOn(TransactionService, 'getSchemeMaster').mockRejectedValueOnce(new Error('offline'))
  await page.viewMFOrderEntry('lumpsum')
  expect(toastservice.showAtBottom).toHaveBeenLastCalledWith('The scheme could not be loaded.')
  master.mockResolvedValueOnce({ status: 'success', data: [] })
  await page.viewMFOrderEntry('lumpsum')
  expect(toastservice.showAtBottom).toHaveBeenLastCalledWith('No scheme data available for selected scheme.')
  expect(page.scripdata).toBeUndefined()
})

test('a scheme without its code is not looked up: the first of all schemes would be bought', async () => {
  const master = vi
    .spyOn(TransactionService, 'getSchemeMaster')
    .mockResolvedValue({ status: 'success', data: [scheme] })
  schemeInfoScreen.put({ scheme: { ...scheme, scheme_code: '' } })
  const page = make(MfSchemeInfoPage)
  page.lifespan.enter()
  await page.viewMFOrderEntry('lumpsum')
  expect(page.scripdata).toBeUndefined()
  expect(await schemeOrder({ schemeCode: '' }, 'lumpsum')).toBe(noScheme)
  expect(master).not.toHaveBeenCalled()
})

test('lists of funds that could not be read do not look gone', async () => {
  const page = await open({})
  const read = vi.spyOn(WatchlistService, 'getMFProfileWatchlist').mockResolvedValue({ status: 'error' })
  await page.onWillEnter()
  expect(page.lists.profileList.state).toBe('failed')
  const data = { UserDefinedProfiles: [{ profile_id: 1, profile_name: 'Mine' }] }
  read.mockResolvedValue({ status: 'success', data } as never)
  await page.lists.loadProfile()
  expect([page.lists.profileList.state, page.lists.profileCnt]).toEqual(['ready', 1])
  read.mockRejectedValue(new Error('offline'))
  await page.onWillEnter()
  expect([page.lists.profileList.state, page.lists.profileCnt]).toEqual(['failed', 1])
})

test('a tab that failed says so, and is asked for again', async () => {
  const page = await open({})
  const read = vi.spyOn(CDSServicesProvider, 'getMFSchemePortfolio').mockRejectedValue(new Error('offline'))
  await page.segmentChanged('holdings')
  expect(page.portfolio.state).toBe('failed')
  await page.segmentChanged('holdings')
  expect(read).toHaveBeenCalledTimes(2)
  expect(read).toHaveBeenLastCalledWith('?mfschemecode=A%26B&type=0')
})
