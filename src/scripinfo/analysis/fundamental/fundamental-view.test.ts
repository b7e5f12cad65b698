import { beforeEach, expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { CDSServicesProvider } from '@/services/corporate-data'
import { onNse } from '../../testing/sample-scrips'
import { FundamentalView } from './fundamental-view'
import { ConvertToCSV } from './report-csv'

vi.mock('@/services/corporate-data', async (original) => {
  const module = await original<{ CDSServicesProvider: object }>()
  const names = Object.keys(module.CDSServicesProvider)
  return { ...module, CDSServicesProvider: Object.fromEntries(names.map((name) => [name, vi.fn()])) }
})
const server = vi.mocked(CDSServicesProvider)
const reply = (resultset: object[], recordcount = resultset.length) =>
  Promise.resolve({ ResponseObject: { type: 'Success', recordcount, resultset } }) as never

beforeEach(() => {
  vi.resetAllMocks()
  for (const call of Object.values(server)) if (vi.isMockFunction(call)) call.mockReturnValue(reply([]))
  g.dConfigMaster.Clear()
  g.dConfigMaster.Add('APP_CMOT_MODE', '2')
})

async function open() {
  const view = make(FundamentalView, { props: { scrip: onNse(), shown: true } })
  view.lifespan.enter()
  view.onCreate()
  await vi.waitFor(() => expect(view.funds.value.state).toBe('ready'))
  return view
}

const statement = (name: string) => [
  { ColumnName: '', CurrentFinYr: '202403', YOY_1: '202303', YOY_2: '202203' },
  { ColumnName: name, CurrentFinYr: '1234567', YOY_1: '-50.5', YOY_2: '-' },
]

test('a report is kept by its type, and an empty one leaves the others reachable', async () => {
  server.getCompanyProfitLoss.mockImplementation((tail) => reply(statement(tail)))
  const { reports } = await open()
  await vi.waitFor(() => expect(reports.table.rows).toEqual([['/NSE_EQ/2885/S', '12,34,567.00', '-50.50']]))
  expect(reports.table.heads).toEqual(['', 'Mar\n2024(Cr.) ', 'Mar\n2023(Cr.) '])
  await reports.annualReportOpChange('CONSOLIDATED')
  expect(reports.table.rows[0]?.[0]).toBe('/NSE_EQ/2885/C')
  await reports.annualReportTabChange('Results')
  expect(server.getCompanyResult).toHaveBeenCalledWith('/NSE_EQ/2885/S/Quarterly')
  expect(reports.section.value).toEqual({ state: 'ready', data: undefined })
  await reports.annualReportTabChange('Profit & Loss')
  expect(reports.table.rows[0]?.[0]).toBe('/NSE_EQ/2885/S')
  expect(server.getCompanyProfitLoss).toHaveBeenCalledTimes(2)
})

test('an exported amount stays in one column, and a name is no formula', () => {
  const row = { ColumnName: 'Reserves, "free"', year1: '12,34,567.00', year2: '-5.00', year3: '' }
  expect(ConvertToCSV([row, { ...row, ColumnName: '=1+1' }])).toBe(
    'S.No, ColumnName, year1, year2, year3\r\n' +
      '1,"Reserves, ""free""","12,34,567.00",-5.00,\r\n' +
      `2,'=1+1,"12,34,567.00",-5.00,\r\n`,
  )
})

test('the largest fund holding comes first; owners count without a record count', async () => {
  server.getCompanyMFHolding.mockReturnValue(reply([{ PercHolding: '9.75' }, { PercHolding: '12.5' }]))
  const owners = { PromoterHolding: '50.301', FIIHolding: '21.7', MutualFundHolding: '8.1', Others: '19.9' }
  server.getCompanyShareHoldingPattern.mockReturnValue(reply([owners], 0))
  const view = await open()
  expect(view.fundsOnShow.map(({ PercHolding }) => PercHolding)).toEqual(['12.5', '9.75'])
  expect(view.shareHolding.value.data).toEqual({
    promoter: '50.30',
    FII: '21.70',
    MF: '8.10',
    Other: '19.90',
  })
})

test('the lower level has neither trends nor reports, but funds are asked for', async () => {
  g.dConfigMaster.Add('APP_CMOT_MODE', '1')
  await open()
  expect(server.getQuarterlyTrend).not.toHaveBeenCalled()
  expect(server.getCompanyProfitLoss).not.toHaveBeenCalled()
  expect(server.getCompanyMFHolding).toHaveBeenCalledWith('/NSE_EQ/2885/-/-')
})

test('the back key collapses the reports first', async () => {
  const view = await open()
  view.reports.showprofitlossMore()
  expect([view.onBack(), view.onBack()]).toEqual([true, false])
})
