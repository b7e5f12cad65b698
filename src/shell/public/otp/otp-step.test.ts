// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { g } from '@/core/state'
import { expired, incorrect, type OtpReply } from './otp-check'
import { OtpStep, type OtpStepOptions } from './otp-step'

/**
 * `vi.mock` is moved above the imports, so its factory may only use what `vi.hoisted` has created
 * before it.
 */
const showWithButton = vi.hoisted(() => vi.fn())
vi.mock('@/core/dialogs', () => ({ toastservice: { showWithButton, showAtBottom: vi.fn() } }))

/**
 * Both fields count: `verdictOf` accepts a success only with the code s-101 and answers any other
 * success with the `tryAgain` text.
 */
const accepted = { status: 'success', code: 's-101', data: 'token' }
/**
 * `beforeEach` does not clear this mock, so the test that expects no call to it has to stand
 * before those that send.
 */
const send = vi.fn(async () => ({ status: 'success' }))
const verify = vi.fn<OtpStepOptions['verify']>()

/**
 * Uses `open`, which starts the countdown without a request. The code is typed afterwards because
 * `open` empties the field.
 */
function typedInto(options: Partial<OtpStepOptions> = {}) {
  const step = new OtpStep({ send, verify, ...options })
  step.open()
  step.checkOTPEnter('123456')
  return step
}

beforeEach(() => {
  vi.useFakeTimers()
  g.dConfigMaster.Clear()
  verify.mockReset()
  showWithButton.mockClear()
})
afterEach(() => vi.useRealTimers())

test('an accepted code is sent once, returns the reply and closes the step', async () => {
  verify.mockResolvedValue(accepted)
  const step = typedInto()
  // The first call sets `isVerifying` before it awaits anything, so the second returns undefined
  // at once.
  expect(await Promise.all([step.verifyOTP(), step.verifyOTP()])).toEqual([accepted, undefined])
  expect([verify.mock.calls, send.mock.calls, step.ShowOTPConfirm]).toEqual([[['123456']], [], false])
})

// Columns: status, server message, text in the toast, code left in the toasting step, and the text
// in the error line where it differs. A 503 says nothing about the code, so even the expired
// message gives the general text and the code stays.
test.each([
  [401, 'No.', incorrect, '123456', 'Incorrect OTP'],
  [401, expired, 'Resend New OTP', ''],
  [503, expired, 'Please try again.', '123456'],
])('a failure with %i "%s" shows "%s" and leaves "%s" in the field', async (...row) => {
  const [status, message, text, otp, line = text] = row
  verify.mockRejectedValue({ status, msg: '', error: { message } })
  const [toasting, inline] = [typedInto(), typedInto({ errorsInLine: true })]
  expect([await toasting.verifyOTP(), await inline.verifyOTP()]).toEqual([undefined, undefined])
  // Exactly once, because the step with `errorsInLine` must not show a toast as well.
  expect(showWithButton).toHaveBeenCalledExactlyOnceWith(expect.stringContaining(text))
  expect(inline.otpErr).toContain(line)
  expect(toasting).toMatchObject({ otp, otpErr: '', isVerifying: false, ShowOTPConfirm: true })
})

test('a late reply is not applied to a step that was closed and opened again', async () => {
  let arrive = (_: OtpReply) => {}
  verify.mockReturnValue(new Promise((resolve) => (arrive = resolve)))
  const step = typedInto()
  const verifying = step.verifyOTP()
  // Reopening makes `ShowOTPConfirm` true again, so only the `closings` count, 0 when the request
  // began and 1 now, tells the late reply apart.
  step.close()
  step.open()
  arrive(accepted)
  expect([await verifying, step.ShowOTPConfirm]).toEqual([undefined, true])
})

test.each([
  ['<#> 482913 is your Zolt code. Valid for 10 minutes.', '482913', true],
  ['Your balance is Rs. 4829137.', '', false],
])('out of the message "%s" the code "%s" is taken', async (text, otp, isRead) => {
  // Has to precede `sendOTP`, since `open` decides there whether to wait for a message.
  g.dConfigMaster.Add('APP_SMS_AUTO_READ', 'ON')
  const step = new OtpStep({ send, verify })
  await step.sendOTP()
  expect(step.enterManualOTP).toBe(false)
  window.phone!.sms(text)
  // Lets the pending promises settle without moving the countdown.
  await vi.advanceTimersByTimeAsync(0)
  expect(step).toMatchObject({ enterManualOTP: true, otp, isRead })
})

test('the countdown includes time during which timers were suspended', () => {
  g.dConfigMaster.Add('APP_SMS_AUTO_READ', 'ON')
  const step = typedInto({ alwaysManual: true, keepsCode: true })
  // Moves the clock but runs no timer, as when the app is suspended.
  vi.setSystemTime(Date.now() + 25_000)
  vi.advanceTimersByTime(1000)
  // One tick alone would give 59, but 26 of the 60 seconds have passed on the clock, and the
  // smaller value, 34, wins.
  expect(step.timerValue).toBe(34)
  // 34 ticks bring the count to 0 and the 35th ends the countdown.
  vi.advanceTimersByTime(35_000)
  expect(step).toMatchObject({ enableGenerate: true, enterManualOTP: true, otp: '123456' })
})

test('after a failed resend the offer is back at once, and goes with a successful one', async () => {
  const step = typedInto()
  vi.advanceTimersByTime(61_000)
  send.mockRejectedValueOnce('No Internet.')
  await step.RegenerateOTP()
  vi.advanceTimersByTime(5000)
  // The failed resend had already restarted the count at 60, and it runs on although the offer is
  // back.
  expect([step.enableGenerate, step.timerValue]).toEqual([true, 55])
  await step.RegenerateOTP()
  vi.advanceTimersByTime(2000)
  expect([step.enableGenerate, step.timerValue]).toEqual([false, 58])
})

test('a step ends with its screen: no countdown, and no late reply', async () => {
  verify.mockResolvedValue(accepted)
  const screen = effectScope()
  const step = screen.run(typedInto)!
  const verifying = step.verifyOTP()
  // Disposing of the scope calls `close`, which clears the timer and makes the accepted reply a
  // late one.
  screen.stop()
  expect([await verifying, vi.getTimerCount()]).toEqual([undefined, 0])
})
