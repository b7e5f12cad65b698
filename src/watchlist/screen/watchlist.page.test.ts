// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { clsScripKey, clsUser, type ScripMasterRow, type WatchlistProfile } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { AppsyncDbService } from '@/core/sync'
import { FakeGateway } from '@/core/sync/testing/fake-gateway'
import { clsBestFiveResponse, clsTouchlineResponse } from '@/feed/records'
import { http } from '@/platform/http'
import { glbEvtService } from '@/services'
import { scripStore } from '@/services/scrips'
import { filtered } from '../filter/filter-kinds'
import { WatchlistfilterPage } from '../filter/watchlistfilter.page'
import { saveDefaultList } from '../lists/default-list'
import type { WatchlistRow } from '../rows/watchlist-row'
import { WatchlistPage } from './watchlist.page'

const { go, modal } = vi.hoisted(() => ({ go: vi.fn(), modal: vi.fn() }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), go, back: vi.fn() }))
vi.mock('@/ui/overlays', async (original) => ({ ...(await original<object>()), modal }))
vi.spyOn(console, 'error').mockImplementation(() => {})
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

/** A list of NSE shares; each token is also its symbol and its ISIN. */
const list = (id: string, ...tokens: string[]): WatchlistProfile => ({
  id,
  sWatchListName: id.toUpperCase(),
  bIsPrivate: true,
  bIsDefault: false,
  _version: 1,
  sUserId: 'A_1',
  sTenantId: '1',
  sSettings: null,
  scrips: tokens.map((nToken, place) => ({
    nMarketSegmentId: 1,
    nToken,
    nSequenceNo: place + 1,
    sSettings: null,
  })),
})
const row = (token: string) =>
  ({
    nMarketSegmentId: 1,
    nToken: token,
    sSymbol: token,
    sSeries: 'EQ',
    sInstrumentName: 'EQUITIES',
    nExpiryDate: 0,
    sOptionType: '',
    nRegularLot: 1,
    nPriceTick: 5,
    nPriceBdAttribute: 100,
    sSecurityDesc: '',
    sISINCode: token,
  }) as ScripMasterRow

let server: FakeGateway
/** Scrips whose look-up is held up, and how it ends. */
let slow: Map<string, Promise<unknown>>

beforeEach(async () => {
  vi.clearAllMocks()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  vi.spyOn(glbEvtService, 'fetchEvents').mockResolvedValue()
  await LocalStorageService.clearStorage()
  modal.mockReturnValue({ close: async () => {} })
  g.ClearGlobalObjects()
  g.User = Object.assign(new clsUser(), { userId: 'A', APPSyncID: 'A_1', sessionId: 'token' })
  Object.assign(g, { ComId: '1', SubComId: '', cacheRoutes: [], encKeyServer: '', CMOTMode: 0 })
  g.watchlistSyncDone = true
  server = new FakeGateway(() => 'A_1')
  vi.spyOn(http, 'request').mockImplementation((request) => server.answer(request))
  slow = new Map()
  g.EventList = []
  g.EventListKeyValue.Clear()
  vi.spyOn(scripStore, 'getScrips').mockImplementation(async (_query, { scrips }) => {
    const tokens = scrips.map(({ token }) => String(token))
    for (const token of tokens) await slow.get(token)
    return tokens.map(row)
  })
  has(list('x', 'C', 'A', 'B'), list('y', 'D'))
})

afterEach(() => {
  for (const page of pages.splice(0)) page.lifespan.finish()
  vi.useRealTimers()
})

const has = (...lists: WatchlistProfile[]) => {
  server.lists = new Map(lists.map((one) => [one.id, one]))
  g.User.watchlistProfile = new Map(server.lists)
}
const settled = () => vi.advanceTimersByTimeAsync(150)
const pages: WatchlistPage[] = []
async function open() {
  const page = make(WatchlistPage)
  pages.push(page)
  page.onCreate()
  page.lifespan.enter()
  await settled()
  return page
}
const shown = (page: WatchlistPage) => [
  page.selProfileName,
  ...page.filterWatchlistScripts.map(({ scripDetail }) => scripDetail.symbol),
]
const entry = (page: WatchlistPage, id: string | number) =>
  page.profileList.find(({ nWatchListId }) => nWatchListId === id)!
function price(token: string, LTP: string, ClosePrice = '100.00') {
  const quote = Object.assign(new clsTouchlineResponse(), { LTP, ClosePrice, LTT: 'x', PriceFormat: 2 })
  g.pubsub.publish('MTLRES', Object.assign(quote, { Scrip: new clsScripKey(1, token) }))
}

test('the rows on show are those of the list whose name stands above them', async () => {
  let resolve = () => {}
  slow.set('D', new Promise<void>((answer) => (resolve = answer)))
  const page = await open()
  void page.management.onProfileChange(entry(page, 'y'))
  await settled()
  expect(shown(page)).toEqual(['Y'])
  expect(page.showWatchlistLoader).toBe(true)
  void page.management.onProfileChange(entry(page, 'x'))
  await settled()
  resolve()
  await settled()
  expect(shown(page)).toEqual(['X', 'C', 'A', 'B'])
  expect(g.profileScrip.getItem('x')).toHaveLength(3)
})

test('a list that could not be loaded is not called empty, and is tried again', async () => {
  slow.set('D', Promise.reject(new Error('offline')))
  slow.get('D')!.catch(() => {})
  g.userSelectedWatchlist = { nWatchListId: 'y' } as never
  const page = await open()
  expect([shown(page), page.lists.failure, page.showWatchlistLoader, page.showInitLoader]).toEqual([
    ['Y'],
    expect.stringContaining('could not be loaded'),
    false,
    false,
  ])
  slow.clear()
  await page.lists.comeBack()
  expect([shown(page), page.lists.failure]).toEqual([['Y', 'D'], ''])
})

test('a first list that is slow to come keeps nobody from the rest of the app', async () => {
  slow.set('D', new Promise(() => {}))
  g.userSelectedWatchlist = { nWatchListId: 'y' } as never
  const page = await open()
  expect(page.showInitLoader).toBe(true)
  await vi.advanceTimersByTimeAsync(15_000)
  expect([page.showInitLoader, page.showWatchlistLoader]).toEqual([false, true])
})

test('a list that is gone, and a filter that nobody can read, leave nobody on the loader', async () => {
  g.userSelectedWatchlist = { nWatchListId: 'deleted elsewhere' } as never
  await LocalStorageService.setItem('listFilter', '{"half')
  expect(shown(await open())).toEqual(['X', 'C', 'A', 'B'])
})

test('who has no list is helped to make one, but not while they are on their way', async () => {
  has()
  g.watchlistSyncDone = false
  const page = await open()
  expect([go.mock.calls, page.showInitLoader]).toEqual([[], true])
  has(list('x', 'A'))
  g.pubsub.publish('SYNC_COMPLETE', 'A_1')
  await settled()
  expect(shown(page)).toEqual(['X', 'A'])

  has()
  g.watchlistSyncDone = true
  expect((await open()).showInitLoader).toBe(false)
  expect(go).toHaveBeenCalledOnce()
})

test('the help to make a first list waits until the side menu is closed', async () => {
  has()
  const menu = document.body.appendChild(document.createElement('ion-menu'))
  menu.className = 'show-menu'
  await open()
  expect(go).not.toHaveBeenCalled()
  menu.remove()
  await vi.advanceTimersByTimeAsync(500)
  expect(go).toHaveBeenCalledExactlyOnceWith('create-watchlist-existing')
})

test('a sync that ends without a list ends the wait; who comes back without one is left in peace', async () => {
  has()
  g.watchlistSyncDone = false
  const page = await open()
  g.pubsub.publish('SYNC_COMPLETE', 'A_1')
  g.watchlistSyncDone = true
  await settled()
  expect([go.mock.calls.length, page.showInitLoader]).toEqual([1, false])
  await page.lists.comeBack()
  expect([go.mock.calls.length, page.showWatchlistLoader]).toEqual([1, false])
})

test('a sync that has failed says nothing about the lists, and is asked for again', async () => {
  has()
  g.watchlistSyncFailed = true
  server.connected = false
  const page = await open()
  await page.lists.tryAgain()
  expect([go.mock.calls, page.lists.failure]).toEqual([[], 'Your watchlists could not be loaded.'])
  server.connected = true
  server.change(server.lists, list('x', 'A'))
  await page.lists.comeBack()
  await settled()
  expect([shown(page), page.lists.failure]).toEqual([['X', 'A'], ''])
})

test('a guest is told that prices are delayed, and no longer once they have logged in', async () => {
  const close = vi.fn(async () => {})
  const tell = vi.spyOn(toastservice, 'showWithButton').mockReturnValueOnce({ close } as never)
  g.User.isGuestUser = g.watchlistFirstInit = true
  await open()
  expect([tell.mock.calls.length, close.mock.calls.length]).toEqual([1, 0])
  g.User = Object.assign(new clsUser(), { userId: 'B' })
  await settled()
  expect(close).toHaveBeenCalledOnce()
})

test('lists that can’t be read are not taken for none', async () => {
  vi.spyOn(AppsyncDbService, 'getWatchListProfiles').mockRejectedValueOnce(new Error('storage'))
  const page = await open()
  expect([go.mock.calls, page.lists.failure]).toEqual([[], 'Your watchlists could not be loaded.'])
  await page.lists.tryAgain()
  expect(shown(page)).toEqual(['X', 'C', 'A', 'B'])
})

test('"Don\'t Miss" has ten recommendations and the events of the own lists, each name once', async () => {
  const event = (token: string, type = 'Dividend') => ({ mktid: 1, token, name: token, type, event: type })
  const advice = ['A', ...'0123456789'].map((token) => event(token, 'Reco'))
  g.EventList = [...advice, event('Z')]
  g.EventListKeyValue.Add('1_A', [event('A'), event('A', 'Split'), event('A', 'AGM')])
  g.EventListKeyValue.Add('1_D', [event('D')])
  g.EventListKeyValue.Add('1_Z', [event('Z')])
  const page = await open()
  const cards = page.events.eventList.map(({ event, eventCount }) => `${event.name}:${eventCount}`)
  expect(cards).toEqual(['A:3', ...[...'012345678'].map((name) => `${name}:0`), 'D:1'])
  expect(page.watchListScripts.map(({ hots }) => hots.length)).toEqual([0, 3, 0])
})

test('a new scrip master brings the rows on show their new lots', async () => {
  g.dbBuildVersion = 'yesterday'
  const page = await open()
  vi.mocked(scripStore.getScrips).mockResolvedValue([{ ...row('C'), nRegularLot: 75 }])
  g.profileScrip.Clear()
  g.dbBuildVersion = 'today'
  await settled()
  expect(page.watchListScripts.map(({ scripDetail }) => scripDetail.MarketLot)).toEqual([75])
})

test('events that could not be loaded do not read as none, and are asked for again', async () => {
  vi.mocked(glbEvtService.fetchEvents).mockRejectedValueOnce(new Error('offline'))
  const page = await open()
  expect(page.events.count).toBeUndefined()
  vi.mocked(glbEvtService.fetchEvents).mockRejectedValueOnce(new Error('offline'))
  await page.management.onProfileChange(entry(page, 1000))
  expect(page.lists.failure).toBe('The scrips of this list could not be loaded.')
  await page.lists.tryAgain()
  expect([page.lists.failure, page.events.count]).toEqual(['', 0])
})

test('holdings, events and lists may come in any order: each built-in list is there once', async () => {
  const page = await open()
  g.User.Holding = [{ nMapMarketSegmentId: 1, nToken: 'A' } as never]
  g.pubsub.publish('SYNC_COMPLETE', 'A_1')
  await Promise.all([page.events.fetchEventList(), page.lists.loadWatchlistProfile()])
  const names = page.profileList.map(({ sWatchListName }) => sWatchListName)
  expect(names).toEqual(['X', 'Y', 'My Holdings', "Don't Miss"])
  await page.management.onProfileChange(entry(page, 1001))
  expect(shown(page)).toEqual(['My Holdings', 'A'])
})

test('pulled down: a changed list is taken over, one without an answer stays, one that is gone goes', async () => {
  const page = await open()
  server.change(server.lists, list('x', 'B'))
  server.connected = false
  await page.lists.loadWatchlistById()
  expect(shown(page)).toEqual(['X', 'C', 'A', 'B'])
  expect(said).toHaveBeenCalledWith('Unable to get scrip details.')
  server.connected = true
  await page.lists.loadWatchlistById()
  expect(shown(page)).toEqual(['X', 'B'])
  server.change(server.lists, { ...server.lists.get('x')!, sWatchListName: 'RENAMED' })
  await page.lists.loadWatchlistById()
  expect([...shown(page), entry(page, 'x').sWatchListName]).toEqual(['RENAMED', 'B', 'RENAMED'])
  server.lists.delete('x')
  await page.lists.loadWatchlistById()
  expect(shown(page)).toEqual(['Y', 'D'])
})

test('each list keeps its own order and filter; taking the order away brings back that of the list', async () => {
  const page = await open()
  page.filter.setSortType('symbol', 'DESC')
  expect(shown(page)).toEqual(['X', 'C', 'A', 'B'])
  await page.filter.goBack()
  expect(shown(page)).toEqual(['X', 'C', 'B', 'A'])
  await page.management.onProfileChange(entry(page, 'y'))
  expect(page.filter.isFilterAvailable).toBe(false)
  await page.management.onProfileChange(entry(page, 'x'))
  expect(shown(page)).toEqual(['X', 'C', 'B', 'A'])
  g.User.userId = 'B'
  await page.filter.applySortingandFilter()
  expect(shown(page)).toEqual(['X', 'C', 'A', 'B'])
  g.User.userId = 'A'
  await page.filter.applySortingandFilter()
  await page.filter.removeSort()
  expect(shown(page)).toEqual(['X', 'C', 'A', 'B'])
})

test('the filter screen shares the choices of the lists, and clears only that of its own', async () => {
  const page = await open()
  const screenOf = (id: string) => make(WatchlistfilterPage, { params: { profile: entry(page, id) } })
  const x = screenOf('x')
  x.setSortType('symbol', 'ASC')
  await x.goBack()
  await screenOf('y').clearFilter()
  await page.lists.comeBack()
  expect(shown(page)).toEqual(['X', 'A', 'B', 'C'])
})

test('by price: a row finds its place with its first price, and stays there', async () => {
  const page = await open()
  page.filter.setSortType('ltp', 'DESC')
  await page.filter.goBack()
  for (const [token, last] of Object.entries({ A: '5.00', B: '20.00', C: '10.00' })) price(token, last)
  await settled()
  expect(shown(page)).toEqual(['X', 'B', 'C', 'A'])
  price('A', '99.00')
  await settled()
  expect(shown(page)).toEqual(['X', 'B', 'C', 'A'])
})

test('the next card does not show the depth of the one before', async () => {
  const { overlay, filterWatchlistScripts } = await open()
  overlay.open(filterWatchlistScripts[0]!)
  const Scrip = overlay.selectedScrip!.scripDet
  g.pubsub.publish('B5RES', Object.assign(new clsBestFiveResponse(), { Scrip }))
  await settled()
  expect(overlay.depth?.Scrip).toEqual(Scrip)
  overlay.onNextSlideStart(1)
  expect(overlay.depth).toBeUndefined()
})

test('the card in view stays in view when the rows change places under it, and a closed one takes no depth', async () => {
  const page = await open()
  page.overlay.open(page.filterWatchlistScripts[0]!)
  page.filter.setSortType('symbol', 'ASC')
  await page.filter.goBack()
  expect([page.overlay.overlaySlideIndex, page.overlay.selectedScrip?.symbol]).toEqual([2, 'C'])
  page.overlay.close()
  page.overlay.onNextSlideStart(1)
  expect(page.overlay.selectedScrip).toBeUndefined()
})

test.each([
  [{}, 'nse bse future gold'],
  [{ isEquity: true }, 'nse bse'],
  [{ isEquity: true, isCommodity: true }, 'nse bse gold'],
  [{ isNSE: true }, 'nse future'],
  [{ isEquity: true, isNSE: true, isMCX: true }, 'nse'],
])('the filters %o let pass: %s', (flags, passing) => {
  const segments = {
    nse: c.C_V_MAPPED_NSE_CASH,
    bse: c.C_V_MAPPED_BSE_CASH,
    future: c.C_V_MAPPED_NSE_DERIVATIVES,
    gold: c.C_V_MAPPED_MCX_DERIVATIVES,
  }
  const rows = Object.entries(segments).map(
    ([key, MapMktSegId]) => ({ key, scripDetail: { scripDet: { MapMktSegId } } }) as WatchlistRow,
  )
  expect(filtered(rows, flags).map(({ key }) => key)).toEqual(passing.split(' '))
})

test('a holding, however late it comes, has a profit only once there is a price', async () => {
  const holding = { ISIN: 'A', nBuyAvgPrice: 100, TOTALFREEQUANTITY: 1500, InvestedValue: 150000 }
  const page = await open()
  g.User.HoldingHash.set('A', holding as never)
  g.User.Holding = [{ ISIN: 'A' } as never]
  await settled()
  expect(page.watchListScripts.map((one) => one.holding?.ISIN)).toEqual([undefined, 'A', undefined])
  expect(g.User.HoldingHash.get('A')).not.toHaveProperty('PNL')
  price('A', '101.50')
  await settled()
  expect(g.User.HoldingHash.get('A')).toMatchObject({ PNL: '+2,250.00', PNLPer: '+1.50%' })
})

test('"My Holdings" stays the default while there are no holdings', async () => {
  await saveDefaultList(1001)
  const page = await open()
  expect([page.selProfileName, page.defaultWatchListID]).toEqual(['X', 1001])
})

test('lists are deleted only when the gateway says so, and never the one that is the default', async () => {
  const page = await open()
  void page.management.onDeleteProfile(entry(page, 'x'))
  expect(said).toHaveBeenLastCalledWith('Cannot delete default watchlist.')
  void page.management.onDeleteProfile(entry(page, 1000))
  expect(said).toHaveBeenLastCalledWith('Cannot delete system profile.')
  await page.management.onProfileChange(entry(page, 'y'))
  server.connected = false
  await page.management.remove(entry(page, 'y'))
  expect([said.mock.lastCall, shown(page)]).toEqual([['Something went wrong, Kindly Try Again'], ['Y', 'D']])
  server.connected = true
  await page.management.remove(entry(page, 'y'))
  expect(shown(page)).toEqual(['X', 'C', 'A', 'B'])
})

test.each([
  ['', 'X', 'Watchlist name cannot be blank.'],
  ['y', 'X', 'Looks like this watchlist already exists. Try using a different name.'],
  ['DontMiss', 'X', 'Watchlist name cannot rename as system name.'],
  ['new', 'NEW', 'Watchlist rename successfully.'],
])('renamed to "%s" the list is called %s', async (text, name, message) => {
  const page = await open()
  page.management.renameWatchlist()
  page.management.selRenameProfileName = text
  await page.management.updateProfileName()
  expect([page.selProfileName, server.lists.get('x')?.sWatchListName]).toEqual([name, name])
  // A refusal stands under the field; only success is a toast.
  const told = [page.management.renameError, said.mock.lastCall?.[0]]
  expect(told).toEqual(name === 'NEW' ? ['', message] : [message, undefined])
})

test('a new name is never given to another list than the one for which it was typed', async () => {
  const page = await open()
  const { management, sheets } = page
  management.renameWatchlist()
  management.selRenameProfileName = 'late'
  const [request, answer] = [vi.mocked(http.request), server.answer.bind(server)]
  let arrive = () => {}
  const line = new Promise<void>((resolve) => (arrive = resolve))
  request.mockImplementationOnce(async (sent) => (await line, answer(sent)))
  const renaming = management.updateProfileName()
  sheets.closeProfileRename()
  await management.onProfileChange(entry(page, 'y'))
  management.renameWatchlist()
  management.selRenameProfileName = 'next'
  arrive()
  await renaming
  expect([sheets.showRename, server.lists.get('x')?.sWatchListName]).toEqual([true, 'LATE'])

  // Another device deletes the list whose name is being typed.
  server.lists.delete('y')
  await page.lists.loadWatchlistById()
  await management.updateProfileName()
  expect([page.selProfileName, management.renameError]).toEqual(['LATE', 'Cannot Rename Watchlist'])
})

test('whatever has been looked at, nothing is left at the feed', async () => {
  const held = new Map<string, number>()
  g.pubsub.subscribe('MTLREQ', ({ OperationType, ScripList }) => {
    for (const { token } of ScripList)
      held.set(String(token), (held.get(String(token)) ?? 0) + (OperationType === 1 ? 1 : -1))
  })
  const page = await open()
  for (const id of ['y', 'x', 'y', 'x']) await page.management.onProfileChange(entry(page, id))
  expect(Object.fromEntries(held)).toEqual({ A: 1, B: 1, C: 1, D: 0 })
  page.overlay.open(page.filterWatchlistScripts[1]!)
  void page.management.onProfileChange(entry(page, 'y'))
  page.lifespan.finish()
  await settled()
  expect([...held.values()].every((count) => count === 0)).toBe(true)
})
