// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { ForgotUserid } from './forgot-userid.page'

const { getUsersByPan } = vi.hoisted(() => ({ getUsersByPan: vi.fn() }))
vi.mock('@/services/authentication/recovery', () => ({ getUsersByPan }))
vi.mock('@/shell/public/login/login', async (load) => ({
  ...(await load<object>()),
  readyToLogIn: async () => {},
}))

test.each([
  ['01/01/1990', false],
  ['02/01/1990', true],
])('for who was born on 01/01/1990, %s is "incorrect": %s', async (selecteddate, isIncorrect) => {
  getUsersByPan.mockResolvedValue({ status: true, data: [{ user_id: 'A1', dob: '01-01-1990' }] })
  const page = Object.assign(make(ForgotUserid), { pan: 'PQRST1234K', selecteddate })
  await page.retreiveID()
  expect([page.incorrectDetails, page.verifyingDone]).toEqual([isIncorrect, !isIncorrect])
})

test.each([
  [404, true, 0],
  [503, false, 1],
  [0, false, 1],
])('after a failure with status %i "incorrect" is %s', async (status, isIncorrect, toasts) => {
  const showAtBottom = vi.spyOn(toastservice, 'showAtBottom').mockReturnValue(undefined as never)
  showAtBottom.mockClear()
  getUsersByPan.mockRejectedValue({ error: undefined, msg: '', status })
  const page = Object.assign(make(ForgotUserid), { pan: 'PQRST1234K', selecteddate: '01/01/1990' })
  await page.retreiveID()
  expect([page.incorrectDetails, page.verifying]).toEqual([isIncorrect, false])
  expect(showAtBottom).toHaveBeenCalledTimes(toasts)
})
