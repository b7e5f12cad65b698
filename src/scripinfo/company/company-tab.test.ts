import { beforeEach, expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { nonTransactionService } from '@/services'
import { crude, onBse, onNse } from '../testing/sample-scrips'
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
