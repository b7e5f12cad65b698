// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { glbEvtService, WatchlistService } from '@/services'
import { scripStore } from '@/services/scrips'
import { WatchlistPage } from '../screen/watchlist.page'

vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), go: vi.fn() }))
vi.spyOn(toastservice, 'showWithButton').mockReturnValue(undefined as never)
vi.spyOn(glbEvtService, 'fetchEvents').mockResolvedValue()
vi.spyOn(scripStore, 'getScrips').mockImplementation(async (_query, { scrips }) =>
  scrips.map(({ token }) => scrip({ nToken: String(token), sSymbol: String(token) })),
)

const list = (nWatchListId?: string) => ({
  nWatchListId,
  sWatchListName: 'MINE',
  bIsPrivate: true,
  bIsDefault: false,
  sCreatedBy: 'A_1',
  nTenantId: '1',
})
const add = (token: string, id?: string) =>
  WatchlistService.addWatchlistScrip(list(id), [
    { nMarketSegmentId: 1, nToken: token, nSequenceNo: 1, sSettings: null },
  ])
const shown = (page: WatchlistPage) => [
  page.selProfileName,
  ...page.filterWatchlistScripts.map(({ scripDetail }) => scripDetail.symbol),
]

beforeEach(async () => {
  await LocalStorageService.clearStorage()
  g.ClearGlobalObjects()
  g.User = Object.assign(new clsUser(), { userId: 'A', APPSyncID: 'A_1', isGuestUser: true })
  g.watchlistSyncDone = true
  await add('1')
})

test('what any other screen changes in a list is shown: at once, or on the return', async () => {
  const page = make(WatchlistPage)
  page.onCreate()
  page.lifespan.enter()
  await vi.waitFor(() => expect(shown(page)).toEqual(['MINE', '1']))
  const id = String(page.selProfileId)

  // A screen that has gone finishes its work.
  await add('2', id)
  await vi.waitFor(() => expect(shown(page)).toEqual(['MINE', '1', '2']))

  page.onWillLeave()
  page.lifespan.leave()
  await add('3', id)
  await WatchlistService.updatProfileName({ ...list(id), nWatchListId: id, sWatchListName: 'NEW' })
  page.lifespan.enter()
  page.onWillEnter()
  await vi.waitFor(() => expect(shown(page)).toEqual(['NEW', '1', '2', '3']))
  page.lifespan.finish()
})
