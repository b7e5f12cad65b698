import { clsConstants as c } from '@/core/constants'
import type { WatchlistRow } from '../rows/watchlist-row'

interface Kind {
  text: string
  /** When filters of both groups are set, a row must match both. */
  group: 'market' | 'exchange'
  /** Mapped segment ids. */
  segments: number[]
}

/** What a list can be filtered by, in the order in which it is offered. The keys are those of the stored choices. */
export const filterKinds = {
  isEquity: {
    text: 'Equity',
    group: 'market',
    segments: [c.C_V_MAPPED_NSE_CASH, c.C_V_MAPPED_BSE_CASH, c.C_V_MAPPED_MSX_CASH],
  },
  isFAO: {
    text: 'Equity F&O',
    group: 'market',
    segments: [c.C_V_MAPPED_NSE_DERIVATIVES, c.C_V_MAPPED_BSE_DERIVATIVES],
  },
  isCommodity: {
    text: 'Commodity',
    group: 'market',
    segments: [
      c.C_V_MAPPED_MCX_DERIVATIVES,
      c.C_V_MAPPED_NCDEX_DERIVATIVES,
      c.C_V_MAPPED_ICEX_DERIVATIVES,
      c.C_V_MAPPED_BSECOMM_DERIVATIVES,
      c.C_V_MAPPED_NSECOMM_DERIVATIVES,
    ],
  },
  isCurrency: {
    text: 'Currency',
    group: 'market',
    segments: [c.C_V_MAPPED_MSX_DERIVATIVES, c.C_V_MAPPED_BSECDX_DERIVATIVES, c.C_V_MAPPED_NSX_DERIVATIVES],
  },
  isBSE: {
    text: 'BSE',
    group: 'exchange',
    segments: [
      c.C_V_MAPPED_BSE_CASH,
      c.C_V_MAPPED_BSECOMM_DERIVATIVES,
      c.C_V_MAPPED_BSE_DERIVATIVES,
      c.C_V_MAPPED_BSECDX_DERIVATIVES,
    ],
  },
  isNSE: {
    text: 'NSE',
    group: 'exchange',
    segments: [
      c.C_V_MAPPED_NSE_CASH,
      c.C_V_MAPPED_NSX_DERIVATIVES,
      c.C_V_MAPPED_NSE_DERIVATIVES,
      c.C_V_MAPPED_NSECOMM_DERIVATIVES,
    ],
  },
  isMSE: {
    text: 'MSE',
    group: 'exchange',
    segments: [
      c.C_V_MAPPED_MSX_CASH,
      c.C_V_MAPPED_MSX_DERIVATIVES,
      c.C_V_MAPPED_MSX_FAO,
      c.C_V_MAPPED_MSX_SPOT,
    ],
  },
  isMCX: { text: 'MCX', group: 'exchange', segments: [c.C_V_MAPPED_MCX_DERIVATIVES] },
  isNCDEX: { text: 'NCDEX', group: 'exchange', segments: [c.C_V_MAPPED_NCDEX_DERIVATIVES] },
  isICEX: { text: 'ICEX', group: 'exchange', segments: [c.C_V_MAPPED_ICEX_DERIVATIVES] },
  isNMCE: { text: 'BSE COMM', group: 'exchange', segments: [c.C_V_MAPPED_BSECOMM_DERIVATIVES] },
  isNSECOMM: {
    text: 'NSE COMM',
    group: 'exchange',
    segments: [c.C_V_MAPPED_NSECOMM_DERIVATIVES],
  },
} satisfies Record<string, Kind>

export type FilterFlag = keyof typeof filterKinds
export type FilterFlags = Partial<Record<FilterFlag, boolean>>
export const filterFlags = Object.keys(filterKinds) as FilterFlag[]

const isOf = (flag: FilterFlag, { scripDetail }: WatchlistRow) =>
  filterKinds[flag].segments.some((segment) => segment === scripDetail.scripDet.MapMktSegId)

/** The kinds that the rows have; only these are offered. */
export const kindsIn = (rows: readonly WatchlistRow[]) =>
  filterFlags.filter((flag) => rows.some((row) => isOf(flag, row)))

/** The rows of the chosen markets that are of the chosen exchanges; a group without a choice matches every row. */
export function filtered(rows: readonly WatchlistRow[], flags: FilterFlags) {
  const chosen = (group: Kind['group']) =>
    filterFlags.filter((flag) => flags[flag] && filterKinds[flag].group === group)
  const groups = [chosen('market'), chosen('exchange')].filter((group) => group.length)
  return rows.filter((row) => groups.every((group) => group.some((flag) => isOf(flag, row))))
}
