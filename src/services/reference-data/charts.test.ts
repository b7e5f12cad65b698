import { expect, test, vi } from 'vitest'
import { clsScripKey } from '@/core/records'
import { http } from '@/platform/http'
import { nonTransactionService as n } from '.'
import { FakeServer } from '../testing/fake-server'

const server = new FakeServer()
vi.spyOn(http, 'request').mockImplementation(server.request)

test('points of the day are in rupees; those without a price are left out', async () => {
  server.answer = {
    result: [
      [
        { Time: '1435000000', nOpen: 0, nHigh: 0, nLow: 0, nClose: 0 },
        { Time: '1435000300', nOpen: 10_000, nHigh: 10_500, nLow: 9_800, nClose: 10_100 },
      ],
    ],
  }
  expect(await n.getChartData(new clsScripKey(1, 2885))).toEqual([
    { time: 1_435_000_300, open: 100, high: 105, low: 98, close: 101 },
  ])
  server.answer = { result: [] }
  expect(await n.getChartData(new clsScripKey(1, 2885))).toEqual([])
})

test('a past day is unpacked: rise, fall and gain are differences', async () => {
  server.answer = { result: [[{ nLastUpdatedDate: '1435000000', sData: '10000,500,200,300,1500' }]] }
  expect(await n.getHistoricChartData(new clsScripKey(1, 2885), 5)).toEqual([
    { time: 1_435_000_000, open: 100, high: 105, low: 98, close: 101 },
  ])
})
