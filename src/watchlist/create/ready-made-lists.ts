import { CommonMethods } from '@/core/common'
import type { WatchlistProfile, WatchlistProfileEntry, WatchlistScripEntry } from '@/core/records'
import { WatchlistService } from '@/services/watchlists'

/** A list of the broker's that can be taken over. */
export interface GlobalWatchlistCard extends WatchlistProfileEntry {
  nWatchListId: string
  /** How many clients have it: "12.5K", or nothing. */
  nSubscibeCount: string
  nScrips: WatchlistScripEntry[]
}

const pause = 500

/** The broker's lists; while the first sync still runs they may need a moment. */
export async function readyMadeLists(tries = 4): Promise<GlobalWatchlistCard[]> {
  const lists = await WatchlistService.getGlobalWatchlistProfile()
  if (lists) return lists.filter(({ bIsPrivate }) => String(bIsPrivate) === 'false').map(asCard)
  if (tries <= 1) return []
  await new Promise((resolve) => setTimeout(resolve, pause))
  return readyMadeLists(tries - 1)
}

const asCard = (list: WatchlistProfile): GlobalWatchlistCard => ({
  nWatchListId: list.id,
  sWatchListName: list.sWatchListName,
  bIsPrivate: list.bIsPrivate,
  bIsDefault: list.bIsDefault,
  sCreatedBy: list.sUserId,
  nTenantId: list.sTenantId,
  nSubscibeCount: subscribers(list),
  nScrips: list.scrips.toSorted((a, b) => a.nSequenceNo - b.nSequenceNo),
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
