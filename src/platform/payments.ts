import { Capacitor } from '@capacitor/core'
import { PlatformError } from './error'
import { guarded, nativePart, plugin } from './plugin'
import { onPhone } from './runtime'
import { phone, simulated } from './simulated/simulated-device'
import { askInPanel } from './simulated/simulated-panel'

export interface CheckoutOptions {
  order_id: string
  currency: 'INR'
  key: string
  /** In paise. */
  amount: number
  name: string
  prefill: { email: string; contact: string }
  notes: Record<string, string>
  theme: { color: string }
}

/** The provider's named values, such as the ids of the payment and the order. */
export type CheckoutResponse = Record<string, string>

/** What the app needs of a phone for payments. */
interface Payments {
  /** Rejects when the payment fails or the user cancels it. */
  checkout(options: CheckoutOptions): Promise<CheckoutResponse>
  /** `opened` is false when no installed app has taken the link. */
  openUpiLink(options: { link: string }): Promise<{ opened: boolean }>
}

const pluginName = 'ZoltPayments'
const payments = onPhone ? phonePayments() : simulatedPayments()

/** The checkout is a plugin of our own, in `plugins/payments`. */
function phonePayments(): Payments {
  const load = nativePart<typeof pluginName, Pick<Payments, 'checkout'>>(pluginName)
  return {
    checkout: (options) => plugin(load, ({ ZoltPayments }) => ZoltPayments.checkout(options)),
    openUpiLink: ({ link }) =>
      plugin(
        () => import('@capacitor/app-launcher'),
        async ({ AppLauncher }) => ({ opened: (await AppLauncher.openUrl({ url: link })).completed }),
      ),
  }
}

function simulatedPayments(): Payments {
  /** Plays the provider: asks in a dialog, then tells the practice broker. True when that has booked the payment. */
  async function ask(title: string, text: string, ref: string) {
    const buttons = { paid: 'Pay', failed: 'Let it fail', cancel: 'Cancel' }
    const outcome = await askInPanel(title, text, buttons).answer
    if (!outcome || outcome === 'cancel') return false
    const response = await fetch('/pages/pay', {
      method: 'POST',
      body: new URLSearchParams({ ref, outcome }),
    })
    return (await response.text()).includes('SUCCESS')
  }
  return {
    async checkout({ order_id, amount, name }) {
      const text = `Pay Rs. ${(amount / 100).toFixed(2)} to ${name || 'the broker'}`
      if (!(await ask('Checkout', text, order_id))) throw new PlatformError('aborted', 'Not paid')
      return { payment_id: `pay_${order_id}`, order_id }
    },
    async openUpiLink({ link }) {
      if (!simulated.hasUpiApp) return { opened: false }
      const fields = new URLSearchParams(link.split('?')[1])
      phone.pause()
      const text = `Pay Rs. ${fields.get('am') ?? '–'} to ${fields.get('pa') ?? '–'}`
      void ask('UPI app', text, fields.get('tr') ?? '').then(phone.resume, phone.resume)
      return { opened: true }
    },
  }
}

/** False on a phone whose build lacks the checkout, which then rejects. */
export const hasPayments = () => !onPhone || Capacitor.isPluginAvailable(pluginName)

/**
 * Opens the payment provider's checkout over the app. Rejects when the payment fails or the user cancels it, and with
 * the kind `timeout` when the checkout has closed without an answer: the user may have paid.
 */
export const openCheckout = (options: CheckoutOptions) => guarded(() => payments.checkout(options))

/**
 * Hands a "upi://pay" link to the user's UPI app. Resolves with false when no app has taken it. The payment's outcome
 * is not reported; `lifecycle.onResume` says when the user is back.
 */
export const openUpiApp = (link: string) =>
  guarded(async () => {
    if (!link.startsWith('upi://pay?')) throw new PlatformError('refused', 'Not a UPI payment link')
    return (await payments.openUpiLink({ link })).opened
  })
