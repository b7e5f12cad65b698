import type { WatchlistProfile, WatchlistScripEntry } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { WatchlistService } from '@/services/watchlists'
import type { Step } from '../progress/steps'
import { saveWithProgress, showWatchlists } from '../public/save-progress'

/** Names are the same whatever their case and the blanks around them. */
export const plain = (name: string) => name.trim().toUpperCase()

export const nameIsTaken = 'Looks like this watchlist already exists. Try using a different name.'
export const limitReached = 'Watchlist limit reached! Try reviewing your watchlists!'
const nameIsBuiltIn = 'Watchlist name cannot rename as system name.'

type Lists = readonly Pick<WatchlistProfile, 'sWatchListName'>[]

export const ownLists = async () => (await WatchlistService.getWatchlistProfile()) ?? []
export const isFull = (lists: Lists) => lists.length > 0 && lists.length >= settings.watchlists

/** Returns why a user with these lists can't create one with the typed name, or undefined. */
export function refusalOfName(name: string, lists: Lists) {
  if (!lists.length) return undefined
  if (lists.some((list) => plain(list.sWatchListName) === plain(name))) return nameIsTaken
  if (['MYHOLDINGS', 'DONTMISS'].includes(plain(name))) return nameIsBuiltIn
  return isFull(lists) ? limitReached : undefined
}

/** The same for a copy, whose name is taken as it comes, with its blanks and signs. */
export function refusalOfCopy(name: string, lists: Lists) {
  if (lists.some((list) => list.sWatchListName.toUpperCase() === name.toUpperCase())) return nameIsTaken
  if (['My Holdings', "Don't Miss"].includes(name)) return nameIsBuiltIn
  return isFull(lists) ? limitReached : undefined
}

/** Creates the list and shows it. After a failure the user gets a toast and stays on the screen. */
export async function saveNewList(
  first: Step,
  sWatchListName: string,
  scrips: readonly WatchlistScripEntry[],
  refWatchlistId?: string,
) {
  const list = {
    sWatchListName,
    bIsPrivate: true,
    bIsDefault: false,
    refWatchlistId,
    sCreatedBy: g.User.APPSyncID,
    nTenantId: g.ComId,
  }
  const isStored = await saveWithProgress(first, async () => {
    await WatchlistService.addNewWatchlist(list)
    return WatchlistService.addWatchlistScrip(list, scrips)
  })
  if (isStored) showWatchlists()
}
