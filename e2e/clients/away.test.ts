import { Window } from 'happy-dom'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { make, type Hooks, type Screen, type Widget } from '@/core/screen'
import { g } from '@/core/state'
import { FundsmainPage } from '@/funds/home/fundsmain.page'
import { FundstransactionPage } from '@/funds/transactions/fundstransaction.page'
import { IpoMainPage } from '@/ipo/lists/ipo-main.page'
import { MfMandateComponent } from '@/mutualfunds/mandates/mf-mandate.component'
import { MfOrdersComponent } from '@/mutualfunds/orders/mf-orders.component'
import { CancelOrdersPage } from '@/orderbook/cancel/cancel-orders.page'
import { TransactionPage } from '@/orderbook/screen/transaction.page'
import { http } from '@/platform/http'
import { phone } from '@/platform/simulated/simulated-device'
import { PortfolioPage } from '@/portfolio/portfolio.page'
import { checkNetwork } from '@/shell/events/network'
import { WatchlistPage } from '@/watchlist/screen/watchlist.page'
import { clients } from '../../sandbox/accounts/client'
import { share as shareOf } from '../../sandbox/accounts/practice-clients'
import { withdrawMoney } from '../../sandbox/exchange/movements'
import { cause, configure, logIn, port, useServer } from './app'
import { passTime } from './fixed-day'
import { part } from './order-drafts'
import { startProxy } from './proxy'

// While a phone is locked or without a network, other devices and the market go on changing the account. Every screen
// that shows something of it must tell the truth again as soon as the client can see it, without reading a list twice.

vi.mock('@/ui/overlays', async (load) => ({
  ...(await load<object>()),
  toast: () => ({ result: new Promise(() => {}), close: () => Promise.resolve() }),
  closeOverlays: () => {},
}))
const { document, DOMParser } = new Window()
vi.stubGlobal('document', document)
vi.stubGlobal('DOMParser', DOMParser)

const userId = 'ZOLT01'
const proxy = await startProxy(port)
useServer(proxy.address)

type Page = (Screen | Widget) & Hooks
type Shows<P> = Record<string, (page: P) => unknown>
/** A screen, and what the client reads there of their account: nothing that moves with prices. */
const shown = <P extends Page>(open: () => P, shows: Shows<P>) => ({ open, shows: shows as Shows<Page> })

const held = ({ positions }: PortfolioPage | TransactionPage) =>
  positions.book.data?.ordinary.expiry.map(({ symbol, net_quantity }) => [symbol, net_quantity])

const screens = {
  Portfolio: shown(() => make(PortfolioPage), {
    positions: held,
    holdings: ({ holdings }) => holdings.loaded.data?.map(({ row }) => [row.ISIN, row.TOTALFREEQUANTITY]),
  }),
  'Portfolio, mutual funds': shown(() => make(PortfolioPage, { params: { instrument: 'MF' } }), {
    funds: ({ funds }) =>
      funds.portfolioData.map(({ scheme_code, actual_units }) => [scheme_code, actual_units]),
  }),
  Orders: shown(() => make(TransactionPage), {
    orders: ({ filterOrderBookData }) => filterOrderBookData.map(({ id, status }) => [id, status]),
    positions: held,
  }),
  'Cancel orders': shown(() => make(CancelOrdersPage), {
    orders: ({ cancelOrderData }) => cancelOrderData.map(({ id }) => id),
  }),
  Watchlist: shown(() => make(WatchlistPage), {
    holdings: () => [...g.User.HoldingHash].map(([isin, { TOTALFREEQUANTITY }]) => [isin, TOTALFREEQUANTITY]),
  }),
  Funds: shown(() => make(FundsmainPage), {
    balances: ({ selPeriodicity }) => selPeriodicity?.data,
    movements: ({ recent }) => recent.fundsTransactions.data?.map(({ nTxnRefNo }) => nTxnRefNo),
  }),
  'Recent transactions': shown(() => make(FundstransactionPage), {
    movements: ({ list }) => list.fundsTransactions.data?.map(({ nTxnRefNo }) => nTxnRefNo),
  }),
  'Public issues': shown(() => make(IpoMainPage), {
    applications: ({ onGoingIPOList }) =>
      onGoingIPOList.map(({ OrderBookData }) => OrderBookData?.length ?? 0),
  }),
  'Fund orders': shown(() => make(MfOrdersComponent, { props: { scrip: 'orders', mode: 'all' } }), {
    orders: ({ orders }) => orders.rows.map(({ id }) => id),
  }),
  Mandates: shown(() => make(MfMandateComponent, { props: { screenFilter: { filter: 'VR' } } }), {
    mandates: ({ report }) => report.mandates.data?.map(({ mandate_id }) => mandate_id),
  }),
}
const facts = Object.entries(screens).flatMap(([name, { shows }]) =>
  Object.keys(shows).map((what) => `${name}: ${what}`),
)

const requests = vi.spyOn(http, 'request')
const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))
/** Waits until nothing has been asked for a while. */
async function silence() {
  for (let before = -1; before !== requests.mock.calls.length; await pause(400))
    before = requests.mock.calls.length
}

/** How often each list of the account was asked for. */
function reads() {
  const lists = requests.mock.calls.map(([{ url }]) => new URL(url).pathname)
  const counts = new Map<string, number>()
  for (const list of lists.filter((one) => one.includes('/transactional/')))
    counts.set(list, (counts.get(list) ?? 0) + 1)
  return counts
}

let opened: { name: string; page: Page; shows: Shows<Page> }[] = []

/** Opens all of them, each as if it were alone on show. */
async function openAll() {
  requests.mockClear()
  opened = Object.entries(screens).map(([name, { open, shows }]) => ({ name, page: open(), shows }))
  for (const { page } of opened) void page.onCreate?.()
  for (const { page } of opened) {
    page.lifespan.enter()
    void page.onWillEnter?.()
    void page.onDidEnter?.()
  }
  await silence()
}

function closeAll() {
  for (const { page } of opened) {
    void page.onWillLeave?.()
    page.lifespan.finish()
    void page.onDestroy?.()
  }
}

const look = () =>
  new Map(
    opened.flatMap(({ name, page, shows }) =>
      Object.entries(shows).map(([what, read]) => [`${name}: ${what}`, JSON.stringify(read(page))] as const),
    ),
  )

const act = (what: string, fields: object = {}) => cause(what, { userId, ...fields })

async function changeAccount() {
  const share = { exchange: 'NSE_EQ', quantity: 3 }
  await act('trade', { ...share, symbol: 'TATASTEEL', side: 'SELL', product: 'INTRADAY' })
  await act('trade', { ...share, symbol: 'RELIANCE', side: 'SELL', product: 'DELIVERY' })
  await act('order', { ...share, symbol: 'ITC', side: 'BUY', price: part(shareOf('ITC'), 0.95) })
  await act('client', { cash: 7_000_000 })
  withdrawMoney(clients.find(userId)!.ledger, 100, '1', 'B1')
  await act('scenario', { name: 'applications' })
  await act('scenario', { name: 'mutual-funds' })
}

const soon = (check: () => unknown) => vi.waitFor(check, 15_000)
async function isLocked() {
  phone.pause()
  await soon(() => expect(g.isPause).toBe(true))
}
const isConnected = (isUp: boolean) => soon(() => expect(g.isSocketIOConnected).toBe(isUp))
const hour = 3_600_000
/** For the phone and for the broker, whose market stands still meanwhile. */
async function wait(milliseconds: number) {
  passTime(milliseconds)
  await cause('clock', { advance: milliseconds })
}

const lockedFor = (milliseconds: number) => async () => {
  await isLocked()
  await wait(milliseconds)
}
const unlock = () => phone.resume()

const absences: Record<string, [begin: () => unknown, end: () => unknown]> = {
  'the phone was locked for an hour': [lockedFor(hour), unlock],
  'the network was away': [
    () => {
      proxy.cut()
      phone.offline()
    },
    () => {
      proxy.restore()
      phone.online()
    },
  ],
  'the message socket was dropped': [
    async () => {
      await act('drop', { socket: 'messages' })
      await isConnected(false)
    },
    () => isConnected(true),
  ],
  'a night has passed': [lockedFor(24 * hour), unlock],
}

describe.each(Object.entries(absences))('%s', (absence, [begin, end]) => {
  let [before, now, truth] = [new Map<string, string>(), new Map<string, string>(), new Map<string, string>()]
  let [needed, used] = [new Map<string, number>(), new Map<string, number>()]

  beforeAll(async () => {
    await cause('reset', { time: Date.now(), stopped: true })
    await cause('feed', { updatesPerSecond: 0 })
    await act('scenario', { name: 'orders' })
    await configure()
    await checkNetwork()
    await logIn(userId)
    await soon(() => expect(g.isSocketIOConnected).toBe(true))
    await openAll()
    before = look()
    needed = reads()

    await begin()
    await changeAccount()
    requests.mockClear()
    await end()
    await pause(2500)
    await silence()
    now = look()
    used = reads()
    closeAll()

    await openAll()
    truth = look()
    closeAll()
  })

  test.each(facts)('%s', (fact) => {
    expect(truth.get(fact)).not.toBe(before.get(fact))
    expect(now.get(fact)).toBe(truth.get(fact))
  })

  test('no list is read more often than for opening the screens', () => {
    const repeated = [...used].filter(([list, count]) => count > (needed.get(list) ?? 0))
    expect(repeated.map(([list, count]) => `${list}: ${count}, not ${needed.get(list)}`)).toEqual([])
  })
})

afterAll(() => proxy.cut())
