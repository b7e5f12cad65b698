import { PlatformError } from './error'
import { guarded, nativePart, plugin } from './plugin'
import { onPhone } from './runtime'
import { simulatePayment } from './simulated-payment'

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

interface CheckoutPlugin {
  open(options: CheckoutOptions): Promise<{ response: CheckoutResponse }>
}

/** Opens the payment provider's checkout over the app. Rejects when the payment fails or the user cancels it. */
export const openCheckout = onPhone ? phoneCheckout : simulatedCheckout

function phoneCheckout(options: CheckoutOptions) {
  const load = nativePart<'Checkout', CheckoutPlugin>('Checkout')
  return plugin(load, async ({ Checkout }) => (await Checkout.open(options)).response)
}

function simulatedCheckout({ order_id, amount, name }: CheckoutOptions) {
  return guarded<CheckoutResponse>(async () => {
    const text = `Pay Rs. ${(amount / 100).toFixed(2)} to ${name || 'the broker'}`
    if (!(await simulatePayment('Checkout', text, order_id))) throw new PlatformError('aborted', 'Not paid')
    return { payment_id: `pay_${order_id}`, order_id }
  })
}
