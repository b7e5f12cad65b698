import type { WatchlistProfile, WatchlistProfileEntry, WatchlistScripEntry } from '@/core/records'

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

/** Some of the gateway's rows misspell the segment. */
type ReceivedEntry = WatchlistScripEntry & { nMarketSegmetId?: number | string }
/** As the gateway sends it, or as the phone's mirror keeps it: there the scrips are JSON text. */
export type ReceivedWatchlist = Omit<WatchlistProfile, 'scrips'> & {
  scrips?: ReceivedEntry[] | string | null
}

export function readWatchlist(received: ReceivedWatchlist): WatchlistProfile {
  const { scrips } = received
  const entries = (typeof scrips === 'string' ? (JSON.parse(scrips) as ReceivedEntry[] | null) : scrips) ?? []
  return {
    ...received,
    bIsPrivate: isTrue(received.bIsPrivate),
    bIsDefault: isTrue(received.bIsDefault),
    scrips: eachOnce(
      entries.map(({ nMarketSegmetId, ...entry }) => ({
        ...entry,
        nMarketSegmentId: entry.nMarketSegmentId ?? nMarketSegmetId,
      })),
    ),
  }
}

const isTrue = (flag: unknown) => [true, 1, '1', 'true'].includes(flag as string)
