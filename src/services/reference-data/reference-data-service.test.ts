import { expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { http } from '@/platform/http'
import { nonTransactionService as n } from '.'
import { checkCalls, row } from '../testing/check-calls'
import { FakeServer } from '../testing/fake-server'

const record = { scrip_info: [] }
const account = { boid: '1', pan: 'P', dpid: '2', dp_type: 'CDSL' }

checkCalls('nonTransactionService', n, [
  row(n.getLTPPriceBandMaster, [], 'GET nontransactional/1/v1/getLTPPriceBandMaster'),
  row(n.generateTPIN, [account], 'POST nontransactional/1/v1/generateTPIN', account),
  row(
    n.getAddendumAndNotices,
    ['MPIN'],
    'GET nontransactional/v1/addendumAndNotices?market_allowed=15&login_type=MPIN',
  ),
  row(n.updateAddendumAndNotice, [4, 'ACCEPT'], 'POST nontransactional/v1/addendumAndNotice', {
    notice_id: 4,
    accept_or_reject_action: 'ACCEPT',
    client_mac_address: '',
  }),
  row(n.getAddendumAndNoticesSummary, [], 'GET nontransactional/v1/userAddendumAndNoticesSummary'),
  row(n.getBannedScripStatus, [record], 'POST nontransactional/1/v1/getBannedScripStatus', record),
  row(n.getSegmentVersionDetails, [], 'GET nontransactional/v1/segmentVersion?source=Zolt'),
])

test('neither what decides about an order nor a price comes from the reply cache', async () => {
  const server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
  server.answer = { status: true, result: [], data: [] }
  const url = 'DEFAUTLCACHE'
  g.defaultCache = { id: url, url, ttl: 5, unit: 'm', flushId: '1', type: 'memory' }
  g.cacheRoutes = [g.defaultCache]
  const calls = [
    () => n.getBanOfScrip(2, 5),
    () => n.getGSMGradeCategory(1, 5),
    () => n.getLTPPriceBandMaster(),
    () => n.getOFSScrips(),
    () => n.getAnalyticsData({ segment: 1, index: 'All', scan: 'SCAN_1', instrument: '-', expiry: '-' }),
    () => n.visTrelData(1, 'All'),
  ]
  for (const call of [...calls, ...calls]) await call()
  expect(server.asked).toHaveLength(2 * calls.length)
})

test('price bands are kept for the order rules as they came, but not from a refusal', async () => {
  const server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
  server.answer = { status: true, data: [{ instrument_type: '' }, {}] }
  await n.getLTPPriceBandMaster()
  for (const refusal of [
    { status: false, data: [] },
    { status: 'error', data: {} },
  ]) {
    server.answer = refusal
    expect(await n.getLTPPriceBandMaster()).toEqual(refusal)
    expect(g.arrLTPPriceBandMaster).toMatchObject([{ instrument_type: '' }, { instrument_type: undefined }])
  }
})
