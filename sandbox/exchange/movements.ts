/*
 * Moves a client's money in and out of the two products and keeps a record of it. Mutual fund
 * money is the single figure ledger.aside, while trading money is worked out by fundsOf from the
 * day's added and withdrawn totals. Withdrawals and transfers check balanceOf first, since change
 * itself checks nothing, and then leave a movement in the ledger.
 */
import { clock } from '../clock'
import { paise } from './contract-value'
import { fundsOf } from './funds'
import type { Ledger } from './ledger'
import { nextNumber } from './numbers'

/** Money that came, went, or moved between the products of one client. */
export interface Movement {
  no: string
  kind: 'added' | 'withdrawn' | 'moved'
  status: 'SUCCESS' | 'FAILED' | 'PENDING' | 'ACCEPTED' | 'CANCELLED'
  amount: number
  productId: string
  fromProductId: string
  bank: string
  bankRef: string
  at: number
}

/** The product that trading uses, and the one in which money waits for mutual funds. */
export const TRADING = '1'
export const FUNDS = '2'
export const productNames: Record<string, string> = {
  [TRADING]: 'Equity & Derivatives',
  [FUNDS]: 'Mutual Funds',
}

export const balanceOf = (ledger: Ledger, productId: string): number =>
  productId === FUNDS ? ledger.aside : fundsOf(ledger).withdrawable

/**
 * The sign of the amount picks the trading total, and both totals grow: -500 lifts withdrawnToday
 * from 200 to 700.
 */
function change(ledger: Ledger, productId: string, amount: number): void {
  if (productId === FUNDS) ledger.aside = paise(ledger.aside + amount)
  else if (amount > 0) ledger.addedToday = paise(ledger.addedToday + amount)
  else ledger.withdrawnToday = paise(ledger.withdrawnToday - amount)
}

function record(
  ledger: Ledger,
  movement: Partial<Movement> & Pick<Movement, 'kind' | 'status' | 'amount'>,
): Movement {
  const full = {
    no: nextNumber('movement'),
    productId: TRADING,
    fromProductId: '',
    bank: '',
    bankRef: '',
    at: clock.now(),
    ...movement,
  }
  ledger.movements.push(full)
  return full
}

/** What a payment gateway reports. */
export function addMoney(
  ledger: Ledger,
  amount: number,
  productId: string,
  bank: string,
  succeeded = true,
): Movement {
  // A failed payment is still recorded, but leaves the balance as it was.
  if (succeeded) change(ledger, productId, amount)
  const status = succeeded ? 'SUCCESS' : 'FAILED'
  return record(ledger, { kind: 'added', status, amount, productId, bank, bankRef: nextNumber('trade') })
}

/** Returns nothing when there is not enough. */
export function withdrawMoney(
  ledger: Ledger,
  amount: number,
  productId: string,
  bank: string,
): Movement | undefined {
  if (amount > balanceOf(ledger, productId)) return undefined
  // The money leaves the balance at once, though the payout is still pending, so a second request
  // can't count on it again.
  change(ledger, productId, -amount)
  return record(ledger, { kind: 'withdrawn', status: 'PENDING', amount, productId, bank })
}

/** Only what nobody has paid out yet can be called back. */
export function callBack(ledger: Ledger, no: string): boolean {
  const movement = ledger.movements.find((one) => one.no === no && one.status === 'PENDING')
  if (!movement) return false
  // With the status changed, a second call for the same number finds nothing and can't give the
  // money back twice.
  movement.status = 'CANCELLED'
  // For trading the withdrawal is undone in its own total; change with a positive amount would
  // show it as money added today.
  if (movement.productId === FUNDS) change(ledger, FUNDS, movement.amount)
  else ledger.withdrawnToday = paise(ledger.withdrawnToday - movement.amount)
  return true
}

export function moveMoney(ledger: Ledger, from: string, to: string, amount: number): Movement | undefined {
  if (from === to || amount > balanceOf(ledger, from)) return undefined
  // A transfer out of trading counts as withdrawn today, and one into trading as added today.
  change(ledger, from, -amount)
  change(ledger, to, amount)
  return record(ledger, { kind: 'moved', status: 'SUCCESS', amount, productId: to, fromProductId: from })
}
