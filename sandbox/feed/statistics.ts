/*
 * Builds the texts that answer requests for index values, index details and ranked lists of
 * shares. Quotes and rankings come from the market modules, and the functions here choose the
 * fields, scale the numbers and stamp the message with the sandbox time. The ranked lists share
 * one path: the request is read into a segment and a count, the movers are fetched, and a common
 * builder writes the head and the rows. Nothing is kept between calls.
 */
import { clsConstants as c } from '@/core/constants'
import { clock } from '../clock'
import { indices } from '../market/indices'
import { locatorOf, type Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { movers, type Mover } from '../market/movers'
import { prices } from '../market/prices'
import { segments } from '../market/segments'
import { message, record, type Field, type Request } from './messages'
import { feedTime } from './quotes'

const now = () => feedTime(clock.now())

const indexFamily = new Map<number, number>([
  [segments.nse.id, c.C_V_MORE_INDEX_NSE],
  [segments.bse.id, c.C_V_MORE_INDEX_BSE],
  [segments.mcxSpot.id, c.C_V_MORE_INDEX_MCX],
  [segments.ncdexSpot.id, c.C_V_MORE_INDEX_NCDEX],
])

/** The volatility index travels with four decimals, every other one with two. */
const VOLATILITY_INDEX = 26017

/**
 * Sends whole numbers: 24500.25 goes out as 2450025, while 13.4525 of the volatility index goes
 * out as 134525. Rounding removes the tiny errors that multiplying fractions leaves behind.
 */
export function indexValue(index: Instrument): string {
  const { last, close, open, high, low } = prices.quote(index)
  const scaled = (value: number) => Math.round(value * (index.nToken === VOLATILITY_INDEX ? 10_000 : 100))
  return message(c.C_S_MSGCODE_INDEX_SUBSCRIPTION_RESPONSE, now(), [
    [c.C_S_TAG_INDEXTYPE, indexFamily.get(index.nSegmentId)],
    [c.C_S_TAG_SCRIPTOKEN, index.nToken],
    [c.C_S_TAG_INDEXVALUE, scaled(last)],
    [c.C_S_TAG_CLOSING_INDEX_VALUE, scaled(close)],
    [c.C_V_TAG_OPENPRICE, scaled(open)],
    [c.C_V_TAG_HIGHPRICE, scaled(high)],
    [c.C_V_TAG_LOWPRICE, scaled(low)],
  ])
}

/** One message for each index of the segment. */
export function indexDetails(request: Request): string[] {
  // A segment that is not a number becomes NaN, which equals no id, so the answer is an empty list
  // and not an error.
  const segmentId = Number(request.fields.get(c.C_S_TAG_MKTSEGID))
  return indices
    .filter(({ segment }) => segment.id === segmentId)
    .flatMap(({ segment, token, name }) => {
      const index = instruments.find(segment.id, token)
      // An index without an instrument has no quote to show; the empty list makes flatMap leave it
      // out.
      if (!index) return []
      const quote = prices.quote(index)
      // Prices go out unscaled here, unlike in indexValue(). The percentage keeps its sign: a
      // close of 200 gives "2.50" at 205 and "-2.50" at 195.
      const details = record([
        [c.C_S_TAG_INDEXNAME, name],
        [c.C_S_TAG_INDEXVALUE, quote.last],
        [c.C_S_TAG_OPENPRICE, quote.open],
        [c.C_S_TAG_HIGHPRICE, quote.high],
        [c.C_S_TAG_LOWPRICE, quote.low],
        [c.C_S_TAG_CLOSEPRICE, quote.close],
        [c.C_V_TAG_LIFETIMEHIGH, quote.yearHigh],
        [c.C_V_TAG_LIFETIMELOW, quote.yearLow],
        [c.C_S_TAG_MKTCAPITALIZATION, Math.round(quote.last * 17_000)],
        [c.C_V_TAG_PERCENTAGECHANGE, ((100 * (quote.last - quote.close)) / quote.close).toFixed(2)],
      ])
      // The record is what follows the last delimiter, so none closes it.
      return (
        message(c.C_S_MSGCODE_INDEX_DETAILS_RESPONSE, now(), [[c.C_S_TAG_MKTSEGID, segment.id]]) + details
      )
    })
}

/**
 * The change is split into a sign and a size: -1.5 becomes "-" and "1.50", and no change counts as
 * "+". A strike price below zero is sent as 0. The locator travels with the row, so the receiver
 * can turn the scaled prices back.
 */
function row({ instrument, quote, change, value }: Mover): string {
  const scaled = (price: number) => Math.round(price * locatorOf(instrument))
  return record([
    [c.C_S_TAG_SCRIPTOKEN, instrument.nToken],
    [c.C_S_TAG_SYMBOL, instrument.sSymbol],
    [c.C_S_TAG_SERIES, instrument.sSeries],
    [c.C_S_TAG_INSTRUMENTID, instrument.sInstrumentName],
    [c.C_S_TAG_EXPIRYDATE, instrument.nExpiryDate1],
    [c.C_S_TAG_STRIKEPRICE, Math.max(0, instrument.nStrikePrice)],
    [c.C_S_TAG_OPTIONTYPE, instrument.sOptionType],
    [c.C_S_TAG_DECIMALLOCATOR, locatorOf(instrument)],
    [c.C_S_TAG_LTP, scaled(quote.last)],
    [c.C_S_TAG_PREVCLOSEPRICE, scaled(quote.close)],
    [c.C_S_TAG_CHANGEINDICATOR, change < 0 ? '-' : '+'],
    [c.C_S_TAG_PERCENTAGECHANGE, Math.abs(change).toFixed(2)],
    [c.C_V_TAG_VOLUME, quote.volume],
    [c.C_V_TAG_VALUE, value.toFixed(2)],
  ])
}

/** Every list repeats what was asked for, says how many rows follow, and lets them follow. */
function list(code: string, request: Request, rows: readonly Mover[]): string {
  // The count sent after these is the number of rows found, which may be smaller than the number
  // asked for.
  const repeated = [c.C_S_TAG_MKTSEGID, c.C_S_TAG_MARKETTYPE, c.C_S_TAG_BCASTREQTYPE]
  const fields: Field[] = repeated.map((tag) => [tag, request.fields.get(tag)])
  return message(code, now(), [...fields, [c.C_S_TAG_NOOFRECORDS, rows.length]], rows.map(row))
}

/**
 * Gives the segment and the row count in the order in which movers() takes them. The count loses
 * its sign, falls back to 10 when it is zero or no number, and stops at 100: "-25" gives 25, "0"
 * gives 10 and "500" gives 100.
 */
const wanted = (request: Request) =>
  [
    Number(request.fields.get(c.C_S_TAG_MKTSEGID)),
    Math.min(Math.abs(Number(request.fields.get(c.C_S_TAG_NOOFRECORDS))) || 10, 100),
  ] as const

/**
 * Any type other than gainers, even a missing one, is answered with the losers.
 */
export const topMovers = (request: Request): string =>
  list(
    c.C_S_MSGCODE_TOPGAINERSLOSERS_RESPONSE,
    request,
    movers(
      request.fields.get(c.C_S_TAG_BCASTREQTYPE) === c.C_S_GAINERS ? 'gainers' : 'losers',
      ...wanted(request),
    ),
  )

/**
 * Any type other than by volume is ranked by value.
 */
export const mostActive = (request: Request): string =>
  list(
    c.C_S_MSGCODE_MOSTACTIVE_RESPONSE,
    request,
    movers(
      request.fields.get(c.C_S_TAG_BCASTREQTYPE) === c.C_S_BYVOLUME ? 'volume' : 'value',
      ...wanted(request),
    ),
  )
