import type { WatchlistProfileEntry } from '@/core/records'
import { g } from '@/core/state'

const builtIn = (nWatchListId: number, sWatchListName: string): WatchlistProfileEntry => ({
  nWatchListId,
  sWatchListName,
  bIsPrivate: 'false',
  bIsDefault: 'false',
  sCreatedBy: '',
  nTenantId: '',
})

/** Scrips with corporate events and recommendations. */
export const dontMissId = 1000
export const eventProfile = builtIn(dontMissId, "Don't Miss")
export const myHoldingsId = 1001
export const holdingsProfile = builtIn(myHoldingsId, 'My Holdings')

/** Lists are named by number or text, from the phone's storage always by text. */
export const isSameList = (a: string | number | undefined, b: string | number | undefined) =>
  a !== undefined && String(a) === String(b)

export const isBuiltIn = ({ nWatchListId }: WatchlistProfileEntry) =>
  isSameList(nWatchListId, dontMissId) || isSameList(nWatchListId, myHoldingsId)

/** Only these can be filled, emptied, put in order, renamed and deleted. */
export const isOwn = (list: WatchlistProfileEntry) =>
  !!list.sCreatedBy && list.sCreatedBy === g.User.APPSyncID
