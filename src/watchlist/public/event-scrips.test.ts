import { expect, test, vi } from 'vitest'
import { clsScripDetail, clsUser } from '@/core/records'
import { g } from '@/core/state'
import { glbEvtService, WatchlistService } from '@/services'
import * as scrips from '@/services/scrips'
import { eventsToKnow, loadEventScrips } from './event-scrips'

vi.mock('@/services/scrips', async (real) => ({ ...(await real<object>()), lookUpScrips: vi.fn() }))
const advice = { mktid: 1, token: '7', name: 'A', type: 'Reco', event: 'Buy' }

test('the scrips with events are there without a visit to the watchlist, and never another client’s', async () => {
  g.ClearGlobalObjects()
  g.User = new clsUser()
  const fetchEvents = vi.spyOn(glbEvtService, 'fetchEvents').mockImplementation(async () => {
    g.EventList = [advice]
  })
  vi.spyOn(WatchlistService, 'getWatchlistProfile').mockResolvedValue([])
  vi.mocked(scrips.lookUpScrips).mockImplementation(async () => [new clsScripDetail()])
  const late = loadEventScrips()
  g.User = new clsUser()
  await late
  expect(g.EventListScrip).toEqual([])

  await loadEventScrips()
  await loadEventScrips()
  expect(g.EventListScrip).toHaveLength(1)
  expect(scrips.lookUpScrips).toHaveBeenLastCalledWith([{ nMarketSegmentId: 1, nToken: '7' }])
  // Once for each client.
  expect(fetchEvents).toHaveBeenCalledTimes(2)
})

test('of two recommendations for one scrip the latest counts', async () => {
  g.EventList = [
    { ...advice, buysell: 'SELL' },
    { ...advice, buysell: 'BUY' },
  ]
  expect(await eventsToKnow([])).toMatchObject([{ event: { buysell: 'SELL' } }])
})
