/*
 * Puts one provider through client, guest and session-less use by setting fields of `g` and
 * publishing on the bus, with a fake clock. Streaming is observed through the sockets that
 * FakeSocket collects, HTTP through mocked quote and post functions, and replies through
 * `received`, which two bus subscriptions fill. The provider is shared by the tests, so each one
 * starts from a fresh user and ends by closing the broadcast.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsScripKey, clsTouchlineRequest, clsUser } from '@/core/records'
import { g } from '@/core/state'
import type { QuoteRow } from './parser/http-quotes'
import { clsCommunicatorProvider } from './provider'
import { clsRequestStore } from './store'
import { FakeSocket } from './testing/fake-server'

const row = (MarketSegment: string, Token: string, IndexName?: string) =>
  ({ MarketSegment, Token, IndexName, Price: 10, UpdateTime: '' }) as unknown as QuoteRow
const answer = (...resultset: QuoteRow[]) => ({ resp: { ResponseObject: { type: 'success', resultset } } })
const quotes = {
  getCdsBroadcast: vi.fn(async (_: { scrips: unknown[] }) => answer(row('NSE_EQ', '701'))),
  getindexBroadcast: vi.fn(async (_: { scrips: unknown[] }) => answer(row('NSE_EQ', '702', 'Nifty 50'))),
}
/**
 * Rejects each post, so an order can only come back as a failure.
 */
const postJson = vi.fn(async (): Promise<never> => Promise.reject(new Error('down')))
/**
 * Made once: the constructor subscribes to the bus, so a second provider would handle each request
 * again.
 */
const provider = new clsCommunicatorProvider({ postJson }, quotes)

const received: unknown[] = []
g.pubsub.subscribe('MTLRES', ({ Scrip, LTP }) => received.push([Scrip?.toString(), LTP]))
g.pubsub.subscribe('OERES', (reply) => received.push(reply))

const request = (changes: Partial<clsTouchlineRequest>) =>
  g.pubsub.publish('MTLREQ', Object.assign(new clsTouchlineRequest(), { OperationType: c.ADD }, changes))
const keys = (count: number) => Array.from({ length: count }, (_, at) => new clsScripKey(1, 701 + at))

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  vi.stubGlobal('WebSocket', FakeSocket)
  FakeSocket.all = []
  // Emptied in place, because the subscriptions above push into this same array.
  received.length = 0
  Object.assign(g, { User: new clsUser(), FreeStream: false, isPause: false, heartBeatCount: 0 })
  g.dConfigMaster.Add('APP_SOCKET_RECONNECTION_RETRY_COUNT', '-1')
})
afterEach(() => {
  // Drops the socket and resets the loaded mark, so the next test's loadCommunicator opens a
  // channel afresh. The HTTP channel stays.
  provider.disConnectBroadcast()
  vi.useRealTimers()
})

const login = (isGuestUser = false) =>
  Object.assign(g.User, { sessionId: 's', OCToken: 't', broadcastSocketUrl: 'ws://feed', isGuestUser })

test('a client streams over one socket; after a new login over a new one', () => {
  login()
  provider.loadCommunicator()
  // The second call finds BcastComm and returns before it opens a socket or clears the store.
  provider.loadCommunicator()
  expect(FakeSocket.all).toHaveLength(1)
  FakeSocket.last.open()
  request({ ScripList: keys(2) })
  expect(FakeSocket.last.sent.at(-1)).toContain('1=1$2=701|1=1$2=702')

  provider.disConnectBroadcast()
  expect(clsRequestStore.touchLineScripList.Count()).toBe(0)
  g.User.broadcastSocketUrl = 'ws://other'
  provider.loadCommunicator()
  expect(FakeSocket.all.map(({ url }) => url)).toEqual(['ws://feed', 'ws://other'])
})

test('a guest gets one quote for each request over HTTP, scrips and indices apart', async () => {
  login(true)
  const index = Object.assign(new clsScripKey(1, '702'), { isIndex: 'Y', sIndexDesc: 'Nifty 50' })
  // A guest needs no loadCommunicator for this: requestTouchlines makes the HTTP channel when
  // there is none.
  request({ ScripList: [...keys(1), index] })
  await vi.advanceTimersByTimeAsync(1)
  expect(quotes.getCdsBroadcast.mock.calls).toEqual([[{ scrips: [{ mkt: 'NSE_EQ', token: 701 }] }]])
  expect(quotes.getindexBroadcast.mock.calls).toEqual([
    [{ scrips: [{ mkt: 'NSE_EQ', token: '702', indexName: 'Nifty 50' }] }],
  ])
  expect(received).toEqual([
    ['1-1-701', '10.00'],
    ['1-1-702', '10.00'],
  ])

  request({ ScripList: keys(40) })
  // 40 scrips go out as 15 + 15 + 10; slice(1) leaves out the call of the first request.
  expect(quotes.getCdsBroadcast.mock.calls.slice(1).map(([{ scrips }]) => scrips.length)).toEqual([
    15, 15, 10,
  ])
  request({ ScripList: keys(40), OperationType: c.REMOVE })
  // 1 call before and 3 for the 40 scrips make 4, so the removal fetches nothing.
  expect(quotes.getCdsBroadcast).toHaveBeenCalledTimes(4)
  expect(clsRequestStore.touchLineScripList.Count()).toBe(0)
  expect(FakeSocket.all).toEqual([])
})

test('quotes that fail are no answer', async () => {
  login(true)
  // The two requests meet two kinds of failure in turn: a rejected promise, then a reply whose
  // type is 'error'.
  quotes.getCdsBroadcast.mockRejectedValueOnce('Unable to fetch data.')
  quotes.getCdsBroadcast.mockResolvedValueOnce({ resp: { ResponseObject: { type: 'error', resultset: [] } } })
  request({ ScripList: keys(1) })
  request({ ScripList: keys(1) })
  await vi.advanceTimersByTimeAsync(1)
  expect(received).toEqual([])
})

test('back in the foreground a live socket is told, a dead one replaced', () => {
  login()
  provider.loadCommunicator()
  const first = FakeSocket.last
  first.open()
  request({ ScripList: keys(1) })
  g.pubsub.publish('APPSUSPEND')
  expect([g.isPause, first.sent.at(-1)]).toEqual([true, expect.stringMatching(/64=108\|.*77=1$/)])
  g.pubsub.publish('APPRESUME')
  // It is asked for the prices that it has held back.
  expect([g.isPause, ...first.sent.slice(-2)]).toEqual([
    false,
    expect.stringMatching(/64=108\|.*77=2$/),
    expect.stringContaining('|1=1$2=701|'),
  ])
  expect(g.heartBeatCount).toBe(1)

  g.pubsub.publish('APPSUSPEND')
  first.end()
  // During the suspension a minute brings no replacement. The resume finds the socket not open and
  // reconnects within 2 seconds.
  vi.advanceTimersByTime(60_000)
  expect(FakeSocket.all).toHaveLength(1)
  g.pubsub.publish('APPRESUME')
  vi.advanceTimersByTime(2000)
  expect(FakeSocket.all).toHaveLength(2)
})

test('a log-off lasts until the client returns to the app', () => {
  login()
  provider.loadCommunicator()
  const first = FakeSocket.last
  first.open()
  first.say('66=x|64=104|111=Signed in elsewhere')
  first.end()
  // The OCToken lets this message through to the channel, yet the log-off still keeps it from
  // reconnecting. The resume below resets LogOffReceived.
  g.pubsub.publish('NW:SWITCH', true)
  vi.advanceTimersByTime(60_000)
  expect(FakeSocket.all).toHaveLength(1)
  g.pubsub.publish('APPSUSPEND')
  g.pubsub.publish('APPRESUME')
  vi.advanceTimersByTime(2000)
  expect(FakeSocket.all).toHaveLength(2)
})

test('without a session quotes stream only when the broker offers it', () => {
  g.User.broadcastSocketUrl = 'ws://free'
  provider.loadCommunicator()
  expect(FakeSocket.all).toEqual([])
  g.FreeStream = true
  // The first call has already set isLoaded, so here the missing BcastComm is what makes the
  // channel count as new.
  provider.loadCommunicator()
  expect(FakeSocket.last.url).toBe('ws://free')
})

test('an order that does not get through is answered all the same', async () => {
  login()
  g.pubsub.publish('OEREQ', { [c.C_V_TAG_SCRIPTOKEN]: 2885 })
  await vi.advanceTimersByTimeAsync(1)
  expect(postJson.mock.calls).toEqual([
    [g.VirtualDirectory, 'transactional/1/v1/placeOrder', { OEData: '64=301|68=t|2=2885|71=TOLV' }],
  ])
  expect(received).toEqual([{ status: false, result: { ordMsg: new Error('down') } }])
  // An empty conversion is refused without a post, so the call count stays at 1, and the reply is
  // there before the clock moves. Its text is under errorCode, not under result as for the order.
  g.pubsub.publish('POSCONVREQ', {} as never)
  expect(postJson).toHaveBeenCalledOnce()
  expect(received[1]).toMatchObject({ status: false, errorCode: { ordMsg: expect.any(String) } })
})
