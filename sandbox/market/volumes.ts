/*
 * Works out traded volume and open interest from the instrument and the time alone, with nothing
 * stored. The dice give the same answer for the same input, so repeated questions agree.
 */
import { scatter } from '../random'
import type { Instrument } from './instrument'
import { dice } from './wandering'

const TRADING_DAY = 6.25 * 3_600_000

/**
 * Moves the dice from -1 to 1 onto 0 to 1; the fixed moment 0 keeps an instrument's luck the same
 * on all days.
 */
const luckOf = (instrument: Instrument, what: number) =>
  (dice(scatter(instrument.sSymbol) ^ instrument.nToken, what, 0) + 1) / 2

/** Units that change hands on a whole day; contracts far from the money hardly trade. */
function dailyVolume(instrument: Instrument): number {
  // The powers make busy contracts rare: a luck of 0.5 gives an option 2520 lots, a luck of 1
  // gives 40020.
  const luck = luckOf(instrument, 1)
  if (instrument.sOptionType) return instrument.nRegularLot * Math.round(20 + 40_000 * luck ** 4)
  if (instrument.nAssetToken) return instrument.nRegularLot * Math.round(200 + 20_000 * luck ** 2)
  return Math.max(500, instrument.nIssuedCapital * (0.0008 + 0.003 * luck))
}

/** What was traded between two moments. */
export function volumeAt(instrument: Instrument, from: number, to: number): number {
  // Moments in the wrong order count as no time, and a started lot is dropped.
  const lots = (dailyVolume(instrument) * Math.max(0, to - from)) / TRADING_DAY / instrument.nRegularLot
  return Math.floor(lots) * instrument.nRegularLot
}

export function openInterestAt(instrument: Instrument, moment: number): number {
  if (!instrument.nAssetToken || instrument.nSpread) return 0
  const lots = 50 + 30_000 * luckOf(instrument, 2) ** 3
  const part = moment / 86_400_000
  const day = Math.floor(part)
  // Slides from one day's value to the next, so there is no jump at midnight: halfway between 0.2
  // and 0.6 the lots are multiplied by 1.06.
  const from = dice(instrument.nToken, 3, day)
  const to = dice(instrument.nToken, 3, day + 1)
  return Math.round(lots * (1 + 0.15 * (from + (to - from) * (part - day)))) * instrument.nRegularLot
}
