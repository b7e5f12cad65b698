/*
 * Turns a quote fetched over HTTP into the same kind of record that the feed's touchlines fill.
 * The scrip comes from the path of the request, the figures from the first row of the reply.
 * Prices are already in rupees, so they are copied and not divided; quantities, percentages and
 * times are brought into the feed's form.
 */
import { CDS_SUCCESS } from '@/core/constants/market/corporate-data'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { toDecimals, toNumber } from '@/market/figures/numbers'
import type { SnapshotRow } from '@/services'
import { getLTPTouchLineResponseObject, scripOf } from '../store/response-store'
import { percent, scaleFor, whole } from './figures'
import { operation } from './operation'
import { begin } from './touchlines'

/** A quote of the corporate-data server; its prices are in rupees. */
export type QuoteRow = SnapshotRow

export interface QuoteReply {
  ResponseObject?: { type?: string; resultset?: QuoteRow[] }
}

/** One row, under the path of its scrip: "/NSE_EQ/2885". */
export interface QuoteSnapshot {
  req: string
  resp: QuoteReply
}

/**
 * The type is compared without regard to case, and a reply without a ResponseObject counts as
 * failed.
 */
export const isGood = ({ ResponseObject }: QuoteReply) => ResponseObject?.type?.toUpperCase() === CDS_SUCCESS

/** Times of touchlines have one form, wherever they come from: "2024-06-27 101530". */
function feedTime(text: string) {
  // A time already in the feed's form skips the conversion, and one that can't be converted is
  // returned unchanged.
  if (/^\d{4}-\d\d-\d\d \d{6}$/.test(text)) return text
  const date = clsTradingMethod.convertToDateTime(text)
  return date ? g.dateFormatter.format(date, 'yyyy-MM-dd HHmmss') : text
}

export const processCMOTTouchLineResponse = operation(
  'processCMOTTouchLineResponse',
  ({ req, resp }: QuoteSnapshot) => {
    const row = resp.ResponseObject?.resultset?.[0]
    if (!isGood(resp) || !row) return undefined
    // The path begins with a slash, so the first part is empty: "/NSE_EQ/2885" gives "", "NSE_EQ"
    // and "2885".
    const [, segment = '', token] = req.split('/')
    const scrip = scripOf(clsTradingMethod.getMktSegFromApiExchangeName(segment), token)
    // The fixed locator divides nothing here; it serves to find the segment's number of decimals,
    // which the last price is written with.
    const scale = scaleFor('100', scrip.key.MapMktSegId)
    const record = getLTPTouchLineResponseObject(scrip.keyText, true)
    begin(record, scrip, feedTime(row.UpdateTime), scale)
    // A price that is missing, zero or no number is left empty, so that no "0.00" stands for a
    // trade.
    record.LTP = row.Price && toNumber(row.Price) ? toDecimals(row.Price, scale.decimals) : ''
    record.PercNetChange = percent(row.Change)
    record.BuyQty = whole(row.BestBuyQuantity)
    record.BuyPrice = row.BestBuyPrice ?? ''
    record.SellQty = whole(row.BestSellQuantity)
    record.SellPrice = row.BestSellPrice ?? ''
    record.Volume = whole(row.Volume)
    record.ClosePrice = row.OldPrice ?? ''
    record.NetChangeInRs = percent(row.PriceDifference)
    record.OpenPrice = row.OpenPrice ?? ''
    record.HighPrice = row.HighPrice ?? ''
    record.LowPrice = row.LowPrice ?? ''
    record.LifeTimeHigh = row.FiftyTwoWeekHigh ?? ''
    record.LifeTimeLow = row.FiftyTwoWeekLow ?? ''
    return record
  },
)
