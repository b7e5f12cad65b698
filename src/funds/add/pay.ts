import { reportSent } from '@/account/changes'
import { BrowserService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { openAndPoll } from '@/depository/public/outside-page'
import { fromPaise } from '@/market/figures/money'
import { PlatformError } from '@/platform/error'
import { hasPayments, openCheckout, openUpiApp, type CheckoutResponse } from '@/platform/payments'
import type { StartedPayment } from '@/services'
import { forget, recall, remember } from '../form/remembered'

// The four places outside the app where the user pays.

export type PaymentEnd =
  /** The provider has said how it went. `text` may hold markup. */
  | { kind: 'reported'; text: string }
  /** The page was closed first; the user may have paid. */
  | { kind: 'closed' }
  /** The checkout was cancelled or has failed, and has told the user itself. */
  | { kind: 'cancelled' }
  /** A UPI app has taken over, and reports nothing back. */
  | { kind: 'handed over' }
  | { kind: 'unopened'; reason: string }

const unnamed = 'The payment could not be started. Nothing was paid. Please try again.'
const unsupported = 'This payment gateway is not available in this version of the app. Nothing was paid.'

/** Sends the user to where the started payment is made. `signal` closes a payment page. */
export async function pay(payment: StartedPayment, paise: number, signal: AbortSignal): Promise<PaymentEnd> {
  if (!payment.orderId && !payment.payeeUpiId) return untilEnded(() => payOnPage(payment.url, signal))
  if (payment.orderId) return payInCheckout(payment, paise)
  // The broker could not tell whose payment it is.
  if (!payment.TxnRefNo) return { kind: 'unopened', reason: unnamed }
  return payViaHDFC(payment, paise)
}

async function payInCheckout(payment: StartedPayment, paise: number): Promise<PaymentEnd> {
  if (!hasPayments()) return { kind: 'unopened', reason: unsupported }
  return untilEnded(() => payWithRazorpay(payment, paise))
}

/** The system may end the app while the user is paying elsewhere, and the outcome is lost then. */
const rememberPayment = () => remember('OPEN_CHECKOUT', 'open')
export const forgetPayment = () => forget('OPEN_CHECKOUT')

async function untilEnded(paying: () => Promise<PaymentEnd>) {
  await rememberPayment()
  return paying().finally(forgetPayment)
}

/** True once, when the app has ended during a payment: the user may have paid. */
export async function hasLostCheckout() {
  const isLost = (await recall('OPEN_CHECKOUT')) !== ''
  if (isLost) await forgetPayment()
  return isLost
}

const outcomeScript = "(document.getElementById('divTransactionStatus') || {}).innerHTML || ''"

async function payOnPage(url: string, signal: AbortSignal): Promise<PaymentEnd> {
  const page = await openAndPoll(url, outcomeScript, { signal })
  if (page.state === 'value') return { kind: 'reported', text: page.value }
  if (page.state === 'closed') return { kind: 'closed' }
  return { kind: 'unopened', reason: 'The payment page could not be opened.' }
}

function fieldsOf({ clientRecord }: StartedPayment) {
  const fields = clientRecord.split('|')
  return (position: number) => fields[position] ?? ''
}

async function payWithRazorpay(payment: StartedPayment, paise: number): Promise<PaymentEnd> {
  const field = fieldsOf(payment)
  let response: CheckoutResponse
  try {
    response = await openCheckout({
      order_id: payment.orderId,
      currency: 'INR',
      key: payment.checkoutKey,
      amount: paise,
      name: d.AppName,
      prefill: { email: field(13) || g.User.email, contact: field(14) || g.User.mobile },
      notes: {
        'IFSC Code': field(19),
        'Client Id': field(11),
        Product: field(21),
        'Bank Name': field(20),
        'Bank Account Number': field(4),
      },
      theme: { color: g.defaultTheme === 'light' ? '#FFFFFF' : '#000000' },
    })
  } catch (error) {
    // Without the provider's answer the user may have paid.
    return { kind: error instanceof PlatformError && error.kind === 'timeout' ? 'closed' : 'cancelled' }
  }
  toastservice.showAtBottom('Funds added successfully !')
  const log = g.logManager.createLogPayload('FundsaddPage', 'payWithRazorpay', JSON.stringify(response))
  g.logManager.writeLog(g.ComId, clsConstants.C_S_LOGTYPE_INFO, null, log)
  const [first = '', second = ''] = Object.entries(response ?? {})
    .filter(([name]) => name.includes('id'))
    .map(([name, value]) => `${name}:${value}`)
  return { kind: 'reported', text: `<strong>Transaction Success</strong>  ${first}  ${second}` }
}

function upiLink(payment: StartedPayment, paise: number) {
  const field = fieldsOf(payment)
  const query = {
    pa: payment.payeeUpiId,
    pn: g.User.userId || field(11),
    mc: field(13),
    tr: String(payment.TxnRefNo),
    mode: '04',
    am: fromPaise(paise),
    cu: 'INR',
  }
  // Not every UPI app decodes "%40" in an address.
  const encode = (value: string) => encodeURIComponent(value).replaceAll('%40', '@')
  const pairs = Object.entries(query).map(([name, value]) => `${name}=${encode(value)}`)
  return `upi://pay?${pairs.join('&')}`
}

/** The screen forgets the payment when the user is back and has read the notice. */
async function payViaHDFC(payment: StartedPayment, paise: number): Promise<PaymentEnd> {
  await rememberPayment()
  try {
    if (await openUpiApp(upiLink(payment, paise))) return { kind: 'handed over' }
  } catch (error) {
    logError('FundsaddPage', 'payViaHDFC', error)
  }
  await forgetPayment()
  return { kind: 'unopened', reason: 'No UPI app could be opened on your phone.' }
}

/** Opens the broker's form on which the user reports a bank transfer. */
export function navigateToNEFTUrl() {
  const { url, title = '', ...modes } = settings.neft ?? {}
  if (!url) return toastservice.showAtBottom('Something went wrong, Kindly contact administrator.')
  const [address = '', query = ''] = url.split('?')
  const link = `${address}?type=1&enct=${CommonMethods.EncodeToBase64(CommonMethods.createDynamicUrl(query))}`
  reportSent()
  BrowserService.openLink(title, link, modes, { isFresh: true })
}
