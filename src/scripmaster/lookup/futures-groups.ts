import type { ScripRow } from '@/core/database'
import type { clsScripKey } from '@/core/records'
import { isRunning } from '@/scrips/public/scrip-names'
import { underlyingOf } from '@/services/scrips'

/** An underlying with its futures, or with its calendar spreads. */
export interface FuturesGroup {
  id: string
  /** The first of them says what the underlying is. */
  first: ScripRow
  spreadContract: boolean
  futData: ScripRow[]
  /** The underlying's own quote; nothing where its market has none. */
  underlying?: clsScripKey
}

/** Futures of an underlying come before its spreads; what has expired is left out. */
export function groupFutures(rows: readonly ScripRow[]): FuturesGroup[] {
  const groups = new Map<string, ScripRow[]>()
  for (const row of rows) {
    if (!row.sInstrumentName.startsWith('FUT') || !isRunning(row)) continue
    // The same token can be another underlying elsewhere.
    const underlying = [row.nMarketSegmentId, row.nAssetToken, row.sSymbol].join('_')
    groups.set(underlying, [...(groups.get(underlying) ?? []), row])
  }
  return [...groups].flatMap(([underlying, rows]) =>
    [false, true].flatMap((spreadContract) => {
      const futData = rows.filter((row) => Boolean(row.nSpread) === spreadContract)
      const [first] = futData
      return first
        ? {
            id: `${underlying}_${spreadContract}`,
            first,
            spreadContract,
            futData,
            underlying: underlyingOf(first),
          }
        : []
    }),
  )
}
