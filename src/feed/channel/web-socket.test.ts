/*
 * Drives the streaming channel through logon, subscriptions, damaged frames, heartbeats, losses
 * and reconnection, against a fake socket and a fake clock. The setup initializes a channel, so a
 * test begins with one socket that is still connecting, and decides when it opens, speaks or
 * fails. What the channel sends is read from the fake socket, what it publishes from a list filled
 * in place of the real publisher. The channel shares global state with the app, so the setup
 * resets that first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsBestFiveRequest, clsScripKey, clsTouchlineRequest } from '@/core/records'
import { d, g } from '@/core/state'
import { clsRequestStore } from '../store'
import { compressedFrame, FakeSocket } from '../testing/fake-server'
import { clsWebSocket } from './web-socket'

let channel: clsWebSocket
const published: [topic: string, payload: unknown][] = []
const on = (topic: string) => published.filter(([name]) => name === topic).map(([, payload]) => payload)

const logon = '66=2025-06-27 091503|64=103|76=1'
const codes = (texts: string[]) => texts.map((text) => /64=(\d+)/.exec(text)?.[1])
const settings = (values: Record<string, string>) => {
  for (const [key, value] of Object.entries(values)) g.dConfigMaster.Add(key, value)
}

const touchlines = (operation: number, tokens: (number | string)[], changes = {}) =>
  Object.assign(new clsTouchlineRequest(), {
    OperationType: operation,
    ScripList: tokens.map((token) => new clsScripKey(1, token)),
    ...changes,
  })
function depth(operation: number, token: string) {
  const request = new clsBestFiveRequest()
  request.OperationType = operation
  request.ByPassRequestStore = false
  request.Scrip.scripDet = new clsScripKey(1, token)
  return request
}

beforeEach(() => {
  vi.useFakeTimers()
  // Must come before `Initilize`, which constructs its `WebSocket` synchronously.
  vi.stubGlobal('WebSocket', FakeSocket)
  FakeSocket.all = []
  published.length = 0
  vi.spyOn(g.pubsub, 'publish').mockImplementation((topic, ...payload) => {
    published.push([topic, payload[0]])
    return null
  })
  g.dConfigMaster.Clear()
  settings({ APP_SOCKET_RECONNECTION_RETRY_COUNT: '3', APP_SOCKET_RECONNECTION_TIME_VALUE: '5000' })
  g.dMsgMaster.Add('KXQT101', 'Prices are gone')
  Object.assign(g, { isPause: false, IsSessionExpiredGateway: false, heartBeatCount: 0, FreeStream: true })
  Object.assign(g.User, { sessionId: 's', isGuestUser: false, OCToken: 't' })
  d.NetWorkConnected = true
  clsRequestStore.clearStore()
  channel = new clsWebSocket()
  channel.Initilize('ws://feed', c.C_S_CHANNEL_BROADCAST)
})
afterEach(() => {
  // The channel's timers belong to the fake clock, so it has to cancel them before the real timers
  // return.
  channel.deInitilize()
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test('long lists go out in batches; what another screen holds does not go out at all', () => {
  FakeSocket.last.open()
  const tokens = Array.from({ length: 40 }, (_, at) => 100 + at)
  channel.handleTouchLineRequest(touchlines(c.ADD, tokens))
  const scrips = FakeSocket.last.sent.slice(1).map((text) => text.match(/1=1\$2=\d+/g))
  expect(scrips.map((list) => list?.length)).toEqual([15, 15, 10])
  expect(scrips.flat()).toEqual(tokens.map((token) => `1=1$2=${token}`))

  FakeSocket.last.sent = []
  channel.handleTouchLineRequest(touchlines(c.ADD, [100, 101]))
  // 100 and 101 are held twice by now, so this leaves them one holder and sends nothing. 102 drops
  // from 1 to 0 and is the one scrip to go out.
  channel.handleTouchLineRequest(touchlines(c.REMOVE, [100, 101, 102]))
  expect(FakeSocket.last.sent).toHaveLength(1)
  expect(FakeSocket.last.sent[0]).toContain('|1=1$2=102|44=1|77=2|')
})

test('scrips are counted: each occurrence, never below zero', () => {
  const { getTouchLineScripList: count } = clsRequestStore
  const [a, b] = [new clsScripKey(1, 1), new clsScripKey(1, '1')]
  expect(count(c.REMOVE, [a])).toEqual([])
  expect(count(c.ADD, [a, b])).toEqual([a])
  expect(count(c.REMOVE, [a])).toEqual([])
  expect(count(c.REMOVE, [b])).toEqual([b])
  // Removing at 0 must leave the count at 0. From -1, the next add would reach 0 instead of 1, and
  // the scrip would not be subscribed.
  expect(count(c.REMOVE, [a])).toEqual([])
  expect(count(c.ADD, [a])).toEqual([a])
})

test('after a loss everything held goes out again behind the login, every depth too', () => {
  FakeSocket.last.open()
  channel.handleTouchLineRequest(touchlines(c.ADD, [1, 2]))
  channel.handleLTPTouchLineRequest(touchlines(c.ADD, [3]))
  channel.handleBestFiveRequest(depth(c.ADD, '4'))
  channel.handleBestFiveRequest(depth(c.ADD, '5'))
  channel.handleTouchLineRequest(touchlines(c.ADD, [9], { BypassRequestStore: true }))
  FakeSocket.last.end()
  expect(on('OLRES')).toEqual([])
  vi.advanceTimersByTime(1)
  expect(on('OLRES')).toMatchObject([{ MsgData: 'Prices are gone' }])

  g.isPause = true // comes back in the background
  // The reconnection timer fires during the pause, finds `isPause` set and returns without
  // starting another. So there is still one socket, and the test has to start the reconnection
  // itself.
  vi.advanceTimersByTime(60_000)
  expect(FakeSocket.all).toHaveLength(1)
  g.isPause = false
  channel.handleSocketReconnection()
  vi.advanceTimersByTime(2000)
  g.isPause = true
  FakeSocket.last.open()
  expect(codes(FakeSocket.last.sent)).toEqual(['101', '204', '201', '206', '206', '108'])
  expect(FakeSocket.last.sent[2]).toContain('|1=1$2=1|1=1$2=2|')
})

test('a second screen gets the depth that is there; the last one to go ends it', () => {
  FakeSocket.last.open()
  FakeSocket.last.sent = []
  channel.handleBestFiveRequest(depth(c.ADD, '600'))
  FakeSocket.last.say('66=x|64=207|1=1|2=600|12=100|89=0')
  vi.advanceTimersByTime(1)
  channel.handleBestFiveRequest(depth(c.ADD, '600'))
  vi.advanceTimersByTime(1)
  const [first, second] = on('B5RES')
  expect(second).toBe(first)
  channel.handleBestFiveRequest(depth(c.REMOVE, '600'))
  expect(FakeSocket.last.sent).toHaveLength(1)
  channel.handleBestFiveRequest(depth(c.REMOVE, '600'))
  expect(FakeSocket.last.sent[1]).toContain('|77=2|')
})

test('quotes are published after the frame has been read, each with the latest values', () => {
  FakeSocket.last.open()
  // Unknown codes must not stop the messages behind them. `__proto__` is the hard case: on a plain
  // object the lookup finds `Object.prototype`, which is not a function.
  FakeSocket.last.say(
    '66=x|64=202|1=1|2=601|12=100|',
    '66=x|64=999|1=1',
    '66=x|64=__proto__',
    'no code',
    '66=x|64=202|1=1|2=601|12=200',
  )
  expect(on('MTLRES')).toEqual([])
  vi.advanceTimersByTime(1)
  const quotes = on('MTLRES')
  expect(quotes).toHaveLength(2)
  expect(quotes[0]).toBe(quotes[1])
  expect(quotes[0]).toMatchObject({ LTP: '2.00' })
})

test('a socket that dies within a frame leaves nothing for the next one', () => {
  FakeSocket.last.open()
  FakeSocket.last.receive(compressedFrame('66=x|64=202|1=1|2=602|12=100').subarray(0, 20))
  FakeSocket.last.end()
  vi.advanceTimersByTime(2000)
  FakeSocket.last.open()
  FakeSocket.last.say('66=x|64=202|1=1|2=602|12=300')
  vi.advanceTimersByTime(1)
  expect(on('MTLRES')).toMatchObject([{ LTP: '3.00' }])
})

test('market status: with the logon at once, the first of its own five seconds later', () => {
  FakeSocket.last.open()
  g.isPause = true // heartbeats would end this silent server
  // The status behind the logon is published without using up `isFirstMktStatusResponse`. The
  // separate one after it therefore still counts as the first and waits 5000 ms.
  FakeSocket.last.say(`${logon}|63=VQ3.0|64=109|1=1:1`, '63=VQ3.0|64=109|1=1:0')
  vi.advanceTimersByTime(4999)
  expect(on('MKTSTATUSRES')).toEqual([{ ResponseString: '63=VQ3.0|64=109|1=1:1', ResponseFlag: '1' }])
  vi.advanceTimersByTime(2)
  FakeSocket.last.say('63=VQ3.0|64=109|1=1:3')
  vi.advanceTimersByTime(1)
  expect(on('MKTSTATUSRES')).toHaveLength(3)
})

test('market status: the first never comes after a later one', () => {
  FakeSocket.last.open()
  g.isPause = true
  // The second status flushes the waiting one ahead of itself. When the timer fires at 5000 ms its
  // list is empty, so there are two publications, not three.
  FakeSocket.last.say(logon, '63=VQ3.0|64=109|1=1:0', '63=VQ3.0|64=109|1=1:3')
  vi.advanceTimersByTime(5001)
  expect(on('MKTSTATUSRES')).toMatchObject(
    ['63=VQ3.0|64=109|1=1:0', '63=VQ3.0|64=109|1=1:3'].map((ResponseString) => ({ ResponseString })),
  )
})

test('a silent server gets three heartbeats, one a second, then the socket is closed', () => {
  g.heartBeatCount = 3 // left over from the socket before
  FakeSocket.last.open()
  FakeSocket.last.say(logon)
  const first = FakeSocket.last
  first.sent = []
  // At 1 s the silence is exactly 1000 ms, not more, so nothing is sent. Heartbeats at 2, 3 and 4
  // s raise the count to 3, which is over the limit at 5 s. Without the reset on opening, the
  // leftover 3 would close the socket at 2 s.
  const beats = [1, 2, 3, 4, 5].map(() => {
    vi.advanceTimersByTime(1000)
    return codes(first.sent).length
  })
  expect(beats).toEqual([0, 1, 2, 3, 3])
  expect(first.readyState).toBe(FakeSocket.CLOSING)
  vi.advanceTimersByTime(2000)
  expect(FakeSocket.all).toHaveLength(2)
})

test('a silent server is noticed although the clock has been set back', () => {
  FakeSocket.last.open()
  FakeSocket.last.say(logon)
  // The last arrival now lies an hour ahead, so a plain difference would be negative. Its absolute
  // value counts as silence: heartbeats at 1, 2 and 3 s, closing at 4 s, a new socket at 6 s.
  vi.setSystemTime(Date.now() - 3_600_000)
  vi.advanceTimersByTime(8000)
  expect(FakeSocket.all).toHaveLength(2)
})

test('a connection that hangs is a failed attempt', () => {
  const first = FakeSocket.last
  vi.advanceTimersByTime(16_999)
  expect([FakeSocket.all.length, first.readyState]).toEqual([1, FakeSocket.CLOSING])
  vi.advanceTimersByTime(1)
  expect(FakeSocket.all).toHaveLength(2)
})

test('a logon without a response is tried again, whatever else arrives', () => {
  FakeSocket.last.open()
  vi.advanceTimersByTime(17_000)
  expect(FakeSocket.all).toHaveLength(2)
  FakeSocket.last.open()
  FakeSocket.last.say('66=x|64=202|1=1|2=603|12=1')
  vi.advanceTimersByTime(17_000)
  expect(FakeSocket.all).toHaveLength(3)
})

const quoteFrame = compressedFrame('66=x|64=202|1=1|2=604|12=100')

// The first case claims 90,000 bytes, which looks like a frame still on its way, so noticing it
// may take up to 5500 ms. The other two show on arrival; the last has a correct length of 9 and
// fails at inflating.
test.each([
  ['a length that is too large', '\x0590000', 5500],
  ['a length that is not a number', '\x05000x0', 0],
  ['a body that does not inflate', '\x0500009\x78\xdaxxxxxxx', 0],
])('%s replaces the socket, and the subscriptions go out again', (_, damaged, noticedWithin) => {
  const first = FakeSocket.last
  first.open()
  first.say(logon)
  channel.handleTouchLineRequest(touchlines(c.ADD, [604]))
  first.receive(Buffer.from(damaged, 'latin1'))
  for (let at = 0; at < noticedWithin; at += 250) {
    vi.advanceTimersByTime(250)
    first.receive(quoteFrame)
  }
  expect(first.readyState).toBe(FakeSocket.CLOSING)
  vi.advanceTimersByTime(2000)
  FakeSocket.last.open()
  expect(codes(FakeSocket.last.sent)).toEqual(['101', '201'])
  FakeSocket.last.receive(quoteFrame)
  vi.advanceTimersByTime(1)
  expect(on('MTLRES')).toHaveLength(1)
})

test('a healthy stream whose messages never end at a frame border keeps its socket', () => {
  FakeSocket.last.open()
  FakeSocket.last.say(logon)
  const [head, tail] = [quoteFrame.subarray(0, 10), quoteFrame.subarray(10)]
  FakeSocket.last.receive(head)
  // Each round completes one frame and starts the next, so the reader has a remainder for 25 s on
  // end. It must go by progress, not by the mere presence of leftover bytes.
  for (let count = 0; count < 100; count++) {
    FakeSocket.last.receive(tail, head)
    vi.advanceTimersByTime(250)
  }
  expect([FakeSocket.all.length, on('MTLRES').length]).toEqual([1, 100])
})

test('a pause or a stall in the middle of a frame keeps the socket', () => {
  FakeSocket.last.open()
  FakeSocket.last.say(logon)
  FakeSocket.last.receive(quoteFrame.subarray(0, 10))
  g.isPause = true
  vi.advanceTimersByTime(60_000)
  g.isPause = false
  FakeSocket.last.receive(quoteFrame.subarray(10, 20))
  FakeSocket.last.receive(quoteFrame.subarray(20))
  vi.advanceTimersByTime(1)
  expect([FakeSocket.last.readyState, on('MTLRES').length]).toEqual([FakeSocket.OPEN, 1])
})

test('a server that damages every stream is tried less and less often, until a stream has lasted', () => {
  /** Returns the seconds from the damage to the next connection. */
  function damageAfter(seconds: number) {
    const socket = FakeSocket.last
    socket.open()
    socket.say(logon)
    for (let second = 0; second < seconds; second++) {
      vi.advanceTimersByTime(1000)
      socket.receive(quoteFrame)
    }
    socket.receive(Buffer.from('\x05000x0', 'latin1'))
    let waited = 0
    for (; FakeSocket.last === socket && waited < 100; waited++) vi.advanceTimersByTime(1000)
    return waited
  }
  // The calls build on each other. The wait starts at 2 s and doubles with each damaged stream in
  // a row: 2, 4, 8, 16, then 32 and 64 cut to 30. The last stream has lasted 11 s, more than the
  // 10 s needed, so the row starts again at 2.
  expect([0, 0, 0, 0, 0, 0, 11].map(damageAfter)).toEqual([2, 4, 8, 16, 30, 30, 2])
})

test('an answered heartbeat keeps the socket, and in the background there is none', () => {
  FakeSocket.last.open()
  FakeSocket.last.say(logon)
  for (let second = 0; second < 20; second++) {
    vi.advanceTimersByTime(1000)
    FakeSocket.last.say('66=x|64=106|140=1')
  }
  g.isPause = true
  FakeSocket.last.sent = []
  // The heartbeat timer goes on firing in the background, but it neither sends nor judges the
  // silence.
  vi.advanceTimersByTime(60_000)
  expect(FakeSocket.last.sent).toEqual([])
  expect(FakeSocket.all).toHaveLength(1)
  expect(FakeSocket.last.readyState).toBe(FakeSocket.OPEN)
})

const failingAttempts = (milliseconds: number) => {
  const attempts: number[] = []
  // Times count from the call, in steps of 500 ms. A socket found connecting is failed at once, so
  // the gap to the next entry is the wait that the channel chose.
  for (let at = 0; at < milliseconds; at += 500) {
    if (FakeSocket.last.readyState === FakeSocket.CONNECTING) {
      attempts.push(at)
      FakeSocket.last.fail()
    }
    vi.advanceTimersByTime(500)
  }
  return attempts
}

test('without a session, a retry count of 3 allows two attempts; then the HTTP channel takes over', () => {
  g.User.sessionId = ''
  FakeSocket.last.open()
  FakeSocket.last.end()
  // The count goes to 1 at 2000 ms and to 2 at 7000. At 12,000 it reaches 3, which is no longer
  // below the limit, so the channel gives up instead of connecting.
  expect(failingAttempts(30_000)).toEqual([2000, 7000])
  expect(on('StartAutoRefresh')).toEqual([c.C_S_CHANNEL_BROADCAST])
  expect(g.FreeStream).toBe(false)
  // Giving up has set the count back to 0, so the returning network starts a new attempt: the
  // first socket, two retries and this one make 4.
  channel.onNWSwitch(true)
  expect(FakeSocket.all).toHaveLength(4)
})

// With 3, the attempt at 12,000 ms is still made but uses up the count, and the wait grows from 5
// to 30 s. An empty count allows none, so the long wait follows right after the first attempt.
test.each([
  ['3', [2000, 7000, 12_000, 42_000, 72_000]],
  ['', [2000, 32_000, 62_000]],
])(
  'a client has no other source of prices, so after a retry count of "%s" it goes on, but rarely',
  (count, at) => {
    settings({ APP_SOCKET_RECONNECTION_RETRY_COUNT: count })
    FakeSocket.last.open()
    FakeSocket.last.end()
    expect(failingAttempts(90_000)).toEqual(at)
    vi.advanceTimersByTime(13_000)
    FakeSocket.last.open()
    FakeSocket.last.end()
    expect(failingAttempts(2500)).toEqual([2000])
  },
)

test('without a limit it goes on, and never without a pause', () => {
  g.dConfigMaster.Clear()
  settings({ APP_SOCKET_RECONNECTION_RETRY_COUNT: '-1' })
  // The list starts at 0 because the socket from the setup is still connecting. Clearing the
  // settings also removed the wait between attempts, so 2000 ms takes its place.
  expect(failingAttempts(20_000)).toEqual([0, 2000, 4000, 6000, 8000, 10000, 12000, 14000, 16000, 18000])
})

test('an address that the phone refuses is a failed attempt', () => {
  channel.deInitilize()
  channel.Initilize('http://feed', c.C_S_CHANNEL_BROADCAST)
  // The constructor threw, so there is no socket to report the failure. The flag must be cleared
  // all the same, or the timer's attempt would return early.
  expect(channel.connectInProgress).toBe(false)
  channel.socketUrl = 'ws://feed'
  const before = FakeSocket.all.length
  vi.advanceTimersByTime(2000)
  expect(FakeSocket.all).toHaveLength(before + 1)
})

test('offline nothing is tried until the network is back', () => {
  FakeSocket.last.open()
  d.NetWorkConnected = false
  FakeSocket.last.fail()
  // The attempt due at 2000 ms finds the device offline and sets no further timer. From here
  // `onNWSwitch` has to bring the connection back, which it does without a wait.
  vi.advanceTimersByTime(60_000)
  expect(FakeSocket.all).toHaveLength(1)
  d.NetWorkConnected = true
  channel.onNWSwitch(true)
  expect(FakeSocket.all).toHaveLength(2)
})

test('a log-off by the server is published once, and the socket does not reconnect', () => {
  FakeSocket.last.open()
  const logOff = '66=x|64=104|111=Logged in on another device.'
  FakeSocket.last.say(logOff, logOff)
  expect(FakeSocket.last.readyState).toBe(FakeSocket.CLOSING)
  // `logOff` closes the socket but leaves its handlers attached, so this event still brings the
  // notice of the loss. The reconnection that would follow is refused because `LogOffReceived` is
  // set.
  FakeSocket.last.end()
  vi.advanceTimersByTime(60_000)
  expect(on('OLRES')).toMatchObject([
    { MsgData: 'Logged in on another device.' },
    { MsgData: 'Prices are gone' },
  ])
  channel.onNWSwitch(true)
  expect(FakeSocket.all).toHaveLength(1)
})

test('a channel that is closed while it waits opens nothing any more', () => {
  FakeSocket.last.open()
  FakeSocket.last.end()
  channel.deInitilize()
  vi.advanceTimersByTime(60_000)
  expect(FakeSocket.all).toHaveLength(1)
})

test('what is sent before the socket is open is dropped', () => {
  channel.sendMessage('64=1')
  expect([FakeSocket.last.sent, g.broadcastState]).toEqual([[], FakeSocket.CONNECTING])
})
