/*
 * Runs the watchlist service against a fake gateway and counts how often the scrip master is
 * asked. Two lists, one of the user's own and one of the broker's, are put both on that gateway
 * and in the signed-in user's state before a test starts. Tests that expect a single look-up read
 * a list first, because a later read can use the cached scrips just when an earlier one has stored
 * them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  clsUser,
  type ScripMasterRow,
  type WatchlistProfile,
  type WatchlistProfileEntry,
} from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { FakeGateway } from '@/core/sync/testing/fake-gateway'
import { http } from '@/platform/http'
import { WatchlistService as w } from '.'
import { scripStore } from '../scrips'
import { checkCalls, row } from '../testing/check-calls'

const profile = { profile_name: 'Mine' } as never
const funds = 'transactional/v1/mutualfund/profile'

checkCalls('WatchlistService', w, [
  row(w.getMFProfileWatchlist, [], `GET ${funds}/list`),
  row(w.getMFUserProfileDetails, [8], `GET ${funds}/details?ProfileId=8`),
  row(w.createMFProfile, [profile], `POST ${funds}/create`, profile),
  row(w.deleteMFProfile, [8], `DELETE ${funds}/delete?ProfileId=8`),
  row(w.updateDefaultProfile, [profile], 'POST nontransactional/v1/updateDefaultProfile', profile),
])

let server: FakeGateway

const entry = (nMarketSegmentId: number, nToken: number, nSequenceNo: number) => ({
  nMarketSegmentId,
  nToken,
  nSequenceNo,
  sSettings: null,
})
/**
 * The entries are stored out of sequence, and token 22 occurs in segments 8 and 1. Sorted by
 * nSequenceNo they read 1/22, 8/22, 1/33, so a test notices both a missing sort and a key that
 * leaves out the segment.
 */
const list = (id: string, sUserId = 'A_1'): WatchlistProfile => ({
  id,
  sUserId,
  sWatchListName: id,
  bIsPrivate: true,
  bIsDefault: false,
  _version: 1,
  sTenantId: '1',
  sSettings: null,
  scrips: [entry(8, 22, 2), entry(1, 22, 1), entry(1, 33, 3)],
})
const shown = (id: string) =>
  ({ nWatchListId: id, sWatchListName: id, bIsPrivate: true, bIsDefault: false }) as WatchlistProfileEntry
const listed = (nWatchListId: string, nMarketSegmentId: number, nToken: number, nSequenceNo = 1) => ({
  nWatchListId,
  nMarketSegmentId,
  nToken,
  nSequenceNo,
})
const lookUp = vi.spyOn(scripStore, 'getScrips')
const segments: Record<string, number> = { NSE_EQ: 1, BSE_EQ: 8 }

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await LocalStorageService.clearStorage()
  g.ClearGlobalObjects()
  g.User = Object.assign(new clsUser(), { userId: 'A', APPSyncID: 'A_1', sessionId: 'token' })
  Object.assign(g, { ComId: '1', SubComId: '', cacheRoutes: [], encKeyServer: '' })
  // 'A_1' has to agree with the user's APPSyncID above and with the default owner in list(): that
  // makes x an own list, while the one owned by CHIEF counts as the broker's.
  server = new FakeGateway(() => 'A_1')
  vi.spyOn(http, 'request').mockImplementation((request) => server.answer(request))
  for (const known of [list('x'), list('broker', 'CHIEF')]) {
    server.lists.set(known.id, known)
    g.User.watchlistProfile.set(known.id, known)
  }
  // The master knows these scrips in an order of its own; 33 is no longer traded.
  lookUp.mockReset().mockImplementation(async (_query, { scrips }) =>
    scrips
      .filter(({ token }) => token !== 33)
      .map(
        ({ mkt, token }) =>
          ({
            nMarketSegmentId: segments[mkt],
            nToken: String(token),
            sSymbol: 'SBIN',
            sSeries: 'EQ',
            sInstrumentName: 'EQUITIES',
            nExpiryDate: 0,
            sOptionType: '',
            nRegularLot: 1,
            nPriceTick: 5,
            nPriceBdAttribute: 100,
            sSecurityDesc: '',
            sISINCode: '',
          }) as ScripMasterRow,
      )
      .reverse(),
  )
})

const scripsOf = async (id: string) =>
  (await w.getWatchlistProfileScrip(id, 'A_1'))?.map(({ scripDet }) => `${scripDet}`)

test.each(['x', 'broker'])(
  'the scrips of the list %s come in its order and are looked up once',
  async (id) => {
    // The mock returns its rows reversed, so this order has to come from the list's sequence
    // numbers. Entry 1/33 gets no master row and drops out.
    expect(await scripsOf(id)).toEqual(['1-1-22', '3-8-22'])
    expect(await scripsOf(id)).toHaveLength(2)
    expect(lookUp).toHaveBeenCalledOnce()
    // The service returns null for an unknown list; the optional chaining in scripsOf turns that
    // into undefined.
    expect(await scripsOf('gone')).toBeUndefined()
  },
)

test('a guest sees the broker’s lists too', async () => {
  g.User.isGuestUser = true
  expect(await scripsOf('broker')).toHaveLength(2)
})

test('a list that could not be looked up, or has changed meanwhile, is looked up again', async () => {
  lookUp.mockRejectedValueOnce(new Error('offline'))
  await expect(scripsOf('x')).rejects.toBeTruthy()
  // Not awaited yet, so the removal starts while this read is under way. If the read cached its
  // scrips regardless of the change, 1-1-22 could come back in the last line.
  const early = scripsOf('x')
  await w.deleteWatchlistScrip([listed('x', 1, 22)])
  await early
  expect(await scripsOf('x')).toEqual(['3-8-22'])
})

test('a removed scrip goes from the kept ones, its namesake on another exchange stays', async () => {
  await scripsOf('x')
  // Rows are matched by segment and token together: 8/22 goes, 1/22 stays. The cached rows are
  // filtered, not discarded, hence the single look-up.
  expect(await w.deleteWatchlistScrip([listed('x', 8, 22)])).toBe(true)
  expect(await scripsOf('x')).toEqual(['1-1-22'])
  expect(lookUp).toHaveBeenCalledOnce()
})

test('a new order holds for the kept scrips, without those that are left out', async () => {
  await scripsOf('x')
  expect(await w.reorderWatchListScrip('x', [listed('x', 8, 22, 1), listed('x', 1, 22, 2)], true)).toBe(true)
  expect(await scripsOf('x')).toEqual(['3-8-22', '1-1-22'])
  // The cached rows take the order of the array passed in; 1/22 is absent from it and therefore
  // goes.
  await w.reorderWatchListScrip('x', [listed('x', 8, 22, 1)], true)
  expect(await scripsOf('x')).toEqual(['3-8-22'])
  expect(lookUp).toHaveBeenCalledOnce()
})

test('what could not be stored is not told as done, and changes nothing that is kept', async () => {
  await scripsOf('x')
  server.connected = false
  expect([
    await w.addWatchlistScrip(shown('x'), [entry(1, 5, 1)]),
    await w.deleteWatchlistScrip([listed('x', 1, 22)]),
    await w.deleteWatchlist(shown('x')),
    await w.updatProfileName(shown('x')),
  ]).toEqual([false, false, false, false])
  // Unlike the four calls above, reordering reports failure by rejecting, with a plain string. Had
  // it gone through, the empty array would have emptied the cached list.
  await expect(w.reorderWatchListScrip('x', [], true)).rejects.toBe('Something went wrong, Kindly Try Again')
  expect(await scripsOf('x')).toHaveLength(2)
  expect(lookUp).toHaveBeenCalledOnce()
})

test('who has no lists gets nothing', async () => {
  expect(await w.getWatchlistProfile()).toHaveLength(1)
  expect(await w.deleteWatchlist(shown('x'))).toBe(true)
  expect(await w.getWatchlistProfile()).toBeUndefined()
  expect(await w.getGlobalWatchlistProfile()).toHaveLength(1)
})

test('the id in a shared link stays one part of the address', async () => {
  await w.getWatchlistByWatchlistId('../user?x')
  expect(server.asked).toEqual(['GET /watchListByUser/..%2Fuser%3Fx'])
})

// The status is compared without regard to case, and segment 3 is mapped to 8. An error status
// yields [] even with rows in the reply, and a failed request yields [] instead of rejecting.
test.each([
  [{ status: 'Success', data: [{ MktSegId: 3 }] }, [{ MktSegId: 8 }]],
  [{ status: 'error', data: [{ MktSegId: 3 }] }, []],
  [new Error('offline'), []],
])('a scrip search answered with %j finds %j', async (answer, found) => {
  vi.spyOn(http, 'request').mockImplementation(async () => {
    if (answer instanceof Error) throw answer
    return { ok: true, status: 200, body: answer } as never
  })
  expect(await w.getScripFromLookup('SBIN')).toEqual(found)
})

test('underlyings are named once, in the order of the rows', () => {
  // The 0 is filtered out, and the second 5 is a duplicate.
  const rows = [5, 0, 3, 5].map((nAssetToken) => ({ nAssetToken }))
  expect(w.getDistinctAssetToken(rows)).toEqual([5, 3])
})
