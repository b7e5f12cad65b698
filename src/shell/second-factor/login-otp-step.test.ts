/*
 * Checks the OTP step of a login with its send call mocked and the clock faked, so that a minute
 * of countdown passes at once. The tests share one mocked OtpGenerate and the settings in
 * g.dConfigMaster. Both are reset before each test, and a test that needs other replies or
 * settings puts them in place before it sends.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { registered } from '../testing/fake-login'
import { LoginOtpStep } from './login-otp-step'

/**
 * vi.mock is moved above the imports, so a mock that its factory uses must be created in
 * vi.hoisted.
 */
const OtpGenerate = vi.hoisted(() => vi.fn())
vi.mock('../session', () => ({ AuthenticationService: { OtpGenerate } }))
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom: vi.fn() } }))

beforeEach(() => {
  vi.useFakeTimers()
  OtpGenerate.mockReset().mockResolvedValue({ status: 'success' })
  g.dConfigMaster.Clear()
})
afterEach(() => vi.useRealTimers())

/**
 * The async variant also lets promise callbacks run between timers, so that mocked replies are
 * handled as time passes.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

test.each([
  ['45', 45],
  ['0', 60],
  ['soon', 60],
])(
  'with the setting "%s" a new OTP may be asked for one second after %i have passed',
  async (text, seconds) => {
    g.dConfigMaster.Add('APP_OTPTIMER', text)
    const step = new LoginOtpStep()
    await step.sendOTP()
    step.otp = '123456'
    await pass(seconds)
    // With 45, the count reaches 0 after 45 seconds, but the offer opens and the typed code goes
    // only at second 46.
    expect([step.timerValue, step.enableGenerate, step.otp]).toEqual([0, false, '123456'])
    await pass(1)
    expect([step.enableGenerate, step.otp]).toEqual([true, ''])
    await step.RegenerateOTP()
    expect([step.timerValue, step.enableGenerate]).toEqual([seconds, false])
    expect(OtpGenerate).toHaveBeenCalledTimes(2)
  },
)

test('a step that is left and opened again counts one a second', async () => {
  const step = new LoginOtpStep()
  await step.sendOTP()
  // Stops halfway between two ticks: a tick that outlived close() could run beside the new count
  // and take it below 60 - 10 = 50.
  await pass(10.5)
  step.close()
  await step.sendOTP()
  await pass(10)
  expect(step.timerValue).toBe(50)
})

test('an OTP that could not be sent can be asked for again at once', async () => {
  OtpGenerate.mockRejectedValue('Oops.')
  const step = new LoginOtpStep()
  await step.sendOTP()
  expect(step).toMatchObject({ ShowOTPConfirm: true, enableGenerate: true, hasFailed: true })
  await step.RegenerateOTP()
  await pass(5)
  // Asked again after 5 seconds, the resend starts over at 60, so 10 seconds later 50 are left;
  // had it been ignored, 45 would be.
  await step.RegenerateOTP()
  await pass(10)
  expect(step.timerValue).toBe(50)
})

test('a hanging request does not block a resend, and its late reply does not hide the offer', async () => {
  let answer = (_: unknown) => {}
  OtpGenerate.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const step = new LoginOtpStep()
  void step.sendOTP()
  await pass(61)
  void step.RegenerateOTP()
  expect(OtpGenerate).toHaveBeenCalledTimes(2)
  await pass(61)
  // Both sends were given this same promise, so one answer settles the two of them.
  answer({ status: 'success' })
  await pass(0)
  expect(step.enableGenerate).toBe(true)
})

test('an unsuccessful reply to the send is shown', async () => {
  OtpGenerate.mockResolvedValue({ status: 'error', errorString: 'No mobile number is registered.' })
  await new LoginOtpStep().sendOTP()
  expect(toastservice.showAtBottom).toHaveBeenLastCalledWith('No mobile number is registered.')
})

test('of a pasted text the digits are taken, and the next login finds none of them', async () => {
  g.dConfigMaster.Add('APP_SMS_AUTO_READ', 'ON')
  const step = new LoginOtpStep()
  await step.sendOTP()
  step.EnterManualOTP()
  step.checkOTPEnter(' 123 456 ')
  expect([step.otp, step.enableVerifyOtp]).toEqual(['123456', true])
  step.close()
  await step.sendOTP()
  expect(step.otp).toBe('')
})

test.each([
  ['0', 'OTP sent to 98XXXXXX10 and as*****ao@mail.example'],
  ['2', 'OTP sent to as*****ao@mail.example'],
  ['sms', 'OTP sent to 98XXXXXX10'],
  ['7', ''],
])('with the destination "%s" the step says: %s', async (mode, line) => {
  g.dConfigMaster.Add('APP_TARNIX_MODE', mode)
  registered({ mobile_no: '9876543210', email: 'asharao@mail.example' })
  const step = new LoginOtpStep()
  await step.sendOTP()
  expect(step.sentTo).toBe(line)
})
