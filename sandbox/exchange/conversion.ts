/*
 * Moves a quantity from a client's position in one product to the same instrument under another.
 * convert looks up the old position, has objection test the wish against holdings, authorisation
 * and funds, and only then lets move shift the figures. Nothing is changed before a refusal, and
 * success and refusal alike end in a report.
 */
import type { Client } from '../accounts/client'
import type { Instrument } from '../market/instrument'
import { coverOf, needsAuthorisation, uncovered } from './authorisations'
import { cancel } from './book'
import { reportConversion } from './events'
import { exposed } from './families'
import { fundsOf, isDelivery, marginFor } from './funds'
import { findPosition, netQuantity, positionOf, totalOf, type Position } from './ledger'
import { hasExits, signOf, type Family, type Side } from './order'

export interface Conversion {
  instrument: Instrument
  side: Side
  quantity: number
  from: string
  to: string
  /** Of a cover or bracket order, which is converted whole. */
  family?: Family
}

function objection(client: Client, old: Position, wanted: Conversion): string | false {
  const { ledger } = client
  const { instrument, side, quantity, from, to, family } = wanted
  if (from === to || hasExits(to)) return 'The position cannot be converted to this product'
  // The quantity must be exactly what the family still has exposed, as its exits are cancelled
  // afterwards.
  if (hasExits(from) && (!family || exposed(family) !== quantity))
    return 'A cover or bracket order can only be converted whole'
  // A sale that becomes a delivery has to be met with shares, so it must pass the same tests as a
  // new delivery sale.
  const takesHoldings = side === 'SELL' && isDelivery(instrument, to) && !isDelivery(instrument, from)
  if (takesHoldings && quantity > coverOf(ledger, instrument).free) return 'There are not enough holdings'
  if (takesHoldings && needsAuthorisation(client, instrument, to) && uncovered(ledger, instrument, quantity))
    return 'Please authorise the depository to release the shares'
  // Only the difference has to be available: from a margin of 2000 to one of 10000 takes 8000.
  // Both are reckoned at the average price of the position, not at the market's.
  const margin = (product: string) =>
    side === 'SELL' && isDelivery(instrument, product)
      ? 0
      : marginFor(instrument, product, side, quantity, totalOf(old, side, old.carriedAt).average)
  return margin(to) - margin(from) > fundsOf(ledger).available && 'Insufficient funds for the new product'
}

/** What was brought along goes first, then today's trades at their average price. */
function move(old: Position, next: Position, side: Side, quantity: number): void {
  // With 30 carried and 50 to convert, 30 come from there and 20 from today's trades. A carried
  // quantity on the opposite side counts as 0.
  const brought = Math.min(quantity, Math.max(0, signOf(side) * old.carried))
  if (brought) Object.assign(next, { openedAt: old.openedAt, carriedAt: old.carriedAt })
  old.carried -= signOf(side) * brought
  next.carried += signOf(side) * brought
  const traded = quantity - brought
  // Also keeps the division below from a count of 0 when nothing was traded today.
  if (!traded) return
  const [count, worth] =
    side === 'BUY' ? (['bought', 'boughtValue'] as const) : (['sold', 'soldValue'] as const)
  // Has to be worked out before the count goes down. Of 40 bought for 4000, 20 take 2000 along,
  // and both parts keep an average of 100.
  const value = (old[worth] * traded) / old[count]
  old[count] -= traded
  old[worth] -= value
  next[count] += traded
  next[worth] += value
}

/** Moves a part of a position to another product; like the platform it says by message how that went. */
export function convert(client: Client, wanted: Conversion): void {
  const { ledger } = client
  const { instrument, side, quantity, from, to, family } = wanted
  const old = findPosition(ledger, instrument, from)
  // The sign turns a short position positive: -50 on the SELL side is 50, enough for 50 but not
  // for 60.
  if (!old || netQuantity(old) * signOf(side) < quantity)
    return reportConversion(client, instrument, 'There is no such open position')
  const refused = objection(client, old, wanted)
  if (refused) return reportConversion(client, instrument, refused)
  move(old, positionOf(ledger, instrument, to), side, quantity)
  if (family) {
    family.converted = true
    // The exits belong to the old product and must not go on resting. Orders that are already
    // closed keep their status, as cancel passes over them.
    for (const order of family.orders) cancel(client, order, 'Converted')
  }
  reportConversion(client, instrument)
}
