import type { Holding } from './holding'

export type Order = 'asc' | 'desc'

/** The criteria that can be limited to a range as well as sorted by. */
const rangeKeys = ['daysPandL', 'overallPandL', 'daysPandLPer', 'overallPandLPer'] as const
export const criterionKeys = ['sortalpha', 'sortCMV', ...rangeKeys] as const
export type CriterionKey = (typeof criterionKeys)[number]

export const hasRange = (key: CriterionKey) => (rangeKeys as readonly string[]).includes(key)

/** The limits are texts as typed; empty or 0 means none. */
export interface Criterion {
  sort?: Order
  min?: string
  max?: string
}
export type Criteria = Partial<Record<CriterionKey, Criterion>>

export const labels: Record<CriterionKey, string> = {
  sortalpha: 'Alphabetically',
  sortCMV: 'CMV',
  daysPandL: "Day's P/L",
  overallPandL: 'Overall P/L',
  daysPandLPer: "Day's P/L Percentage",
  overallPandLPer: 'Overall P/L Percentage',
}

export const orderText = (key: CriterionKey, order: Order) =>
  (key === 'sortalpha' ? { asc: 'A to Z', desc: 'Z to A' } : { asc: 'Low to High', desc: 'High to Low' })[
    order
  ]

type FigureKey = Exclude<CriterionKey, 'sortalpha'>
/** What each criterion compares, the strongest order first. Nothing while it is not known. */
const figures: Record<FigureKey, (holding: Holding) => number | undefined> = {
  sortCMV: ({ value }) => value?.CMV,
  daysPandL: ({ value }) => value?.TodaysPandL,
  overallPandL: ({ value }) => value?.PandL,
  daysPandLPer: ({ value }) => value?.perTodaysPandL,
  overallPandLPer: ({ value }) => value?.perPandL,
}
const figureKeys = Object.keys(figures) as FigureKey[]

const limitsOf = ({ min, max }: Criterion = {}) => ({ min: Number(min) || 0, max: Number(max) || 0 })

export function isSet(criterion: Criterion | undefined) {
  const { min, max } = limitsOf(criterion)
  return Boolean(criterion?.sort || min || max)
}

/** "Day's P/L : High to Low Amount : 100 - 500" */
export function chipText(key: CriterionKey, criterion: Criterion) {
  const { min, max } = limitsOf(criterion)
  const range = min && max ? `${min} - ${max}` : min ? `from ${min}` : max ? `up to ${max}` : ''
  const parts = [criterion.sort && orderText(key, criterion.sort), range && `Amount : ${range}`]
  return `${labels[key]} : ${parts.filter(Boolean).join('\u00a0')}`
}

/** Limits are inclusive and compare with the signed figure. A holding without the figure is outside any range. */
function isWithin(figure: number | undefined, criterion: Criterion | undefined) {
  const { min, max } = limitsOf(criterion)
  if (!min && !max) return true
  return figure !== undefined && (!min || figure >= min) && (!max || figure <= max)
}

/** Holdings without the figure come last in both directions. */
function compareFigures(a: number | undefined, b: number | undefined, order: Order) {
  if (a === undefined || b === undefined) return Number(a === undefined) - Number(b === undefined)
  return order === 'asc' ? a - b : b - a
}

/** Of several orders the first figure decides and the others break its ties; the symbol, which has no ties, comes last. */
export function arranged(rows: readonly Holding[], criteria: Criteria) {
  const compare = (a: Holding, b: Holding) => {
    for (const key of figureKeys) {
      const order = criteria[key]?.sort
      const difference = order && compareFigures(figures[key](a), figures[key](b), order)
      if (difference) return difference
    }
    const order = criteria.sortalpha?.sort
    return order ? a.row.sSymbol.localeCompare(b.row.sSymbol) * (order === 'asc' ? 1 : -1) : 0
  }
  return rows
    .filter((row) => rangeKeys.every((key) => isWithin(figures[key](row), criteria[key])))
    .sort(compare)
}

/** The stored form keeps the orders only: plain for the symbol and the value, as `{ sort }` for the others. */
export type SavedCriteria = Partial<Record<CriterionKey, Order | { sort: Order }>> & { filterCount: number }

export function toSaved(criteria: Criteria): SavedCriteria {
  const entries = criterionKeys.flatMap((key) => {
    const sort = criteria[key]?.sort
    return sort ? [[key, hasRange(key) ? { sort } : sort] as const] : []
  })
  return { ...Object.fromEntries(entries), filterCount: entries.length }
}

export function fromSaved(saved: SavedCriteria | undefined): Criteria {
  const entries = criterionKeys.flatMap((key) => {
    const stored = saved?.[key]
    const sort = typeof stored === 'object' ? stored?.sort : stored
    return sort === 'asc' || sort === 'desc' ? [[key, { sort }] as const] : []
  })
  return Object.fromEntries(entries)
}
