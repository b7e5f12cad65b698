import type { Instrument } from '../market/instrument'
import type { Authorisation } from './authorisations'
import type { Bid } from './bids'
import { valueOf } from './contract-value'
import { emptyFundAccount, type FundAccount } from './fund-account'
import type { Movement } from './movements'
import type { MultilegOrder } from './multileg'
import type { Order, Side, Trade } from './order'
import type { Sip } from './sips'
import type { StandingOrder } from './standing-orders'

export interface Holding {
  /** The share on the exchange that values it. */
  instrument: Instrument
  quantity: number
  /** 0 when the broker doesn't know it. */
  averagePrice: number
  /** Parts of `quantity` that lie in the broker's pool or are still to arrive; the rest is at the depository. */
  pool?: number
  receivable?: number
  /** Pledged shares, in addition to `quantity`: they can't be sold. */
  pledged?: number
  /** It doesn't trade in the normal market. */
  suspended?: boolean
}

export interface Position {
  instrument: Instrument
  product: string
  /** Brought along from earlier days, with its sign. */
  carried: number
  /** The average price at which that was opened, and the one at which it was settled last. */
  openedAt: number
  carriedAt: number
  bought: number
  boughtValue: number
  sold: number
  soldValue: number
}

export const newPosition = (
  instrument: Instrument,
  product: string,
  carried = 0,
  openedAt = 0,
  carriedAt = 0,
): Position => ({
  instrument,
  product,
  carried,
  openedAt,
  carriedAt,
  bought: 0,
  boughtValue: 0,
  sold: 0,
  soldValue: 0,
})

export const netQuantity = (position: Position): number => position.carried + position.bought - position.sold

export interface Total {
  quantity: number
  value: number
  /** 0 when nothing was traded on this side. */
  average: number
}

/** What was bought, or sold, in all; what was brought along counts at the price `carriedAt`. */
export function totalOf(position: Position, side: Side, carriedAt: number): Total {
  const { instrument, carried } = position
  const brought = Math.max(side === 'BUY' ? carried : -carried, 0)
  const quantity = brought + (side === 'BUY' ? position.bought : position.sold)
  const value =
    valueOf(instrument, brought, carriedAt) + (side === 'BUY' ? position.boughtValue : position.soldValue)
  return { quantity, value, average: quantity ? value / valueOf(instrument, quantity, 1) : 0 }
}

/** All that a client owns and owes here. */
export interface Ledger {
  /** What was there when the day began. */
  cash: number
  /** The value of pledged shares, which counts as margin but can't be withdrawn. */
  collateral: number
  /** Money that trading does not use. */
  aside: number
  movements: Movement[]
  addedToday: number
  withdrawnToday: number
  holdings: Holding[]
  positions: Position[]
  orders: Order[]
  trades: Trade[]
  /** Those of good-till-date orders on earlier days. */
  earlierTrades: Trade[]
  standing: StandingOrder[]
  multileg: MultilegOrder[]
  sips: Sip[]
  /** Today's. */
  authorisations: Authorisation[]
  /** Bids for new shares. */
  bids: Bid[]
  funds: FundAccount
}

export const emptyLedger = (cash: number): Ledger => ({
  cash,
  collateral: 0,
  aside: 0,
  movements: [],
  addedToday: 0,
  withdrawnToday: 0,
  holdings: [],
  positions: [],
  orders: [],
  trades: [],
  earlierTrades: [],
  standing: [],
  multileg: [],
  sips: [],
  authorisations: [],
  bids: [],
  funds: emptyFundAccount(),
})

export const findPosition = (ledger: Ledger, wanted: Instrument, product: string): Position | undefined =>
  ledger.positions.find((position) => position.product === product && position.instrument === wanted)

export function positionOf(ledger: Ledger, instrument: Instrument, product: string): Position {
  const known = findPosition(ledger, instrument, product)
  if (known) return known
  const position = newPosition(instrument, product)
  ledger.positions.push(position)
  return position
}
