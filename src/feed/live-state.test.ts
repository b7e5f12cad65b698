/*
 * Checks when the notice of stale prices comes and goes, by driving the provider through fake
 * sockets and a fake clock. The provider, the quote holder and the list of changes are shared by
 * the tests, and so is the outage state inside the module under test. The hooks around a test
 * therefore close the session and empty the list.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { d, g } from '@/core/state'
import { pricesAreStale } from './live-state'
import { clsCommunicatorProvider } from './provider'
import { QuoteHolder } from './quotes/quote-holder'
import { FakeSocket } from './testing/fake-server'

const provider = new clsCommunicatorProvider({} as never, {} as never)
const screen = new QuoteHolder({}, false)
/** Every change of the notice. */
const changes: boolean[] = []
// Without `sync`, changes made in one go would merge, and the list would still be empty when a
// test reads it.
watch(pricesAreStale, (isStale) => changes.push(isStale), { flush: 'sync' })

/** Lets time pass on a server that responds to heartbeats. */
function wait(milliseconds: number) {
  // Small steps let timers fire between the responses. On the sign-in screen there may be no
  // socket yet.
  for (let at = 0; at < milliseconds; at += 100) {
    vi.advanceTimersByTime(100)
    if (FakeSocket.last?.readyState === FakeSocket.OPEN) FakeSocket.last.say('66=x|64=106')
  }
}
function logOn(response = '66=x|64=103|76=1') {
  FakeSocket.last.open()
  FakeSocket.last.say(response)
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  FakeSocket.all = []
  g.dConfigMaster.Add('APP_SOCKET_RECONNECTION_RETRY_COUNT', '3')
  Object.assign(g.User, { sessionId: 's', isGuestUser: false, OCToken: 't', broadcastSocketUrl: 'ws://feed' })
  d.NetWorkConnected = true
  screen.resume()
  // Emptied last, so that changes caused by the clean-up or by this set-up don't count.
  changes.length = 0
})
afterEach(() => {
  provider.disConnectBroadcast()
  // What is still due must run while the clock is fake, or it would be lost with that clock.
  vi.runOnlyPendingTimers()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('neither the start nor a quick reconnection shows the notice', () => {
  wait(60_000) // on the sign-in screen
  provider.loadCommunicator()
  // This wait and the 3000 after the loss both stay below the 4000 of grace.
  wait(1500)
  logOn()
  wait(10_000)
  FakeSocket.last.end()
  wait(3000)
  logOn()
  wait(10_000)
  expect(changes).toEqual([])
})

test('it stays through failed attempts and after giving up, until a socket streams again', () => {
  provider.loadCommunicator()
  logOn()
  // Ten failures go well past the 3 retries configured above.
  for (let attempt = 0; attempt < 10; attempt++) {
    FakeSocket.last.fail()
    wait(2000)
  }
  expect(changes).toEqual([true])
  g.pubsub.publish('NW:SWITCH', true)
  logOn()
  // Exactly the time a connection must hold before the outage ends.
  wait(1000)
  expect(changes).toEqual([true, false])
})

test('connections that break right after each logon are one outage', () => {
  provider.loadCommunicator()
  for (let attempt = 0; attempt < 10; attempt++) {
    logOn()
    // Shorter than the 1000 that end an outage, so the start of the first interruption is kept. A
    // round takes 2200, and the 4000 of grace run out in the second.
    wait(200)
    FakeSocket.last.end()
    wait(2000)
  }
  expect(changes).toEqual([true])
})

test('an open socket whose logon was refused does not count as live', () => {
  provider.loadCommunicator()
  // Without `76=1` the socket never counts as streaming, so the grace period runs on from the
  // start.
  logOn('66=x|64=103')
  wait(4000)
  expect(changes).toEqual([true])
})

test('a log-off shows it at once, only on screens with prices, and not in the next session', () => {
  provider.loadCommunicator()
  logOn()
  FakeSocket.last.say('66=x|64=104|111=Signed in elsewhere')
  FakeSocket.last.end()
  expect(changes).toEqual([true])
  // Pausing hides the notice but doesn't end the outage, which is why it is back on resuming.
  screen.pause()
  expect(pricesAreStale.value).toBe(false)
  screen.resume()
  expect(pricesAreStale.value).toBe(true)
  provider.disConnectBroadcast()
  provider.loadCommunicator()
  expect(pricesAreStale.value).toBe(false)
})

test('a guest, whose snapshots are never refreshed, sees it until signing in', () => {
  g.User.isGuestUser = true
  provider.loadCommunicator()
  wait(10_000)
  expect(changes).toEqual([true])
  g.User.isGuestUser = false
  // Closing the session ends the outage; the new one starts with its own grace period.
  provider.disConnectBroadcast()
  provider.loadCommunicator()
  expect(changes).toEqual([true, false])
})
