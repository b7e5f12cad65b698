/*
 * Keeps orders for fund units and carries them out later in one morning run. Placing an order only
 * appends it to the ledger; settleFunds then prices each waiting order with navOf, adds or takes
 * units and sets its final state. The plans' instalments follow, so they meet the holdings those
 * orders left.
 */
import { clock, dayText } from '../clock'
import { navOf } from '../corporate/schemes'
import { paise } from './contract-value'
import {
  addUnits,
  change,
  fundStates,
  holdingOf,
  isWaiting,
  newCommon,
  takeUnits,
  type Asked,
  type FundOrder,
} from './fund-account'
import { payInstalments } from './fund-plans'
import type { Ledger } from './ledger'

export function placeFundOrder({ funds }: Ledger, asked: Asked<FundOrder>): FundOrder {
  const state = asked.kind === 'P' ? fundStates.unpaid : fundStates.open
  const order: FundOrder = { ...asked, ...newCommon(state), nav: 0 }
  funds.orders.push(order)
  return order
}

export function carryOut(ledger: Ledger, order: FundOrder): void {
  const { scheme, kind, folio, mode } = order
  // An order that still counts as unpaid on its morning ends here, before units or money are
  // touched.
  if (order.state === fundStates.unpaid) return change(order, fundStates.rejected, 'Payment not received')
  const nav = navOf(scheme)
  if (kind === 'P' || kind === 'Switch-In')
    order.units = addUnits(ledger, scheme, order.amount, nav, folio, mode)
  else {
    // With allUnits the holding is counted now, not when the order was placed; no holding counts
    // as 0.
    const units = order.allUnits ? (holdingOf(ledger, scheme, folio)?.units ?? 0) : order.units
    const worth = takeUnits(ledger, scheme, units, nav, folio)
    if (worth === undefined) {
      for (const one of [order, order.into]) if (one) change(one, fundStates.rejected, 'Not enough units')
      return
    }
    Object.assign(order, { units, amount: worth })
    // The linked order buys for exactly what this one fetched, so it must stand later in the list.
    if (order.into) order.into.amount = worth
    if (kind === 'R') ledger.aside = paise(ledger.aside + worth)
  }
  order.nav = nav
  change(order, fundStates.executed)
}

/** Every morning: yesterday's orders get yesterday's value, and plans their instalment. */
export function settleFunds(ledger: Ledger): void {
  for (const order of ledger.funds.orders) if (isWaiting(order)) carryOut(ledger, order)
  for (const plan of ledger.funds.plans) payInstalments(ledger, plan, dayText(clock.now()))
}
