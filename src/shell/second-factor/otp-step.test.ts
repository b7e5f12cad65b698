/*
 * Checks the countdown of OtpStep on a faked clock with a mocked send: when a resend is offered,
 * that leaving the step stops the old count, and that a failed send still waits the full time.
 * Settings and the mock are reset before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { OtpStep } from './otp-step'

const OtpGenerate = vi.hoisted(() => vi.fn())
vi.mock('../session', () => ({ AuthenticationService: { OtpGenerate } }))
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom: vi.fn() } }))

beforeEach(() => {
  vi.useFakeTimers()
  OtpGenerate.mockReset().mockResolvedValue({ status: 'success' })
  g.dConfigMaster.Clear()
})
afterEach(() => vi.useRealTimers())

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

test.each([
  ['45', 45],
  ['0', 60],
  ['soon', 60],
])(
  'with the setting "%s" a new password may be asked for one second after %i have passed',
  async (text, seconds) => {
    g.dConfigMaster.Add('APP_OTPTIMER', text)
    const step = new OtpStep()
    await step.sendOTP()
    step.otp = '123456'
    await pass(seconds)
    expect([step.timerValue, step.enableGenerate, step.otp]).toEqual([0, false, '123456'])
    // When the count gets to 0, startTimer sets one more timeout, and only that one opens the
    // offer and empties the code.
    await pass(1)
    expect([step.enableGenerate, step.otp]).toEqual([true, ''])
    await step.RegenerateOTP()
    expect([step.timerValue, step.enableGenerate]).toEqual([seconds, false])
    expect(OtpGenerate).toHaveBeenCalledTimes(2)
  },
)

test('a step that is left and opened again counts one a second', async () => {
  const step = new OtpStep()
  await step.sendOTP()
  await pass(10.5)
  step.close()
  await step.sendOTP()
  await pass(10)
  expect(step.timerValue).toBe(50)
})

test('a password that could not be sent can be asked for again once the time is over', async () => {
  // sendOTP turns the rejection into the text of a toast, so its own promise still resolves.
  OtpGenerate.mockRejectedValue('Oops.')
  const step = new OtpStep()
  await step.sendOTP()
  expect(step.ShowOTPConfirm).toBe(true)
  await pass(61)
  expect(step.enableGenerate).toBe(true)
  await step.RegenerateOTP()
  // Ignored, because the resend just before has set enableGenerate back to false; one count runs,
  // and 60 - 10 = 50.
  await step.RegenerateOTP()
  await pass(10)
  expect(step.timerValue).toBe(50)
})
