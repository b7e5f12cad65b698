import { Model } from '@/core/screen'
import type { FundRow } from './fund-rows'

export const groups = { amc_code: 'AMC', scheme_type: 'Asset', option_name: 'Plan' } as const
export type Group = keyof typeof groups
export const groupNames = Object.keys(groups) as Group[]

export const sorts = {
  symbol: {
    heading: 'Name',
    directions: { ASC: 'A - Z', DESC: 'Z - A' },
    /** By character codes: capitals come first. */
    compare: (a: FundRow, b: FundRow) =>
      Number(a.scheme_name > b.scheme_name) - Number(a.scheme_name < b.scheme_name),
  },
  netChngInNavRs: {
    heading: 'NAV',
    directions: { DESC: 'High to Low', ASC: 'Low to High' },
    compare: (a: FundRow, b: FundRow) => Number(a.nav) - Number(b.nav),
  },
} as const
export type SortKey = keyof typeof sorts
export type Direction = 'ASC' | 'DESC'

interface Choice {
  sort?: { key: SortKey; direction: Direction }
  values: Record<Group, string[]>
}
const nothing = (): Choice => ({ values: { amc_code: [], scheme_type: [], option_name: [] } })
const copyOf = ({ sort, values }: Choice): Choice => ({ sort, values: { ...values } })
const countOf = ({ sort, values }: Choice) => Object.values(values).flat().length + (sort ? 1 : 0)

/** Sorts and filters the schemes of the current list. The choice is cleared when the list changes. */
export class FundFilter extends Model {
  /** The choice in force, and the choice in the sheet until it is applied. */
  applied = nothing()
  draft = nothing()

  get isMFFilterApplied() {
    return countOf(this.draft) > 0
  }

  /** The sheet opens with the choice in force. */
  begin() {
    this.draft = copyOf(this.applied)
  }

  /** A second tap takes the choice back. */
  setMFSortType(key: SortKey, direction: Direction) {
    this.draft.sort = this.isSortedBy(key, direction) ? undefined : { key, direction }
  }

  isSortedBy(key: SortKey, direction: Direction) {
    const { sort } = this.draft
    return sort?.key === key && sort.direction === direction
  }

  setMFFilterType(value: string, group: Group) {
    const { values } = this.draft
    const others = values[group].filter((one) => one !== value)
    values[group] = others.length < values[group].length ? others : [...others, value]
  }

  apply() {
    this.applied = copyOf(this.draft)
  }

  clear() {
    this.applied = nothing()
    this.draft = nothing()
  }

  removeMFSort() {
    this.applied.sort = undefined
  }

  removeMFFilter(value: string, group: Group) {
    this.applied.values[group] = this.applied.values[group].filter((one) => one !== value)
  }

  /** Values of one group are alternatives. A group that would leave no rows is ignored. */
  rowsOf(all: readonly FundRow[]): FundRow[] {
    const { sort, values } = this.applied
    let rows = [...all]
    for (const group of groupNames) {
      const fitting = rows.filter((row) => values[group].includes(row[group]))
      if (fitting.length) rows = fitting
    }
    if (!sort) return rows
    const turn = sort.direction === 'ASC' ? 1 : -1
    // A fund whose NAV is not known comes last, whichever way.
    const isUnknown = (row: FundRow) => Number(sort.key === 'netChngInNavRs' && row.nav === undefined)
    return rows.sort((a, b) => isUnknown(a) - isUnknown(b) || turn * sorts[sort.key].compare(a, b) || 0)
  }
}

/** The distinct values of a group, in order of first appearance. */
export const valuesOf = (rows: readonly FundRow[], group: Group) => [
  ...new Set(rows.map((row) => row[group]).filter(Boolean)),
]
