/*
 * Reads the two kinds of index messages. The first carries whole numbers, which are divided into
 * an index value and compared with the closing to give a trend; the second carries finished texts,
 * which are copied. If reading throws, the first gives nothing back, while the second returns its
 * record as far as it was filled.
 */
import { clsConstants as c } from '@/core/constants'
import { clsScripKey } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { toDecimals, toNumber, toWhole } from '@/market/figures/numbers'
import { clsIndexDetailsResponse, clsIndexInfoResponse } from '../records'
import { operation, reading } from './operation'

/** In which segment the indices of a family stand. */
const segments = new Map<number, number>([
  [c.C_V_MORE_INDEX_NSE, c.C_V_NSE_CASH],
  [c.C_V_MORE_INDEX_BSE, c.C_V_BSE_CASH],
  [c.C_V_MORE_INDEX_MCX, c.C_V_MCX_SPOT],
  [c.C_V_MORE_INDEX_NCDEX, c.C_V_NCDEX_SPOT],
  [c.C_V_GLOBAL_INDEX, c.C_V_NSE_DERIVATIVES],
  [c.C_V_MSXEQ_INDEX, c.C_V_MSX_CASH],
])

/** This one index moves in steps of a hundredth of a hundredth. */
const fineIndex = '26017'

export const processIndexInfoResponse = operation('processIndexInfoResponse', (message: string) => {
  const fields = clsTradingMethod.LookUp(message)
  const number = (tag: number | string) => toNumber(fields.getItem(tag))
  const record = new clsIndexInfoResponse()
  record.IndexType = toWhole(fields.getItem(c.C_S_TAG_INDEXTYPE))
  const token = fields.getItem(c.C_S_TAG_SCRIPTOKEN) ?? '0'
  // A family that the map doesn't list gives an undefined segment; a missing token has become "0"
  // above.
  record.Scrip = new clsScripKey(segments.get(record.IndexType), token)

  // Divisor and decimals belong together: 955 is "0.0955" for the fine index and "9.55" for the
  // others.
  const [divisor, decimals] = token === fineIndex ? [10000, 4] : [100, 2]
  const value = number(c.C_S_TAG_INDEXVALUE) / divisor
  const closing = number(c.C_S_TAG_CLOSING_INDEX_VALUE) / divisor
  record.IndexValue = toDecimals(value, decimals)
  // Stays a number, unlike IndexValue, which is text with fixed decimals.
  record.ClosingIndexValue = closing
  // Compares the values before they are rounded. If one of them is NaN both comparisons fail, and
  // the trend is "=".
  record.Trend = value > closing ? '+' : value < closing ? '-' : '='
  record.LUT = fields.getItem(c.C_S_TAG_MSGTIME) ?? ''
  // Fields that are often left out: NaN becomes 0 here and in the next two lines.
  record.OpenIndex = number(c.C_V_TAG_OPENPRICE) / divisor || 0
  record.HighIndex = number(c.C_V_TAG_HIGHPRICE) / divisor || 0
  record.LowIndex = number(c.C_V_TAG_LOWPRICE) / divisor || 0
  return record
})

/**
 * Pairs of a record's property and its tag within the index's own record.
 */
const details = [
  ['IndexName', c.C_S_TAG_INDEXNAME],
  ['IndexValue', c.C_S_TAG_INDEXVALUE],
  ['OpenPrice', c.C_S_TAG_OPENPRICE],
  ['HighPrice', c.C_S_TAG_HIGHPRICE],
  ['LowPrice', c.C_S_TAG_LOWPRICE],
  ['ClosePrice', c.C_S_TAG_CLOSEPRICE],
  ['LifeTimeHighPrice', c.C_V_TAG_LIFETIMEHIGH],
  ['LifeTimeLowPrice', c.C_V_TAG_LIFETIMELOW],
  ['MarketCapitalizationInLacs', c.C_S_TAG_MKTCAPITALIZATION],
  ['PercNetChange', c.C_V_TAG_PERCENTAGECHANGE],
] as const

/** The index is a record in the last field. */
export const processIndexDetailsResponse = reading(
  'processIndexDetailsResponse',
  () => new clsIndexDetailsResponse(),
  (record, message) => {
    record.SegmentId = clsTradingMethod.FindValue(message, c.C_S_TAG_MKTSEGID)
    // Without a delimiter lastIndexOf gives -1, so the slice starts at 0 and takes the whole
    // message.
    const last = message.slice(message.lastIndexOf(c.C_S_FIELD_DELIMITER) + 1)
    const parts = clsTradingMethod.RecordDelimitLookUp(last)
    for (const [name, tag] of details) record[name] = parts.getItem(tag) ?? ''
  },
)
