/*
 * Runs the edit of a scrip list against a fake gateway that answers the HTTP requests. The list
 * exists twice, on the server and in the user's profile, and the tests change one or both to play
 * another device or a lost connection. Most results are read from the server's copy, sorted by
 * sequence number.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { clsUser, type WatchlistProfile } from '@/core/records'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { FakeGateway } from '@/core/sync/testing/fake-gateway'
import { http } from '@/platform/http'
import { scripStore } from '@/services/scrips'
import { ScripListEdit } from './scrip-list-edit'

const { modal, root } = vi.hoisted(() => ({ modal: vi.fn(), root: vi.fn() }))
vi.mock('@/ui/overlays', async (original) => ({ ...(await original<object>()), modal }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), root, back: vi.fn() }))

const day = 86_400
/**
 * Seconds since the start of 1980 in UTC, the scale in which the expiry dates below are given.
 */
const now = Math.floor((Date.now() - Date.UTC(1980, 0, 1)) / 1000)
/** 4 expired long ago, 5 is not in the master. */
const expiries: Record<string, number> = { 1: 0, 2: 0, 3: now + 30 * day, 4: now - 30 * day, 6: 0 }
const entry = (nToken: number, nSequenceNo: number) => ({
  nMarketSegmentId: 1,
  nToken,
  nSequenceNo,
  sSettings: null,
})
const stored: WatchlistProfile = {
  id: 'x',
  sWatchListName: 'X',
  bIsPrivate: true,
  bIsDefault: false,
  _version: 1,
  sUserId: 'A_1',
  sTenantId: '1',
  sSettings: null,
  scrips: [1, 2, 3, 4, 5].map((token) => entry(token, token)),
}

let server: FakeGateway
const said = vi.spyOn(toastservice, 'showAtBottom')
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: async () => true }))

beforeEach(async () => {
  vi.clearAllMocks()
  // Only `setTimeout` is faked, for the pause after a successful save; the clock stays real, as
  // `now` was computed from it.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // `saveWithProgress` closes the sheet that it gets, so the replacement must have a `close`.
  modal.mockReturnValue({ close: async () => {} })
  said.mockImplementation(() => {})
  await LocalStorageService.clearStorage()
  g.ClearGlobalObjects()
  g.User = Object.assign(new clsUser(), { userId: 'A', APPSyncID: 'A_1', sessionId: 'token' })
  Object.assign(g, { ComId: '1', SubComId: '', cacheRoutes: [], encKeyServer: '' })
  g.dConfigMaster.Clear()
  d.NetWorkConnected = true
  server = new FakeGateway(() => 'A_1')
  vi.spyOn(http, 'request').mockImplementation((request) => server.answer(request))
  // Each side gets its own clone, so a change to one reaches neither the other nor `stored`.
  server.lists.set('x', structuredClone(stored))
  g.User.watchlistProfile.set('x', structuredClone(stored))
  vi.spyOn(scripStore, 'getScrips').mockImplementation(async (_query, { scrips }) =>
    scrips.flatMap(({ token }) =>
      String(token) in expiries ? [scrip({ nToken: String(token), nExpiryDate: expiries[token] })] : [],
    ),
  )
})

async function open(type: 'REMOVE' | 'REORDER') {
  const profile = { nWatchListId: 'x', sWatchListName: 'X', sCreatedBy: 'A_1', nTenantId: '1' }
  const list = new ScripListEdit({ profile: { ...profile, bIsPrivate: true, bIsDefault: false }, type })
  await list.load()
  return list
}
async function save(list: ScripListEdit) {
  // Not awaited yet: a successful save waits for a faked timer, which only the next line lets run
  // out.
  const saving = list.done()
  await vi.runAllTimersAsync()
  await saving
}
const tokens = (list: ScripListEdit) => list.all.map(({ scripDetail }) => Number(scripDetail.scripDet.token))
/**
 * The default is evaluated at each call and so reads the server's list as it is then.
 */
const inOrder = (scrips = server.lists.get('x')!.scrips) =>
  scrips.toSorted((a, b) => Number(a.nSequenceNo) - Number(b.nSequenceNo)).map(({ nToken }) => Number(nToken))

test('a scrip that has no row, or came from another device, is still there after a reorder with a removal', async () => {
  const list = await open('REORDER')
  // Scrip 5 is not found, which leaves four; 4 counts but has expired, which leaves three rows.
  expect([list.count, tokens(list)]).toEqual([4, [1, 2, 3]])
  const newer = server.change(server.lists, { ...stored, scrips: [...stored.scrips, entry(6, 6)] })
  // The user's copy gets the new version too, so this save meets no conflict.
  g.User.watchlistProfile.set('x', newer)

  list.doReorder(list.all.toReversed())
  list.removeScrip(list.all[1]!)
  await save(list)
  // The rows become 3, 2, 1 and lose 2. Then 5 and 6 follow, which the screen had not loaded; 4
  // was loaded but has no row, so it is not named and goes.
  expect(inOrder()).toEqual([3, 1, 5, 6])
  expect(root).toHaveBeenCalledOnce()
})

test('what another device has changed meanwhile is shown before the edit is saved', async () => {
  const list = await open('REORDER')
  list.removeScrip(list.all[0]!)
  // Only the server changes here, so the save is based on an old version.
  server.change(server.lists, { ...stored, scrips: stored.scrips.slice(0, 2) })
  await save(list)
  expect(said).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('changed on another device'))
  // Nothing was removed yet: the reload dropped row 3 and kept the mark on 1, which the second
  // save then carries out.
  expect([tokens(list), list.marked.length, inOrder()]).toEqual([[1, 2], 1, [1, 2]])

  await save(list)
  expect(inOrder()).toEqual([2])
})

// Here the list is kept in local storage, and the result is read back from there.
test('a guest’s scrips without a row survive a new order too', async () => {
  g.User.isGuestUser = true
  const key = 'A_1_WATCHLIST'
  await LocalStorageService.setItem(key, [stored])
  const list = await open('REORDER')
  list.doReorder(list.all.toReversed())
  await save(list)
  const [kept] = (await LocalStorageService.getItem<WatchlistProfile[]>(key))!
  expect(inOrder(kept!.scrips)).toEqual([3, 2, 1, 5])
})

test('where the newest scrip stands first, "Done" without a move leaves the list as it is', async () => {
  g.dConfigMaster.Add('APP_WATCHLIST_ADDSCRIP_FOCUS', 'TRUE')
  const list = await open('REORDER')
  expect(tokens(list)).toEqual([3, 2, 1])
  // Without marks a reorder still saves, and numbers the rows again; the numbering must fit the
  // reversed display.
  await save(list)
  g.profileScrip.Clear()
  expect(tokens(await open('REORDER'))).toEqual([3, 2, 1])
})

test.each(['REMOVE', 'REORDER'] as const)(
  '%s: what could not be stored is not told as done, and can be tried again as it was',
  async (type) => {
    const list = await open(type)
    list.removeScrip(list.all[0]!)
    server.connected = false
    await save(list)
    expect(said).toHaveBeenCalledExactlyOnceWith('Something went wrong, Kindly Try Again')
    expect(root).not.toHaveBeenCalled()
    // The failed save loads the list again, which must keep the mark.
    expect([tokens(list), list.marked.length]).toEqual([[1, 2, 3], 1])

    server.connected = true
    await save(list)
    expect(root).toHaveBeenCalledOnce()
    // A removal names only scrip 1, so the expired 4 stays. A reorder names what is to stay, and 4
    // is not among it.
    expect(inOrder()).toEqual(type === 'REMOVE' ? [2, 3, 4, 5] : [2, 3, 5])
  },
)

test('rows that never came are not stored as an empty list; the last row can’t be marked', async () => {
  // Fails the first load only, so there are no rows and `done` returns without saving.
  vi.mocked(scripStore.getScrips).mockRejectedValueOnce(new Error('offline'))
  const list = await open('REORDER')
  await save(list)
  expect(inOrder()).toEqual([1, 2, 3, 4, 5])

  await list.load()
  for (const row of list.all) list.removeScrip(row)
  // Scrips 1 and 2 can be marked; the mark on 3 is taken back with the toast.
  expect(list.marked).toHaveLength(2)
  expect(said).toHaveBeenCalledExactlyOnceWith('Cannot remove all scrip from profile.')
})
