import { beforeEach, expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { http } from '@/platform/http'
import { CDSServicesProvider as c, rowsOf } from '.'
import { checkCalls, row } from '../testing/check-calls'
import { FakeServer } from '../testing/fake-server'

const quotes = { scrips: [{ mkt: 'NSE_EQ', token: 22 }] }
const indices = { scrips: [{ mkt: 'NSE_EQ', token: 1, indexName: 'NIFTY 50' }] }
const record = { some: 'record' }

checkCalls('CDSServicesProvider', c, [
  // Each way in which the caller's part and the method are joined.
  row(c.getCompanyBackground, ['/1/22'], 'GET cds/1/v1/1/22/GetCompanyBackgroundData'),
  row(c.getCompanyResult, ['/1/22/S/3'], 'GET cds/1/v1/1/22/S/3/GetCompanyResultData'),
  row(
    c.GetMovingAvg,
    ['/BSE_EQ/22', 'NSE_EQ'],
    'GET cds/1/v1/BSE_EQ/22/GetMovingAverage?exchange_src=NSE_EQ',
  ),
  row(c.getChangeCompanyName, [], 'GET cds/1/v1/GetChangeofNameData'),
  row(c.getCompanyName, [record], 'POST cds/GetChangeofNameData', record),
  row(c.getAGMEGM, ['/AGM/a/b/1/22/1/10'], 'GET cds/1/v1/AGM/a/b/1/22/1/10/GetAGMEGMData'),
  row(c.getSectorList, ['-/-/'], 'GET cds/1/v1/-/-/GetSectorList'),
  row(c.getSectorWiseNewsDetails, ['77/'], 'GET cds/1/v1/77/GetSectorWiseNewsDetails'),
  row(c.getHotPursuit, ['1/v1/10/'], 'GET cds/1/v1/10/GetHotPursuitData'),
  row(c.getAnnouncement, ['/NSE/1/25'], 'GET cds/1/v1/NSE/1/25/GetAnnouncement'),
  row(c.getPremiumDiscount, ['premium/-/1/10/'], 'GET cds/1/v1/premium/-/1/10/GetPremiumDiscountData'),
  row(c.getBulkBlockData, ['nse/bulk/a/b/1/10'], 'GET cds/1/v1/nse/bulk/a/b/1/10/GetBulkBlockDealData'),
  row(c.getFIIDIIMFData, ['FII'], 'GET cds/1/v1/FII/GetFIIDIIMFData'),
  row(c.getWorldIndices, [], 'GET cds/1/v1/GetWorldIndicesData'),
  row(c.getAllIpoList, ['/1/10/'], 'GET cds/1/v1/1/10/ipoDetails'),
  row(
    c.getMFSchemePortfolio,
    ['?mfschemecode=9&type=0'],
    'GET cds/1/v1/mutualfund/scheme/portfolio?mfschemecode=9&type=0',
  ),
  row(c.getPutCallRatio, [record], 'POST cds/GetPutCallRatio', record),
  row(c.getEventData, ['a', 'b'], 'GET cds/1/v1/a/b/NSE_EQ/25/1/10/GetMarketEventData'),
  row(c.getCdsBroadcast, [quotes], 'POST cds/1/v1/GetQuoteDetails', quotes),
  row(c.getindexBroadcast, [indices], 'POST cds/1/v1/GetIndexDetails', indices),
  row(c.getAuthToken, ['A', 'R'], 'POST cds/Authenticate', {
    parameters: {
      jData: { UserID: 'A', TenantAuthKey: '', RequestToken: 'R', UDID: '' },
      jProviderCode: 'CMOT',
    },
  }),
])

let server: FakeServer

beforeEach(() => {
  server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
})

const oops = 'Oops something went wrong. Please try again later.'
const noData = 'Unable to fetch data.'

test.each([
  [oops, () => c.getAGMEGM('')],
  [oops, () => c.getBoardMeetings('')],
  [oops, () => c.getAllIpoList('')],
  [oops, () => c.getForthComingFpoList({})],
  [oops, () => c.getBulkBlockDetails({})],
  [noData, () => c.getCompanyBackground('')],
  [noData, () => c.getDivident('')],
  [noData, () => c.getEventData('a', 'b')],
  [noData, () => c.getCdsBroadcast(quotes)],
])('a failure is told as "%s"', async (text, call) => {
  server.status = 500
  await expect(call()).rejects.toBe(text)
})

test('the log names each call as the app does', async () => {
  server.status = 500
  const log = vi.spyOn(g.logManager, 'writeLog').mockReset()
  const calls = Object.entries(c) as [string, (...parts: unknown[]) => Promise<unknown>][]
  for (const [, call] of calls) await call({ ...quotes, toString: () => '/1' }, 'NSE_EQ').catch(() => {})
  expect(log.mock.calls.map(([, , , payload]) => payload.function)).toEqual(calls.map(([name]) => name))
})

test('snapshots of nothing are not asked for, and others come with their request', async () => {
  await expect(c.getCdsBroadcast({ scrips: [] })).rejects.toBe('Unable to fetch data for blank scrips.')
  expect(server.asked).toEqual([])
  expect(await c.getindexBroadcast(indices)).toMatchObject({
    req: indices,
    resp: { ResponseObject: { type: 'success', resultset: [] } },
  })
})

test('the server knows the client by the session and the broker by its number', async () => {
  g.User.sessionId = ''
  await c.getWorldIndices()
  await c.getCdsBroadcast(quotes)
  expect(server.headers).toEqual([
    { Authorization: 'Bearer ', jTenantToken: '1', jTenantID: '1' },
    { jTenantToken: '1', jTenantID: '1' },
  ])
})

test('news come with plain blanks and their own line breaks', async () => {
  server.answer = { ResponseObject: { resultset: [{ Heading: 'Nifty\u00a0up\u2028\n\t1%' }] } }
  const { ResponseObject } = await c.getSectorWiseNews('1/1/10/')
  expect(ResponseObject.resultset[0]?.Heading).toBe('Nifty up \n\t1%')
})

test.each([
  ['success', [1], [1]],
  ['Success', [1], [1]],
  ['failure', [1], []],
  ['success', undefined, []],
])('%s with %j has the rows %j', (type, resultset, rows) => {
  expect(rowsOf({ ResponseObject: { type, recordcount: 1, resultset: resultset as number[] } })).toEqual(rows)
})
