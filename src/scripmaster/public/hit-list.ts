import { markRaw } from 'vue'
import type { Scope, ScripRow } from '@/core/database'
import { isRunning } from '@/scrips/public/scrip-names'
import { keyOfRow } from '@/services/scrips'
import { paged } from '@/ui/components'
import { findContracts, findScrips, pageSize } from './find-scrips'

/** Contracts that have expired since the master was made are left out. */
const pagedHits = (find: (from: number) => Promise<ScripRow[]>, isListed: (row: ScripRow) => boolean) =>
  paged<ScripRow>({
    id: keyOfRow,
    async read(page) {
      const rows = await find((page - 1) * pageSize)
      return { rows: rows.map(markRaw), isLast: rows.length < pageSize }
    },
    show: (rows) => rows.filter((row) => isListed(row) && isRunning(row)),
  })

interface HitOptions {
  scope?: Scope
  withoutSpreads?: boolean
  /** Indices are left out by default, as they can't be traded. */
  withIndices?: boolean
}

/** The instruments that match a text, page by page. */
export const hitList = (text: string, { scope, withoutSpreads, withIndices }: HitOptions = {}) =>
  pagedHits(
    (from) => findScrips(text, { from, scope }),
    (row) => (withIndices || !row.nIsIndex) && !(withoutSpreads && row.nSpread),
  )

/** The futures or options of one exchange that match a text, without spreads. */
export const contractList = (text: string, exchange: string, kind: 'FUT' | 'OPT') =>
  pagedHits(
    (from) => findContracts(text, exchange, kind, from),
    (row) => !row.nSpread,
  )
