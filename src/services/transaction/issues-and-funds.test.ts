import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { d, g } from '@/core/state'
import { resetClientCaches } from '@/core/sync'
import { http } from '@/platform/http'
import { TransactionService as t } from '.'
import { euinMaster, folio } from '../records/mutual-funds/fund-schemes'
import { checkCalls, row } from '../testing/check-calls'
import { FakeServer } from '../testing/fake-server'

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2025, 2, 1, 0, 30) }))
afterEach(() => void vi.useRealTimers())

const record = { some: 'record' } as never
const page = { pageNo: 1, noOfRecordPerPage: 10 }
const funds = 'transactional/v1/mutualfund'
const filters = 'productCode=11&exchangeCode=&amcCode=&transactionType='

checkCalls('TransactionService', t, [
  row(t.getIPOList, [], 'GET transactional/v1/ipo/list?type=-1&offerName=&offerType=IPO'),
  row(t.getIPODetails, ['I1'], 'GET transactional/v1/ipo/details/I1'),
  row(
    t.getIPOOrderBook,
    [''],
    'GET transactional/v1/ipo/orders?startdate=2025-01-30&endDate=2025-03-01&offerType=1&offername=&status=-1' +
      '&ipoCode=&applicationNo=',
  ),
  row(t.placeIPOOrder, [record], 'POST transactional/v1/ipo/orders', {
    some: 'record',
    deviceinfo: d.GetPluginDetails(),
  }),
  row(t.cancelBid, ['T1'], 'DELETE transactional/v1/ipo/orders/T1'),
  row(t.getNFOWatchList, [3], `GET ${funds}/nfo/watchlist?ExchangeCode=3`),

  row(
    t.getSchemeMaster,
    [{ schemeName: 'S&P #500=x', pageNo: 1, pageSize: 25 }],
    `GET ${funds}/master/scheme?amcCode=&schemeType=&schemeCode=&optCode=&lstUpdtTime=&schemeName=S&P #500=x` +
      '&txtSchemeCode=&pageNo=1&pageSize=25',
  ),
  row(
    t.getSIPSchemeInfo,
    ['C1'],
    `GET ${funds}/master/sip-scheme?schemecode=C1&amccode=&schemetoken=&lastupdatetime=`,
  ),
  row(t.placeMFOrderEntry, [record, 'lumpsum'], `POST ${funds}/order`, record),
  row(t.placeMFOrderEntry, [record, 'redeem'], `POST ${funds}/order`, record),
  row(t.placeMFOrderEntry, [record, 'sip'], `POST ${funds}/order/sip`, record),
  row(
    t.getExchangePgUrl,
    [{ ClientRefNo: 0, GatewayOrderNumber: 'G1' }],
    `GET ${funds}/order/pgurl?cliRefNo=0&gateOrdNo=G1`,
  ),
  row(t.cancelMFOrder, [record, 'P'], `POST ${funds}/order/cancel/P`, record),
  row(
    t.getMFCurrentdayAndHistoric,
    [{ OBType: 'C', fromDate: 'x', toDate: 'y', ...page }],
    `GET ${funds}/order?OBType=C&${filters}&orderStatus=&subOrderStatus=&pageNo=1&noOfRecordPerPage=10`,
  ),
  row(
    t.getMFCurrentdayAndHistoric,
    [{ OBType: 'H', fromDate: 'x', toDate: 'y', ...page }],
    `GET ${funds}/order?OBType=H&${filters}&orderStatus=&subOrderStatus=&pageNo=1&noOfRecordPerPage=10` +
      '&fromDate=x&toDate=y',
  ),
  row(
    t.getSystematicOrder,
    [{ orderBookType: 'C', fromDate: 'x', toDate: 'y', ...page }],
    `GET ${funds}/order/systematic?${filters}&subTransactionType=&orderStatus=&subOrderStatus=` +
      '&orderBookType=C&pageNo=1&noOfRecordPerPage=10',
  ),
  row(
    t.getSystematicOrder,
    [{ orderBookType: 'H', fromDate: 'x', toDate: 'y', ...page }],
    `GET ${funds}/order/systematic?${filters}&subTransactionType=&orderStatus=&subOrderStatus=` +
      '&orderBookType=H&fromDate=x&toDate=y&pageNo=1&noOfRecordPerPage=10',
  ),
  row(
    t.getSystematicOrderDetail,
    [{ SIPRegNo: 9, ...page }],
    `GET ${funds}/order/systematicdetails?SIPRegNo=9&pageNo=1&noOfRecordPerPage=10`,
  ),
  row(t.getSchemeHolding, [], `GET ${funds}/scheme/holding?AMCCode=&SchemeType=`),
  row(t.getPortfolioSummary, [], `GET ${funds}/portfolio/summary`),

  row(
    t.getMFMandateReport,
    [{ mandateStatus: 1, mandateType: 0 }],
    `GET ${funds}/master/mandate?MandateStatus=1&MandateType=0&MandateId=`,
  ),
  row(t.getMFMandateTypeConfig, [], `GET ${funds}/mandate/configuration`),
  row(t.registerMandate, [record], `POST ${funds}/mandate/register`, record),
  row(t.getInputMandate, [8], `GET ${funds}/mandate/report?mandate_id=8`),
  row(t.getMFProfileList, [], `GET ${funds}/profile/list`),
  row(t.getUserProfileDetails, [8], `GET ${funds}/profile/details?ProfileId=8`),
  row(t.deleteMFProfile, [8], `DELETE ${funds}/profile/delete?ProfileId=8`),
])

test.each([
  ['distributors', t.getEUINMaster, euinMaster(undefined), euinMaster({ euin_broker_detail: [{}] })],
  ['folios', t.getFOLIOMaster, [], [folio({ amc_code: 'A' })]],
])('%s are asked for once, until the client leaves', async (_, master, none, data) => {
  const server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
  server.answer = { status: 'Success', data }
  expect(await master()).toEqual(none)
  server.answer = { status: 'success', data }
  expect([await master(), await master()]).toEqual([data, data])
  expect(server.asked).toHaveLength(2)

  resetClientCaches()
  const late = master()
  g.User = new clsUser()
  expect(await late).toEqual(data)
  await master()
  expect(server.asked).toHaveLength(4)
  resetClientCaches()
})
