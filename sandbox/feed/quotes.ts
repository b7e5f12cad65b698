/*
 * Turns an instrument and its quote into feed messages: a full text, a short text with the last
 * price, or a binary record. Prices pass through scaled and travel as whole numbers, with the
 * locator beside them so that the reader can divide again. The full forms first convert quantities
 * with asCounted; quoteFields expects that to have happened, and is shared with the depth message.
 */
import { clsConstants as c } from '@/core/constants'
import { dayText, secondsSince1980, timeText } from '../clock'
import { locatorOf, type Instrument } from '../market/instrument'
import type { Quote } from '../market/prices'
import { segments } from '../market/segments'
import { bytesOf } from './frames'
import { message, type Field } from './messages'

/** "2024-06-27 101530" */
export const feedTime = (moment: number): string =>
  `${dayText(moment)} ${timeText(moment).replaceAll(':', '')}`

/**
 * With a locator of 100, 15.25 becomes 1525. Rounding is needed because floating point misses
 * whole numbers: 1.1 * 100 gives 110.00000000000001.
 */
export const scaled = (instrument: Instrument, price: number) => Math.round(price * locatorOf(instrument))

const scrip = (instrument: Instrument): Field[] => [
  [c.C_S_TAG_MKTSEGID, instrument.nSegmentId],
  [c.C_S_TAG_SCRIPTOKEN, instrument.nToken],
  [c.C_S_TAG_DECIMALLOCATOR, locatorOf(instrument)],
]

/** Both ends of a range in rupees, as the screens show it. */
const range = (instrument: Instrument, low: number, high: number): string => {
  // A locator above 100 means prices finer than two decimals, so the range shows four.
  const decimals = locatorOf(instrument) > 100 ? 4 : 2
  return `${low.toFixed(decimals)}-${high.toFixed(decimals)}`
}

/**
 * A whole of zero gives "0.00" instead of a division by zero; 5 of 200 gives "2.50".
 */
const percent = (part: number, whole: number) => (whole ? ((100 * part) / whole).toFixed(2) : '0.00')

/** Prices within which the exchange executes at once, one per cent around the last one. */
const executionRange = (instrument: Instrument, { last, lastQuantity }: Quote): string | undefined =>
  instrument.nAssetToken && lastQuantity ? range(instrument, last * 0.99, last * 1.01) : undefined

/** NSE works out in advance where its indices will close; nobody else does. */
const indicativeClose = (instrument: Instrument, { last, average }: Quote): number =>
  instrument.nIsIndex && instrument.nSegmentId === segments.nse.id
    ? scaled(instrument, (last + average) / 2)
    : 0

/** MCX counts lots wherever the market behind this feed counts units. */
export function asCounted(instrument: Instrument, quote: Quote): Quote {
  // Other segments get the same object back, MCX a copy, so the published quote is not altered.
  // Call it once for each quote, as a second call would divide again: 500 units in lots of 100 are
  // 5 lots.
  if (instrument.nSegmentId !== segments.mcx.id) return quote
  const lots = (units: number) => units / instrument.nRegularLot
  const level = <T extends { quantity: number }>(one: T): T => ({ ...one, quantity: lots(one.quantity) })
  return {
    ...quote,
    lastQuantity: lots(quote.lastQuantity),
    volume: lots(quote.volume),
    openInterest: lots(quote.openInterest),
    openInterestChange: lots(quote.openInterestChange),
    totalBuy: lots(quote.totalBuy),
    totalSell: lots(quote.totalSell),
    buy: quote.buy.map(level),
    sell: quote.sell.map(level),
  }
}

/** What whole quotes of both kinds have in common; only the form of their times differs. */
export function quoteFields(instrument: Instrument, quote: Quote, time: string): Field[] {
  const price = (value: number) => scaled(instrument, value)
  // Without a traded quantity there is no change to report, so both the amount and the percentage
  // come out as zero.
  const change = quote.lastQuantity ? quote.last - quote.close : 0
  // An indicative close of 0 is made undefined and so drops out of the text, while the binary
  // record keeps its place with a 0.
  return [
    ...scrip(instrument),
    [c.C_S_TAG_LUT, time],
    [c.C_S_TAG_LTT, time],
    [c.C_S_TAG_LTP, price(quote.last)],
    [c.C_S_TAG_LTQ, quote.lastQuantity],
    [c.C_S_TAG_ATP, price(quote.average)],
    [c.C_S_TAG_VOLUME, quote.volume],
    [c.C_S_TAG_TOTBUYQTY, quote.totalBuy],
    [c.C_S_TAG_TOTSELLQTY, quote.totalSell],
    [c.C_S_TAG_OPENPRICE, price(quote.open)],
    [c.C_S_TAG_HIGHPRICE, price(quote.high)],
    [c.C_S_TAG_LOWPRICE, price(quote.low)],
    [c.C_S_TAG_CLOSEPRICE, price(quote.close)],
    [c.C_S_TAG_INDICATIVECLOSEPRICE, indicativeClose(instrument, quote) || undefined],
    [c.C_S_TAG_NETCHANGEINRS, change.toFixed(locatorOf(instrument) > 100 ? 4 : 2)],
    [c.C_S_TAG_NETCHANGEFROMPREVCLOSE, percent(change, quote.close)],
    [c.C_S_TAG_LIFETIMEHIGH, price(quote.yearHigh)],
    [c.C_S_TAG_LIFETIMELOW, price(quote.yearLow)],
    [c.C_S_TAG_DPR, instrument.nIsIndex ? undefined : range(instrument, quote.lowest, quote.highest)],
    [c.C_S_TAG_TRADE_EXECUTION_RANGE, executionRange(instrument, quote)],
    ...interest(quote),
  ]
}

/** The whole quote as text. */
export function touchline(instrument: Instrument, published: Quote): string {
  const quote = asCounted(instrument, published)
  const [bid] = quote.buy
  const [offer] = quote.sell
  const time = feedTime(quote.lastTime)
  // An empty side of the book is written as quantity 0 and price 0, not left out as in the depth
  // rows.
  return message(c.C_S_MSGCODE_MULTIPLE_TOUCHLINE_RESPONSE, time, [
    ...quoteFields(instrument, quote, time),
    [c.C_S_TAG_BUYQTY, bid?.quantity ?? 0],
    [c.C_S_TAG_BUYPRICE, scaled(instrument, bid?.price ?? 0)],
    [c.C_S_TAG_SELLQTY, offer?.quantity ?? 0],
    [c.C_S_TAG_SELLPRICE, scaled(instrument, offer?.price ?? 0)],
  ])
}

/**
 * The earlier figure is worked back from the change. At 1200 after a change of +200 the base is
 * 1000: 20.00 per cent, high 1200, low 1000. At 1200 after -300 the base is 1500: -20.00 per cent,
 * high 1500, low 1200. With no open interest all four fields are left out.
 */
const interest = ({ openInterest, openInterestChange }: Quote): Field[] =>
  openInterest
    ? [
        [c.C_S_TAG_OPENINTEREST, openInterest],
        [c.C_S_TAG_PERC_OPENINTEREST, percent(openInterestChange, openInterest - openInterestChange)],
        [c.C_S_TAG_HIGH_OPENINTEREST, openInterest + Math.max(0, -openInterestChange)],
        [c.C_S_TAG_LOW_OPENINTEREST, openInterest - Math.max(0, openInterestChange)],
      ]
    : []

/** The last price and the close, nothing more. */
export const lastPrice = (instrument: Instrument, quote: Quote): string =>
  message(c.C_S_MSGCODE_LTP_MULTIPLE_TOUCHLINE_RESPONSE, feedTime(quote.lastTime), [
    ...scrip(instrument),
    [c.C_S_TAG_LUT, feedTime(quote.lastTime)],
    [c.C_S_TAG_LTP, scaled(instrument, quote.last)],
    [c.C_S_TAG_CLOSEPRICE, scaled(instrument, quote.close)],
  ])

/** The core of the quote in a run of 32-bit numbers. */
export function binaryTouchline(instrument: Instrument, published: Quote): Buffer {
  const quote = asCounted(instrument, published)
  const price = (value: number) => scaled(instrument, value)
  const [bid] = quote.buy
  const [offer] = quote.sell
  const time = secondsSince1980(quote.lastTime)
  // Room for exactly sixteen numbers of four bytes; another one needs a larger buffer, or the
  // write throws.
  const record = Buffer.alloc(64)
  let at = 0
  // Each write returns the offset after it, so the order of the calls below is the layout of the
  // record.
  const unsigned = (...values: number[]) => values.forEach((value) => (at = record.writeUInt32LE(value, at)))
  const signed = (...values: number[]) => values.forEach((value) => (at = record.writeInt32LE(value, at)))
  // The time stands twice, just as the text form gives one time under two tags.
  unsigned(instrument.nSegmentId, instrument.nToken, time, time)
  signed(price(quote.last))
  unsigned(bid?.quantity ?? 0)
  signed(price(bid?.price ?? 0))
  unsigned(offer?.quantity ?? 0)
  signed(price(offer?.price ?? 0))
  signed(price(quote.open), price(quote.high), price(quote.low), price(quote.close))
  unsigned(locatorOf(instrument))
  // No close price of its own for those who hide the ordinary one.
  signed(0, indicativeClose(instrument, quote))
  // The record follows its tag directly and has no closing delimiter, since its bytes may equal
  // any sign; binaryFrames states the length in front instead.
  const head = `${c.C_S_TAG_MSGTIME}=${feedTime(quote.lastTime)}|${c.C_S_TAG_MSGCODE}=${c.C_S_MSGCODE_MTL_MULTIPLE_TOUCHLINE_RESPONSE}|50=`
  return Buffer.concat([bytesOf(head), record])
}
