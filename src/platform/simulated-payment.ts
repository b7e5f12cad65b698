import { askInPanel } from './simulated-panel'

/**
 * Stands in for a payment provider: asks in a dialog, then tells the practice broker the outcome, as a provider tells
 * a real one. Resolves with true when the broker has booked the payment.
 */
export async function simulatePayment(title: string, text: string, ref: string) {
  const buttons = { paid: 'Pay', failed: 'Let it fail', cancel: 'Cancel' }
  const outcome = await askInPanel(title, text, buttons).answer
  if (!outcome || outcome === 'cancel') return false
  const response = await fetch('/pages/pay', { method: 'POST', body: new URLSearchParams({ ref, outcome }) })
  return (await response.text()).includes('SUCCESS')
}
