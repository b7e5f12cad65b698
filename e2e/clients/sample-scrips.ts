import { CommonMethods } from '@/core/common'
import type { Instrument } from '../../sandbox/market/instrument'
import { instruments } from '../../sandbox/market/instruments'

/** The first row of each kind of instrument in each segment of the practice master, spreads counted separately. */
export function samples() {
  const kinds = new Map<string, Instrument>()
  for (const row of instruments.all) {
    const kind = `${row.nSegmentId} ${row.sInstrumentName.slice(0, 3)} ${row.nSpread}`
    if (!row.nIsIndex && !kinds.has(kind)) kinds.set(kind, row)
  }
  return [...kinds.values()].sort((a, b) => a.nSegmentId - b.nSegmentId)
}

export const scripOf = (row: Instrument) => CommonMethods.getScripObject(row).scripDetail
export const isTraded = (row: Instrument) => CommonMethods.isLoginAllowed(row.nSegmentId)
