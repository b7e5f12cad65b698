// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { BrowserService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { clsScripDetail, clsUser } from '@/core/records'
import { g } from '@/core/state'
import { openRecommendedCart } from '@/ordercart/public/open-recommended-cart'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { openPushed } from '@/orderentry/public/open-recommended-order'
import type { PushMessage } from '@/platform/push'
import { cartIfAny } from '@/services/records/carts'
import { TransactionService } from '@/services/transaction'
import { navigatetoLandingPage } from '../public/user/landing-page'
import { saveUser, type SavedUserRecord } from '../session'
import { receivePush } from './received'

/**
 * The platform and the screen on top, which tests change midway. The mocks below read them through
 * getters, so a change takes effect at once.
 */
const phone = vi.hoisted(() => ({ kind: 'android', screen: { name: 'watchlist' } }))
vi.mock('@/platform/runtime', async (original) => ({
  ...(await original<object>()),
  get phoneKind() {
    return phone.kind
  },
}))
const goByName = vi.hoisted(() => vi.fn())
vi.mock('@/ui/stack', async (original) => ({
  ...(await original<object>()),
  go: vi.fn(),
  goByName,
  settled: async () => {},
  current: {
    // Screens are compared by identity in such checks as `isHeldByNotices`, so a test moves the
    // user by assigning a new object.
    get value() {
      return phone.screen
    },
  },
}))
vi.mock('@/orderentry/public/open-order', () => ({ checkMayTrade: () => true }))
vi.mock('@/ordercart/public/open-recommended-cart', () => ({ openRecommendedCart: vi.fn() }))
vi.mock('@/services/scrips', async (original) => ({
  ...(await original<object>()),
  // Answers only after a timer has run, which leaves a test time to change the screen during the
  // lookup. The record carries the segment and token that were asked for, so 1$22 leads to the
  // token 22.
  lookUpScrips: async ([row]: { nMarketSegmentId: string; nToken: string }[]) => {
    await new Promise((resolve) => setTimeout(resolve))
    const scrip = new clsScripDetail()
    Object.assign(scrip.scripDet, { MktSegId: Number(row!.nMarketSegmentId), token: row!.nToken })
    return [scrip]
  },
}))

/**
 * The dialog is never drawn. Its arguments are what the tests read: the third is the text of the
 * main button, the fourth the list of buttons, the sixth the callback that `accept` runs.
 */
const dialog = vi.spyOn(AlertService, 'showRecoAlert').mockResolvedValue(undefined)
const text = vi.spyOn(AlertService, 'showAlertWithFormattedMessage').mockResolvedValue(undefined)
const browser = vi.spyOn(BrowserService, 'openBrowser').mockResolvedValue(undefined)
const ticket = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

let last = 0
const call = { action: 'BUY', scrip: '1$22', price: '100', slprice: '95', sqprice: '110', recoId: 'R1' }
/**
 * Each call takes a new id, so two calls are two messages. A test that wants a repeated delivery
 * passes the same object twice.
 */
const message = (fields: Partial<PushMessage> = {}): PushMessage => ({
  id: `m${++last}`,
  title: 'Buy SBIN',
  message: 'SBIN @ 100',
  data: call,
  foreground: true,
  action: '',
  ...fields,
})
/**
 * One entry for each ticket opened, so an empty list also proves that none was. Whatever is not
 * the buy constant reads as a sell.
 */
const sides = () => ticket.mock.calls.map(([{ buySell }]) => (buySell === c.C_V_ORDER_BUY ? 'buy' : 'sell'))
/** Presses the dialog's last button. */
const accept = () => dialog.mock.lastCall![5]!()

beforeEach(() => {
  // Forgets the calls but keeps the stubbed implementations, so the spies above go on replacing
  // the real dialogs and the browser.
  vi.clearAllMocks()
  Object.assign(phone, { kind: 'android', screen: { name: 'watchlist' } })
  // The token stands for a finished login. Tests empty it to play a user who is logged out.
  g.User = Object.assign(new clsUser(), { OCToken: 'T', loginAllowed: 1, exchangesList: ['NSE_EQ'] })
  g.User.exchangeWiseProductTypes = { NSE_EQ: ['DELIVERY'] }
  // A request left over from one test would otherwise be opened by `openPushed` in the next.
  g.pushOEObj = undefined
  g.pushRedirectState = ''
})

test.each([
  ['BUY', 'buy'],
  [' Buy ', 'buy'],
  ['Sell', 'sell'],
  ['s', 'sell'],
])('the action "%s" leads to a %s ticket, and only after the tap', async (action, side) => {
  await receivePush(message({ data: { ...call, action } }))
  // The message alone must not open a ticket; that takes the press in the dialog.
  expect(sides()).toEqual([])
  await accept()
  expect(sides()).toEqual([side])
  expect(ticket.mock.lastCall![0].scripDetl?.scripDet.token).toBe('22')
})

// The two numbers are the tickets and dialogs after both deliveries, before any button is pressed.
// Without a text there is nothing to show in a dialog, so the tapped Android message goes straight
// to the ticket.
test.each<[string, string, Partial<PushMessage>, tickets: number, dialogs: number]>([
  ['in front', 'ios', {}, 0, 1],
  ['tapped', 'android', { foreground: false }, 0, 1],
  ['tapped, its text unknown', 'android', { foreground: false, title: '', message: '' }, 1, 0],
  ['tapped', 'ios', { foreground: false }, 1, 1],
  ['whose button was pressed', 'ios', { foreground: false, action: 'yes' }, 1, 0],
  ['without an action', 'ios', { foreground: false, data: { ...call, action: '' } }, 0, 0],
])('a message %s on %s, delivered twice', async (_, kind, fields, tickets, dialogs) => {
  phone.kind = kind
  const one = message(fields)
  await receivePush(one)
  await receivePush(one)
  expect([ticket.mock.calls.length, dialog.mock.calls.length]).toEqual([tickets, dialogs])
  // Without a dialog there is no callback for `accept` to run.
  if (!dialogs) return
  await accept()
  // Still a single ticket: for the message tapped on iOS one was open before the press, and the
  // press adds none.
  expect(sides()).toEqual(['buy'])
})

test('a tapped message that is only a text opens the hub on Android, which hands over none', async () => {
  const go = vi.mocked((await import('@/ui/stack')).go)
  const one = message({ foreground: false, title: '', message: '', data: {} })
  g.User.OCToken = ''
  await receivePush(one)
  // Logged out, the hub is only noted for after the login and nothing is opened.
  expect([go.mock.calls, g.pushRedirectState]).toEqual([[], 'recommendation'])
  g.User.OCToken = 'T'
  // The same message, tapped again after the login, opens the hub directly.
  await receivePush(one)
  expect(go.mock.calls).toEqual([['recommendation']])
})

test.each(['HOLD', 'BOOK PROFIT', 'TRADE'])('"%s" is shown, but opens no ticket', async (action) => {
  phone.kind = 'ios'
  const data = { ...call, action }
  await receivePush(message({ data, foreground: false }))
  // Stands for the button on the notification itself. It adds no dialog, which is why only two are
  // expected below.
  await receivePush(message({ data, foreground: false, action: 'yes' }))
  phone.screen = { name: 'recommendation' }
  await receivePush(message({ data }))
  // The second dialog appears while the hub is on top, and there it has no button that leads to
  // the hub.
  expect(dialog.mock.calls.map(([, , , texts]) => texts)).toEqual([['close', 'Show More'], ['close']])
  g.User.OCToken = ''
  await receivePush(message({ data, foreground: false }))
  // Such an action leaves no order waiting for the login, only the hub.
  expect([sides(), g.pushOEObj, g.pushRedirectState]).toEqual([[], undefined, 'recommendation'])
})

test('a ticket that is being filled is not covered by a slow answer', async () => {
  await receivePush(message())
  // Not awaited, so that the screen can change while the scrip is still being looked up.
  const opened = accept()
  await Promise.resolve()
  phone.screen = { name: 'orderentry' }
  await opened
  expect(sides()).toEqual([])
})

// The expected pair holds the tickets opened and the screens opened by name after the login.
test.each([
  ['android', [[], ['recommendation']]],
  ['ios', [['buy'], []]],
])('what came before the login waits for it on %s', async (kind, expected) => {
  phone.kind = kind
  g.User.OCToken = ''
  await receivePush(message({ foreground: false }))
  expect([dialog.mock.calls.length, ticket.mock.calls.length]).toEqual([0, 0])
  g.User.OCToken = 'T'
  await openPushed()
  // The first call has used up the request, so this one must add nothing; a repeat would show as a
  // second entry.
  await openPushed()
  expect([sides(), goByName.mock.calls.flat()]).toEqual(expected)
})

test('after a night the ticket of a recommendation no longer opens, but the hub does', async () => {
  phone.kind = 'ios'
  g.User.OCToken = ''
  await receivePush(message({ foreground: false }))
  // Moves the date on by 24 hours. Only `Date` is faked, because the mocked scrip lookup needs a
  // real `setTimeout` to answer.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 })
  g.User.OCToken = 'T'
  await openPushed()
  vi.useRealTimers()
  expect([sides(), goByName.mock.calls]).toEqual([[], [['recommendation']]])
})

// Columns: the ids at the notices in turn, the client who then lands, and what opens. In the third
// row the tap of ZOLT02 displaces the order that waited for ZOLT01. In the last row the id is not
// stored on the phone, so the request waits for whoever logs in.
test.each([
  [['ZOLT01'], 'ZOLT01', ['buy']],
  [['ZOLT01'], 'ZOLT02', []],
  [['ZOLT01', 'ZOLT02'], 'ZOLT02', ['recommendation']],
  [['an id that was only typed'], 'ZOLT01', ['buy']],
])(
  'what is tapped while %o is at the notices waits for that client; then %s lands',
  async (shown, userId, expected) => {
    for (const id of ['ZOLT01', 'ZOLT02']) await saveUser({ userId: id } as SavedUserRecord)
    // On this screen `isHeldByNotices` is true, so a tap has to wait although the user has a
    // token.
    Object.assign(phone, { kind: 'ios', screen: { name: 'addendum-and-notice' } })
    for (const [count, id] of shown.entries()) {
      g.User.userId = id
      // The index 0 spreads nothing, so the first message is a recommendation with an order. The
      // second is only a text, which leads to the hub.
      await receivePush(message({ foreground: false, ...(count && { title: '', message: '', data: {} }) }))
    }
    expect([dialog.mock.calls.length, sides()]).toEqual([0, []])
    g.User.userId = userId
    // Drops what waits for another client before it opens the landing page, so it has to run
    // before `openPushed`.
    await navigatetoLandingPage()
    // The mocked `current` does not follow navigation, so the landing is set by hand.
    phone.screen = { name: 'watchlist' }
    await openPushed()
    expect([...sides(), ...goByName.mock.calls.flat()]).toEqual(expected)
  },
)

// An empty object stands for a cart that the gateway does not know: a toast appears and no cart
// opens.
test.each([
  [{ ordercartId: '1D1', orders: [] }, 1, 0],
  [{}, 0, 1],
])('the recommended cart %o opens unless the gateway knows none', async (data, carts, toasts) => {
  vi.spyOn(TransactionService, 'getOrdercartDetails').mockResolvedValue({
    status: 'success',
    data: cartIfAny(data),
  })
  await receivePush(message({ data: { action: 'TRADE', orderCartId: '1D1', recoId: 'R2' } }))
  await accept()
  expect([vi.mocked(openRecommendedCart).mock.calls.length, toast.mock.calls.length]).toEqual([carts, toasts])
  // With a cart id the action opens the cart and never a single order ticket.
  expect(sides()).toEqual([])
})

test('the hub hears of a recommendation while it is on top', async () => {
  const heard = vi.fn()
  g.pubsub.subscribe('APP_RECO_ALERT', heard)
  await receivePush(message())
  phone.screen = { name: 'recommendation' }
  await receivePush(message())
  // `g.pubsub` is shared by the tests, so the listener is removed before the assertions, which
  // might throw.
  g.pubsub.unsubscribe('APP_RECO_ALERT', heard)
  expect(heard).toHaveBeenCalledOnce()
  // The first dialog was shown over the watchlist and offers the way to the hub; the second was
  // shown in the hub.
  expect(dialog.mock.calls.map(([, , , texts]) => texts[0])).toEqual(['Show More', 'close'])
})

test('reports open only as web pages, and plain texts are decoded', async () => {
  const data = { reportUrl: 'https://broker.example/r.pdf' }
  await receivePush(message({ data, foreground: false }))
  // An address with another scheme must not reach the browser, so the single call expected below
  // is that of the first message.
  await receivePush(message({ data: { reportUrl: 'upi://pay?pa=x' }, foreground: false }))
  expect(browser.mock.calls).toEqual([['', data.reportUrl, 1]])
  // The doubled backslash puts the escape into the message as plain characters, and the dialog
  // must show the rupee sign instead.
  await receivePush(message({ data, message: 'Dividend \\u20b9 5' }))
  expect(text).toHaveBeenCalledWith('Dividend ₹ 5', 'Buy SBIN')
})

test.each([
  ['Buy', 'Buy'],
  ['buy', 'Buy'],
  ['S', 'SELL'],
])('the button for the action "%s" says "%s"', async (action, text) => {
  await receivePush(message({ data: { ...call, action } }))
  // The same text has to be the main button's and the last in the list, since the last button is
  // the one that accepts.
  expect(dialog.mock.lastCall?.slice(2, 4)).toEqual([text, ['Show More', text]])
})
