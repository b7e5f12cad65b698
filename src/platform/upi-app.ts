import { PlatformError } from './error'
import { guarded, nativePart, plugin } from './plugin'
import { onPhone } from './runtime'
import { phone, simulated } from './simulated-device'
import { simulatePayment } from './simulated-payment'

interface LauncherPlugin {
  canOpenUrl(options: { url: string }): Promise<{ value: boolean }>
  openUrl(options: { url: string }): Promise<{ completed: boolean }>
}

const launch = onPhone ? phoneLaunch : simulatedLaunch

/**
 * Hands a "upi://pay" link to the user's UPI app. Resolves with false when no app has taken it. The payment's outcome
 * is not reported; `lifecycle.onResume` says when the user is back.
 */
export const openUpiApp = (url: string) =>
  guarded(() => {
    if (!url.startsWith('upi://pay?')) throw new PlatformError('refused', 'Not a UPI payment link')
    return launch(url)
  })

function phoneLaunch(url: string) {
  return plugin(
    nativePart<'AppLauncher', LauncherPlugin>('AppLauncher'),
    async ({ AppLauncher }) =>
      (await AppLauncher.canOpenUrl({ url })).value && (await AppLauncher.openUrl({ url })).completed,
  )
}

async function simulatedLaunch(url: string) {
  if (!simulated.hasUpiApp) return false
  const fields = new URLSearchParams(url.split('?')[1])
  phone.pause()
  const text = `Pay Rs. ${fields.get('am')} to ${fields.get('pa')}`
  void simulatePayment('UPI app', text, fields.get('tr') ?? '').then(phone.resume, phone.resume)
  return true
}
