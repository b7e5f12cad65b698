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

/** The events of a share that has some: the first one's name and their number. Next to a holding only "+n" fits. */
export const eventTag = (hots: MarketEvent[], held: boolean) =>
  held ? { event: `+${hots.length}` } : { event: hots[0]!.event, count: hots.length }
