/*
 * Runs the watchlist calls of `AppsyncDbService` against a `FakeGateway` that stands behind
 * `http.request`, so the code between a screen's call and the request itself is the real one.
 * Before each test, phone and gateway hold equal copies of the lists x and y. A test then changes
 * one side, loses a reply or replaces the user, and compares the result of the call with both
 * sides: `kept` reads the phone's copy, `server.lists` the gateway's. The later tests cover
 * guests, whose calls must not reach the gateway, and the sync after signing in.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { clsUser, type WatchlistProfile, type WatchlistProfileEntry } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { http } from '@/platform/http'
import { AppsyncDbService } from '.'
import { FakeGateway } from './testing/fake-gateway'

let server: FakeGateway

/**
 * The default number 0 has no effect when the scrip is added to an existing list, because
 * `numberedAfter` overwrites it. A create keeps the number as given.
 */
const scrip = (nMarketSegmentId: number, nToken: number, nSequenceNo = 0) => ({
  nMarketSegmentId,
  nToken,
  nSequenceNo,
  sSettings: null,
})
/**
 * Without an id this describes a new list, and saving it takes the create path.
 */
const entry = (nWatchListId?: string): WatchlistProfileEntry =>
  ({
    nWatchListId,
    sWatchListName: 'My list',
    bIsPrivate: true,
    bIsDefault: false,
    sCreatedBy: 'A_1',
    nTenantId: '1',
  }) as WatchlistProfileEntry
/**
 * Both scrips have token 2885, so code that compares tokens without their segments would merge
 * them. The numbers 3 and 7 leave a gap: the next one must be 8, from the largest number, and not
 * 3, from the count.
 */
const list = (id: string, scrips = [scrip(1, 2885, 3), scrip(8, 2885, 7)]): WatchlistProfile => ({
  id,
  sUserId: 'A_1',
  sWatchListName: id,
  bIsPrivate: true,
  bIsDefault: false,
  _version: 1,
  sTenantId: '1',
  sSettings: null,
  scrips,
  _lastChangedAt: 10,
})
/**
 * Gives the scrips in their stored position, which need not be the order of their numbers, and
 * undefined for a list that the phone doesn't have.
 */
const kept = (id: string) =>
  g.User.watchlistProfile.get(id)?.scrips.map((s) => [s.nMarketSegmentId, s.nToken, s.nSequenceNo])

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The saved order of A_1's lists would otherwise carry over from one test to the next.
  await LocalStorageService.clearStorage()
  // Unconfirmed creates are remembered per user object, so a new object also starts without any.
  g.User = Object.assign(new clsUser(), { userId: 'A', APPSyncID: 'A_1', sessionId: 'token' })
  Object.assign(g, { ComId: '1', SubComId: '', cacheRoutes: [], userSelectedWatchlist: undefined })
  server = new FakeGateway(() => 'A_1')
  vi.spyOn(http, 'request').mockImplementation((request) => server.answer(request))
  // `list(id)` is called once for each side: with a shared object, a change at the gateway would
  // show up on the phone without any request.
  for (const id of ['x', 'y']) {
    server.lists.set(id, list(id))
    g.User.watchlistProfile.set(id, list(id))
  }
})

// The numbers continue after 7 and become 8 and 9. The dropped scrip still counts when the largest
// number is sought.
test('new scrips come last, and the same token on two exchanges is two scrips', async () => {
  const added = [scrip(1, 11536), scrip(8, 11536)]
  expect(await AppsyncDbService.saveWatchListProfileScrips(entry('x'), added, [scrip(1, 2885)])).toBe(true)
  expect(kept('x')).toEqual([
    [8, 2885, 7],
    [1, 11536, 8],
    [8, 11536, 9],
  ])
  expect(await AppsyncDbService.deleteWatchListScrip([{ ...scrip(8, 11536), nWatchListId: 'x' }])).toBe(true)
  expect(kept('x')).toHaveLength(2)
  expect(server.lists.get('x')?.scrips).toHaveLength(2)
})

// The request holds the scrip twice, with the numbers 3 and 8. `readWatchlist` then reduces the
// copy to one entry, which has the last number at the first position.
test('a scrip that is added again stays one', async () => {
  await AppsyncDbService.saveWatchListProfileScrips(entry('x'), [scrip(1, 2885)])
  expect(kept('x')).toEqual([
    [1, 2885, 8],
    [8, 2885, 7],
  ])
})

test.each([
  ['a list', 'x', {}, [2885, 2885, 5, 6]],
  ['a list', 'x', { scrips: null }, [2885, 2885, 5, 6]],
  ['a new list', undefined, {}, [5, 6]],
])('scrips saved into %s (%s) stay when the reply has %j in their place', async (_, id, told, tokens) => {
  // Replaces only the next request, so the second save gets the gateway's unaltered reply.
  vi.mocked(http.request).mockImplementationOnce(async (request) => {
    const reply = await server.answer(request)
    const { data } = reply.body as { data: { scrips?: unknown } }
    delete data.scrips
    Object.assign(data, told)
    return reply
  })
  await AppsyncDbService.saveWatchListProfileScrips(entry(id), [scrip(1, 5)])
  const savedId = id ?? String(g.userSelectedWatchlist?.nWatchListId)
  // The second save reveals a loss: it sends the whole list from the phone's copy, so scrips
  // missing there would be deleted at the gateway as well.
  await AppsyncDbService.saveWatchListProfileScrips(entry(savedId), [scrip(1, 6)])
  expect(server.lists.get(savedId)?.scrips.map((s) => s.nToken)).toEqual(tokens)
})

test('a new list is made with its scrips and becomes the selected one', async () => {
  // Of the two entries for the same scrip the last one wins, so number 2 remains.
  await AppsyncDbService.saveWatchListProfileScrips(entry(), [scrip(1, 5, 1), scrip(1, 5, 2)])
  expect(g.userSelectedWatchlist).toMatchObject({
    nWatchListId: 'new2',
    sWatchListName: 'My list',
    sCreatedBy: 'A_1',
  })
  expect(kept('new2')).toEqual([[1, 5, 2]])
})

test('a save on an old copy is repeated on the new one, whichever list is selected', async () => {
  // Selecting y shows that the retry goes by the id that was passed and not by the selection.
  g.userSelectedWatchlist = entry('y')
  server.change(server.lists, list('x', [scrip(1, 99, 1)]))
  expect(await AppsyncDbService.saveWatchListProfileScrips(entry('x'), [scrip(1, 5)])).toBe(true)
  expect(server.lists.get('x')?.scrips.map((s) => s.nToken)).toEqual([99, 5])
  expect(kept('x')).toHaveLength(2)
})

// All three saves start from version 1, so the first one stored makes the others conflict. A save
// can be overtaken by two others at most, which stays within the three repeats of `addScrips`. The
// two scrips of x and the three new ones make five.
test('saves that overlap are all kept', async () => {
  const save = (token: number) => AppsyncDbService.saveWatchListProfileScrips(entry('x'), [scrip(1, token)])
  expect(await Promise.all([save(5), save(6), save(7)])).toEqual([true, true, true])
  expect(server.lists.get('x')?.scrips).toHaveLength(5)
})

// The refresh after the refused save finds no list, so it drops the phone's copy and clears the
// selection, which named the same id.
test('a list that is gone from the gateway is forgotten when something is saved into it', async () => {
  g.userSelectedWatchlist = entry('x')
  server.lists.delete('x')
  expect(await AppsyncDbService.saveWatchListProfileScrips(entry('x'), [scrip(1, 5)])).toBe(false)
  expect([...g.User.watchlistProfile.keys()]).toEqual(['y'])
  expect(g.userSelectedWatchlist).toBeUndefined()
})

test('any other change on an old copy is refused, and succeeds the second time', async () => {
  server.change(server.lists, list('x'))
  const rename = () => AppsyncDbService.updateWatchListProfile(entry('x'))
  // The calls run one after the other. The first fails but fetches the newer copy, whose version
  // the second one sends.
  expect([await rename(), await rename()]).toEqual([false, true])
  expect(server.lists.get('x')?.sWatchListName).toBe('My list')
  expect(server.lists.get('x')?.scrips).toHaveLength(2)
})

test('a delete that meets a newer version keeps the list, and succeeds the second time', async () => {
  server.change(server.lists, list('x', [scrip(1, 99, 1)]))
  expect(await AppsyncDbService.deleteWatchList(entry('x'))).toBe(false)
  // The refused delete has already brought the other device's scrips to the phone, so the user
  // sees them before trying again.
  expect(kept('x')).toEqual([[1, 99, 1]])
  expect(await AppsyncDbService.deleteWatchList(entry('x'))).toBe(true)
  expect([kept('x'), server.lists.has('x')]).toEqual([undefined, false])
})

test('deleting a list that is already gone from the gateway succeeds', async () => {
  server.lists.delete('x')
  expect(await AppsyncDbService.deleteWatchList(entry('x'))).toBe(true)
  expect(kept('x')).toBeUndefined()
})

// The delete first fetches the list to learn its version, and sends that along.
test('a list whose version the phone was never told is deleted all the same', async () => {
  g.User.watchlistProfile.get('x')!._version = undefined
  expect(await AppsyncDbService.deleteWatchList(entry('x'))).toBe(true)
  expect([kept('x'), server.lists.has('x')]).toEqual([undefined, false])
})

const create = (tokens: number[], sWatchListName = 'My list') =>
  AppsyncDbService.saveWatchListProfileScrips(
    { ...entry(), sWatchListName },
    tokens.map((token, place) => scrip(1, token, place + 1)),
  )
/**
 * Skips x and y, which `beforeEach` put in first; a Map keeps the order of insertion.
 */
const createdOnGateway = () =>
  [...server.lists.values()].slice(2).map(({ scrips }) => scrips.map(({ nToken }) => nToken))

test.each([
  ['the same scrips', [5, 6]],
  ['other scrips', [6, 7]],
])('a create whose response was lost, repeated with %s, leaves one list', async (_, tokens) => {
  // The gateway stores the list, but the phone sees a failure and remembers the name with the
  // scrips 5 and 6.
  server.losesNextReply = true
  expect(await create([5, 6])).toBe(false)
  // While the gateway can't say what it has, nothing is created.
  server.losesNextReply = true
  expect(await create(tokens)).toBe(false)
  // Finds the list by its name and sends only the difference. For 6 and 7 that means adding 7 and
  // dropping 5, while 6 keeps the number 2 it got in the first attempt.
  expect(await create(tokens)).toBe(true)
  expect(createdOnGateway()).toEqual([tokens])
  expect(g.userSelectedWatchlist?.nWatchListId).toBe('new2')
  expect(kept('new2')?.map(([, token]) => token)).toEqual(tokens)
})

// To the phone this looks the same as a lost response. It therefore asks for the user's lists
// first, and creates the list only because none has that name.
test('a create that never reached the gateway is sent again', async () => {
  server.connected = false
  await create([5])
  server.connected = true
  expect(await create([5])).toBe(true)
  expect(createdOnGateway()).toEqual([[5]])
})

// Any create asks for the lists first while an unconfirmed one is pending, and stores those it
// finds before sending its own.
test('a list whose response was lost also turns up when the next one has another name', async () => {
  server.losesNextReply = true
  await create([5])
  await create([6], 'Other')
  const names = (await AppsyncDbService.getWatchListProfiles()).map((one) => one.sWatchListName)
  expect(names).toEqual(['x', 'y', 'My list', 'Other'])
})

test('without a connection a change is refused and the list stays as it was', async () => {
  server.connected = false
  expect(await AppsyncDbService.saveWatchListProfileScrips(entry('x'), [scrip(1, 5)])).toBe(false)
  expect(await AppsyncDbService.deleteWatchList(entry('x'))).toBe(false)
  expect(kept('x')).toHaveLength(2)
})

// A scrip that isn't given keeps its number 7. The positions don't change either: 9 stays in front
// of 7, since only the numbers are written.
test.each([
  [
    false,
    [
      [1, 2885, 9],
      [8, 2885, 7],
    ],
  ],
  [true, [[1, 2885, 9]]],
])('reordering numbers the given scrips; others are dropped: %s', async (dropMissing, scrips) => {
  expect(await AppsyncDbService.reorderWatchListScrip('x', [scrip(1, 2885, 9)], dropMissing)).toBe(true)
  expect(kept('x')).toEqual(scrips)
})

test('scrips are listed by their number, newest first when the broker says so', async () => {
  // Returns segments despite its name, because both scrips have the same token.
  const tokens = async () => (await AppsyncDbService.getWatchListScrips('x')).map((s) => s.nMarketSegmentId)
  // `beforeEach` doesn't reset this configuration.
  g.dConfigMaster.Clear()
  expect(await tokens()).toEqual([1, 8])
  g.dConfigMaster.Add('APP_WATCHLIST_ADDSCRIP_FOCUS', 'true')
  expect(await tokens()).toEqual([8, 1])
  expect(await AppsyncDbService.getWatchListScrips('unheard')).toEqual([])
})

test("a guest's lists live on the phone alone", async () => {
  g.User = Object.assign(new clsUser(), { userId: '98', APPSyncID: '98_1', isGuestUser: true })
  const { saveWatchListProfileScrips, getWatchListProfiles, updateWatchListProfile } = AppsyncDbService
  expect(await saveWatchListProfileScrips(entry(), [{ ...scrip(1, 2885, 1), sSettings: '{}' }])).toBe(true)
  const { nWatchListId } = g.userSelectedWatchlist!
  const made = { ...entry(), nWatchListId }
  // The scrips get the numbers 2 and 3, and keep them when the first scrip is removed.
  expect(await saveWatchListProfileScrips(made, [scrip(8, 2885), scrip(1, 5)])).toBe(true)
  expect(await AppsyncDbService.deleteWatchListScrip([{ ...scrip(1, 2885), nWatchListId }])).toBe(true)
  expect(await updateWatchListProfile({ ...made, sWatchListName: 'Banks' })).toBe(true)
  expect(await getWatchListProfiles()).toMatchObject([
    { id: nWatchListId, sWatchListName: 'BANKS', scrips: [scrip(8, 2885, 2), scrip(1, 5, 3)] },
  ])
  expect(g.guestUserWatchlistProfileKey).toBe('98_1_WATCHLIST')
  expect(await AppsyncDbService.deleteWatchList(made)).toBe(true)
  expect(await getWatchListProfiles()).toEqual([])
  expect(server.asked).toEqual([])
})

test("a guest's changes that overlap are all kept", async () => {
  g.User = Object.assign(new clsUser(), { userId: '98', APPSyncID: '98_1', isGuestUser: true })
  await AppsyncDbService.saveWatchListProfileScrips(entry(), [])
  const made = g.userSelectedWatchlist!
  // If both saves read the empty list before either wrote, the later write would leave only one
  // scrip.
  await Promise.all(
    [5, 6].map((token) => AppsyncDbService.saveWatchListProfileScrips(made, [scrip(1, token)])),
  )
  expect(await AppsyncDbService.getWatchListScrips(made.nWatchListId)).toHaveLength(2)
})

test('a change whose response was lost is asked about, and told as done only if it is', async () => {
  const rename = (sWatchListName: string) =>
    AppsyncDbService.updateWatchListProfile({ ...entry('x'), nWatchListId: 'x', sWatchListName })
  server.losesNextReply = true
  // After the lost reply the phone fetches the list. A new version with the name and scrips that
  // were sent proves that the change was stored.
  expect(await rename('NEW')).toBe(true)
  server.connected = false
  // Here the question fails too, so the phone's copy still has the version that was sent, which
  // counts as not stored.
  expect(await rename('NEWER')).toBe(false)
  server.connected = true
  server.losesNextReply = true
  expect(await AppsyncDbService.reorderWatchListScrip('x', [scrip(1, 2885, 9)], true)).toBe(true)
  expect(server.lists.get('x')).toMatchObject({ sWatchListName: 'NEW', scrips: [{ nToken: 2885 }] })

  server.losesNextReply = true
  const before = server.asked.length
  const saving = rename('LAST')
  // Nothing is awaited since `rename`, so the user changes before the response is handled. The
  // follow-up question must then be left out, hence exactly one more request.
  g.User = Object.assign(new clsUser(), { userId: 'B', APPSyncID: 'B_1', sessionId: 'of B' })
  expect(await saving).toBe(false)
  expect([server.asked.length, g.User.watchlistProfile.size]).toEqual([before + 1, 0])
})

test.each([
  ['a new list', undefined],
  ['a save that meets a conflict', 'x'],
])('the response to %s does not reach the next user', async (_, id) => {
  server.change(server.lists, list('x'))
  const saving = AppsyncDbService.saveWatchListProfileScrips(entry(id), [scrip(1, 5)])
  g.User = Object.assign(new clsUser(), { userId: 'B', APPSyncID: 'B_1', sessionId: 'of B' })
  await saving
  expect([g.User.watchlistProfile.size, g.userSelectedWatchlist]).toEqual([0, undefined])
  // One request means that the conflict led to neither a refresh nor a retry: `forSameUser`
  // replaces it with an error of its own.
  expect(server.asked).toHaveLength(1)
})

test('a scrip that is saved during a sync is not removed by its late reply', async () => {
  vi.mocked(http.request).mockImplementationOnce(async (request) => {
    // The order matters: the reply is made before the save and delivered after it, so it lacks
    // scrip 5 and has the older version.
    const reply = await server.answer(request)
    await AppsyncDbService.saveWatchListProfileScrips(entry('x'), [scrip(1, 5)])
    return reply
  })
  expect(await AppsyncDbService.signingCognitoForTradingUser()).toBe(true)
  expect(kept('x')).toHaveLength(3)
})

// Versions are compared only for lists that changed during the sync. This one didn't, so the
// gateway's copy wins although the phone has version 9.
test('a list that the gateway has put back to an older version is taken from it', async () => {
  g.User.watchlistProfile.set('x', { ...list('x', []), _version: 9 })
  server.change(server.lists, list('x'))
  await AppsyncDbService.signingCognitoForTradingUser()
  expect(kept('x')).toHaveLength(2)
})

test('the id of a shared list can not lead to another address', async () => {
  await AppsyncDbService.getWatchlistByWatchlistId('../orders?x')
  // With slash and question mark escaped, the id remains a single segment of the path.
  expect(server.asked).toEqual(['GET /watchListByUser/..%2Forders%3Fx'])
})
