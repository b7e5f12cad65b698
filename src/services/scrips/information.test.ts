import { beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { http } from '@/platform/http'
import { FakeServer } from '../testing/fake-server'
import { clsContractInfo, clsSecurityInfo } from './information'

let server: FakeServer
beforeEach(() => {
  server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
})

const previous = [{ PrevOpen: '1', PrevHigh: '4', PrevLow: '1', PrevClose: '2' }]
const share = (pivot: object[]) => ({
  status: true,
  result: { secInfo: [{ nIssuedCapital: 125000, sISINCode: '', sRemarks: ' ' }], pivot },
})

test('a share never shows the details of the one before it', async () => {
  const holder = new clsSecurityInfo()
  const told = (holder.MCapCallBack = vi.fn())
  server.answer = share(previous)
  await holder.displayDetails(c.C_V_MAPPED_BSE_CASH, 7)
  expect(server.bodies[0]).toMatchObject({ mktSegmentId: c.C_V_MAPPED_BSE_CASH, token: 7 })
  expect(holder).toMatchObject({ isDataFetch: true, ISIN: 'NA', Purpose: 'NA', PrevDayHigh: '4' })
  expect(told).toHaveBeenCalledExactlyOnceWith('1,25,000.00')

  server.answer = share([])
  await holder.displayDetails(c.C_V_MAPPED_BSE_CASH, 8)
  expect(holder).toMatchObject({ isDataFetch: true, PrevDayHigh: '' })

  server.answer = { status: false }
  await holder.displayDetails(c.C_V_MAPPED_BSE_CASH, 9)
  expect(holder).toMatchObject({ isDataFetch: false, IssuedCapital: '', Token: '9' })
  expect(told).toHaveBeenCalledTimes(2)
})

test.each([
  [
    { StrikePrice: '72.35', OptionType: 'CE' },
    { strkPrice: 7235, optType: 'CE' },
  ],
  [
    { StrikePrice: '', OptionType: 'XX' },
    { strkPrice: '-1', optType: '' },
  ],
])('the contract %o is requested as %o', async (fields, body) => {
  const scrip = Object.assign(new clsScripDetail(), fields, {
    scripDet: new clsScripKey(c.C_V_NSE_DERIVATIVES, 5),
  })
  server.answer = { status: true, result: { secInfo: [{ nOtherLongMargin: 150 }], highlowclose: previous } }
  const holder = new clsContractInfo()
  await holder.displayDetails(scrip)
  expect(server.bodies[0]).toMatchObject(body)
  expect(holder).toMatchObject({ OtLongMargin: '1.50%', PrevDayClose: '2' })
})
