import { beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { http } from '@/platform/http'
import { nonTransactionService } from '@/services'
import { CDSServicesProvider } from '@/services/corporate-data'
import { crude, future, onBse, onNse, scrip } from '../testing/sample-scrips'
import { CompanyTab } from './company-tab'

const grade = vi.fn()
vi.spyOn(nonTransactionService, 'getGSMGradeCategory').mockImplementation(grade)

beforeEach(() => vi.clearAllMocks())

test.each([
  ['NSE', 0, 'No'],
  ['NSE', 4, 'Yes(4)'],
  ['NSE', 99, 'Yes'],
  ['BSE', 100, 'No'],
  ['BSE', 0, 'Yes'],
])('on the %s the grade %i reads "%s"', async (exchange, nIssueRate, text) => {
  grade.mockResolvedValue({ status: 1, result: [[{ nIssueRate }]] })
  const tab = make(CompanyTab, { props: { scrip: exchange === 'NSE' ? onNse() : onBse(), shown: false } })
  await tab['getGSMGradeCategory']()
  expect(tab.GSMGrade).toBe(text)
})

test('a contract has no surveillance grade', async () => {
  await make(CompanyTab, { props: { scrip: crude(), shown: false } })['getGSMGradeCategory']()
  expect(grade).not.toHaveBeenCalled()
})

test.each([
  ['a share', onNse(), true],
  ['a future on NSE', future(), false],
  ['an option on BSE', scrip(c.C_V_BSE_DERIVATIVES, 9, { InstrumentName: 'OPTSTK' }), true],
])('whether %s has a text about the company', (_, shown, showsHistory) => {
  g.dConfigMaster.Add('APP_CMOT_MODE', '2')
  expect(make(CompanyTab, { props: { scrip: shown, shown: false } }).showsHistory).toBe(showsHistory)
})

test('a failure does not read as "no data", and half of the listing is shown', async () => {
  vi.spyOn(http, 'request').mockRejectedValue(new Error('offline'))
  vi.spyOn(CDSServicesProvider, 'getCompanyExchange').mockResolvedValue({
    ResponseObject: { type: 'success', recordcount: 1, resultset: [{ Sector_Names: 'NSE' }] },
  } as never)
  const tab = make(CompanyTab, { props: { scrip: onNse(), shown: true } })
  tab.onCreate()
  await vi.waitFor(() => expect(tab.listing.value.state).toBe('ready'))
  expect(tab.listingRows).toContainEqual(['Listed On', 'NSE'])
  const others = [tab.details, tab.history, tab.board, tab.background]
  await vi.waitFor(() => expect(others.map(({ value }) => value.state)).toEqual(Array(4).fill('failed')))
})
