import { beforeEach, expect, test, vi } from 'vitest'
import { ParamService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { clsScripKey, clsUser, type WatchlistProfile, type WatchlistScripEntry } from '@/core/records'
import { make } from '@/core/screen'
import { d, g } from '@/core/state'
import { FakeGateway } from '@/core/sync/testing/fake-gateway'
import { http } from '@/platform/http'
import { CreateWatchListExistingPage } from './create-watchlist.page'
import type { CreateParams } from './create.routes'
import { refusalOfCopy, refusalOfName } from './new-list'

const { modal, root, go } = vi.hoisted(() => ({ modal: vi.fn(), root: vi.fn(), go: vi.fn() }))
vi.mock('@/ui/overlays', async (original) => ({ ...(await original<object>()), modal }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), root, go }))
const said = vi.spyOn(toastservice, 'showAtBottom')

const entry = (nToken: number, nSequenceNo: number): WatchlistScripEntry => ({
  nMarketSegmentId: 1,
  nToken,
  nSequenceNo,
  sSettings: null,
})
const list = (id: string, sWatchListName: string, scrips: WatchlistScripEntry[] = []): WatchlistProfile => ({
  id,
  sWatchListName,
  scrips,
  bIsPrivate: false,
  bIsDefault: false,
  _version: 1,
  sUserId: 'CHIEF',
  sTenantId: '1',
  sSettings: null,
})

let server: FakeGateway
beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  modal.mockReturnValue({ close: async () => {} })
  said.mockImplementation(() => {})
  g.ClearGlobalObjects()
  g.User = Object.assign(new clsUser(), { userId: 'A', APPSyncID: 'A_1', sessionId: 'token' })
  Object.assign(g, { ComId: '1', SubComId: '', cacheRoutes: [], encKeyServer: '' })
  d.NetWorkConnected = true
  server = new FakeGateway(() => 'A_1')
  vi.spyOn(http, 'request').mockImplementation((request) => server.answer(request))
  for (const known of [list('g1', 'TOP', [entry(1, 1)]), list('g2', 'TOP', [entry(9, 2), entry(8, 1)])])
    g.User.watchlistProfile.set(known.id, known)
})

async function open(params: CreateParams = {}) {
  const page = make(CreateWatchListExistingPage, { params })
  await page.onCreate()
  return page
}
const finish = async (...saves: Promise<unknown>[]) => {
  await vi.runAllTimersAsync()
  await Promise.all(saves)
}
const made = () => [...server.lists.values()].map(({ sWatchListName, scrips }) => [sWatchListName, scrips])

test('two quick taps make one list, with the scrip that was handed over', async () => {
  ParamService.scripData = new clsScripKey(1, '2885')
  const page = await open()
  page.profileName = ' mine '
  await finish(page.create(), page.create())
  expect(made()).toEqual([['MINE', [expect.objectContaining({ nMarketSegmentId: 1, nToken: '2885' })]]])
  expect(root).toHaveBeenCalledOnce()
  // The next one to open the screen begins without it.
  expect(ParamService.scripData).toBeUndefined()
  expect((await open()).profileList).toHaveLength(2)
})

test('a list that could not be made is not told as made, and the scrip is kept for the next try', async () => {
  ParamService.scripData = new clsScripKey(1, '2885')
  const page = await open()
  page.profileName = 'MINE'
  server.connected = false
  await finish(page.create())
  expect(said).toHaveBeenCalledExactlyOnceWith('Something went wrong, Kindly Try Again')
  expect([root.mock.calls, page.showLoader, page.profileName]).toEqual([[], false, 'MINE'])

  server.connected = true
  await finish(page.create())
  expect(made()).toHaveLength(1)
})

test('a copy holds the scrips of the list that was tapped, not those of its namesake', async () => {
  const page = await open()
  await finish(page.creaeFromGlobalWatchlist(page.profileList[1]!))
  expect(made()).toEqual([
    ['TOP', [expect.objectContaining({ nToken: 8 }), expect.objectContaining({ nToken: 9 })]],
  ])
})

const many = (count: number) => Array<string>(count).fill('X')

test.each([
  [refusalOfName, 'Banks', ['BANKS '], 'already exists'],
  [refusalOfName, 'DontMiss', ['X'], 'system name'],
  [refusalOfName, 'NEW', many(10), 'limit reached'],
  [refusalOfName, 'NEW', many(9), undefined],
  [refusalOfCopy, 'Banks', ['BANKS'], 'already exists'],
  [refusalOfCopy, "Don't Miss", [], 'system name'],
  [refusalOfCopy, 'NEW', many(10), 'limit reached'],
])('%o: %s beside %j', (refusal, name, names, reason) => {
  const lists = names.map((sWatchListName) => ({ sWatchListName }))
  expect(refusal(name, lists)).toEqual(reason && expect.stringContaining(reason))
})

test('a session that ends during the save does not lead back to the lists', async () => {
  const page = await open()
  const saving = page.creaeFromGlobalWatchlist(page.profileList[0]!)
  await vi.waitFor(() => expect(made()).toHaveLength(1))
  g.User = new clsUser()
  await finish(saving)
  expect([root.mock.calls, said.mock.calls]).toEqual([[], []])
})
