import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import type { Numeric } from '@/market/numbers'

const orNothing = <Row>(rows: Row[]) => (rows.length ? rows : undefined)

/** The client's own lists; nothing when there are none. */
export const getWatchlistProfile = async () => orNothing(await AppsyncDbService.getWatchListProfiles())

/** The broker's lists; nothing when there are none. */
export const getGlobalWatchlistProfile = async () =>
  orNothing(await AppsyncDbService.getWatchListGlobalProfiles())

/** The reply as it came; its `data` is null when the list no longer exists. */
export const getWatchlistByWatchlistId = (listId: Numeric) =>
  AppsyncDbService.getWatchlistByWatchlistId(listId)

/** For a guest, who numbers his lists himself. */
export async function getNewWatchlistId() {
  if (!g.User.isGuestUser) return 1
  const lists = await AppsyncDbService.getWatchListProfiles()
  return 1 + Math.max(0, ...lists.map(({ id }) => Number(id) || 0))
}

/** Different underlyings, in the order in which they first come. */
export const getDistinctAssetToken = (rows: readonly { nAssetToken: Numeric }[]) => [
  ...new Set(rows.map(({ nAssetToken }) => nAssetToken).filter((token) => Number(token) !== 0)),
]

// Nothing is left for these to do: lists change as a whole.
export const getWatchlistAllProfileScrips = async () => {}
export const updateWatchlistScrip = async (_scrip?: unknown) => {}
export const deleteAllWatchlist = async () => {}
