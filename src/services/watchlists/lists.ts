import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import type { Numeric } from '@/market/figures/numbers'

const orNothing = <Row>(rows: Row[]) => (rows.length ? rows : undefined)

/** The user's own lists; undefined when there are none. */
export const getWatchlistProfile = async () => orNothing(await AppsyncDbService.getWatchListProfiles())

/** The broker's lists; undefined when there are none. */
export const getGlobalWatchlistProfile = async () =>
  orNothing(await AppsyncDbService.getWatchListGlobalProfiles())

/** The raw response; its `data` is null when the list no longer exists. */
export const getWatchlistByWatchlistId = (listId: Numeric) =>
  AppsyncDbService.getWatchlistByWatchlistId(listId)

/** The next free list id of a guest. For other users the gateway assigns the ids. */
export async function getNewWatchlistId() {
  if (!g.User.isGuestUser) return 1
  const lists = await AppsyncDbService.getWatchListProfiles()
  return 1 + Math.max(0, ...lists.map(({ id }) => Number(id) || 0))
}

/** The distinct underlyings' tokens, in order of first appearance. */
export const getDistinctAssetToken = (rows: readonly { nAssetToken: Numeric }[]) => [
  ...new Set(rows.map(({ nAssetToken }) => nAssetToken).filter((token) => Number(token) !== 0)),
]

// These do nothing, because lists are read and saved as whole documents.
export const getWatchlistAllProfileScrips = async () => {}
export const updateWatchlistScrip = async (_scrip?: unknown) => {}
export const deleteAllWatchlist = async () => {}
