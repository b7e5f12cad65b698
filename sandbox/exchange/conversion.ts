import type { Client } from '../accounts/client'
import { reportConversion } from './events'
import { fundsOf, marginFor } from './funds'
import { findPosition, netQuantity, positionOf, totalOf } from './ledger'
import { valueOf } from './contract-value'
import type { Side } from './order'
import type { Instrument } from '../market/instrument'

/** Moves a part of a position to another product; like the platform it says by message how that went. */
export function convert(
  client: Client,
  instrument: Instrument,
  side: Side,
  quantity: number,
  from: string,
  to: string,
): void {
  const old = findPosition(client.ledger, instrument, from)
  const net = old ? netQuantity(old) * (side === 'BUY' ? 1 : -1) : 0
  if (!old || net < quantity) return reportConversion(client, instrument, 'There is no such open position')
  const price = totalOf(old, side, old.carriedAt).average
  const more =
    marginFor(instrument, to, side, quantity, price) - marginFor(instrument, from, side, quantity, price)
  if (more > fundsOf(client.ledger).available)
    return reportConversion(client, instrument, 'Insufficient funds for the new product')

  const next = positionOf(client.ledger, instrument, to)
  const value = valueOf(instrument, quantity, price)
  if (side === 'BUY') {
    old.bought -= quantity
    old.boughtValue -= value
    next.bought += quantity
    next.boughtValue += value
  } else {
    old.sold -= quantity
    old.soldValue -= value
    next.sold += quantity
    next.soldValue += value
  }
  reportConversion(client, instrument)
}
