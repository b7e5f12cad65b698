/*
 * Reads market depth and trade execution ranges into the records kept for each scrip. A depth
 * message is cut in two at the field that counts the levels: the part before it is read as a
 * quote, the part after it as one record for each level. Both operations meet in the range
 * records, since a depth message without a range takes over the one that a range message has
 * stored for the same scrip.
 */
import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'
import type { clsBestFiveResponse, DepthLevel } from '../records'
import { getBest5ResponseObject, getTERResponseObject } from '../store/response-store'
import { scaleFor, type Scale } from './figures'
import { operation } from './operation'
import { quoteFields } from './quote-fields'
import { scripIn, sentClose } from './touchlines'

/**
 * Pairs of a record's property and its tag. These values go through the message's scale, while
 * those of the next table are copied as text, so a new price belongs here.
 */
const prices = [
  ['LTP', c.C_S_TAG_LTP],
  ['OpenPrc', c.C_S_TAG_OPENPRICE],
  ['LowPrc', c.C_S_TAG_LOWPRICE],
  ['HighPrc', c.C_S_TAG_HIGHPRICE],
  ['ATPPrc', c.C_S_TAG_ATP],
  ['YrLowPrc', c.C_S_TAG_LIFETIMELOW],
  ['YrHighPrc', c.C_S_TAG_LIFETIMEHIGH],
] as const
const texts = [
  ['PercNetChg', c.C_S_TAG_NETCHANGEFROMPREVCLOSE],
  ['NetChangeInRs', c.C_S_TAG_NETCHANGEINRS],
  ['LTQ', c.C_S_TAG_LTQ],
  ['Volume', c.C_S_TAG_VOLUME],
  ['TotBuyQty', c.C_S_TAG_TOTBUYQTY],
  ['TotSellQty', c.C_S_TAG_TOTSELLQTY],
  ['DPR', c.C_S_TAG_DPR],
  ['IsSpread', c.C_S_TAG_ISSPREADSCRIP],
  ['OI', c.C_S_TAG_OPENINTEREST],
  ['PercOpenInt', c.C_S_TAG_PERC_OPENINTEREST],
  ['HighOpenInt', c.C_S_TAG_HIGH_OPENINTEREST],
  ['LowOpenInt', c.C_S_TAG_LOW_OPENINTEREST],
] as const

/** "10:15:30 2024-06-27", also where the server writes it as in a touchline. */
const depthTime = (time = '') => time.replace(/^(\S+) (\d\d)(\d\d)(\d\d)$/, '$2:$3:$4 $1')

const depth = 5
/**
 * The leading delimiter ties the match to the start of a field: "|89=" is not found inside
 * "|189=".
 */
const levelsStart = c.C_S_FIELD_DELIMITER + c.C_S_TAG_NOOFRECORDS + c.C_S_NAMEVALUE_DELIMITER

/** A level is a record of its own; a side without orders leaves its three parts out. */
function levelOf(record: string | undefined, RowIndex: number, { price }: Scale): DepthLevel {
  const parts = clsTradingMethod.RecordDelimitLookUp(record)
  const text = (tag: string) => parts.getItem(tag) ?? ''
  return {
    RowIndex,
    sBuyers: text(c.C_S_TAG_BUYERS),
    sBidQty: text(c.C_S_TAG_BUYQTY),
    sBid: price(text(c.C_S_TAG_BUYPRICE)),
    sSellers: text(c.C_S_TAG_SELLERS),
    sAskQty: text(c.C_S_TAG_SELLQTY),
    sAsk: price(text(c.C_S_TAG_SELLPRICE)),
  }
}

/** The touchline's fields, then how many levels there are, then one field for each. */
export const processBestFiveResponse = operation('processBestFiveResponse', (message: string) => {
  const at = message.indexOf(levelsStart)
  // Only this part goes to the quote look-up, so the tags of the levels can't mix with those of
  // the touchline.
  const head = at < 0 ? message : message.slice(0, at)
  // Drops the delimiter and then the counting field: "|89=2|A|B" leaves A and B. The count itself
  // is not used.
  const levels =
    at < 0
      ? []
      : message
          .slice(at + 1)
          .split(c.C_S_FIELD_DELIMITER)
          .slice(1)

  const fields = quoteFields(head)
  // Leaves before the store is asked, so a message that names no scrip touches no record.
  if (!fields.text(c.C_S_TAG_MKTSEGID) || !fields.text(c.C_S_TAG_SCRIPTOKEN)) return undefined
  const scrip = scripIn(fields)
  // A missing or zero locator counts as 100. With two decimals, 294505 then becomes "2945.05".
  const scale = scaleFor(fields.value(c.C_S_TAG_DECIMALLOCATOR), scrip.key.MapMktSegId)
  const record: clsBestFiveResponse = getBest5ResponseObject(scrip.keyText, true)
  record.Scrip = scrip.key
  record.PriceFormat = scale.decimals
  record.DecimalLocator = String(scale.locator)
  for (const [name, tag] of prices) record[name] = scale.price(fields.value(tag))
  // An omitted text is cleared to "", unlike in the binary touchline, where it keeps its earlier
  // value.
  for (const [name, tag] of texts) record[name] = fields.text(tag) ?? ''
  record.ClosePrc = sentClose(fields, scale)
  record.LUT = depthTime(fields.text(c.C_S_TAG_LUT))
  record.LTT = depthTime(fields.text(c.C_S_TAG_LTT))
  // The range often comes in a message of its own.
  const range = fields.text(c.C_S_TAG_TRADE_EXECUTION_RANGE)
  // An empty range is treated like a missing one; if none is stored either, the text is "".
  record.TER = range
    ? clsTradingMethod.ParseTER(scrip.key.MktSegId, range)
    : (getTERResponseObject(scrip.keyText)?.TER ?? '')
  // The record has five rows whatever was sent: further levels are ignored, and a row without one
  // is built from undefined.
  record.BestFiveData = Array.from({ length: depth }, (_, row) => levelOf(levels[row], row, scale))
  return record
})

export const processTERResponse = operation('processTERResponse', (message: string) => {
  const fields = quoteFields(message)
  const scrip = scripIn(fields)
  const record = getTERResponseObject(scrip.keyText, true)
  record.Scrip = scrip.key
  const range = fields.text(c.C_S_TAG_TRADE_EXECUTION_RANGE)
  // A message without the field keeps the stored range, whereas one with an empty field has it
  // parsed and replaced.
  if (range !== undefined) record.TER = clsTradingMethod.ParseTER(scrip.key.MktSegId, range)
  return record
})
