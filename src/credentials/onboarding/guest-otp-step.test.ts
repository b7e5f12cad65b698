/*
 * Tests the limits that GuestOtpStep puts on wrong codes and resends. Sending succeeds and
 * checking is refused throughout, while fake timers drive the countdown and the mocked toasts show
 * which text was chosen.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { GuestOtpStep } from './guest-otp-step'

vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom: vi.fn(), showWithButton: vi.fn() } }))
vi.mock('@/core/log', async (load) => ({ ...(await load<object>()), logError: vi.fn() }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const send = vi.fn(async () => ({ status: 'success' }))
const verify = vi.fn().mockRejectedValue({ status: 401, msg: '', error: { status: 'error', message: 'No.' } })

test('the fourth wrong code ends the countdown, and the count starts anew', async () => {
  const step = new GuestOtpStep({ send, verify })
  await step.sendOTP()
  const shown = vi.mocked(toastservice.showAtBottom)
  for (let code = 0; code < 4; code++) await step.verifyOTP()
  expect(shown.mock.calls.map(([text]) => text.slice(0, 11))).toEqual([
    ...Array<string>(3).fill('Invalid OTP'),
    'All attempt',
  ])
  // The fourth refusal only sets the timer to zero; one more tick has to pass before a resend is
  // enabled.
  await vi.advanceTimersByTimeAsync(1000)
  expect(step.enableGenerate).toBe(true)
  await step.verifyOTP()
  expect(shown).toHaveBeenLastCalledWith('Invalid OTP entered. Please enter valid OTP')
})

test('after the fourth resend the guest starts again with the number', async () => {
  const step = new GuestOtpStep({ send, verify })
  await step.sendOTP()
  for (let resend = 0; resend < 4; resend++) {
    // 61 seconds outlast a countdown. The resend must be enabled first, or RegenerateOTP would not
    // count it.
    await vi.advanceTimersByTimeAsync(61_000)
    expect(step.enableGenerate).toBe(true)
    await step.RegenerateOTP()
  }
  // Four resends are now counted, so the end of this countdown closes the step instead of offering
  // a fifth.
  await vi.advanceTimersByTimeAsync(61_000)
  expect(step.ShowOTPConfirm).toBe(false)
})
