import type { MarketEvent } from '@/core/state'

/** One scrip of an index, as the index screen and the search among its constituents show it. */
export interface IndexConstituentRow {
  /** In capitals. */
  Symbol: string
  nToken: number | string
  nMarketSegmentId: number
  Exchange: string
  hots: MarketEvent[]
  /** The free quantity; "" for none. */
  holding: number | string
  PNLPer?: number | string
  PNLTrend?: string
  LTP: string
  NetChangeInRs: string
  PercNetChange: string
  colorTrend: string
}

export const isHeld = ({ holding }: IndexConstituentRow) => Boolean(Number(holding))

/** The event tags of a row: the first event's name and "+n" for the rest. Next to a holding only "+n" fits. */
export function eventTexts(row: IndexConstituentRow) {
  const named = isHeld(row) ? [] : row.hots.slice(0, 1).map(({ event }) => event)
  const others = row.hots.length - named.length
  return others ? [...named, `+${others}`] : named
}
