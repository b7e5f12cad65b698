/*
 * Shows a payment and lets the visitor pay it or let it fail. The GET finds the payment by its ref
 * and offers a form that carries the ref along; the POST finds it again, settles it and writes the
 * outcome for the app.
 */
import { findPayment, settlePayment, type Payment } from '../exchange/payments'
import { escaped, formOf, page, pageAt } from './page'

const form = ({ ref, payer, amount, purpose }: Payment) =>
  page(
    'Practice Pay',
    `<p>${escaped(payer)} pays <b>Rs. ${amount.toFixed(2)}</b> for ${escaped(purpose)}.</p>
<form method="post">
<input type="hidden" name="ref" value="${escaped(ref)}">
<button name="outcome" value="paid">Pay</button>
<button name="outcome" value="failed">Let it fail</button>
</form>`,
  )

/** The app reads the outcome from this element, and closes the page. */
const outcome = (text: string) => page('Practice Pay', `<div id="divTransactionStatus">${text}</div>`)

export const routes = [
  pageAt('pay', ({ query }) => {
    const payment = findPayment(query.ref ?? '')
    return payment ? form(payment) : page('Practice Pay', '<p>There is nothing to pay here.</p>')
  }),
  pageAt(
    'pay',
    (call) => {
      const fields = formOf(call)
      const payment = findPayment(fields.get('ref') ?? '')
      // The lookup is repeated because the payment may be gone by the time the form arrives.
      if (!payment) return outcome('FAILED: this payment is over')
      // Anything but "paid", even a missing field, settles the payment as failed.
      const paid = fields.get('outcome') === 'paid'
      settlePayment(payment, paid)
      const { amount, ref } = payment
      return outcome(`${paid ? 'SUCCESS' : 'FAILED'}: Rs. ${amount.toFixed(2)}, reference ${escaped(ref)}`)
    },
    'POST',
  ),
]
