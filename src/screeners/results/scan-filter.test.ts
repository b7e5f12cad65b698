import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { nonTransactionService } from '@/services/reference-data'
import type { ScreenerParam } from '../screeners.routes'
import { group, param } from '../testing/groups'
import { queryOf } from './scan-choice'
import { ScanFilter } from './scan-filter'
import { getSegmentExchanges } from './segments'

const key = c.LOCAL_STORAGE_SCREENERS_FILTER
const entry = (Exchange: string, nMktSegId: number, Flag: number, Name: string) => ({
  Exchange,
  nMktSegId,
  Flag,
  Name,
  Code: '',
})
const lists = [
  [entry('NSE', 1, 1, 'NIFTY BANK'), entry('NSE', 1, 1, 'NIFTY 50'), entry('NSE', 1, 2, 'IT')],
  [entry('BSE', 8, 1, 'SENSEX'), entry('BSE', 8, 1, 'BSE OIL & GAS')],
]
let allowed: number[]

beforeEach(async () => {
  vi.restoreAllMocks()
  await LocalStorageService.clearStorage()
  g.indexSectorList = []
  allowed = [c.C_V_NSE_CASH, c.C_V_BSE_CASH, c.C_V_NSE_DERIVATIVES, c.C_V_MCX_DERIVATIVES]
  vi.spyOn(CommonMethods, 'isMktDataAllowed').mockImplementation((id) => allowed.includes(Number(id)))
  vi.spyOn(nonTransactionService, 'getIndexSectorList').mockResolvedValue({ status: true, result: lists })
})

async function open(name = 'Most Active', fields?: Partial<ScreenerParam>) {
  const filter = new ScanFilter(param(group(name), fields))
  await filter.initLoad()
  return filter
}
const asked = ({ applied }: ScanFilter) => {
  if (!applied) return undefined
  const { segment, index, instrument, expiry } = queryOf(applied)
  return `${segment}/${index}/${instrument}/${expiry}`
}

test('the exchanges stand in the order in which people know them', () => {
  allowed.push(c.C_V_MSX_CASH)
  expect(getSegmentExchanges('Equity').map(({ Name }) => Name)).toEqual([
    ...['NSE', 'MSX', 'BSE', 'MSX Index', 'NSE Index', 'MSX Sector', 'BSE Index', 'NSE Sector', 'BSE Sector'],
  ])
})

test.each([
  ['52 Week High/Low', 'Derivative', 1, 'Equity'],
  ['Future OI Gainers/losers', 'Equity', 1, 'Derivative'],
  ['Future OI Gainers/losers', 'Commodity', 1, 'Commodity'],
  ['Long Built Up / Unwinding', undefined, 1, 'Derivative'],
  ['Most Active', undefined, 3, 'Commodity'],
] as const)(
  '%s, after %s was chosen, opened with segment %s: %s',
  async (name, stored, segSelcted, shown) => {
    await LocalStorageService.setItem(key, { selectedSegmentName: stored })
    expect((await open(name, { segSelcted })).applied?.segment).toBe(shown)
  },
)

test('what is no longer offered is replaced, also when the list of indices fails', async () => {
  expect(asked(await open())).toBe('1/NIFTY 50/-/-')
  await LocalStorageService.setItem(key, { Equity: { exchange: 'BSE Index', index: 'GONE' } })
  expect(asked(await open())).toBe('8/SENSEX/-/-')
  g.indexSectorList = []
  vi.spyOn(nonTransactionService, 'getIndexSectorList').mockRejectedValue(new Error('offline'))
  expect(asked(await open())).toBe('1/All/-/-')
  const nobody = { eqAllowed: false, dervAllowed: false, commAllowed: false, currAllowed: false }
  expect(asked(await open('Most Active', nobody))).toBeUndefined()
})

test('only "Apply" counts; it is remembered, and leaves the other segments as they were', async () => {
  const equity = { exchange: 'BSE Index', index: 'BSE OIL & GAS' }
  await LocalStorageService.setItem(key, { Equity: equity })
  const filter = await open()
  const choose = () => {
    filter.showfilter()
    filter.pick('segment', 'Commodity')
    filter.pick('instrument', 'Futures')
    filter.pick('expiry', 'Next')
  }
  choose()
  filter.close()
  expect(asked(filter)).toBe('8/BSE OIL & GAS/-/-')
  choose()
  await filter.apply()
  expect(asked(filter)).toBe('512/All/FUT/Next')
  expect(asked(await open())).toBe('512/All/FUT/Next')
  expect(await LocalStorageService.getItem(key)).toMatchObject({ Equity: equity })
})
