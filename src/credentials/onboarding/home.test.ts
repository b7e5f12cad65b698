// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { HttpService } from '@/core/http'
import { make } from '@/core/screen'
import { refusedText } from '@/shell/public/login/guest'
import { HomePage } from './home.page'

test('a guest who gets no session is told so and can start again', async () => {
  const showAtBottom = vi.spyOn(toastservice, 'showAtBottom').mockReturnValue(undefined as never)
  // The reply reports success but holds no access_token, so entering has to fail.
  vi.spyOn(HttpService, 'postJson').mockResolvedValue({ status: 'success', code: 's-101', data: {} })
  const page = make(HomePage)
  page.guestTelNo = '9876543210'
  page.step.open()
  page.step.checkOTPEnter('123456')
  await page.validateOTP()
  // The done flag, set before entering, must be cleared again, and the OTP entry must be closed so
  // that the number can be sent anew.
  expect([page.showOTPDone, page.step.ShowOTPConfirm]).toEqual([false, false])
  expect(showAtBottom).toHaveBeenCalledExactlyOnceWith(refusedText)
})
