/*
 * Tests how a QuoteHolder turns the scrips a screen wants into subscriptions, and bus messages
 * into copies and row texts. A small screen owns the holder. Requests are recorded as short texts
 * such as '+1,2' or '-depth 1', and `asked` hands them out and empties the record. Quotes are
 * published directly or put into the stores from which the holder reads last quotes. Bus quotes
 * are delivered only when the fake clock moves, so checks of what a screen has seen follow
 * `frame()`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, effect } from 'vue'
import { ADD } from '@/core/constants/feed/live-data-operations'
import { clsScripKey } from '@/core/records'
import { make, Screen } from '@/core/screen'
import { faults } from '@/core/screen/guard'
import { g } from '@/core/state'
import { Entry, entryKey } from '@/ui/stack/entry'
import { clsParser } from '../parser'
import { clsBestFiveResponse, clsTouchlineResponse } from '../records'
import { clsRequestStore, clsResponseStore } from '../store'
import type { QuoteHolder } from './quote-holder'
import { quotesOf } from './quotes-of'

class List extends Screen {
  readonly quotes = quotesOf(this)
  seen: unknown[] = []
  onQuote(quote: clsTouchlineResponse) {
    // Uses `this`, so the array fills only if the holder calls the receiver on its owner.
    this.seen.push([quote.Scrip?.token, quote.LTP])
  }
}

const key = (token: string) => new clsScripKey(1, token)
const quote = (token: string, LTP: string, changes = {}) =>
  Object.assign(new clsTouchlineResponse(), { Scrip: key(token), LTP, ClosePrice: '100.00' }, changes)
/**
 * As long as the fallback timer in beforeNextFrame, so quotes arrive even if no frames are drawn.
 */
const frame = () => vi.advanceTimersByTime(100)

const requests: string[] = []
g.pubsub.subscribe('MTLREQ', ({ OperationType, ScripList }) =>
  requests.push(`${OperationType === 1 ? '+' : '-'}${ScripList.map(({ token }) => token).join()}`),
)
g.pubsub.subscribe('B5REQ', ({ OperationType, Scrip }) =>
  requests.push(`${OperationType === 1 ? '+' : '-'}depth ${Scrip.scripDet.token}`),
)
const asked = () => requests.splice(0)

let list: List
let quotes: QuoteHolder
beforeEach(() => {
  vi.useFakeTimers()
  list = make(List)
  quotes = list.quotes
  // Drops the unsubscriptions that the end of the previous test's screen left in the record.
  asked()
})
afterEach(() => {
  list.lifespan.finish()
  vi.useRealTimers()
})

test('only the difference is requested', () => {
  quotes.want('touchline', [key('1'), key('2'), key('2')], list.onQuote)
  quotes.want('touchline', [key('2'), key('3')], list.onQuote)
  quotes.want('touchline', [key('3'), key('2')], list.onQuote)
  quotes.want('depth', [key('2')])
  // The map of wanted scrips folds the duplicate 2. Going from 1,2 to 2,3 adds before it removes,
  // and the same scrips in another order change nothing. Depth has a list of its own, so 2 is
  // requested there too.
  expect(asked()).toEqual(['+1,2', '+3', '-1', '+depth 2'])
})

test('leaving unsubscribes from everything, and returning subscribes again', () => {
  quotes.want('touchline', [key('1')], list.onQuote)
  quotes.want('depth', [key('1')])
  asked()
  quotes.pause()
  // During a pause a new wish is stored but not requested, so resume asks for 2 and no longer for
  // 1.
  quotes.want('touchline', [key('2')], list.onQuote)
  g.pubsub.publish('MTLRES', quote('2', '5.00'))
  frame()
  expect([asked(), list.seen]).toEqual([['-1', '-depth 1'], []])
  quotes.resume()
  expect(asked()).toEqual(['+2', '+depth 1'])
  list.lifespan.finish()
  expect(asked()).toEqual(['-2', '-depth 1'])
  quotes.want('touchline', [key('3')], list.onQuote)
  expect(asked()).toEqual([])
})

test('the prices of a screen stop while another one covers it', () => {
  const entry = new Entry('list', {}, {})
  const app = createApp({})
  app.provide(entryKey, entry)
  const screen = app.runWithContext(() => make(List))
  screen.quotes.want('touchline', [key('1')])
  // With an entry provided, the screen counts as shown from willEnter on, not from its creation.
  expect(asked()).toEqual([])
  entry.willEnter()
  entry.willLeave()
  entry.willEnter()
  expect(asked()).toEqual(['+1', '-1', '+1'])
  screen.lifespan.finish()
  entry.willEnter()
  expect(asked()).toEqual(['-1'])
})

test('a screen gets one copy of each changed quote per frame, with the latest values', () => {
  const copies: clsTouchlineResponse[] = []
  quotes.want('touchline', [key('1'), key('2')], (copy) => copies.push(copy))
  const record = quote('1', '1.00')
  for (const price of ['2.00', '3.00', '4.00']) {
    record.LTP = price
    // The same record is queued three times and the set of changes holds it once, so the copy made
    // in the frame has '4.00'.
    g.pubsub.publish('MTLRES', record)
  }
  g.pubsub.publish('MTLRES', quote('9', '1.00'))
  expect(copies).toEqual([])
  frame()
  expect(copies).toEqual([record])
  expect(copies[0]).not.toBe(record)
  record.LTP = '5.00'
  frame()
  expect(copies).toHaveLength(1)
  expect(copies[0]?.LTP).toBe('4.00')
})

test('the copy of a depth includes copies of its levels', () => {
  let copy: clsBestFiveResponse | undefined
  quotes.want('depth', [key('1')], (depth) => (copy = depth))
  const level = { RowIndex: 0, sBid: '1.00' }
  const record = Object.assign(new clsBestFiveResponse(), { Scrip: key('1'), BestFiveData: [level] })
  g.pubsub.publish('B5RES', record)
  frame()
  expect(copy).toEqual(record)
  expect(copy?.BestFiveData[0]).not.toBe(level)
})

test('a receiver is a method of the screen, and one that fails does not stop the others', () => {
  const report = vi.spyOn(faults, 'report').mockImplementation(() => {})
  // Both purposes take their quotes from MTLRES, and this list was added first, so the failing
  // receiver runs before the other.
  quotes.want('index', [key('1')], () => {
    throw new Error('broken')
  })
  quotes.want('touchline', [key('1')], list.onQuote)
  g.pubsub.publish('MTLRES', quote('1', '1.00'))
  frame()
  expect(list.seen).toEqual([['1', '1.00']])
  expect(report).toHaveBeenCalledOnce()
})

test('a scrip that was never traded today shows its close', () => {
  quotes.want('touchline', [key('803')], list.onQuote)
  // The last price in field 12 is 0, so the close in field 28 is shown: 5000 becomes '50.00'.
  g.pubsub.publish('MTLRES', clsParser.processMultiTouchLineResponse('66=x|64=202|1=1|2=803|12=0|28=5000')!)
  frame()
  expect(list.seen).toEqual([['803', '50.00']])
})

test('a screen that outlives a session subscribes again in the next one', () => {
  quotes.want('touchline', [key('1')])
  quotes.want('depth', [key('1')])
  asked()
  g.pubsub.publish('FEED_OPENED')
  quotes.pause()
  g.pubsub.publish('FEED_OPENED')
  // The first FEED_OPENED repeats the requests without removals. The second comes after pause,
  // which has ended the subscription to that topic, and adds nothing.
  expect(asked()).toEqual(['+1', '+depth 1', '-1', '-depth 1'])
})

test('a row shows texts, colour and tint, and is drawn again only when they change', () => {
  const tick = quotes.tick(key('1'))
  let drawn = 0
  effect(() => {
    drawn += tick.LTP.length && 1
  })
  const show = (LTP: string) => {
    g.pubsub.publish('MTLRES', quote('1', LTP, { PriceFormat: 2 }))
    frame()
    return tick.BGChangeCSS
  }
  quotes.want('touchline', [key('1')])
  expect(tick.hasQuote).toBe(false)
  // The first price has no earlier one to compare with, so there is no tint.
  expect(show('105.50')).toBe('nochange-bg')
  expect(tick).toMatchObject({
    hasQuote: true,
    LTP: '105.50',
    NetChangeInRs: '+5.50',
    PercNetChange: '(+5.50%)',
    LTPTrend: 'color-positive',
    PercNetChangeRaw: 5.5,
  })
  expect(show('105.50')).toBe('nochange-bg')
  // One run at the start and one for the first '105.50'; the repeated price causes none.
  expect(drawn).toBe(2)
  expect(show('104.00')).toBe('downtrend-bg')
  vi.advanceTimersByTime(200)
  expect(show('104.50')).toBe('uptrend-bg')
  // The earlier tint began 200 + 100 ms before this one, and its end must not cut this one short:
  // it lasts its own 300 ms.
  vi.advanceTimersByTime(299)
  expect(tick.BGChangeCSS).toBe('uptrend-bg')
  vi.advanceTimersByTime(1)
  expect(tick.BGChangeCSS).toBe('nochange-bg')
  // A price of zero falls back to the close of 100.00, so the change is 0.00 and has no colour.
  show('0.00')
  expect(tick).toMatchObject({ LTP: '100.00', NetChangeInRs: '0.00', PercNetChange: '(0.00)', LTPTrend: '' })
  expect(quotes.tick(key('1'))).toBe(tick)
})

test('a row that is made after the last trade shows it', () => {
  // No list wants this scrip. The parser stores the quote and tick() reads it from there, so 10100
  // shows as '101.00' without a frame.
  clsParser.processMultiTouchLineResponse('66=x|64=202|1=1|2=804|12=10100|28=10000')
  expect(quotes.tick(key('804'))).toMatchObject({ LTP: '101.00', BGChangeCSS: 'nochange-bg' })
})

test('a scrip that the feed already knows has a price before the next trade', () => {
  clsParser.processMultiTouchLineResponse('66=x|64=202|1=1|2=801|12=5500|14=x|28=5000')
  // Subscribing to 801 queues its stored quote; 802 has none and is left out.
  quotes.want('touchline', [key('801'), key('802')], list.onQuote)
  frame()
  expect(list.seen).toEqual([['801', '55.00']])
  expect([quotes.last(key('801'))?.LTP, quotes.last(key('802'))]).toEqual(['55.00', undefined])
})

test("a guest's row that is made after the one snapshot shows it", ({ onTestFinished }) => {
  g.User.isGuestUser = true
  // The user is shared through `g`, so a flag left set would make later tests read the guests'
  // cache.
  onTestFinished(() => void (g.User.isGuestUser = false))
  const row = { Price: 55, OldPrice: 50, UpdateTime: '' } as never
  const resp = { ResponseObject: { type: 'success', resultset: [row] } }
  // The row names no scrip, so segment and token come from the request path. 55 - 50 gives
  // '+5.00'.
  clsParser.processCMOTTouchLineResponse({ req: '/NSE_EQ/805', resp })
  expect(quotes.tick(key('805'))).toMatchObject({ LTP: '55.00', NetChangeInRs: '+5.00' })
})

test('the last depth is known only while somebody is subscribed to it, and is a copy', () => {
  const depth = Object.assign(new clsBestFiveResponse(), { Scrip: key('7'), LTP: '100.00', BestFiveData: [] })
  clsResponseStore.Best5ResponseList.Add(key('7').toString(), depth)
  expect(quotes.lastDepth(key('7'))).toBeUndefined()
  // With ADD this registers a subscriber, which lastDepth requires before it hands out the stored
  // record.
  clsRequestStore.getBest5ScripList(ADD, key('7'))
  expect(quotes.lastDepth(key('7'))).toEqual(depth)
  expect(quotes.lastDepth(key('7'))).not.toBe(depth)
})

test('a price that another screen has got meanwhile shows at once, and a message without prices keeps it', () => {
  const scrip = key('77')
  const tick = quotes.tick(scrip)
  quotes.want('touchline', [scrip])
  quotes.pause()
  // Writes to the store without publishing. On resume the row takes the price from there at once,
  // with no frame() needed.
  Object.assign(clsResponseStore.getTouchLineResponseObject(scrip.toString(), true), quote('77', '5.00'))
  quotes.resume()
  expect(tick.LTP).toBe('5.00')
  g.pubsub.publish('MTLRES', quote('77', '', { ClosePrice: '' }))
  frame()
  expect([tick.hasQuote, tick.LTP]).toEqual([true, '5.00'])
})
