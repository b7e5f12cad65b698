import type { Lists, Position } from '@/account/position'
import type { Book } from '@/account/read-positions'
import { clsConstants as c } from '@/core/constants'
import { distinct } from '@/ui/components/filters/distinct'
import { amountOf, type Valuation } from '../rows/valuation'

export type Direction = 'asc' | 'desc'
export const directions: Record<Direction, string> = { asc: 'Low to High', desc: 'High to Low' }

interface Sort {
  heading: string
  /** The stored value and the text of each direction, rising first. */
  choices: [rising: [string, string], falling: [string, string]]
  /** Nothing for a row that has no price yet. */
  keyOf(row: Position, value?: Valuation): string | number | undefined
}

const byNumber = (name: string): Sort['choices'] => [
  [`${name}LowToHigh`, 'Low to High'],
  [`${name}HighToLow`, 'High to Low'],
]

const byStatus: Sort = {
  heading: 'Net Position Status',
  choices: [
    ['OpenToClose', 'Open to Close'],
    ['CloseToOpen', 'Close to Open'],
  ],
  keyOf: (row) => (row.net_quantity ? 0 : 1),
}

/** The orderings that share `sortalpha`. */
export const sorts: Sort[] = [
  {
    heading: 'Alphabetically',
    choices: [
      ['asc', 'A-Z'],
      ['desc', 'Z-A'],
    ],
    keyOf: (row) => row.symbol,
  },
  byStatus,
  { heading: 'CMV', choices: byNumber('CMV'), keyOf: (_, value) => value?.CMV },
  { heading: 'Quantity', choices: byNumber('Qty'), keyOf: (row) => row.net_quantity },
  {
    heading: 'Strike Price',
    choices: byNumber('strikeprice'),
    keyOf: (row) => Math.max(0, amountOf(row.strike_price)),
  },
]

export function sortNamed(value?: string) {
  for (const sort of sorts) {
    const at = sort.choices.findIndex(([name]) => name === value)
    if (at >= 0) return { sort, isFalling: at === 1, text: sort.choices[at]![1] }
  }
}

export const states = { open: 'Open', close: 'Closed' }

/** As it is stored. A key is present only while its criterion is set. */
export interface Criteria {
  sortalpha?: string
  daysPandL?: { sort: Direction }
  productType?: string
  exchangeType?: string
  sortPosition?: keyof typeof states
  /** The portfolio's only. */
  segment?: string
  /** Nothing sets these three. A stored record keeps them. */
  sortstatus?: unknown
  sortQty?: unknown
  sortCMV?: unknown
}

/** Bounds of the day's profit or loss, both included; 0 is no bound. They are not stored. */
export interface AmountRange {
  min: number
  max: number
}

type KeyOf = (row: Position) => string | number | undefined

const ordering = (keyOf: KeyOf, isFalling: boolean) => (a: Position, b: Position) => {
  const [first, second] = [keyOf(a), keyOf(b)]
  // Rows without a price stand last in both directions.
  if (first === undefined || second === undefined)
    return Number(first === undefined) - Number(second === undefined)
  const order = typeof first === 'string' ? first.localeCompare(String(second)) : first - Number(second)
  return isFalling ? -order : order
}

/** Returns the rows that the criteria keep, in their order. Equal rows stay in the gateway's order. */
export function applyCriteria(
  rows: readonly Position[],
  { sortalpha, daysPandL, productType, exchangeType, sortPosition }: Criteria,
  { min, max }: AmountRange,
  valuationOf: (row: Position) => Valuation | undefined,
  productOf: (row: Position) => string,
) {
  const profitOf = (row: Position) => valuationOf(row)?.mtm
  const isInRange = (profit = NaN) => (!min || profit >= min) && (!max || profit <= max)
  const kept = rows.filter(
    (row) =>
      (!productType || productOf(row) === productType) &&
      (!exchangeType || row.displayExchange === exchangeType) &&
      (!sortPosition || (row.net_quantity !== 0) === (sortPosition === 'open')) &&
      isInRange(profitOf(row)),
  )

  const chosen = sortNamed(sortalpha)
  const orderings = [
    ...(daysPandL ? [ordering(profitOf, daysPandL.sort === 'desc')] : []),
    ...(chosen ? [ordering((row) => chosen.sort.keyOf(row, valuationOf(row)), chosen.isFalling)] : []),
  ]
  // Open and closed are two groups, within which the profit can still decide.
  if (chosen?.sort === byStatus) orderings.reverse()
  return kept.sort((a, b) => orderings.reduce((order, compare) => order || compare(a, b), 0))
}

export const ALL = 'All'
export const ALL_COMBINED = 'All Combined'

const combinedSegments: string[] = [
  ALL_COMBINED,
  c.C_S_CONST_COMBINED_EQ,
  c.C_S_CONST_COMBINED_DERV,
  c.C_S_CONST_COMBINED_CUR,
]
export const isCombinedSegment = (segment = '') => combinedSegments.includes(segment)

export const segmentsOf = ({ ordinary, interop }: Book) =>
  distinct([
    ALL,
    interop ? ALL_COMBINED : '',
    ...(interop ?? ordinary).expiry.map((row) => row.groupedSegment),
  ])

/** A segment shows the rows of one view only: the combined segments those of the interoperable one. */
export function rowsOfSegment({ ordinary, interop }: Book, segment: string): Lists {
  const view = (isCombinedSegment(segment) && interop) || ordinary
  const isWanted = (row: Position) => [ALL, ALL_COMBINED, row.groupedSegment].includes(segment)
  return { daily: view.daily.filter(isWanted), expiry: view.expiry.filter(isWanted) }
}
