import type { Instrument } from '../market/instrument'

export type Side = 'BUY' | 'SELL'
export const opposite = (side: Side): Side => (side === 'BUY' ? 'SELL' : 'BUY')
/** 1 for a buy, -1 for a sell: a quantity times this is a position. */
export const signOf = (side: Side): 1 | -1 => (side === 'BUY' ? 1 : -1)

/** Limit, market, stop-loss limit, stop-loss market. */
export type OrderType = 'RL' | 'RL-MKT' | 'SL' | 'SL-MKT'

export type Status =
  | 'PENDING'
  | 'EXECUTED'
  | 'CANCELLED'
  /** By the exchange, by the order system, by risk management. */
  | 'REJECTED'
  | 'OMSREJECT'
  | 'ADMINREJECT'
  /** Taken after the market's hours, sent when it opens. */
  | 'AMOACCEPTED'

type Leg = 'Main Leg' | 'Stop Loss Leg' | 'Profit Leg' | 'Exit Leg'

/** What ties the legs of a cover or bracket order together. */
export interface Family {
  id: string
  /** The main leg first, then the exits, once there is something to exit from. */
  orders: Order[]
  stopTrigger: number
  stopPrice: number
  /** 0 for a cover order. */
  profitPrice: number
  /** When the price has moved by `everyMove` to our side, the stop follows by `step`. */
  trail: { step: number; everyMove: number; from: number }
  /** Its position has become one of another product, and has no exits any more. */
  converted?: boolean
}

export interface Order {
  id: string
  exchangeNo: string
  instrument: Instrument
  side: Side
  product: string
  type: OrderType
  quantity: number
  traded: number
  price: number
  trigger: number
  /** A stop-loss order whose trigger was reached trades like any other. */
  triggered: boolean
  disclosed: number
  validity: string
  /** Days left of the good-till-date order that this one works for today; 0 for others. */
  days: number
  /** The good-till-date order that it works for. */
  standing?: string
  afterMarket: boolean
  status: Status
  /** The status shown while the order is stuck on its way, in transmission or awaiting approval. It can't fill then. */
  stuckAs?: string
  reason: string
  /** The cart or recommendation that it came from. */
  identifier: string
  placedAt: number
  /** 0 until the exchange has it. */
  acceptedAt: number
  leg: Leg
  family?: Family
}

export interface Trade {
  no: string
  order: Order
  quantity: number
  price: number
  at: number
}

export const isMarket = ({ type }: Order): boolean => type === 'RL-MKT' || type === 'SL-MKT'
export const isStop = ({ type }: Order): boolean => type === 'SL' || type === 'SL-MKT'
export const openQuantity = (order: Order): number => order.quantity - order.traded
export const isOpen = (order: Order): boolean => order.status === 'PENDING' || order.status === 'AMOACCEPTED'
export const hasExits = (product: string): boolean => product === 'COVER' || product === 'BRACKET'
