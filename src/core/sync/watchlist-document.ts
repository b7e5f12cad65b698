import { count, flag, record, rows, text, token, typed, type Kind } from '@/core/kinds'
import type { WatchlistProfile, WatchlistProfileEntry, WatchlistScripEntry } from '@/core/records'
import { g } from '@/core/state'

/** A list as a screen passes it; a new one has no id yet. */
export type ListToSave = Omit<WatchlistProfileEntry, 'nWatchListId'> & Partial<WatchlistProfileEntry>

/** A scrip as a screen passes it. */
export interface ScripOfList extends Omit<WatchlistScripEntry, 'sSettings'> {
  nWatchListId?: string | number
  sCreatedBy?: string
  sSettings?: string | null
}

/** The owner id of the broker's lists, which all users see. */
export const broker = 'CHIEF'

/** Tokens are unique only within their segment. */
export const scripId = ({
  nMarketSegmentId,
  nToken,
}: Pick<WatchlistScripEntry, 'nMarketSegmentId' | 'nToken'>) => `${nMarketSegmentId}_${nToken}`

/** Removes duplicates: a scrip's last entry is kept, at the position of its first. */
export const eachOnce = <Entry extends WatchlistScripEntry>(entries: readonly Entry[]) => [
  ...new Map(entries.map((entry) => [scripId(entry), entry])).values(),
]

export function without<Entry extends WatchlistScripEntry>(
  entries: readonly Entry[],
  dropped: readonly Pick<WatchlistScripEntry, 'nMarketSegmentId' | 'nToken'>[],
) {
  const ids = new Set(dropped.map(scripId))
  return entries.filter((entry) => !ids.has(scripId(entry)))
}

/** Gives the added scrips sequence numbers after those of the existing ones. */
export function numberedAfter<Entry extends WatchlistScripEntry>(
  entries: readonly WatchlistScripEntry[],
  added: readonly Entry[],
) {
  const last = entries.reduce((largest, entry) => Math.max(largest, Number(entry.nSequenceNo) || 0), 0)
  return added.map((entry, i) => ({ ...entry, nSequenceNo: last + i + 1 }))
}

/** A list as the gateway sends it, or as the phone's mirror keeps it. */
export type ReceivedWatchlist = Partial<Omit<WatchlistProfile, 'scrips'>> & { scrips?: unknown }
/** Undefined when a reply has no list of them: that must not delete those on the phone. */
export const receivedLists: Kind<ReceivedWatchlist[] | undefined> = (lists) =>
  Array.isArray(lists) ? rows((list) => list as ReceivedWatchlist)(lists) : undefined

const settingsText: Kind<string | null> = (value) => (typeof value === 'string' ? value : null)
/** As it came, because servers write it in several ways. */
const deletedMark: Kind<boolean | number | string | undefined> = (value) =>
  typeof value === 'boolean' || typeof value === 'number' || typeof value === 'string' ? value : undefined

/** Some of the gateway's rows misspell the segment. */
const receivedEntry = record({
  nMarketSegmentId: token,
  nMarketSegmetId: token,
  nToken: token,
  nSequenceNo: count,
  sSettings: settingsText,
})
const entriesOf = rows((entry) => {
  const { nMarketSegmetId, nMarketSegmentId, ...rest } = receivedEntry(entry)
  return { ...rest, nMarketSegmentId: nMarketSegmentId === '' ? nMarketSegmetId : nMarketSegmentId }
})

const watchlist = record({
  id: text,
  _version: count,
  _deleted: deletedMark,
  _lastChangedAt: count,
  sSettings: settingsText,
  sWatchListName: typed,
  sUserId: text,
  sTenantId: text,
  bIsPrivate: flag,
  bIsDefault: flag,
  /** The phone's mirror keeps them as JSON text. */
  scrips: (scrips) => entriesOf(typeof scrips === 'string' ? JSON.parse(scrips) : scrips),
})

/** Null is how some servers write an empty list. */
const hasScrips = ({ scrips }: ReceivedWatchlist) =>
  scrips === null || Array.isArray(scrips) || typeof scrips === 'string'

/**
 * A list is saved as a whole. What the kinds don't name therefore stays as it came, and one that comes without its scrips
 * keeps those that the phone knows: the next change would otherwise delete them at the gateway.
 */
export function readWatchlist(received: ReceivedWatchlist) {
  const list = watchlist(received) as WatchlistProfile
  const known = hasScrips(received) ? undefined : g.User.watchlistProfile.get(list.id)
  return { ...list, scrips: eachOnce(known?.scrips ?? list.scrips) }
}
