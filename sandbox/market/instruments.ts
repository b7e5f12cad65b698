import { clock } from '../clock'
import type { Instrument } from './instrument'
import { spotSegment } from './segments'
import { buildUniverse, type Universe } from './universe'

export type { Instrument }

interface Master extends Universe {
  day: string
  byKey: Map<number, Instrument>
  bySymbol: Map<string, Instrument[]>
  byIsin: Map<string, Instrument[]>
  closes: Map<number, number>
}

export const keyOf = (segmentId: number, token: number): number => segmentId * 1e10 + token

function gather<K>(
  instruments: readonly Instrument[],
  key: (instrument: Instrument) => K,
): Map<K, Instrument[]> {
  const groups = new Map<K, Instrument[]>()
  for (const instrument of instruments) {
    const group = groups.get(key(instrument))
    if (group) group.push(instrument)
    else groups.set(key(instrument), [instrument])
  }
  return groups
}

let current: Master | undefined

/** The master of the clock's day; contracts expire and new ones are listed when the day changes. */
function master(): Master {
  const day = clock.today()
  if (current?.day === day) return current
  const universe = buildUniverse(clock.now())
  current = {
    ...universe,
    day,
    byKey: new Map(
      universe.instruments.map((instrument) => [keyOf(instrument.nSegmentId, instrument.nToken), instrument]),
    ),
    bySymbol: gather(universe.instruments, ({ sSymbol }) => sSymbol),
    closes: new Map(
      universe.listings.map(({ instrument, close }) => [
        keyOf(instrument.nSegmentId, instrument.nToken),
        close,
      ]),
    ),
    byIsin: gather(
      universe.instruments.filter(({ sISINCode }) => sISINCode),
      ({ sISINCode }) => sISINCode,
    ),
  }
  return current
}

export const instruments = {
  /** Nothing when there is no such instrument, or no longer. */
  find: (segmentId: number | string, token: number | string): Instrument | undefined =>
    master().byKey.get(keyOf(Number(segmentId), Number(token))),

  /** Every row of this symbol: shares on all exchanges, futures and options. */
  bySymbol: (symbol: string): readonly Instrument[] => master().bySymbol.get(symbol) ?? [],

  byIsin: (isin: string): readonly Instrument[] => master().byIsin.get(isin) ?? [],

  /** The share, index, commodity or currency that a contract is about; nothing for those themselves. */
  underlying(contract: Instrument): Instrument | undefined {
    const segment = contract.nAssetToken ? spotSegment.get(contract.nSegmentId) : undefined
    return segment && instruments.find(segment.id, contract.nAssetToken)
  },

  /** The near and the far future of a calendar spread; empty for anything else. */
  legs(spread: Instrument): Instrument[] {
    if (!spread.nSpread) return []
    const days = spread.sDerivitiveDesc.match(/\d\d[A-Z]{3}\d{4}/g) ?? []
    return days.flatMap((day) => {
      const leg = instruments
        .bySymbol(spread.sSymbol)
        .find(
          (row) =>
            row.nSegmentId === spread.nSegmentId &&
            row.nExpiryDate1 === day &&
            !row.nSpread &&
            row.sInstrumentName === spread.sInstrumentName,
        )
      return leg ? [leg] : []
    })
  },

  /** The price around which something with a price of its own wanders. */
  homePrice: (instrument: Instrument): number =>
    master().closes.get(keyOf(instrument.nSegmentId, instrument.nToken)) ?? 100,

  get all(): readonly Instrument[] {
    return master().instruments
  },
}
