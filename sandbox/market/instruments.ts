import { clock } from '../clock'
import { contractsOn, numberIn, type Underlying } from './contracts'
import type { Instrument } from './instrument'
import { spotSegment } from './segments'
import { listings, underlyings } from './universe'

export type { Instrument }

export const keyOf = (segmentId: number, token: number): number => segmentId * 1e10 + token

function gather<T>(things: readonly T[], key: (thing: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>()
  for (const thing of things) groups.set(key(thing), [...(groups.get(key(thing)) ?? []), thing])
  return groups
}

const lasting = listings.map(({ instrument }) => instrument)
const listed = new Map(listings.map((one) => [keyOf(one.instrument.nSegmentId, one.instrument.nToken), one]))
const ofSymbol = gather(lasting, ({ sSymbol }) => sSymbol)
const ofIsin = gather(
  lasting.filter(({ sISINCode }) => sISINCode),
  ({ sISINCode }) => sISINCode,
)

/** The contracts on one underlying. There are 150,000 in all, so they are listed only when somebody asks for them. */
class Shelf {
  private day = ''
  private rows = new Map<number, Instrument>()

  constructor(
    readonly of: Underlying,
    readonly number: number,
  ) {}

  /** Contracts expire and new ones are listed when the day changes; those that live on stay the same records. */
  get today(): ReadonlyMap<number, Instrument> {
    if (this.day === clock.today()) return this.rows
    this.day = clock.today()
    const rows = contractsOn(this.of, this.number, clock.now()).map((row) => {
      const known = this.rows.get(row.nToken)
      return [row.nToken, known?.nExpiryDate === row.nExpiryDate ? known : row] as const
    })
    return (this.rows = new Map(rows))
  }
}

const numbers = new Map<string, number>()

const shelves = underlyings.map((of) => {
  // Currency contracts have the same token on every exchange, as some do in life.
  const name = of.kind === 'CUR' ? of.symbol : `${of.segment.api} ${of.symbol}`
  const number = numbers.get(name) ?? numbers.size
  numbers.set(name, number)
  return new Shelf(of, number)
})

const numbered = new Map(shelves.map((shelf) => [keyOf(shelf.of.segment.id, shelf.number), shelf]))
const shelfOf = (segmentId: number, token: number) => numbered.get(keyOf(segmentId, numberIn(token)))

export const instruments = {
  /** Nothing when there is no such instrument, or no longer. */
  find(segmentId: number | string, token: number | string): Instrument | undefined {
    const [id, number] = [Number(segmentId), Number(token)]
    if (!(Number.isInteger(id) && number >= 0 && number < 2 ** 32)) return undefined
    return listed.get(keyOf(id, number))?.instrument ?? shelfOf(id, number)?.today.get(number)
  },

  /** What never expires: shares, indices, bonds, and the commodities and currencies themselves. */
  lasting: lasting as readonly Instrument[],

  /** One of those by its symbol. */
  named: (symbol: string, segmentId: number): Instrument | undefined =>
    ofSymbol.get(symbol)?.find(({ nSegmentId }) => nSegmentId === segmentId),

  /** Today's futures and options on the underlyings that fit. */
  contracts: (fits: (of: Underlying) => boolean): Instrument[] =>
    shelves.filter(({ of }) => fits(of)).flatMap(({ today }) => [...today.values()]),

  /** Every row of this symbol: shares on all exchanges, futures and options. */
  bySymbol: (symbol: string): Instrument[] => [
    ...(ofSymbol.get(symbol) ?? []),
    ...instruments.contracts((of) => of.symbol === symbol),
  ],

  byIsin: (isin: string): readonly Instrument[] => ofIsin.get(isin) ?? [],

  /** The share, index, commodity or currency that a contract is about; nothing for those themselves. */
  underlying(contract: Instrument): Instrument | undefined {
    const segment = contract.nAssetToken ? spotSegment.get(contract.nSegmentId) : undefined
    return segment && instruments.find(segment.id, contract.nAssetToken)
  },

  /** The near and the far future of a calendar spread; empty for anything else. */
  legs(spread: Instrument): Instrument[] {
    if (!spread.nSpread) return []
    const rows = [...(shelfOf(spread.nSegmentId, spread.nToken)?.today.values() ?? [])]
    return (spread.sDerivitiveDesc.match(/\d\d[A-Z]{3}\d{4}/g) ?? []).flatMap(
      (day) => rows.find((row) => row.nExpiryDate1 === day && !row.nSpread && !row.sOptionType) ?? [],
    )
  },

  /** The price around which something with a price of its own wanders. */
  homePrice: ({ nSegmentId, nToken }: Instrument): number =>
    listed.get(keyOf(nSegmentId, nToken))?.close ?? shelfOf(nSegmentId, nToken)?.of.price ?? 100,

  /** The whole master of the day; it takes a moment to list. */
  get all(): Instrument[] {
    return [...lasting, ...instruments.contracts(() => true)]
  },
}
