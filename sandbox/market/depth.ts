/*
 * Invents an order book around the last price instead of keeping orders. One draw per level, taken
 * from token, side, level and time slice, sets its orders, its quantity and the gap to the next
 * level.
 */
import { tickOf, type Instrument } from './instrument'
import { dice } from './wandering'

/** One step of the order book. */
export interface Level {
  price: number
  quantity: number
  orders: number
}

export interface Depth {
  totalBuy: number
  totalSell: number
  buy: Level[]
  sell: Level[]
}

const LEVELS = 5
/** The book looks different this often. */
const CHANGE_EVERY = 700

/** Five bids and five offers around the last price; nobody bids below the floor, where there is one. */
export function depthOf(instrument: Instrument, last: number, moment: number, floor: number): Depth {
  if (instrument.nIsIndex) return { totalBuy: 0, totalSell: 0, buy: [], sell: [] }
  const tick = tickOf(instrument)
  const when = Math.floor(moment / CHANGE_EVERY)
  const side = (direction: 1 | -1): Level[] => {
    // The best bid is the last price itself and the best offer one tick higher: 100 and 100.05 for
    // a tick of 0.05.
    let price = last + (direction === 1 ? tick : 0)
    // Levels at or below zero or under the floor drop out, so a side may be shorter; a spread may
    // cost less than nothing and keeps all five.
    return Array.from({ length: LEVELS }, (_, level) => {
      const luck = (dice(instrument.nToken, direction === 1 ? 10 + level : 20 + level, when) + 1) / 2
      const orders = 1 + Math.floor(luck * 14)
      const step = { price: Number(price.toFixed(4)), quantity: sizeOf(instrument, luck, orders), orders }
      price += direction * tick * (luck > 0.8 ? 2 : 1)
      return step
    }).filter((level) => instrument.nSpread === 1 || (level.price > 0 && level.price >= floor))
  }
  const buy = side(-1)
  const sell = side(1)
  const total = (levels: Level[]) => levels.reduce((sum, { quantity }) => sum + quantity, 0) * 90
  return { totalBuy: total(buy), totalSell: total(sell), buy, sell }
}

/**
 * A lot of 50, luck 0.5 and 8 orders give 8 × 2.5 = 20 lots, or 1000.
 */
const sizeOf = ({ nRegularLot }: Instrument, luck: number, orders: number) =>
  nRegularLot * Math.max(1, Math.round(orders * (nRegularLot > 1 ? 1 + luck * 3 : 10 + luck * 90)))
