import type { clsScripDetail, clsScripKey } from '@/core/records'
import type { Tick } from '@/feed'
import { clsTradingMethod } from '@/market'
import { WatchlistRow } from './watchlist-row'

export const canBeTraded = ({ maturityDate, expiryInMilliSec }: clsScripDetail) =>
  clsTradingMethod.removeExpiriedScrip(maturityDate || expiryInMilliSec)

/** One row for each scrip, in the order of the list and without contracts that have expired. */
export function rowsOf(scrips: readonly clsScripDetail[], tick: (scrip: clsScripKey) => Tick) {
  const rows = new Map<string, WatchlistRow>()
  for (const scrip of scrips.filter(canBeTraded)) {
    const row = new WatchlistRow(scrip, tick(scrip.scripDet))
    if (!rows.has(row.key)) rows.set(row.key, row)
  }
  return [...rows.values()]
}
