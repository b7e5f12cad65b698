/*
 * Drives the message service through a fake socket.io client and a fake clock. A test plays the
 * server by causing events on the latest socket, then counts the sockets made, those still open
 * and the messages published. One service serves all the tests, since its constructor subscribes
 * to app and network events for good; it is therefore reset before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { clsUser, type CacheEntry } from '@/core/records'
import { g } from '@/core/state'
import { SocketIoServiceService } from './message-socket'

type Listener = (message?: unknown) => void

/** A socket whose server is the test. */
class FakeIo {
  static all: FakeIo[] = []
  static get last() {
    return FakeIo.all.at(-1)!
  }
  /**
   * There is no `active` here, so to the service a `connect_error` looks like one after which the
   * client makes no attempts of its own.
   */
  connected = false
  closed = false
  emitted: unknown[] = []
  private listeners = new Map<string, Listener[]>()
  /** What makes the client's own attempts. */
  readonly io = { on: (_: 'reconnect_failed', giveUp: () => void) => (this.giveUp = giveUp) }
  /**
   * Does nothing until the service registers its handler for `reconnect_failed`, which then takes
   * its place.
   */
  giveUp = () => {}

  constructor(
    readonly url: string,
    readonly options: Record<string, unknown>,
  ) {
    FakeIo.all.push(this)
  }
  on(event: string, listener: Listener) {
    this.listeners.set(event, [...(this.listeners.get(event) ?? []), listener])
  }
  /**
   * The service calls this before `disconnect`, so closing a socket itself doesn't reach its own
   * handler and start a reopening.
   */
  off() {
    this.listeners.clear()
  }
  emit(...event: unknown[]) {
    this.emitted.push(event)
  }
  disconnect() {
    this.closed = true
    this.cause('disconnect')
  }
  cause(event: string, message?: unknown) {
    // Events other than these two leave the state as it was.
    this.connected = event === 'connect' || (this.connected && event !== 'disconnect')
    this.listeners.get(event)?.forEach((listener) => listener(message))
  }
}
// Vitest moves this call above the imports. `FakeIo` is named only inside `io`, which runs once
// the class exists.
vi.mock('socket.io-client', () => ({
  io: (url: string, options: Record<string, unknown>) => new FakeIo(url, options),
}))

const service = new SocketIoServiceService()
const asha = { jToken: 'asha', jRequestID: '1', messageSocket: 'http://broker:8100/messages?tenant=42' }
const published: unknown[] = []
g.pubsub.subscribe('ONLINE_TRANS_MESSAGE', (message) => published.push(message.Symbol))
g.pubsub.subscribe('ONLINE_ALERT_MESSAGE', (message) => published.push(message.data.symbol))

/**
 * The service tells logins apart by object: `login()` passes the same `asha` again, while a copy
 * starts a new count of attempts. Without a `sessionId` nothing would be reopened.
 */
const login = async (user = asha) => {
  g.User = Object.assign(new clsUser(), { sessionId: user.jToken })
  await service.initSocket(user)
}
/**
 * Sockets the service hasn't closed; one that merely lost its connection still counts.
 */
const open = () => FakeIo.all.filter(({ closed }) => !closed)
const trade = { MessageType: 'TRADE', Symbol: 'RELIANCE' }
const alert = { MessageType: 'ALERT', triggered: 1, data: { symbol: 'TCS' } }

beforeEach(() => {
  vi.useFakeTimers()
  // Also forgets `asha`, so that the next login counts as new and the attempts of the test before
  // don't carry over.
  service.disconnect()
  service.isPaused = false
  FakeIo.all = []
  published.length = 0
  g.dConfigMaster.Clear()
})

test('the socket logs in with each connection, at the address of the login reply', async () => {
  await login()
  const socket = FakeIo.last
  expect(socket.url).toBe(asha.messageSocket)
  expect(socket.options).toMatchObject({ transports: ['websocket'], timeout: 3000 })
  socket.cause('connect')
  // The same socket comes back here, as when the client reconnects by itself, and the login must
  // be sent again.
  socket.cause('disconnect')
  socket.cause('connect')
  expect(socket.emitted).toEqual([
    ['loginAPI', asha],
    ['loginAPI', asha],
  ])
  socket.cause('MSG:DATA', trade)
  expect(published).toEqual(['RELIANCE'])

  g.dConfigMaster.Add('APP_ONLINE_MESSAGE_SOCKET', 'https://other')
  await login({ ...asha, messageSocket: '' })
  expect(FakeIo.last.url).toBe('https://other')
})

test('what each kind of message causes', async () => {
  await login()
  const orders = vi.fn()
  const alerts = vi.fn()
  service.getOrders().subscribe(orders)
  service.getAlerts().subscribe(alerts)
  const { last } = FakeIo
  last.cause('MSG:DATA', trade)
  expect(g.User.notificationFlag).toEqual({ ordermessages: 1 })
  expect(orders).toHaveBeenCalledWith(expect.objectContaining(trade))

  // The same alert comes by three events. The first reaches the receiver alone, the second also
  // sets the flag, and the third is published as well.
  last.cause('MSG:NOTRAN', alert)
  expect(g.User.notificationFlag.alerts).toBeUndefined()
  last.cause('MSG:MISC', alert)
  expect([g.User.notificationFlag.alerts, published]).toEqual([1, ['RELIANCE']])
  last.cause('MSG:DATA', alert)
  expect([alerts.mock.calls.length, published]).toEqual([3, ['RELIANCE', 'TCS']])

  last.cause('MSG:DATA', { MsgCode: 'REDISSTAT', Status: 1 })
  last.cause('MSG:MISC', { MsgCode: 'SQLITE_ON' })
  last.cause('MSG:MISC', { MsgCode: 'INTERCEPTOR_OFF' })
  expect([g.isRedisConnected, g.sqliteMode, g.interceptorMode]).toEqual([true, 'true', 'false'])
})

test('there is one receiver, and one that goes late leaves the next one alone', async () => {
  await login()
  const [first, second] = [vi.fn(), vi.fn()]
  const endFirst = service.getOrders().subscribe(first)
  const endSecond = service.getOrders().subscribe(second)
  // Comes after the second subscription, so it must not end that one.
  endFirst()
  FakeIo.last.cause('MSG:DATA', trade)
  endSecond()
  FakeIo.last.cause('MSG:DATA', trade)
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1])
  // Publication doesn't depend on a receiver: the second trade had none.
  expect(published).toHaveLength(2)
})

test('app switches never use up the attempts; a series of failures does, for a while', async () => {
  g.dConfigMaster.Add('APP_SOCKET_IO_RECONNECTION_RETRY_COUNT', '3')
  await login()
  // More rounds than the 3 attempts allowed, so a count that wasn't reset would leave the last
  // ones without a socket.
  for (let i = 0; i < 12; i++) {
    FakeIo.last.cause('connect')
    g.pubsub.publish('APPSUSPEND')
    expect(open()).toEqual([])
    g.pubsub.publish('APPRESUME')
    // Moves no time, but lets the awaited import of the client finish.
    await vi.advanceTimersByTimeAsync(0)
    expect(open()).toHaveLength(1)
  }
  const before = FakeIo.all.length
  // The socket open now was attempt 1. The first two losses bring attempts 2 and 3; the third
  // meets the limit and starts the rest. The later rounds hit a closed socket without listeners.
  for (let i = 0; i < 6; i++) {
    FakeIo.last.cause('disconnect')
    await vi.advanceTimersByTimeAsync(2000)
  }
  expect(FakeIo.all.length - before).toBe(2)
  // The rest began in the third round, so it ends within this wait and opens one more socket.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(open()).toEqual([FakeIo.last])
  expect(FakeIo.all.length - before).toBe(3)
  await login({ ...asha })
  expect(open()).toEqual([FakeIo.last])
  expect(FakeIo.all.length - before).toBe(4)
})

test.each([
  ['a series of failed attempts', () => FakeIo.last.giveUp()],
  ["the server's refusal", () => FakeIo.last.cause('connect_error')],
  [
    'a refused login',
    () => {
      FakeIo.last.cause('connect')
      // Ended by the server right after connecting, which counts as a refusal. The rest then
      // replaces the short delay that a loss normally sets.
      FakeIo.last.cause('disconnect', 'io server disconnect')
    },
  ],
])('after %s it rests, and then tries again', async (_, fail) => {
  await login()
  fail()
  // Far beyond the usual delay, yet one second short of the rest.
  await vi.advanceTimersByTimeAsync(29_000)
  expect(FakeIo.all).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1000)
  expect(open()).toEqual([FakeIo.all[1]])
})

test('a lost socket is replaced, unless it has come back by itself', async () => {
  await login()
  FakeIo.last.cause('connect')
  FakeIo.last.cause('disconnect')
  expect(g.isSocketIOConnected).toBe(false)
  // Back before the delay is over, so the timer finds the socket connected and leaves it.
  FakeIo.last.cause('connect')
  await vi.advanceTimersByTimeAsync(5000)
  expect(FakeIo.all).toHaveLength(1)
  FakeIo.last.cause('disconnect')
  await vi.advanceTimersByTimeAsync(2000)
  expect(open()).toEqual([FakeIo.all[1]])
})

test("nothing of a session outlives it: no late reopening, no second socket, no other user's trades", async () => {
  await login()
  FakeIo.last.cause('connect')
  FakeIo.last.cause('disconnect')
  service.disconnect()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(open()).toEqual([])
  // The user still has a `sessionId`; it is the forgotten login that keeps the socket from
  // opening.
  g.pubsub.publish('APPRESUME')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(open()).toEqual([])

  await login()
  const old = FakeIo.last
  old.cause('connect')
  await login({ ...asha, jToken: 'ravi' })
  // The old socket's listeners are gone, so this trade reaches nobody.
  old.cause('MSG:DATA', trade)
  FakeIo.last.cause('MSG:DATA', trade)
  expect([open(), published]).toEqual([[FakeIo.last], ['RELIANCE']])
})

test('a logout while the socket is still being made leaves none', async () => {
  // Not awaited: the logout must fall while the client is still loading. The service compares the
  // login again after that and opens nothing.
  const opening = login()
  service.disconnect()
  await opening
  expect(open()).toEqual([])
})

test('when the network is back the socket comes back, however long that took', async () => {
  await login()
  // Beyond any limit a few retries would set, so the socket returns only if the count starts
  // again.
  service.reconnectionAttempts = 99
  g.pubsub.publish('NW:SWITCH', true)
  await vi.advanceTimersByTimeAsync(0)
  expect(open()).toEqual([FakeIo.all[1]])
})

test('cached order lists are dropped by an order event, and when the socket comes back', async () => {
  Object.assign(g, { VirtualDirectory: 'https://gateway/', Transactional: 'transactional/' })
  const url = 'https://gateway/transactional/v1/orders'
  const survives = (event: string, message?: unknown) => {
    // Stored anew for each event, since the one before may have dropped it.
    g.User.cacheurl.set(url, { url } as CacheEntry)
    FakeIo.last.cause(event, message)
    return g.User.cacheurl.has(url)
  }
  await login()
  expect([survives('connect'), survives('MSG:DATA', alert)]).toEqual([true, true])
  // The second connection of the same login drops the lists, because events may have been missed
  // in between; the first had nothing to miss.
  expect([survives('MSG:DATA', trade), survives('connect')]).toEqual([false, false])
})
