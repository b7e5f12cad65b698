import type { Client } from '../accounts/client'
import { clock, DAY } from '../clock'
import type { Instrument } from '../market/instrument'
import { isShare } from './contract-value'
import { isDelivery } from './funds'
import type { Ledger } from './ledger'
import { nextNumber } from './numbers'
import { isOpen, openQuantity } from './order'

/** The depository's leave to take shares out of somebody's account today. */
export interface Authorisation {
  ref: string
  /** Shares that were released together have the same. */
  request: string
  /** By which the app asks for it, when it made up a name of its own. */
  requestId: string
  isin: string
  quantity: number
  /** In rupees, when it was given. */
  value: number
  at: number
}

const sum = (amounts: readonly number[]) => amounts.reduce((total, one) => total + one, 0)

export interface Cover {
  held: number
  boughtToday: number
  /** Of both, what is neither sold nor on offer. */
  free: number
  approved: number
  /** Of what is approved, the part that no sale has used yet. */
  covered: number
}

/** How many shares of a company a client can sell, and for how many of them the depository would let go. */
export function coverOf(ledger: Ledger, { sISINCode }: Instrument): Cover {
  const held = sum(
    ledger.holdings
      .filter(({ instrument }) => instrument.sISINCode === sISINCode)
      .map(({ quantity }) => quantity),
  )
  const traded = ledger.positions.filter(
    ({ instrument, product }) => instrument.sISINCode === sISINCode && isDelivery(instrument, product),
  )
  const offered = sum(
    ledger.orders
      .filter(
        (order) => order.side === 'SELL' && isOpen(order) && isDelivery(order.instrument, order.product),
      )
      .filter(({ instrument }) => instrument.sISINCode === sISINCode)
      .map(openQuantity),
  )
  const net = sum(traded.map(({ bought, sold }) => bought - sold)) - offered
  const approved = sum(
    ledger.authorisations.filter(({ isin }) => isin === sISINCode).map(({ quantity }) => quantity),
  )
  return {
    held,
    boughtToday: Math.max(0, net),
    free: held + net,
    approved,
    covered: Math.max(0, approved - Math.max(0, -net)),
  }
}

/** Whether a sale under this product has to be authorised at the depository. */
export const needsAuthorisation = (client: Client, instrument: Instrument, product: string): boolean =>
  !client.powerOfAttorney &&
  isShare(instrument) &&
  (product === 'DELIVERY' || (product === 'MTF' && client.edisForMtf))

/** How many more have to be authorised before so many can be sold. */
export const uncovered = (ledger: Ledger, instrument: Instrument, quantity: number): number => {
  const { boughtToday, covered } = coverOf(ledger, instrument)
  return Math.max(0, quantity - boughtToday - covered)
}

export function authorise(
  { ledger }: Client,
  asked: Pick<Authorisation, 'isin' | 'quantity' | 'value' | 'request' | 'requestId'>,
) {
  const authorisation = { ...asked, ref: nextNumber('authorisation'), at: clock.now() }
  ledger.authorisations.push(authorisation)
  return authorisation
}

/** The depository needs a while before it can take its leave back. */
const REVOCABLE_AFTER = DAY / 72

export const canRevoke = (ledger: Ledger, instrument: Instrument): boolean => {
  const { approved, covered } = coverOf(ledger, instrument)
  const given = ledger.authorisations.filter(({ isin }) => isin === instrument.sISINCode)
  return approved === covered && given.every(({ at }) => clock.now() - at >= REVOCABLE_AFTER)
}

/** The latest leave is taken back first. */
export function revoke({ ledger }: Client, isin: string, quantity: number): void {
  let left = quantity
  for (const given of ledger.authorisations.filter((one) => one.isin === isin).reverse()) {
    const taken = Math.min(given.quantity, left)
    given.quantity -= taken
    left -= taken
  }
  ledger.authorisations = ledger.authorisations.filter((one) => one.quantity > 0)
}
