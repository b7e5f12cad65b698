import { heldShares } from '@/account/holdings'
import { toastservice } from '@/core/dialogs'
import { clsScripObject, type clsScripDetail, type WatchlistProfileEntry } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { WatchlistService } from '@/services'
import { lookUpScrips } from '@/services/scrips'

// These reject when they fail: a list that could not be loaded is no empty one.

export const scripsOfOwnList = async ({ nWatchListId, sCreatedBy }: WatchlistProfileEntry) =>
  (await WatchlistService.getWatchlistProfileScrip(nWatchListId, sCreatedBy)) ?? []

/** The scrips of "My Holdings"; looked up once per login. */
export async function heldScrips(): Promise<clsScripDetail[]> {
  const { User } = g
  if (!User.HoldingScrips.length) {
    // The holdings name their segment as the app does; the master knows it by the mapped id.
    const rows = heldShares().map((row) => ({
      nMarketSegmentId: row.nMapMarketSegmentId,
      nToken: row.nToken,
    }))
    const found = await lookUpScrips(rows)
    User.HoldingScrips = found.map((scripDetail) => Object.assign(new clsScripObject(), { scripDetail }))
  }
  return User.HoldingScrips.map(({ scripDetail }) => scripDetail)
}

/** A guest's lists are stored on the device only; just the allowed segments can have changed. */
export async function scripsForGuest(list: WatchlistProfileEntry) {
  g.profileScrip.Remove(String(list.nWatchListId))
  const all = await scripsOfOwnList(list)
  const allowed = all.filter(({ scripDet }) => settings.guestSegments.includes(String(scripDet.MktSegId)))
  if (all.length && !allowed.length) toastservice.showAtBottom("Some segment's are not allowed.")
  g.profileScrip.Add(String(list.nWatchListId), allowed)
  return allowed
}
