import type { WatchlistRow } from '../rows/watchlist-row'

export type SortKey = 'symbol' | 'ltp' | 'netChngInRs'
export type Direction = 'ASC' | 'DESC'

interface Sort {
  heading: string
  /** On the chip that takes the sort away. */
  chip: string
  /** The text of each direction. */
  directions: Record<Direction, string>
  compare(a: WatchlistRow, b: WatchlistRow): number
}

const names = { ASC: 'A - Z', DESC: 'Z - A' }
const numbers = { DESC: 'High to Low', ASC: 'Low to High' }

export const sorts: Record<SortKey, Sort> = {
  symbol: {
    heading: 'Name',
    chip: 'Alphabetically :',
    directions: names,
    compare: (a, b) =>
      a.scripDetail.symbol < b.scripDetail.symbol ? -1 : Number(a.scripDetail.symbol > b.scripDetail.symbol),
  },
  ltp: {
    heading: 'Price',
    chip: 'Price :',
    directions: numbers,
    compare: (a, b) => Number(a.tick.LTP) - Number(b.tick.LTP),
  },
  netChngInRs: {
    heading: 'Percentage',
    chip: 'Percentage :',
    directions: numbers,
    compare: (a, b) => a.tick.PercNetChangeRaw - b.tick.PercNetChangeRaw,
  },
}
export const sortKeys = Object.keys(sorts) as SortKey[]

export const directionText = (key: SortKey, direction: string) =>
  sorts[key].directions[direction as Direction] ?? ''

/** A new list in the wanted order; without one, in the order of the list. */
export function sorted(rows: readonly WatchlistRow[], key: string, direction: string) {
  const sort = sorts[key as SortKey] as Sort | undefined
  if (!sort || !directionText(key as SortKey, direction)) return [...rows]
  const sign = direction === 'DESC' ? -1 : 1
  return rows.toSorted((a, b) => sign * sort.compare(a, b))
}
