/*
 * Turns the outcome of the biometric prompt into one of four answers, so that callers can branch
 * on a value instead of catching errors.
 */
import { settings } from '@/core/settings'
import { d } from '@/core/state'
import { PlatformError } from '@/platform/error'
import { biometrics } from '@/platform/senses/biometrics'

/** "left": the user cancelled. "missing": the phone has no usable sensor. */
type Answer = 'recognised' | 'left' | 'refused' | 'missing'

/** Shows the system's fingerprint or face prompt. */
export async function askForFinger(title = `Login to ${settings.alertTitle || d.AppName}`): Promise<Answer> {
  try {
    await biometrics.verify({
      title,
      description: 'Use Fingerprint/Face ID to continue.',
      cancel: 'Cancel',
    })
    return 'recognised'
  } catch (error) {
    const { kind, message } = PlatformError.from(error)
    // Tested before the kind, so a failure with this text in its message counts as left even if
    // its kind is 'refused'.
    if (kind === 'aborted' || message.includes('Verification erro')) return 'left'
    return kind === 'refused' ? 'refused' : 'missing'
  }
}

/**
 * A failed check counts as no sensor.
 */
export const hasSensor = () => biometrics.available().catch(() => false)

export const unrecognised = 'Unable to verify Fingerprint authentication'
