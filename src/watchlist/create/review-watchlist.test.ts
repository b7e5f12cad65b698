/*
 * Drives the review screen of a watchlist from loading its scrips to saving the copy, with the
 * stored lists, the scrip lookup and the final save replaced by spies. A test first fills the
 * shared state in `g`, then calls `open`, acts on the page and reads through `saved` what would
 * have been stored. The order matters: the page decides once, on construction, whether it shows a
 * shared list, by looking at `g.deepLinkWatchListObj`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { clsUser, type WatchlistProfileEntry } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { readWatchlist } from '@/core/sync/watchlist-document'
import { scripStore } from '@/services/scrips'
import { WatchlistService } from '@/services/watchlists'
import { root } from '@/ui/stack'
import { CreateWatchListGlobalPage } from './review-watchlist.page'

// Runs the save callback at once and hands back its result, so a copy reaches `addWatchlistScrip`
// without any progress display.
vi.mock('../public/save-progress', () => ({
  saveWithProgress: (_step: string, save: () => Promise<unknown>) => save(),
  showWatchlists: vi.fn(),
}))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), root: vi.fn() }))
const said = vi.spyOn(toastservice, 'showAtBottom')
const save = vi.spyOn(WatchlistService, 'addWatchlistScrip')

const profile: WatchlistProfileEntry = {
  nWatchListId: 'w',
  sWatchListName: 'M/S SHAH',
  sCreatedBy: 'B_1',
  nTenantId: '1',
  bIsPrivate: true,
  bIsDefault: false,
}
/**
 * The array order 3, 1, 2 differs from the sequence, and each token equals its sequence number, so
 * the tokens of a result show its order. The first entry has its segment under another spelling of
 * the key, which must be read as well.
 */
const entries = [
  { nMarketSegmetId: 1, nToken: 3, nSequenceNo: 3 },
  { nMarketSegmentId: 8, nToken: 1, nSequenceNo: 1 },
  { nMarketSegmentId: 2, nToken: 2, nSequenceNo: 2 },
]

beforeEach(() => {
  vi.clearAllMocks()
  said.mockImplementation(() => {})
  save.mockResolvedValue(true)
  g.ClearGlobalObjects()
  g.User = Object.assign(new clsUser(), { userId: 'A', APPSyncID: 'A_1' })
  g.deepLinkWatchListObj = undefined
  g.dConfigMaster.Clear()
  vi.spyOn(WatchlistService, 'getWatchlistByWatchlistId').mockResolvedValue({
    status: 'success',
    data: readWatchlist({ scrips: entries }),
  })
  // Turns the market names of a lookup back into the ids of the sample rows. The answer is
  // reversed, so a list keeps its order only if the code restores it after the lookup.
  const segments: Record<string, number> = { NSE_EQ: 1, NSE_FO: 2, BSE_EQ: 8 }
  vi.spyOn(scripStore, 'getScrips').mockImplementation(async (_query, { scrips }) =>
    scrips.map(({ mkt, token }) => scrip({ nMarketSegmentId: segments[mkt], nToken: token })).reverse(),
  )
})

async function open(record = profile) {
  const page = make(CreateWatchListGlobalPage, { params: { profile: record } })
  await page.loadProfileDetails()
  return page
}
const saved = () => save.mock.calls.map(([{ sWatchListName }, scrips]) => [sWatchListName, scrips])

// The guest may see segments 1 and 3, so token 2 in segment 2 drops out. Tokens 1 and 3 remain and
// are numbered anew as 1 and 2, leaving no gap. Permission is checked on `MktSegId`, but the copy
// stores `MapMktSegId`, hence the 8.
test('a shared list comes in its order, whichever way its rows are spelled, without what this person may not see', async () => {
  g.deepLinkWatchListObj = { url: 'create-watch-list-global', profile }
  g.User.isGuestUser = true
  g.dConfigMaster.Add('APP_GUEST_EXCHANGE_ALLOWED', '["1","3"]')
  const page = await open()
  await page.done()
  expect(saved()).toEqual([
    [
      'M/S SHAH',
      [
        expect.objectContaining({ nMarketSegmentId: 8, nToken: 1, nSequenceNo: 1 }),
        expect.objectContaining({ nMarketSegmentId: 1, nToken: 3, nSequenceNo: 2 }),
      ],
    ],
  ])
})

// With this setting the highest number stands on top, so the copy must be numbered downwards, 3,
// 2, 1, to look like its original.
test('where the newest scrip stands first, a copy stands in the order of its original', async () => {
  g.deepLinkWatchListObj = { url: 'create-watch-list-global', profile }
  g.dConfigMaster.Add('APP_WATCHLIST_ADDSCRIP_FOCUS', 'TRUE')
  g.User.isGuestUser = true
  g.dConfigMaster.Add('APP_GUEST_EXCHANGE_ALLOWED', '["1","2","3"]')
  const page = await open()
  expect(page.selected.map(({ scripDetail }) => Number(scripDetail.scripDet.token))).toEqual([3, 2, 1])
  await page.done()
  expect(save.mock.calls[0]![1].map(({ nSequenceNo }) => nSequenceNo)).toEqual([3, 2, 1])
})

test('a changed copy of a ready-made list needs a name of its own, and an empty one is never saved', async () => {
  vi.spyOn(WatchlistService, 'getWatchlistProfileScrip').mockImplementation(async () => {
    const rows = await scripStore.getScrips('getScripbytokenandMktSegId', {
      scrips: [
        { mkt: 'NSE_EQ', token: 1 },
        { mkt: 'NSE_EQ', token: 2 },
      ],
    } as never)
    return rows.map((row) => CommonMethods.getScripObject(row).scripDetail)
  })
  const page = await open({ ...profile, bIsPrivate: false })
  const [first, second] = page.selected
  page.removeScrip(first!)
  // One of two scrips is selected and the list is not private, so `done` opens the name sheet
  // instead of saving.
  await page.done()
  expect([page.showRename, saved()]).toEqual([true, []])

  page.removeScrip(second!)
  await page.saveWatchlist()
  expect(page.problem).toBe('Add at least one scrip to save your watchlist')
  expect(saved()).toEqual([])

  // `removeScrip` toggles, so this selects the row again. Numbers count only the selected rows, so
  // it is saved as 1.
  page.removeScrip(second!)
  page.selProfileName = 'MINE'
  await page.saveWatchlist()
  expect(saved()).toEqual([['MINE', [expect.objectContaining({ nSequenceNo: 1 })]]])
})

test('a shared list that could not be loaded shows the failure, and a retry loads it', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  g.deepLinkWatchListObj = { url: 'create-watch-list-global', profile }
  g.User.isGuestUser = true
  g.dConfigMaster.Add('APP_GUEST_EXCHANGE_ALLOWED', '["1","2","3"]')
  // Only the first call fails; the retry gets the list set up in `beforeEach`.
  vi.mocked(WatchlistService.getWatchlistByWatchlistId).mockRejectedValueOnce({ status: 500, msg: '500' })
  const page = await open()
  expect(page.rows).toMatchObject({ state: 'failed', reason: 'Unable to get scrip details.' })
  await page.loadProfileDetails()
  expect(page.selected).toHaveLength(3)
})

test('a guest who leaves a list that a link has opened gets to the first screen of guests', async () => {
  g.User.isGuestUser = true
  g.dConfigMaster.Add('APP_GUEST_USER_LANDING_PAGE', '2')
  const page = await open()
  // With this flag set, `goBack` skips the previous screen whatever the depth of the stack.
  g.deepLinkLoggedOutUser = true
  await page.goBack()
  expect(root).toHaveBeenCalledExactlyOnceWith('marketmain')
})
