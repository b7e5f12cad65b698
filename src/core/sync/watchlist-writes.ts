import { clsConstants } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { HttpService } from '@/core/http'
import type { WatchlistProfile, WatchlistProfileEntry, WatchlistScripEntry } from '@/core/records'
import { g } from '@/core/state'
import { isConflict, isGood, report, samePerson, syncBase, type SyncReply } from './gateway'
import {
  deleteGuestList,
  deleteGuestScrips,
  renameGuestList,
  replaceGuestScrips,
  saveGuestScrips,
} from './guest-watchlists'
import { inTurn, removeFromMirror } from './mirror'
import {
  eachOnce,
  numberedAfter,
  readWatchlist,
  scripId,
  without,
  type ListToSave,
  type ReceivedWatchlist,
  type ScripOfList,
} from './watchlist-document'
import { asEntry, dropList, putList, replaceList } from './watchlist-store'
import { getWatchlistByWatchlistId } from './watchlists'

const path = clsConstants.APPSYNC_WATCHLIST_URL

/** Every write answers whether the change is stored, and reports why not. */
async function stored(method: string, write: () => Promise<boolean>) {
  try {
    return await write()
  } catch (error) {
    report(method, error)
    return false
  }
}

/** The answer to a request, or a failure when the client has left meanwhile: it must not reach the next one's lists. */
async function whileHere<Reply>(request: Promise<Reply>) {
  const isStillThere = samePerson()
  await request.catch(() => undefined)
  if (!isStillThere()) throw new Error('The client has left before the answer came.')
  return request
}

/** Sends the whole document; the gateway's new copy takes the place of the stored one. */
async function put(list: WatchlistProfile) {
  const reply = await whileHere(HttpService.putJson<SyncReply<ReceivedWatchlist>>(syncBase(), path, list))
  if (!isGood(reply)) return false
  if (reply.data) putList(readWatchlist(reply.data))
  return true
}

/** After a conflict: takes the gateway's copy, so that the next change can succeed, or forgets a list that is gone. */
async function refresh(id: string) {
  const reply = await whileHere(getWatchlistByWatchlistId(id))
  if (!isGood(reply)) return
  const { data } = reply
  if (data && !SqliteService.isDeleted(data)) {
    if (data._version !== ownCopy(id)?._version) replaceList(readWatchlist(data))
    return
  }
  forget(id)
  if (String(g.userSelectedWatchlist?.nWatchListId) === id) g.userSelectedWatchlist = undefined
}

function forget(id: string) {
  dropList(id)
  removeFromMirror(id)
}

async function putOrRefresh(list: WatchlistProfile) {
  try {
    return await put(list)
  } catch (error) {
    if (isConflict(error)) await refresh(list.id)
    throw error
  }
}

const ownCopy = (id: string | number | undefined) => g.User.watchlistProfile.get(String(id))

/** Adds scrips to a list; one without an id is made with them. The dropped scrips leave it in the same step. */
export const saveWatchListProfileScrips = (
  list: ListToSave,
  scrips: readonly WatchlistScripEntry[],
  scripsToDrop: readonly ScripOfList[] = [],
) =>
  stored('saveWatchListProfileScrips', () => {
    if (g.User.isGuestUser) return saveGuestScrips(list, scrips, scripsToDrop)
    const entries = scrips.map(({ nMarketSegmentId, nToken, nSequenceNo, sSettings }) => ({
      nMarketSegmentId,
      nToken,
      nSequenceNo,
      sSettings,
    }))
    return list.nWatchListId
      ? addScrips(String(list.nWatchListId), entries, scripsToDrop)
      : createList(list, entries)
  })

/** Repeated on the newer copy when the list has been changed meanwhile, but not for ever. */
async function addScrips(
  id: string,
  scrips: readonly WatchlistScripEntry[],
  scripsToDrop: readonly ScripOfList[],
  repeats = 3,
): Promise<boolean> {
  const list = ownCopy(id)
  if (!list) return false
  const present = eachOnce(list.scrips)
  const { sWatchListName, bIsPrivate, bIsDefault, _version, sUserId, sTenantId, sSettings } = list
  try {
    return await put({
      id,
      sWatchListName,
      bIsPrivate,
      bIsDefault,
      _version,
      sUserId,
      sTenantId,
      sSettings,
      scrips: [...without(present, scripsToDrop), ...numberedAfter(present, scrips)],
    })
  } catch (error) {
    if (!isConflict(error) || repeats === 0) throw error
    await refresh(id)
    const current = ownCopy(id)
    // The newer copy may have been there already: two changes of this app can overlap.
    if (!current || current._version === _version) return false
    // One changed list: any time but 0 leaves the others alone.
    const time = current._lastChangedAt || 1
    void inTurn(() => SqliteService.insertItems('watchlist', [current], 'deleteUserWatchlist', time))
    return addScrips(id, scrips, scripsToDrop, repeats - 1)
  }
}

async function createList(list: ListToSave, scrips: readonly WatchlistScripEntry[]) {
  const wanted = {
    sWatchListName: list.sWatchListName,
    bIsPrivate: list.bIsPrivate,
    bIsDefault: list.bIsDefault,
    sUserId: list.sCreatedBy,
    sTenantId: list.nTenantId,
    scrips: eachOnce(scrips),
    sSettings: null,
    refWatchlistId: list.refWatchlistId,
  }
  const reply = await whileHere(HttpService.postJson<SyncReply<ReceivedWatchlist>>(syncBase(), path, wanted))
  if (!isGood(reply) || !reply.data) return false
  const created = readWatchlist(reply.data)
  putList(created)
  g.userSelectedWatchlist = asEntry(created)
  return true
}

/** A new name, or other flags. */
export const updateWatchListProfile = (list: WatchlistProfileEntry) =>
  stored('updateWatchListProfile', async () => {
    const { nWatchListId, sWatchListName, bIsPrivate, bIsDefault } = list
    if (g.User.isGuestUser) return renameGuestList(String(nWatchListId), sWatchListName)
    const copy = ownCopy(nWatchListId)
    if (!copy) return false
    try {
      const scrips = eachOnce(copy.scrips)
      return await putOrRefresh({ ...copy, scrips, sWatchListName, bIsPrivate, bIsDefault })
    } catch (error) {
      // The next sync brings the row as the other device has left it.
      if (isConflict(error)) removeFromMirror(copy.id)
      throw error
    }
  })

export const deleteWatchList = ({ nWatchListId }: Pick<WatchlistProfileEntry, 'nWatchListId'>) =>
  stored('deleteWatchList', async () => {
    const id = String(nWatchListId)
    if (g.User.isGuestUser) return deleteGuestList(id)
    const copy = ownCopy(id)
    if (!copy) return false
    try {
      const query = `?id=${encodeURIComponent(id)}&_version=${copy._version}`
      const reply = await whileHere(HttpService.deleteJson<SyncReply<unknown>>(syncBase(), path + query))
      if (isGood(reply)) forget(id)
      return isGood(reply)
    } catch (error) {
      if (isConflict(error)) forget(id)
      throw error
    }
  })

/** All scrips are of the list that the first one names. */
export const deleteWatchListScrip = (scrips: readonly ScripOfList[]) =>
  stored('deleteWatchListScrip', async () => {
    const id = String(scrips[0]?.nWatchListId)
    if (g.User.isGuestUser) return deleteGuestScrips(id, scrips)
    const copy = ownCopy(id)
    if (!copy) return false
    return putOrRefresh({ ...copy, scrips: eachOnce(without(copy.scrips, scrips)) })
  })

/** Takes the sequence numbers of the given scrips; those that are not given may be dropped on the way. */
export const reorderWatchListScrip = (
  id: string | number,
  scrips: readonly ScripOfList[],
  dropMissing: boolean,
) =>
  stored('reorderWatchListScrip', async () => {
    if (g.User.isGuestUser) return replaceGuestScrips(String(id), scrips)
    const copy = ownCopy(id)
    if (!copy) return false
    const given = new Map(scrips.map((scrip) => [scripId(scrip), scrip.nSequenceNo]))
    const kept = dropMissing ? copy.scrips.filter((entry) => given.has(scripId(entry))) : copy.scrips
    const ordered = kept.map((entry) => ({
      ...entry,
      nSequenceNo: given.get(scripId(entry)) || entry.nSequenceNo,
    }))
    return putOrRefresh({ ...copy, scrips: eachOnce(ordered) })
  })
