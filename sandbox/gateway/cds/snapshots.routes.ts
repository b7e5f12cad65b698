/*
 * Answers POST calls that name a list of scrips with one row of text fields for each scrip found:
 * prices, day and year extremes, and the top of the order book. A call first passes checkTenant,
 * then found turns its body into instruments, and a row builder makes the reply from live quotes,
 * in the order of the request.
 */
import { priceText } from '../../exchange/contract-value'
import { feedTime } from '../../feed/quotes'
import type { Call, Route } from '../../http/router'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { prices } from '../../market/prices'
import { segmentByApi } from '../../market/segments'
import { fieldsOf, listOf, open, textOf } from '../gateway'
import { percentage } from '../reference/reference'
import { TENANT } from '../tenant'
import { checkTenant, decimal, rows, type Row } from './reply'

function rowOf(instrument: Instrument): Row {
  const quote = prices.quote(instrument)
  const price = (amount: number) => priceText(instrument, amount)
  const change = quote.last - quote.close
  // An empty side of the book has no first level, so its fields become '-' rather than a price of
  // zero.
  const [buy, sell] = [quote.buy[0], quote.sell[0]]
  return {
    MarketSegment: instrument.ExchangeSegment,
    Token: String(instrument.nToken),
    UpdateTime: feedTime(quote.lastTime),
    Price: price(quote.last),
    Change: decimal(percentage(quote.last, quote.close)),
    PriceDifference: price(change),
    OldPrice: price(quote.close),
    OpenPrice: price(quote.open),
    HighPrice: price(quote.high),
    LowPrice: price(quote.low),
    FiftyTwoWeekHigh: price(quote.yearHigh),
    FiftyTwoWeekLow: price(quote.yearLow),
    BestBuyPrice: buy ? price(buy.price) : '-',
    BestBuyQuantity: buy ? String(buy.quantity) : '-',
    BestSellPrice: sell ? price(sell.price) : '-',
    Volume: String(quote.volume),
  }
}

function found({ body }: Call): { instrument: Instrument; indexName: string }[] {
  return listOf(fieldsOf(body).scrips).flatMap((value) => {
    const { mkt, token, indexName } = fieldsOf(value)
    const segment = segmentByApi.get(textOf(mkt))
    const instrument = segment && instruments.find(segment.id, textOf(token))
    // An unknown segment or token gives an empty list, which flatMap drops: three scrips with one
    // unknown token yield two rows and a recordcount of 2.
    return instrument ? [{ instrument, indexName: textOf(indexName) }] : []
  })
}

/** Prices for phones that cannot hold a socket. */
const snapshot = (method: string, row: (one: ReturnType<typeof found>[number]) => Row): Route =>
  open('POST', `cds/${TENANT}/v1/${method}`, (call) => {
    // This comes before the body is read. Unlike corporate, this route asks for no Authorization
    // header.
    checkTenant(call)
    return rows(found(call).map(row))
  })

export const routes = [
  snapshot('GetQuoteDetails', ({ instrument }) => rowOf(instrument)),
  snapshot('GetIndexDetails', ({ instrument, indexName }) => ({
    ...rowOf(instrument),
    IndexName: indexName || instrument.sSymbol,
  })),
]
