import { CommonMethods } from '@/core/common'
import type { WatchlistProfile, WatchlistProfileEntry, WatchlistScripEntry } from '@/core/records'
import { asEntry } from '@/core/sync/watchlist-store'
import { WatchlistService } from '@/services/watchlists'

/** A list of the broker's that can be taken over. */
export interface GlobalWatchlistCard extends WatchlistProfileEntry {
  nWatchListId: string
  /** How many clients have it: "12.5K", or nothing. */
  nSubscibeCount: string
  nScrips: WatchlistScripEntry[]
}

/** The broker's lists that are open to everybody. */
export async function readyMadeLists() {
  const lists = (await WatchlistService.getGlobalWatchlistProfile()) ?? []
  return lists.filter(({ bIsPrivate }) => String(bIsPrivate) === 'false').map(asCard)
}

const asCard = (list: WatchlistProfile): GlobalWatchlistCard => ({
  ...asEntry(list),
  nSubscibeCount: subscribers(list),
  nScrips: list.scrips.toSorted((a, b) => Number(a.nSequenceNo) - Number(b.nSequenceNo)),
})

function subscribers({ sSettings, sTenantId }: WatchlistProfile) {
  if (Number(sTenantId) === 0) return ''
  try {
    const { subCount } = JSON.parse(sSettings || '{}') as { subCount?: number }
    return Number(subCount) > 0 ? CommonMethods.kFormatterOI(Number(subCount)) : ''
  } catch {
    return ''
  }
}
