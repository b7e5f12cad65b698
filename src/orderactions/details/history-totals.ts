import type { SipOrder } from '@/account/order-rows'
import { knows } from '@/core/kinds'
import { noFigure } from '@/market/figures/figure-texts'
import { toNumber, type Numeric } from '@/market/figures/numbers'
import type { GTDOrderDay, SipInstalment } from '@/services'
import { profitOf } from '../public/order-profit'

const number = (value: Numeric | undefined) => toNumber(value) || 0
const sum = <T>(rows: readonly T[], valueOf: (row: T) => Numeric | undefined) =>
  rows.reduce((total, row) => total + number(valueOf(row)), 0)

/**
 * Both are "–" when a day lacks its quantity or price. `factor` is what a quantity of 1 is worth at a price of 1; without
 * it the amount is unknown.
 */
export function gtdTotalsOf(days: readonly GTDOrderDay[], factor: number | undefined) {
  const known = days.filter((day) => knows(day, 'traded_quantity', 'order_price'))
  if (known.length < days.length) return { child_orders_qty: noFigure, total_invested_value: noFigure }
  const value = sum(known, (day) => day.traded_quantity * number(day.order_price))
  return {
    child_orders_qty: sum(known, (day) => day.traded_quantity),
    total_invested_value: factor ? (value * factor).toFixed(2) : noFigure,
  }
}

export type SipTotals = ReturnType<typeof sipTotalsOf>

/** What rests on something that the gateway has left out is undefined. */
export function sipTotalsOf({ status, no_of_installments }: SipOrder, instalments: readonly SipInstalment[]) {
  const areStatesKnown = instalments.every(({ trade_status }) => trade_status)
  const count = (wanted: string) =>
    areStatesKnown ? instalments.filter(({ trade_status }) => trade_status === wanted).length : undefined
  const [completed, rejected] = [count('COMPLETED'), count('REJECTED')]
  const hasEnded = status === 'DEACTIVATED' || status === 'COMPLETED'
  const areCounted = no_of_installments !== undefined && completed !== undefined && rejected !== undefined
  const left = areCounted ? Math.max(0, no_of_installments - completed - rejected) : undefined
  // A failed instalment may name the amount that it would have cost.
  const traded = instalments.filter(({ traded_quantity }) => traded_quantity !== 0)
  const isKnown = traded.every((one) => knows(one, 'traded_quantity', 'amount'))
  const [first] = instalments
  return {
    traded_quantity: isKnown ? sum(traded, (one) => one.traded_quantity) : undefined,
    total_transaction_amount: isKnown ? sum(traded, (one) => one.amount) : undefined,
    completed_installments: completed,
    rejected_installments: rejected,
    pending_installments: hasEnded ? 0 : left,
    rejectionReason: first?.trade_status === 'REJECTED' ? first.remarks : '',
  }
}

/** What a SIP's shares are worth and have gained. Returns nothing while its instalments or its price are unknown. */
export function valueOfSip({ transaction_type }: SipOrder, totals?: SipTotals, lastPrice?: Numeric) {
  const { traded_quantity: quantity, total_transaction_amount: amount } = totals ?? {}
  if (quantity === undefined || amount === undefined || !number(lastPrice) || !transaction_type)
    return undefined
  const CMV = quantity * number(lastPrice)
  return { CMV, profit: profitOf(transaction_type === 'BUY' ? CMV - amount : amount - CMV, amount) }
}
