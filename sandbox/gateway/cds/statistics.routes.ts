/*
 * Serves market statistics as rows of text: futures against their underlyings, bulk and block
 * deals, mergers, investor flows, world indices and index members. Each route is made by
 * corporate, which checks the caller first; then a function here gathers the records, maps them to
 * the field names of the reply, and rows wraps them. Long lists are cut by pageOf, so recordcount
 * tells the size of the page sent and not of the whole list.
 */
import { clock, DAY, dayText, momentOf, momentOfSeconds, spelledDay, timeText } from '../../clock'
import { dealsOf, flowOf, mergersOf, pastDays, worldIndices } from '../../corporate/activity'
import { firmOfSymbol } from '../../corporate/firms'
import { isCountedInLots } from '../../exchange/contract-value'
import { indices } from '../../market/indices'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { prices } from '../../market/prices'
import { segments } from '../../market/segments'
import { pageOf } from '../gateway'
import { corporate, decimal, reference, rows, scripsOf, spanOf, type Row } from './reply'

/** "06/27/2025 09:15:03" */
const slashedStamp = (moment: number): string => {
  // The order of the names relies on dayText giving year, month, day: "2025-06-27" becomes
  // "06/27/2025".
  const [year, month, day] = dayText(moment).split('-')
  return `${month}/${day}/${year} ${timeText(moment)}`
}

/** Futures that cost more, or less, than what they are about; the greatest difference first. */
function premiums(mode: string): { future: Instrument; difference: number }[] {
  // The sign lets one comparison serve both modes. With a spot of 100 and a future at 98, discount
  // computes -1 * (98 - 100) = 2, which passes the test for more than zero, and is stored as -2
  // again. In the sort it puts -5 before -2 for discounts and 5 before 2 for premiums. Any mode
  // but the exact word "discount" counts as premium.
  const sign = mode === 'discount' ? -1 : 1
  return instruments
    .contracts(
      ({ segment, kind }) => segment === segments.nseFo || (segment === segments.bseFo && kind === 'IDX'),
    )
    .filter(({ sOptionType, nSpread }) => !sOptionType && !nSpread)
    .flatMap((future) => {
      const spot = instruments.underlying(future)
      // A future without a known underlying gets 0 and so drops out, just like one that costs the
      // same as its spot.
      const difference = spot ? sign * (prices.last(future) - prices.last(spot)) : 0
      return difference > 0 ? [{ future, difference: sign * difference }] : []
    })
    .sort((a, b) => sign * (b.difference - a.difference))
}

function premiumRow({ future, difference }: ReturnType<typeof premiums>[number], mode: string): Row {
  const quote = prices.quote(future)
  const change = quote.last - quote.close
  // The data house lists some contracts without saying which scrips they are.
  const isKnown = future.sSymbol !== 'MARUTI'
  // Volume is sent in lots and TotalTradedQty as the quote has it. With a lot of 75, a quoted
  // volume of 15000 gives a Volume of 200; where the quote already counts lots, dividing by 1
  // leaves it alone.
  const units = isCountedInLots(future) ? 1 : future.nRegularLot
  return {
    Symbol: future.sSymbol,
    InstName: future.sInstrumentName,
    ExpiryDate: spelledDay(momentOfSeconds(future.nExpiryDate)),
    StrikePrice: '0.00',
    Optiontype: 'XX',
    LTP: decimal(quote.last),
    OpenPrice: decimal(quote.open),
    HighPrice: decimal(quote.high),
    LowPrice: decimal(quote.low),
    PrevClose: decimal(quote.close),
    Volume: String(Math.round(quote.volume / units)),
    TotalTradedQty: String(quote.volume),
    OpenInterest: String(quote.openInterest),
    FAOValue: decimal((quote.volume * quote.average) / 1e7),
    FAOChange: decimal(change),
    FAOPercChange: decimal((100 * change) / quote.close),
    UpdateTime: slashedStamp(quote.lastTime),
    [mode === 'discount' ? 'Discount' : 'Premium']: decimal(difference),
    ScripData_NSE: isKnown && future.nSegmentId === segments.nseFo.id ? reference(future) : '-',
    ScripData_BSE: isKnown && future.nSegmentId === segments.bseFo.id ? reference(future) : '-',
  }
}

export function dealRows(exchange: string, kind: string, [from, to]: [number, number]): Row[] {
  // The practice market trades every day, and deals are published at once.
  const today = momentOf(clock.today())
  // Looks at today and the 365 days before it, newest first, so a longer span from spanOf still
  // finds deals of these days at most. Both ends are included, and a span whose start lies after
  // its end gives no rows.
  const days = Array.from({ length: 366 }, (_, i) => today - i * DAY).filter(
    (day) => day >= from && day <= to,
  )
  return days
    .flatMap((day) => dealsOf(exchange.toUpperCase(), kind.toLowerCase(), day))
    .map(({ firm, day, buys, quantity, price, client }) => ({
      ScripName: firm.name,
      BuySell: buys ? 'B' : 'S',
      AveragePrice: decimal(price),
      QuantityShares: String(quantity),
      ClientName: client,
      Date: spelledDay(day),
    }))
}

/**
 * The record date is worked out here as one day after the event: an event on the 27th has its
 * RecordDate on the 28th.
 */
export const mergerRows = (span: [number, number]): Row[] =>
  mergersOf(...span).map(({ from, into, at, parts, ratio }) => ({
    XDate: spelledDay(at),
    RecordDate: spelledDay(at + DAY),
    Flag: parts ? 'DEMERGER' : 'MERGER',
    MergedFrom_CompanyName: from.name,
    MergedInto_CompanyName: into.name,
    MergerRatio: ratio,
  }))

/** What big investors did in the last month; each kind of them has its own names for it. */
const flows: Record<string, (day: number) => Row> = {
  FII: (day) => {
    const [equity, debt] = [flowOf('FII equity', day, 9000), flowOf('FII debt', day, 1200)]
    // Adds up the net flows of the month so far, up to and including the given day; comparing the
    // first seven characters, such as "2025-06", keeps other months out. Nets of 100, -40 and 25
    // on the first three days give 100, 60 and 85. Name and size must match the flowOf calls
    // above, or the sum would be about other figures than the row's own net.
    const since = (kind: string, size: number) =>
      pastDays(23)
        .filter((one) => one <= day && dayText(one).slice(0, 7) === dayText(day).slice(0, 7))
        .reduce((sum, one) => sum + flowOf(`FII ${kind}`, one, size).net, 0)
    return {
      FIIDate: spelledDay(day),
      EquityGrossPurchase: decimal(equity.bought),
      EquityGrossSales: decimal(equity.sold),
      EquityNetInvestment: decimal(equity.net),
      EquityCumulativeNetInvestment: decimal(since('equity', 9000)),
      DebtGrossPurchase: decimal(debt.bought),
      DebtGrossSales: decimal(debt.sold),
      DebtNetInvestment: decimal(debt.net),
      DebtCumulativeNetInvestment: decimal(since('debt', 1200)),
    }
  },
  DII: (day) => {
    const { bought, sold, net } = flowOf('DII', day, 8000)
    return {
      TransactionDate: spelledDay(day),
      BuyValue: decimal(bought),
      SellValue: decimal(sold),
      NetValue: decimal(net),
    }
  },
  MF: (day) => {
    const [equity, debt] = [flowOf('MF equity', day, 5000), flowOf('MF debt', day, 7000)]
    return {
      TransactionDate: spelledDay(day),
      EquityGrossPurchase: decimal(equity.bought),
      // One sale here, several everywhere else.
      EquityGrossSale: decimal(equity.sold),
      EquityNetPurchaseSales: decimal(equity.net),
      DebtGrossPurchase: decimal(debt.bought),
      DebtGrossSales: decimal(debt.sold),
      DebtNetPurchaseSales: decimal(debt.net),
    }
  },
}

export const flowRows = (who = 'FII'): Row[] => {
  // The keys of flows are upper case, so "fii" works as well as "FII". An unknown name gives an
  // empty list, not an error.
  const row = flows[who.toUpperCase()]
  return row ? pastDays(22).map(row) : []
}

const worldRow = ({ id, name, country, price, close }: ReturnType<typeof worldIndices>[number]): Row => ({
  IndexID: id,
  IndexName: name,
  IndexCountry: country,
  Date: slashedStamp(clock.now()),
  ClosePrice: decimal(price),
  Change: decimal(price - close),
  PercentageChange: decimal((100 * (price - close)) / close),
})

/**
 * Only the first three letters of the exchange count, so "NSE_EQ" selects indices of "NSE". The
 * name is compared as it arrives with a lower-case index name, so it has to be lower case already.
 * Members without a firm are left out.
 */
const constituents = (exchange: string, name: string): Row[] =>
  indices
    .filter((index) => index.segment.exchange === exchange.slice(0, 3) && index.name.toLowerCase() === name)
    .flatMap(({ members }) => members.flatMap(({ company }) => firmOfSymbol(company.symbol) ?? []))
    .map((firm) => ({ Symbol: firm.symbol, ...scripsOf(firm) }))

/**
 * Premiums are paged before premiumRow runs, so full quotes are read just for the rows that are
 * sent. Index members have a count but no page: page 1 is fixed, and a count that is no number or
 * below 1 falls back to pageOf's usual 10.
 */
export const routes = [
  corporate(':mode/-/:page/:size/GetPremiumDiscountData', ({ params: { mode = '', page, size } }) =>
    rows(pageOf(premiums(mode), page, size).map((one) => premiumRow(one, mode))),
  ),
  corporate(':exchange/:kind/:from/:to/:page/:size/GetBulkBlockDealData', ({ params }) =>
    rows(
      pageOf(dealRows(params.exchange ?? '', params.kind ?? '', spanOf(params)), params.page, params.size),
    ),
  ),
  corporate(':from/:to/GetMergerDemergerData', ({ params }) => rows(mergerRows(spanOf(params)))),
  corporate(':who/GetFIIDIIMFData', ({ params }) => rows(flowRows(params.who))),
  corporate('GetWorldIndicesData', () => rows(worldIndices().map(worldRow))),
  corporate(':exchange/:name/:count/GetIndexConstituentsData', ({ params }) =>
    rows(pageOf(constituents(params.exchange ?? '', params.name ?? ''), '1', params.count)),
  ),
]
