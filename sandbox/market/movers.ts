import { companies } from './companies'
import type { Instrument } from './instrument'
import { instruments } from './instruments'
import { prices, type Quote } from './prices'

export type MoverKind = 'gainers' | 'losers' | 'volume' | 'value'

export interface Mover {
  instrument: Instrument
  quote: Quote
  /** Since yesterday's close, in per cent. */
  change: number
  /** Turnover of the day in rupees. */
  value: number
}

/** What people watch in a segment: the well-known shares, or the nearest future of everything. */
function candidates(segmentId: number): Instrument[] {
  const shares = companies.flatMap(({ symbol }) => instruments.named(symbol, segmentId) ?? [])
  if (shares.length) return shares
  const nearest = new Map<string, Instrument>()
  for (const row of instruments.contracts(({ segment }) => segment.id === segmentId)) {
    if (row.nSpread || row.sOptionType) continue
    const known = nearest.get(row.sSymbol)
    if (!known || row.nExpiryDate < known.nExpiryDate) nearest.set(row.sSymbol, row)
  }
  return [...nearest.values()]
}

const order: Record<MoverKind, (a: Mover, b: Mover) => number> = {
  gainers: (a, b) => b.change - a.change,
  losers: (a, b) => a.change - b.change,
  volume: (a, b) => b.quote.volume - a.quote.volume,
  value: (a, b) => b.value - a.value,
}

/** The day's top gainers, top losers or most active in one segment, the first of them first. */
export function movers(kind: MoverKind, segmentId: number, count: number): Mover[] {
  const all = candidates(segmentId).map((instrument) => {
    const quote = prices.quote(instrument)
    const change = quote.close ? (100 * (quote.last - quote.close)) / quote.close : 0
    return { instrument, quote, change, value: quote.volume * quote.average }
  })
  const fitting = all.filter(({ change }) =>
    kind === 'gainers' ? change > 0 : kind === 'losers' ? change < 0 : true,
  )
  return fitting.sort(order[kind]).slice(0, count)
}
