import { dayText, timeText } from '../../clock'
import type { Call, Route } from '../../http/router'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { prices } from '../../market/prices'
import { segmentByApi } from '../../market/segments'
import { fieldsOf, listOf, open, textOf } from '../gateway'
import { TENANT } from '../tenant'
import { checkTenant, decimal, rows, type Row } from './reply'

function rowOf(instrument: Instrument): Row {
  const quote = prices.quote(instrument)
  const change = quote.last - quote.close
  const [buy, sell] = [quote.buy[0], quote.sell[0]]
  return {
    MarketSegment: instrument.ExchangeSegment,
    Token: String(instrument.nToken),
    UpdateTime: `${dayText(quote.lastTime)} ${timeText(quote.lastTime).replaceAll(':', '')}`,
    Price: decimal(quote.last),
    Change: decimal((100 * change) / quote.close),
    PriceDifference: decimal(change),
    OldPrice: decimal(quote.close),
    OpenPrice: decimal(quote.open),
    HighPrice: decimal(quote.high),
    LowPrice: decimal(quote.low),
    FiftyTwoWeekHigh: decimal(quote.yearHigh),
    FiftyTwoWeekLow: decimal(quote.yearLow),
    BestBuyPrice: buy ? decimal(buy.price) : '-',
    BestBuyQuantity: buy ? String(buy.quantity) : '-',
    BestSellPrice: sell ? decimal(sell.price) : '-',
    Volume: String(quote.volume),
  }
}

function found({ body }: Call): { instrument: Instrument; indexName: string }[] {
  return listOf(fieldsOf(body).scrips).flatMap((value) => {
    const { mkt, token, indexName } = fieldsOf(value)
    const segment = segmentByApi.get(textOf(mkt))
    const instrument = segment && instruments.find(segment.id, textOf(token))
    return instrument ? [{ instrument, indexName: textOf(indexName) }] : []
  })
}

/** Prices for phones that cannot hold a socket. */
const snapshot = (method: string, row: (one: ReturnType<typeof found>[number]) => Row): Route =>
  open('POST', `cds/${TENANT}/v1/${method}`, (call) => {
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
