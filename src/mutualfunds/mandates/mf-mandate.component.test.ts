import { beforeEach, expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { TransactionService } from '@/services'
import type { MandateScreenFilter } from '../public/mandate'
import { MfMandateComponent } from './mf-mandate.component'

vi.mock('@/core/dialogs')

const account = {
  sBankId: 'PRAC',
  sBankName: 'Practice Bank',
  sAccountNo: '50100012345678',
  sIFSC: 'prac0000001',
  sAccountType: 'SB',
  sRef: '1',
}

let register: ReturnType<typeof vi.spyOn>
beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers({ now: new Date(2026, 11, 4, 12) })
  g.User.BankAccList = [account as never]
  register = vi.spyOn(TransactionService, 'registerMandate').mockResolvedValue({ status: 'success' })
  vi.spyOn(TransactionService, 'getMFMandateReport').mockResolvedValue({ status: 'success', data: [] })
})

async function open(screenFilter: MandateScreenFilter) {
  const emit = vi.fn()
  const page = make(MfMandateComponent, { props: { screenFilter }, emit })
  page.lifespan.enter()
  await page.onCreate()
  return { page, form: page.form, emit }
}

test.each([
  [true, 'Yes', '03 Dec 2056', '03-12-2056', { UntilCancel: 'Y', EndDate: '' }],
  [false, 'No', '05 Jan 2030', '05-01-2030', { UntilCancel: 'N', EndDate: '05-01-2030' }],
])('what is confirmed is sent: until cancelled %s', async (untilCancel, flag, chosen, endDate, sent) => {
  const { form } = await open({ filter: 'RM' })
  Object.assign(form, { Amount: '5000', MandateType: 'X', untilCancel, mandateDate: new Date(2030, 0, 5) })
  expect(form.formDisplayDate).toBe(chosen)
  form.onConfirmMandate()
  expect(Object.fromEntries(form.confirmed!.lines)).toMatchObject({
    'Until Cancel': flag,
    'Mandate End Date': endDate,
    'IFSC Code': 'PRAC0000001',
  })
  await Promise.all([form.submitMandate(), form.submitMandate()])
  expect(register).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      MandateType: 'X',
      Amount: '5000',
      BankAccountNo: account.sAccountNo,
      IFSCcode: 'PRAC0000001',
      ...sent,
    }),
  )
})

test('each bank account has its own codes, which are there again after a look at another', async () => {
  g.User.BankAccList = [account, { ...account, sAccountNo: '9', sIFSC: 'NEXT0000002' }] as never
  const { form } = await open({ filter: 'RM' })
  Object.assign(form, { IFSCcode: 'PRAC0000009', MICRcode: '400002001' })
  form.setBank(form.accountOptions[1]!.value)
  expect([form.IFSCcode, form.MICRcode]).toEqual(['NEXT0000002', ''])
  form.setBank(form.accountOptions[0]!.value)
  expect([form.IFSCcode, form.MICRcode]).toEqual(['PRAC0000009', '400002001'])
})

test.each([
  ['E', '', 'Mandate Amount should be Greater Than 0.00'],
  ['E', '1000000', ''],
  ['E', '1000001', 'Max Amount for Mandate Type E should be less than or Equal to1000000'],
  ['X', '1000001', ''],
])('type %s with the amount "%s": "%s"', async (MandateType, Amount, error) => {
  const { form } = await open({ filter: 'RM' })
  Object.assign(form, { MandateType, Amount })
  form.onConfirmMandate()
  expect([form.amountError, form.confirmMandateReg]).toEqual([error, !error])
})

test('a refusal keeps the confirmation, and an unknown outcome leads to the report', async () => {
  const { page, form, emit } = await open({ filter: 'RM', page: 'FUNDMAIN' })
  form.Amount = '5000'
  form.onConfirmMandate()
  register.mockResolvedValueOnce({ status: 'error', message: ['The mandate is not valid'] })
  await form.submitMandate()
  expect(form.confirmMandateReg).toBe(true)
  expect(vi.mocked(toastservice.showWithUndoButton).mock.lastCall![0]).toBe('The mandate is not valid')

  register.mockResolvedValueOnce(null)
  await form.submitMandate()
  page.onConfirmationClosed()
  vi.runAllTimers()
  expect([page.view, emit.mock.calls.length]).toEqual(['unknown', 0])
})

test.each([
  ['FUNDMAIN', 'form', true],
  ['MFOE', 'submitted', false],
] as const)('after a registration for %s', async (host, view, isTold) => {
  const { page, form, emit } = await open({ filter: 'RM', page: host })
  form.Amount = '5000'
  form.onConfirmMandate()
  await form.submitMandate()
  page.onConfirmationClosed()
  vi.runAllTimers()
  expect([page.view, emit.mock.calls.length > 0]).toEqual([view, isTold])
})

test('the back key returns from the form to the report it was opened from', async () => {
  const { page } = await open({ filter: 'RM', page: 'MFDB' })
  expect(page.view).toBe('report')
  await page.viewRegisterMandateScreen()
  expect([page.onBack(), page.view, page.onBack()]).toEqual([true, 'report', false])
})
