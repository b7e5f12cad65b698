// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { SecondLogins } from './second-logins'

/**
 * Vitest moves `vi.mock` calls above the imports, so what their factories use must be hoisted with
 * them.
 */
const mocks = vi.hoisted(() => ({
  fingerprint: vi.fn(),
  totp: vi.fn(),
  toast: vi.fn(),
  go: vi.fn(),
  user: { userId: 'A1', Fingerprint: 'Y', TOTPEnable: 'Y' },
}))
vi.mock('@/credentials/public/fingerprint-login', () => ({ disableFingerprint: mocks.fingerprint }))
vi.mock('@/credentials/public/totp', () => ({ disableTotp: mocks.totp }))
vi.mock('@/shell/public/login/saved-user', () => ({ savedUser: () => Promise.resolve(mocks.user) }))
// Answers every question with yes, so that switching off goes straight on to the gateway.
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: async () => true }))
vi.mock('@/core/dialogs', () => ({
  toastservice: { showAtBottom: mocks.toast },
}))
beforeEach(() => {
  vi.clearAllMocks()
  // Both ways of switching off write analytics before they ask the gateway, and need a log manager
  // for it.
  g.logManager = { writeUserAnalytics: vi.fn() } as unknown as typeof g.logManager
})

test('a switch stays on while the gateway has not switched its login off', async () => {
  const logins = new SecondLogins()
  // Turns both switches on from the saved user's 'Y'. Without it they would still be false, and a
  // change to false would return early as no change.
  await logins.verifyFingerPrintAvalOnDevice()
  // Rejects one call each, so the second attempts below are free to succeed.
  for (const off of [mocks.fingerprint, mocks.totp]) off.mockRejectedValueOnce(new Error('offline'))
  await logins.onFingerPrintChange(false)
  await logins.onTOTPChange(false)
  expect([logins.fingetPrintStatus, logins.totpStatus]).toEqual([true, true])
  expect(mocks.toast.mock.calls.flat()).toEqual([
    'Failed to disable Fingerprint/FaceID. Please try again.',
    'Failed to Disable TOTP Setting',
  ])

  mocks.fingerprint.mockResolvedValueOnce(undefined)
  // The gateway's own text takes the place of the default 'TOTP is disabled.'
  mocks.totp.mockResolvedValueOnce('TOTP is off')
  await logins.onFingerPrintChange(false)
  await logins.onTOTPChange(false)
  expect([logins.fingetPrintStatus, logins.totpStatus]).toEqual([false, false])
  expect(mocks.toast).toHaveBeenLastCalledWith('TOTP is off')
})
