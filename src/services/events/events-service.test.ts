// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { http } from '@/platform/http'
import { glbEvtService } from '.'
import { scripStore } from '../scrips'
import { FakeServer } from '../testing/fake-server'
import { getRecommendations } from './recommendations'

let server: FakeServer
let advice: object[]
let failing: string

const listing = (MarketSegmentId: number, MAVOCode: number) => ({
  MarketSegmentId,
  MAVOCode,
  Symbol: 'SBIN ',
})
const dividend = {
  Title: 'Dividend',
  EventType: 'Dividend',
  EventDate: '27-Jun-2025',
  Description: 'Rs 5 a share',
  ScripData_NSE: listing(1, 22),
  ScripData_BSE: listing(8, 500),
}
const split = { ...dividend, EventType: 'Split', ScripData_BSE: '-' }

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2025-06-27T10:00Z') })
  server = new FakeServer()
  advice = []
  failing = ''
  vi.spyOn(http, 'request').mockImplementation((request) => {
    server.status = failing && request.url.includes(failing) ? 500 : 200
    server.answer = request.url.includes('cds')
      ? { ResponseObject: { type: 'success', recordcount: 2, resultset: [dividend, split] } }
      : { status: advice.length > 0, result: advice }
    return server.request(request)
  })
  g.CMOTMode = 1
})

const events = (key: string) => g.EventListKeyValue.getItem(key)?.map(({ event }) => event)

function recommend() {
  vi.spyOn(scripStore, 'getScrips').mockResolvedValue([
    {
      nMarketSegmentId: 1,
      nToken: 22,
      sSymbol: 'SBIN',
      sSeries: 'EQ',
      sInstrumentName: 'EQUITIES',
      nExpiryDate: 0,
      sOptionType: '',
      nRegularLot: 1,
      nPriceTick: 5,
      nPriceBdAttribute: 100,
      sSecurityDesc: '',
      sISINCode: '',
    },
  ])
  const details = '<Reco><RecoChild nBuySell="2" sFormattedReco="Sell SBIN"/><RecoChild nBuySell="1"/></Reco>'
  const row = { nMarketSegmentId: 1, nToken: 22, sRecoDetails: details }
  advice = ['27-Jun-2025', '26-Jun-2025'].map((dExpiryDate) => ({ ...row, dExpiryDate }))
}

test('every scrip has its events, first the recommendations that still stand', async () => {
  recommend()
  await glbEvtService.fetchEvents()
  expect(server.asked).toEqual([
    'GET nontransactional/1/v1/recommendations?pageNo=1&pageSize=25',
    expect.stringMatching(/^GET cds.1.v1.2.-Jun-2025.2.-Jul-2025.NSE_EQ.25.1.10.GetMarketEventData$/),
  ])
  expect(g.globalRecoData).toMatchObject(advice)
  expect(events('1_22')).toEqual(['Reco', 'Dividend', 'Split'])
  expect(events('8_500')).toEqual(['Dividend'])
  expect(g.EventList[0]).toMatchObject({ type: 'Reco', mktid: 1, token: 22, name: 'SBIN', buysell: 'SELL' })
  expect(g.EventList[1]).toMatchObject({ name: 'SBIN', Desc: 'Rs 5 a share' })
})

test('a failure of the corporate-data server keeps its old ones and holds up no recommendation', async () => {
  await glbEvtService.fetchEvents()
  failing = 'cds'
  recommend()
  await expect(glbEvtService.fetchEvents()).rejects.toBeTruthy()
  expect(events('1_22')).toEqual(['Reco', 'Dividend', 'Split'])
  advice = []
  g.CMOTMode = 0
  await glbEvtService.fetchEvents()
  expect(g.EventList).toEqual([])
})

test('the list is good for one client and one day', async () => {
  await glbEvtService.fetchEvents()
  const isGood = [glbEvtService.hasEvents()]
  vi.setSystemTime(new Date('2025-06-28T10:00Z'))
  isGood.push(glbEvtService.hasEvents())
  await glbEvtService.fetchEvents()
  isGood.push(glbEvtService.hasEvents())
  g.User = Object.assign(new clsUser(), { userId: 'ZOLT02' })
  isGood.push(glbEvtService.hasEvents())
  expect(isGood).toEqual([true, false, true, false])
})

test('a recommendation that a push message has announced is not hidden by a kept reply', async () => {
  const url = 'DEFAUTLCACHE'
  g.defaultCache = { id: url, url, ttl: 5, unit: 'm', flushId: '1', type: 'memory' }
  g.cacheRoutes = [g.defaultCache]
  advice = [{ sRecoId: '1' }]
  await getRecommendations()
  advice = [{ sRecoId: '2' }]
  expect(await getRecommendations()).toMatchObject([{ sRecoId: '2' }])
})

test('screens that ask at the same time share one load, but not with the next user', async () => {
  const calls = () => server.asked.filter((call) => call.includes('GetMarketEventData')).length
  const before = [glbEvtService.fetchEvents(), glbEvtService.fetchEvents()]
  g.User = new clsUser()
  await Promise.all([...before, glbEvtService.fetchEvents()])
  expect(calls()).toBe(2)
  await glbEvtService.fetchEvents()
  expect(calls()).toBe(3)
})
