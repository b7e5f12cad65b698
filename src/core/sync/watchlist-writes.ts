import { clsConstants } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { HttpService } from '@/core/http'
import type { clsUser, WatchlistProfile, WatchlistProfileEntry, WatchlistScripEntry } from '@/core/records'
import { g } from '@/core/state'
import { dataOf, isConflict, isGood, report, samePerson, syncBase, type SyncReply } from './gateway'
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
import { fetchOwnLists, getWatchlistByWatchlistId } from './watchlists'

const path = clsConstants.APPSYNC_WATCHLIST_URL

/** Runs a write and returns whether the change was stored; a failure is logged. */
async function stored(method: string, write: () => Promise<boolean>) {
  try {
    return await write()
  } catch (error) {
    report(method, error)
    return false
  }
}

/** Rejects if the user signs out during the request, so that its response can't change the next user's lists. */
async function forSameUser<Reply>(request: Promise<Reply>) {
  const isSameUser = samePerson()
  await request.catch(() => undefined)
  if (!isSameUser()) throw new Error('The user signed out before the response arrived.')
  return request
}

/** Sends the whole document; the gateway's new copy replaces the stored one. */
async function put(list: WatchlistProfile) {
  const reply = await forSameUser(HttpService.putJson<SyncReply<ReceivedWatchlist>>(syncBase(), path, list))
  if (!isGood(reply)) return false
  // What the reply leaves out is as it was sent, but for the version: the gateway has raised it.
  const copy = readWatchlist({ ...list, _version: undefined, ...dataOf(reply), id: list.id })
  putList(copy)
  if (copy._version === undefined) await refresh(list.id).catch(() => undefined)
  return true
}

/** After a conflict: takes the gateway's copy, so that the next change can succeed, or forgets a list that is gone. */
async function refresh(id: string) {
  const reply = await forSameUser(getWatchlistByWatchlistId(id))
  if (!isGood(reply)) return
  const { data } = reply
  if (data && !SqliteService.isDeleted(data)) {
    if (data._version !== storedCopy(id)?._version) replaceList(data)
    return
  }
  forget(id)
  if (String(g.userSelectedWatchlist?.nWatchListId) === id) g.userSelectedWatchlist = undefined
}

function forget(id: string) {
  dropList(id)
  removeFromMirror(id)
}

/** Asks after a change without a reply. The phone then has the gateway's copy, so the next change meets no conflict. */
async function isStoredAllTheSame(sent: WatchlistProfile) {
  await refresh(sent.id).catch(() => undefined)
  const now = storedCopy(sent.id)
  const contentOf = ({ sWatchListName, scrips }: WatchlistProfile) =>
    [sWatchListName, ...scrips.map((entry) => `${scripId(entry)}:${Number(entry.nSequenceNo)}`).sort()].join()
  return now !== undefined && now._version !== sent._version && contentOf(now) === contentOf(sent)
}

async function putOrRefresh(list: WatchlistProfile) {
  const isSameUser = samePerson()
  try {
    return await put(list)
  } catch (error) {
    if (isConflict(error)) await refresh(list.id)
    else if (isSameUser() && (await isStoredAllTheSame(list))) return true
    throw error
  }
}

const storedCopy = (id: string | number | undefined) => g.User.watchlistProfile.get(String(id))

/** Adds scrips to a list; a list without an id is created with them. `scripsToDrop` are removed in the same request. */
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

/** After a version conflict it retries on the newer copy, at most `repeats` times. */
async function addScrips(
  id: string,
  scrips: readonly WatchlistScripEntry[],
  scripsToDrop: readonly ScripOfList[],
  repeats = 3,
): Promise<boolean> {
  const list = storedCopy(id)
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
    const current = storedCopy(id)
    // The newer copy may have been there already: two changes of this app can overlap.
    if (!current || current._version === _version) return false
    // A time of 0 would mean a full sync and clear the other lists.
    const time = current._lastChangedAt || 1
    void inTurn(() => SqliteService.insertItems('watchlist', [current], 'deleteUserWatchlist', time))
    return addScrips(id, scrips, scripsToDrop, repeats - 1)
  }
}

/** Create requests that got no response, as list name → scrips sent. The gateway may have stored them all the same. */
const unconfirmedCreates = new WeakMap<clsUser, Map<string, readonly WatchlistScripEntry[]>>()

function unconfirmed() {
  if (!unconfirmedCreates.has(g.User)) unconfirmedCreates.set(g.User, new Map())
  return unconfirmedCreates.get(g.User)!
}

/** Stores the lists that unconfirmed requests did create, and returns them. Rejects if the gateway can't be asked. */
async function recoverCreatedLists() {
  const lists = await forSameUser(fetchOwnLists())
  const created = lists.filter(({ sWatchListName }) => unconfirmed().has(sWatchListName))
  created.forEach(replaceList)
  return created
}

/** Finishes a create whose first response was lost. The user may have changed the selection of scrips since. */
async function finishCreate(list: WatchlistProfile, scrips: readonly WatchlistScripEntry[]) {
  const added = without(eachOnce(scrips), list.scrips)
  const dropped = without(unconfirmed().get(list.sWatchListName) ?? [], scrips)
  if ((added.length || dropped.length) && !(await addScrips(list.id, added, dropped))) return false
  unconfirmed().delete(list.sWatchListName)
  g.userSelectedWatchlist = asEntry(storedCopy(list.id) ?? list)
  return true
}

async function createList(list: ListToSave, scrips: readonly WatchlistScripEntry[]) {
  const name = list.sWatchListName
  if (unconfirmed().size) {
    const created = (await recoverCreatedLists()).find(({ sWatchListName }) => sWatchListName === name)
    if (created) return finishCreate(created, scrips)
  }
  const wanted = {
    sWatchListName: name,
    bIsPrivate: list.bIsPrivate,
    bIsDefault: list.bIsDefault,
    sUserId: list.sCreatedBy,
    sTenantId: list.nTenantId,
    scrips: eachOnce(scrips),
    sSettings: null,
  }
  unconfirmed().set(name, scrips)
  const reply = await forSameUser(
    HttpService.postJson<SyncReply<ReceivedWatchlist>>(syncBase(), path, {
      ...wanted,
      refWatchlistId: list.refWatchlistId,
    }),
  )
  const copy = dataOf(reply)
  // The list may be there although the reply doesn't name it: the next attempt looks for it.
  if (!isGood(reply) || copy.id) unconfirmed().delete(name)
  if (!isGood(reply) || !copy.id) return false
  const created = readWatchlist({ ...wanted, ...copy })
  putList(created)
  g.userSelectedWatchlist = asEntry(created)
  return true
}

/** Changes a list's name or flags. */
export const updateWatchListProfile = (list: WatchlistProfileEntry) =>
  stored('updateWatchListProfile', async () => {
    const { nWatchListId, sWatchListName, bIsPrivate, bIsDefault } = list
    if (g.User.isGuestUser) return renameGuestList(String(nWatchListId), sWatchListName)
    const copy = storedCopy(nWatchListId)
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
    if (!storedCopy(id)) return false
    // By the version the gateway tells whether another device has changed the list since.
    if (storedCopy(id)?._version === undefined) await refresh(id)
    const copy = storedCopy(id)
    if (!copy) return true
    try {
      const version = copy._version === undefined ? '' : `&_version=${copy._version}`
      const query = `?id=${encodeURIComponent(id)}${version}`
      const reply = await forSameUser(HttpService.deleteJson<SyncReply<unknown>>(syncBase(), path + query))
      if (isGood(reply)) forget(id)
      return isGood(reply)
    } catch (error) {
      if (!isConflict(error)) throw error
      // Deleted or changed elsewhere. A changed list stays, so that the user sees it before deleting it again.
      await refresh(id)
      if (storedCopy(id)) throw error
      return true
    }
  })

/** Removes scrips from the list that the first of them names. */
export const deleteWatchListScrip = (scrips: readonly ScripOfList[]) =>
  stored('deleteWatchListScrip', async () => {
    const id = String(scrips[0]?.nWatchListId)
    if (g.User.isGuestUser) return deleteGuestScrips(id, scrips)
    const copy = storedCopy(id)
    if (!copy) return false
    return putOrRefresh({ ...copy, scrips: eachOnce(without(copy.scrips, scrips)) })
  })

/** Applies the given sequence numbers; with `dropMissing`, scrips that are not given are removed. */
export const reorderWatchListScrip = (
  id: string | number,
  scrips: readonly ScripOfList[],
  dropMissing: boolean,
) =>
  stored('reorderWatchListScrip', async () => {
    if (g.User.isGuestUser) return replaceGuestScrips(String(id), scrips)
    const copy = storedCopy(id)
    if (!copy) return false
    const given = new Map(scrips.map((scrip) => [scripId(scrip), scrip.nSequenceNo]))
    const kept = dropMissing ? copy.scrips.filter((entry) => given.has(scripId(entry))) : copy.scrips
    const ordered = kept.map((entry) => ({
      ...entry,
      nSequenceNo: given.get(scripId(entry)) || entry.nSequenceNo,
    }))
    return putOrRefresh({ ...copy, scrips: eachOnce(ordered) })
  })
