import type { ScripRow } from '@/core/database'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { isRunning } from '../public/scrip-names'

// What the person has opened from a search, the latest first. The scrip search and the chart's search share the list
// and keep it each by a rule of its own.

const key = () => `${g.User.userId}_recentlySearchedScrip`

/** Without what has expired: the exchange gives such a token to another contract. */
export async function readRecent(): Promise<ScripRow[] | undefined> {
  const stored = await LocalStorageService.getItem<ScripRow[]>(key())
  return Array.isArray(stored) ? stored.filter(isRunning) : undefined
}

/** Puts a scrip first, unless the list has one like it; in a full list the oldest makes room. */
export async function remember(
  row: ScripRow,
  { most, isSame }: { most: number; isSame: (one: ScripRow, other: ScripRow) => boolean },
) {
  const list = (await readRecent()) ?? []
  if (list.some((known) => isSame(known, row))) return
  await LocalStorageService.setItem(key(), [row, ...(list.length < most ? list : list.slice(0, -1))])
}
