import type { Scope, ScripRow } from '@/core/database'
import { keyOfRow } from '@/services/scrips'
import { findScrips, pageSize } from './find-scrips'
import { Pages } from './pages'

/** The instruments that a text finds in one part of the market. Indices are no hits: nobody trades them. */
export class HitList extends Pages<ScripRow> {
  constructor(
    private readonly text: string,
    private readonly options: { scope?: Scope; withoutSpreads?: boolean } = {},
  ) {
    super()
  }

  protected async read(page: number) {
    const { scope, withoutSpreads } = this.options
    const found = await findScrips(this.text, { from: page * pageSize, scope })
    // The phone may have taken over from the gateway since the last page.
    const known = new Set(this.rows.map(keyOfRow))
    return {
      rows: found.filter(
        (row) => !row.nIsIndex && !(withoutSpreads && row.nSpread) && !known.has(keyOfRow(row)),
      ),
      hasNext: found.length >= pageSize,
    }
  }
}
