import { SqliteService, type ScripRow } from '@/core/database'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { isRunning } from '@/scrips/public/scrip-names'
import { keyOfRow, requestFor } from '@/services/scrips'

// What the user has opened from a search, the latest first. The scrip search and the chart's search share a list, and
// each keeps it by a rule of its own. The other searches have their own lists.

const shared = '_recentlySearchedScrip'
const keyOf = (list: string) => g.User.userId + list

/** Without what has expired: the exchange gives such a token to another contract. */
export async function readRecent(list = shared): Promise<ScripRow[] | undefined> {
  const stored = await LocalStorageService.getItem<ScripRow[]>(keyOf(list))
  return Array.isArray(stored) ? stored.filter(isRunning) : undefined
}

/**
 * Stored scrips as the master has them now. An order rests on their lot and their series, which the exchange may have
 * changed. Without an answer they stay as they are, and so they do if none of them is listed: that is a server without
 * its master, not ten scrips that have gone.
 */
export async function asListedNow(stored: readonly ScripRow[]): Promise<readonly ScripRow[]> {
  if (!stored.length) return stored
  const request = requestFor(stored)
  const listed = await SqliteService.getScrips('getScripbytokenandMktSegId', {
    ...request,
    reqbody: request,
  }).catch(() => undefined)
  if (!listed?.length) return stored
  const byKey = new Map(listed.map((row) => [keyOfRow(row), row]))
  return stored.flatMap((row) => {
    const now = byKey.get(keyOfRow(row))
    // The exchange may have given the token to another instrument.
    return now?.sSymbol === row.sSymbol && now.nExpiryDate1 === row.nExpiryDate1 ? now : []
  })
}

/** Puts a scrip first, unless the list has one like it; in a full list the oldest makes room. */
export async function remember(
  row: ScripRow,
  {
    most,
    isSame,
    list = shared,
  }: { most: number; isSame: (one: ScripRow, other: ScripRow) => boolean; list?: string },
) {
  const known = (await readRecent(list)) ?? []
  if (known.some((one) => isSame(one, row))) return
  await LocalStorageService.setItem(keyOf(list), [row, ...(known.length < most ? known : known.slice(0, -1))])
}
