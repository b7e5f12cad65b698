import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import type { clsScripDetail } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { nonTransactionService } from '@/services'
import { CDSServicesProvider } from '@/services/corporate-data'
import { oiBuildUp, putCallRow } from '@/services/records/derivatives'
import { futuresOf } from '../../futures/futures-of'
import { crude, future, onNse } from '../../testing/sample-scrips'
import { comparisonOf } from './call-put-comparison'
import { buildUpRows } from './open-interest-build-up'
import { TechnicalView } from './technical-view'

vi.mock('../../futures/futures-of', () => ({ futuresOf: vi.fn() }))
vi.mock('@/services/corporate-data', async (original) => ({
  ...(await original<object>()),
  CDSServicesProvider: { GetMovingAvg: vi.fn(), getVolumeVsDeliveryData: vi.fn() },
}))
const { GetMovingAvg, getVolumeVsDeliveryData } = vi.mocked(CDSServicesProvider)
const nothing = { status: true, result: [] } as never
const chart = vi.spyOn(nonTransactionService, 'getChartData')
const oi = vi.spyOn(nonTransactionService, 'OIDataForScrip')
const putCall = vi.spyOn(nonTransactionService, 'PutCallMasterData')
vi.spyOn(nonTransactionService, 'getSecurityInfo').mockResolvedValue(nothing)
vi.spyOn(nonTransactionService, 'getContractInfo').mockResolvedValue(nothing)

const reply = (...resultset: object[]) =>
  Promise.resolve({ ResponseObject: { type: 'success', recordcount: resultset.length, resultset } }) as never
const steps = (entries: Record<number, string>) =>
  oiBuildUp({ sOIBuilUP: Object.entries(entries).map(([Key, Value]) => ({ Key, Value })) })

beforeEach(() => {
  vi.clearAllMocks()
  g.dConfigMaster.Clear()
  g.dConfigMaster.Add('APP_CMOT_MODE', '2')
  chart.mockResolvedValue([])
  putCall.mockResolvedValue(nothing)
  GetMovingAvg.mockReturnValue(reply())
  getVolumeVsDeliveryData.mockReturnValue(reply())
  vi.mocked(futuresOf).mockResolvedValue([])
})

async function open(scrip: clsScripDetail = onNse(), shown = true, end = shown ? 'ready' : 'loading') {
  const props = reactive({ scrip, shown })
  const view = make(TechnicalView, { props })
  view.lifespan.enter()
  view.onCreate()
  await vi.waitFor(() => expect(view.buildUp.value.state).toBe(end))
  return { view, props }
}

test('steps are matched by their time, the latest first, whatever each future lacks', () => {
  const futures = [
    undefined,
    steps({ 900: 'Long Build Up', 1800: 'Short Covering' }),
    steps({ 900: 'Long Unwinding' }),
  ]
  expect(buildUpRows(futures, '15min').map(([, ...cells]) => cells)).toEqual([
    ['', 'Short Covering', ''],
    ['', 'Long Build Up', 'Long Unwinding'],
  ])
})

test('a strike without a put leaves a gap, and the later puts stay at their strikes', () => {
  const option = (sOptionType: 'CE' | 'PE', nStrikePrice: number, nLastTradedPrice: number) =>
    putCallRow({ sOptionType, nStrikePrice, nLastTradedPrice })
  const rows = [option('CE', 2900, 5), option('CE', 2800, 9), option('PE', 2900, 60), option('CE', 2700, 80)]
  const { strikes, series } = comparisonOf([...rows, option('PE', 2700, 1), option('CE', 2900, 6)], 'Price')
  expect(strikes).toEqual(['2700', '2800', '2900'])
  expect(series.map(({ values }) => values)).toEqual([
    [80, 9, 5],
    [1, null, 60],
  ])
})

test('the averages of one exchange stay when the other has none, and only that one is asked again', async () => {
  GetMovingAvg.mockImplementation((_, exchange) =>
    exchange === 'NSE_EQ' ? reply({ avg_15days: '2826.58' }) : reply(),
  )
  const { view, props } = await open()
  const averages = () => view.averageTable.data?.[0]
  await vi.waitFor(() => expect(averages()).toEqual(['15 Days', '2,826.58', '–']))
  GetMovingAvg.mockClear()
  props.shown = false
  await Promise.resolve()
  props.shown = true
  await vi.waitFor(() => expect(GetMovingAvg.mock.calls).toEqual([['/NSE_EQ/2885', 'BSE_EQ']]))
  expect(averages()).toEqual(['15 Days', '2,826.58', '–'])
})

test('what failed does not read as "no data"', async () => {
  chart.mockRejectedValue(new Error('offline'))
  GetMovingAvg.mockRejectedValue(new Error('offline'))
  vi.mocked(futuresOf).mockRejectedValue(new Error('offline'))
  const { view } = await open(onNse(), true, 'failed')
  const states = () => [view.chart.value, view.averageTable, view.putCall.value].map(({ state }) => state)
  await vi.waitFor(() => expect(states()).toEqual(['failed', 'failed', 'failed']))
  vi.mocked(futuresOf).mockResolvedValue([])
  await view.buildUp.load()
  expect(view.buildUp.value.state).toBe('ready')
})

test('an empty first reply does not keep the build-up empty', async () => {
  const future = { nMarketSegmentId: 2, nToken: 35001, nExpiryDate1: '27JUN2024', sSymbol: 'RELIANCE' }
  vi.mocked(futuresOf).mockResolvedValue([future] as never)
  oi.mockResolvedValue(nothing)
  const { view, props } = await open()
  expect(view.buildUp.value).toEqual({ state: 'ready', data: undefined })
  oi.mockResolvedValue({ status: true, result: [steps({ 900: 'Long Build Up' })] } as never)
  props.shown = false
  await Promise.resolve()
  props.shown = true
  await vi.waitFor(() => expect(view.oibuiltupData).toHaveLength(1))
})

test('a future that was tapped in the quote has no moving averages', async () => {
  const view = make(TechnicalView, { props: { scrip: future(), shown: true, isComCurScrip: true } })
  view.lifespan.enter()
  view.onCreate()
  await vi.waitFor(() => expect(view.averageTable).toEqual({ state: 'ready', data: undefined }))
  expect(GetMovingAvg).not.toHaveBeenCalled()
})

test('what is hidden or does not exist is not asked for', async () => {
  await open(onNse(), false)
  expect(chart).not.toHaveBeenCalled()
  await open(crude())
  expect(GetMovingAvg).not.toHaveBeenCalled()
  g.dConfigMaster.Add('APP_CMOT_MODE', '1')
  const { view } = await open()
  expect(view.hasDelivery).toBe(false)
  expect(getVolumeVsDeliveryData).not.toHaveBeenCalled()
  // No price has come: a line at 0 would flatten the chart.
  expect(view.lastPrice).toBeUndefined()
})
