import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import { QuoteHolder } from '@/feed/quotes/quote-holder'
import { phone } from '@/platform/simulated/simulated-device'
import { TransactionService as t } from '@/services'
import { checkNetwork } from '@/shell/events/network'
import { listenToSessionExpiry } from '@/shell/events/session-expiry'
import { feed } from '../../sandbox/feed/server'
import { PracticePhone } from '../../sandbox/http/practice-phone'
import { tickOf } from '../../sandbox/market/instrument'
import { cause, configure, logIn, port, useServer } from './app'
import { part, reliance, resting } from './order-drafts'
import { startProxy } from './proxy'

// There is no page to show overlays in.
vi.mock('@/ui/overlays', async (load) => ({
  ...(await load<object>()),
  toast: () => ({ result: new Promise(() => {}), close: () => Promise.resolve() }),
  closeOverlays: () => {},
}))

const proxy = await startProxy(port)
useServer(proxy.address)

const heard: string[] = []
g.pubsub.subscribe('FEED_OPENED', () => (heard.length = 0))
g.pubsub.subscribe('MTLRES', ({ Scrip, LTP }) => heard.push(`${Scrip?.token} ${LTP}`))
g.pubsub.subscribe('ONLINE_TRANS_MESSAGE', ({ Symbol, OrderQty }) => heard.push(`${Symbol} ${OrderQty}`))

/** Stands for a screen that shows one share and stays open across sessions. */
const quotes = new QuoteHolder({}, false)

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))
const soon = (check: () => unknown) => vi.waitFor(check, 15_000)
const connected = () => [g.isBroadcastConnected, g.isRedisConnected]

beforeAll(async () => {
  await checkNetwork()
  listenToSessionExpiry()
  quotes.want('touchline', [new clsScripKey(reliance().nSegmentId, reliance().nToken)])
  quotes.resume()
})
beforeEach(async () => {
  await cause('reset')
  // Prices move only when a test moves them.
  await cause('feed', { updatesPerSecond: 0 })
  await configure()
  await logIn()
})

/** Both sockets are open, and the share's present price, with which every subscription begins, is there. */
const isLive = () => soon(() => expect([...connected(), heard.length]).toEqual([true, true, 1]))
const bothLost = () => soon(() => expect(connected()).toEqual([false, false]))
async function sendToBackground() {
  phone.pause()
  await soon(() => expect(g.isPause).toBe(true))
}

let quantity = 0
/** Moves the price and places an order: each has to arrive, and only once. */
async function eachArrivesOnce() {
  const { nToken: token, ExchangeSegment: exchange } = reliance()
  const price = part(reliance(), 1) + tickOf(reliance())
  quantity++
  heard.length = 0
  await cause('price', { exchange, token, price })
  await t.placeOrder(resting({ quantity }))
  await soon(() => expect(heard.length).toBeGreaterThan(1))
  await pause(200)
  expect(heard.sort()).toEqual([`${token} ${price.toFixed(2)}`, `RELIANCE ${quantity}`].sort())
}

const troubles: [string, () => unknown][] = [
  [
    'the network was away',
    async () => {
      proxy.cut()
      phone.offline()
      await bothLost()
      proxy.restore()
      phone.online()
    },
  ],
  [
    'the connection broke without a network event',
    async () => {
      proxy.cut()
      await bothLost()
      proxy.restore()
    },
  ],
  [
    'the sockets died, one in the middle of a frame',
    async () => {
      await cause('drop', { inTheMiddle: true })
      await bothLost()
    },
  ],
  [
    'the app was in the background',
    async () => {
      await sendToBackground()
      phone.resume()
    },
  ],
  [
    'the network went while the app was in the background',
    async () => {
      await sendToBackground()
      proxy.cut()
      phone.offline()
      await bothLost()
      proxy.restore()
      phone.online()
      phone.resume()
    },
  ],
]

test.each(troubles)('%s: prices and order events come back by themselves', async (_, trouble) => {
  await isLive()
  await eachArrivesOnce()
  heard.length = 0
  await trouble()
  await isLive()
  await eachArrivesOnce()
})

test('ten times in the background and more: order events still arrive', async () => {
  await isLive()
  for (let times = 0; times < 12; times++) {
    g.pubsub.publish('APPSUSPEND')
    g.pubsub.publish('APPRESUME')
    await soon(() => expect(connected()).toEqual([true, true]))
  }
  await pause(200)
  await eachArrivesOnce()
})

test('after the end of a session the next user gets only their own events', async () => {
  await isLive()
  await cause('expire', { userId: 'ZOLT01' })
  await t.getPurchasePower().catch(() => undefined)
  await soon(() => expect(g.User.sessionId).toBe(''))

  await logIn('ZOLT02')
  await isLive()
  expect(feed.users).toEqual(['ZOLT02'])
  const other = new PracticePhone(`http://127.0.0.1:${port}`)
  await other.signIn('ZOLT01')
  heard.length = 0
  await other.data('POST', 'transactional/v1/orders/regular', { ...resting(), deviceinfo: { UDID: 'other' } })
  await pause(300)
  expect(heard).toEqual([])
  await eachArrivesOnce()
})
