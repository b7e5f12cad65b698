import { clsConstants } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import type { WatchlistProfileEntry, WatchlistScripEntry } from '@/core/records'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import type { Numeric } from '@/market/figures/numbers'
import { callsOf, unread } from '../gateway'
import { keyOfRow, keyOfScrip } from '../scrips'

type ListToSave = Parameters<typeof AppsyncDbService.saveWatchListProfileScrips>[0]
type ListedScrip = Parameters<typeof AppsyncDbService.deleteWatchListScrip>[0][number]

// These return whether the change was stored. The cached scrips of a list (`g.profileScrip`) are updated only if it was.

/** A list is created together with its first scrips, by `addWatchlistScrip`. */
export const addNewWatchlist = AppsyncDbService.saveWatchListProfile

export async function addWatchlistScrip(
  list: ListToSave,
  scrips: readonly WatchlistScripEntry[],
  scripsToDrop: readonly ListedScrip[] = [],
) {
  const stored = await AppsyncDbService.saveWatchListProfileScrips(list, scrips, scripsToDrop)
  if (stored) g.profileScrip.Remove(String(list.nWatchListId))
  return stored
}

/** Removes scrips from the list that the first of them names. */
export async function deleteWatchlistScrip(scrips: readonly ListedScrip[]) {
  const id = String(scrips[0]?.nWatchListId)
  const stored = await AppsyncDbService.deleteWatchListScrip(scrips)
  const kept = g.profileScrip.getItem(id)
  if (stored && kept) {
    const gone = new Set(scrips.map(keyOfRow))
    const left = kept.filter((scrip) => !gone.has(keyOfScrip(scrip)))
    g.profileScrip.Add(id, left)
  }
  return stored
}

export async function deleteWatchlist(list: Pick<WatchlistProfileEntry, 'nWatchListId'>) {
  const stored = await AppsyncDbService.deleteWatchList(list)
  if (stored) g.profileScrip.Remove(list.nWatchListId)
  return stored
}

/** Changes a list's name or flags. */
export const updatProfileName = (list: WatchlistProfileEntry) => AppsyncDbService.updateWatchListProfile(list)

/** Applies the scrips' sequence numbers; `dropMissing` removes the scrips that are not given. Rejects on failure. */
export async function reorderWatchListScrip(
  listId: Numeric,
  scrips: readonly ListedScrip[],
  dropMissing = false,
) {
  if (!(await AppsyncDbService.reorderWatchListScrip(listId, scrips, dropMissing))) {
    throw 'Something went wrong, Kindly Try Again'
  }
  const kept = g.profileScrip.getItem(listId)
  if (kept) {
    const known = new Map(kept.map((scrip) => [keyOfScrip(scrip), scrip]))
    g.profileScrip.Add(
      listId,
      scrips.flatMap((scrip) => known.get(keyOfRow(scrip)) ?? []),
    )
  }
  return true
}

const { post } = callsOf('WatchlistService', () => clsConstants.NONTRANSACTIONAL)

/** Saves the default list on the gateway. A guest's is stored only on the phone. */
export async function updateDefaultProfile(choice: object) {
  if (g.User.isGuestUser) return true
  const reply = await post('updateDefaultProfile', clsConstants.C_S_API_UPDATE_PROFILE_SCRIP, choice, unread)
  if (reply.status === 'success') return true
  if (reply.errorString) toastservice.showAtBottom(reply.errorString)
  throw reply.errorString
}
