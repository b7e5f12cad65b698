import { nextNumber } from './numbers'

/** Money that somebody is to send through a payment gateway; what it is for hears how it went. */
export interface Payment {
  ref: string
  /** What has one is paid for only once, however often its page is asked for. */
  key?: string
  payer: string
  amount: number
  purpose: string
  settle: (paid: boolean) => void
}

const expected = new Map<string, Payment>()

export function expectPayment(asked: Omit<Payment, 'ref'>): Payment {
  const known = asked.key && [...expected.values()].find(({ key }) => key === asked.key)
  const payment = { ...asked, ref: known ? known.ref : nextNumber('payment') }
  expected.set(payment.ref, payment)
  return payment
}

export const findPayment = (ref: string): Payment | undefined => expected.get(ref)

export function settlePayment({ ref, settle }: Payment, paid: boolean): void {
  if (expected.delete(ref)) settle(paid)
}

export const forgetPayments = (): void => expected.clear()

/** Where the payer confirms it. */
export const paymentPage = ({ ref }: Payment): string => `{http}/pages/pay?ref=${ref}`
