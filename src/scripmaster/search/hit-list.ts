import { markRaw } from 'vue'
import type { Scope, ScripRow } from '@/core/database'
import { keyOfRow } from '@/services/scrips'
import { paged } from '@/ui/components'
import { findScrips, pageSize } from './find-scrips'

/** The instruments that match a text, page by page. Indices are left out, as they can't be traded. */
export const hitList = (
  text: string,
  { scope, withoutSpreads }: { scope?: Scope; withoutSpreads?: boolean } = {},
) =>
  paged<ScripRow>({
    id: keyOfRow,
    async read(page) {
      const rows = await findScrips(text, { from: (page - 1) * pageSize, scope })
      return { rows: rows.map(markRaw), isLast: rows.length < pageSize }
    },
    show: (rows) => rows.filter((row) => !row.nIsIndex && !(withoutSpreads && row.nSpread)),
  })
