import { PlatformError } from '../error'
import { plugin } from '../plugin'
import { onPhone } from '../runtime'
import { simulated } from '../simulated/simulated-device'
import { askInPanel } from '../simulated/simulated-panel'

export interface Biometrics {
  /** The phone has a sensor for finger or face, and its owner has set it up. */
  available(): Promise<boolean>
  /**
   * Lets the system ask for finger or face. It settles when the owner was recognised; else the error is `aborted`
   * (the user left the dialog), `refused` (not recognised) or `missing`.
   */
  verify(prompt: { title: string; description: string; cancel: string }): Promise<void>
}

const load = () => import('@aparajita/capacitor-biometric-auth')

const phoneBiometrics: Biometrics = {
  available: () =>
    plugin(load, async ({ BiometricAuth }) => (await BiometricAuth.checkBiometry()).isAvailable),
  verify: ({ title, description, cancel }) =>
    plugin(load, async ({ BiometricAuth, BiometryError, BiometryErrorType: reasons }) => {
      try {
        await BiometricAuth.authenticate({ reason: description, androidTitle: title, cancelTitle: cancel })
      } catch (cause) {
        if (!(cause instanceof BiometryError)) throw cause
        const { code, message } = cause
        const left = [reasons.userCancel, reasons.appCancel, reasons.systemCancel, reasons.userFallback]
        const missing = [reasons.biometryNotAvailable, reasons.biometryNotEnrolled, reasons.passcodeNotSet]
        const kind = left.includes(code) ? 'aborted' : missing.includes(code) ? 'missing' : 'refused'
        throw new PlatformError(kind, message, { cause })
      }
    }),
}

const simulatedBiometrics: Biometrics = {
  available: async () => simulated.finger !== 'missing',
  async verify({ title, description, cancel }) {
    const answer =
      simulated.finger === 'ask'
        ? await askInPanel(title, description, { accept: 'Right finger', refuse: 'Wrong finger', cancel })
            .answer
        : simulated.finger
    if (answer === 'accept') return
    if (answer === 'refuse') throw new PlatformError('refused', 'The finger was not recognised')
    if (answer === 'missing') throw new PlatformError('missing', 'This phone has no fingerprint sensor')
    throw new PlatformError('aborted', 'The fingerprint dialog was closed')
  },
}

export const biometrics: Biometrics = onPhone ? phoneBiometrics : simulatedBiometrics
