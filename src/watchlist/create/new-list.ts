import type { WatchlistProfile, WatchlistScripEntry } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { WatchlistService } from '@/services/watchlists'
import { saveWithProgress, showWatchlists } from '../progress'
import type { Step } from '../progress/steps'

/** Names are the same whatever their case and the blanks around them. */
export const plain = (name: string) => name.trim().toUpperCase()

export const nameIsTaken = 'Looks like this watchlist already exists. Try using a different name.'
const builtIn = ['MYHOLDINGS', 'DONTMISS', 'MY HOLDINGS', "DON'T MISS"]

/** Why a person with these lists can't have another one of this name; nothing when he can. */
export function refusal(name: string, lists: readonly Pick<WatchlistProfile, 'sWatchListName'>[]) {
  if (lists.some((list) => plain(list.sWatchListName) === plain(name))) return nameIsTaken
  if (builtIn.includes(plain(name))) return 'Watchlist name cannot rename as system name.'
  if (lists.length >= settings.watchlists) return 'Watchlist limit reached! Try reviewing your watchlists!'
  return undefined
}

/** Makes the list and shows it. False when it could not be stored; then nothing has changed. */
export async function saveNewList(
  first: Step,
  sWatchListName: string,
  scrips: readonly WatchlistScripEntry[],
  refWatchlistId?: string,
) {
  const list = {
    ...{ sWatchListName, bIsPrivate: true, bIsDefault: false, refWatchlistId },
    ...{ sCreatedBy: g.User.APPSyncID, nTenantId: g.ComId },
  }
  const isStored = await saveWithProgress(first, async () => {
    await WatchlistService.addNewWatchlist(list)
    return WatchlistService.addWatchlistScrip(list, scrips)
  })
  if (isStored) showWatchlists()
  return isStored === true
}
