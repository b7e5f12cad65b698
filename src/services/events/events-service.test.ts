// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { http } from '@/platform/http'
import { FakeServer } from '../gateway/fake-server'
import { scripStore } from '../scrips'
import { glbEvtService } from '.'

let server: FakeServer

const listing = (MarketSegmentId: number, MAVOCode: number) => ({
  MarketSegmentId,
  MAVOCode,
  Symbol: 'SBIN ',
})
const dividend = {
  ...{ Title: 'Dividend', EventType: 'Dividend', EventDate: '27-Jun-2025', Description: 'Rs 5 a share' },
  ...{ ScripData_NSE: listing(1, 22), ScripData_BSE: listing(8, 500) },
}
const split = { ...dividend, EventType: 'Split', ScripData_BSE: '-' }

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2025, 5, 27) })
  server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
  server.answer = { ResponseObject: { type: 'success', recordcount: 2, resultset: [dividend, split] } }
  g.CMOTMode = 1
  g.globalRecoData = []
})

const events = (key: string) => g.EventListKeyValue.getItem(key)?.map(({ event }) => event)

function recommend() {
  vi.spyOn(scripStore, 'getScrips').mockResolvedValue([
    {
      ...{ nMarketSegmentId: 1, nToken: 22, sSymbol: 'SBIN', sSeries: 'EQ', sInstrumentName: 'EQUITIES' },
      ...{ nExpiryDate: 0, sOptionType: '', nRegularLot: 1, nPriceTick: 5, nPriceBdAttribute: 100 },
      ...{ sSecurityDesc: '', sISINCode: '' },
    },
  ])
  const details = '<Reco><RecoChild nBuySell="2" sFormattedReco="Sell SBIN"/><RecoChild nBuySell="1"/></Reco>'
  g.globalRecoData = [{ nMarketSegmentId: 1, nToken: 22, sRecoDetails: details }]
}

test('every scrip has its events, recommendations first', async () => {
  recommend()
  await glbEvtService.fetchEvents()
  expect(server.asked).toEqual(['GET cds/1/v1/27-Jun-2025/27-Jul-2025/NSE_EQ/25/1/10/GetMarketEventData'])
  expect(events('1_22')).toEqual(['Reco', 'Dividend', 'Split'])
  expect(events('8_500')).toEqual(['Dividend'])
  expect(g.EventList[0]).toMatchObject({ type: 'Reco', mktid: 1, token: 22, name: 'SBIN', buysell: 'SELL' })
  expect(g.EventList[1]).toMatchObject({ name: 'SBIN', Desc: 'Rs 5 a share' })
})

test('a failure of the corporate-data server keeps its old ones and holds up no recommendation', async () => {
  await glbEvtService.fetchEvents()
  server.status = 500
  recommend()
  await expect(glbEvtService.fetchEvents()).rejects.toBeTruthy()
  expect(events('1_22')).toEqual(['Reco', 'Dividend', 'Split'])
  g.globalRecoData = []
  g.CMOTMode = 0
  await glbEvtService.fetchEvents()
  expect(g.EventList).toEqual([])
})
