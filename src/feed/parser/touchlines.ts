import { computed } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import { clsTradingMethod } from '@/market'
import type { clsTouchlineResponse } from '../records'
import {
  getLTPTouchLineResponseObject,
  getTouchLineResponseObject,
  scripOf,
  type NamedScrip,
} from '../store/response-store'
import { percent, real, scaleFor, whole, type Scale } from './figures'
import { operation } from './operation'
import { quoteFields, type QuoteFields } from './quote-fields'

/** The setting is asked for with every quote, so its answer is kept until the configuration changes. */
const replacesClosePrice = computed(() => settings.replacesClosePrice)

/** What every quote begins with. */
export function begin(record: clsTouchlineResponse, scrip: NamedScrip, updated: string, scale: Scale) {
  record.Scrip = scrip.key
  record.LUT = updated
  record.PriceFormat = scale.decimals
  record.DecimalLocator = scale.locator
  return record
}

/** The close that counts: a broker may have it replaced. */
export const closeOf = (close: string, substitute: string) =>
  Number(substitute) > 0 && replacesClosePrice.value ? substitute : close

export const sentClose = (fields: QuoteFields, { price }: Scale) =>
  closeOf(price(fields[c.C_S_TAG_CLOSEPRICE]), price(fields[c.C_S_TAG_DISABLEPREVCLOSEPRICE]))

/** Sets the close, and the last price: the close until there is a trade. */
export function setPrices(record: clsTouchlineResponse, last: string, close: string) {
  record.ClosePrice = close
  record.LTP = last === '' || last === '-' || last === '0.00' ? close : last
}

// Fields that keep their value when a message leaves them out.
const prices = [
  ['OpenPrice', c.C_S_TAG_OPENPRICE],
  ['HighPrice', c.C_S_TAG_HIGHPRICE],
  ['LowPrice', c.C_S_TAG_LOWPRICE],
  ['LifeTimeHigh', c.C_S_TAG_LIFETIMEHIGH],
  ['LifeTimeLow', c.C_S_TAG_LIFETIMELOW],
] as const
const texts = [
  ['NetChangeInRs', c.C_S_TAG_NETCHANGEINRS],
  ['OpenInt', c.C_S_TAG_OPENINTEREST],
  ['DPR', c.C_S_TAG_DPR],
  ['PercOpenInt', c.C_S_TAG_PERC_OPENINTEREST],
  ['HighOpenInt', c.C_S_TAG_HIGH_OPENINTEREST],
  ['LowOpenInt', c.C_S_TAG_LOW_OPENINTEREST],
] as const

export const processMultiTouchLineResponse = operation('processMultiTouchLineResponse', (message: string) => {
  const fields = quoteFields(message)
  const scrip = scripOf(fields[c.C_S_TAG_MKTSEGID], fields[c.C_S_TAG_SCRIPTOKEN])
  const scale = scaleFor(fields[c.C_S_TAG_DECIMALLOCATOR], scrip.key.MapMktSegId)
  const record = begin(
    getTouchLineResponseObject(scrip.keyText, true),
    scrip,
    fields[c.C_S_TAG_LUT] ?? '',
    scale,
  )
  record.PercNetChange = percent(fields[c.C_S_TAG_NETCHANGEFROMPREVCLOSE])
  record.LTQ = whole(fields[c.C_S_TAG_LTQ])
  record.LTT = fields[c.C_S_TAG_LTT] ?? ''
  record.BuyQty = whole(fields[c.C_S_TAG_BUYQTY])
  record.BuyPrice = scale.price(fields[c.C_S_TAG_BUYPRICE])
  record.SellQty = whole(fields[c.C_S_TAG_SELLQTY])
  record.SellPrice = scale.price(fields[c.C_S_TAG_SELLPRICE])
  record.Volume = whole(fields[c.C_S_TAG_VOLUME])
  setPrices(record, scale.price(fields[c.C_S_TAG_LTP]), sentClose(fields, scale))
  record.ATP = scale.price(fields[c.C_S_TAG_ATP])

  for (const [name, tag] of prices) if (fields[tag] !== undefined) record[name] = scale.price(fields[tag])
  for (const [name, tag] of texts) record[name] = fields[tag] ?? record[name]
  const [bids, offers] = [fields[c.C_S_TAG_TOTBUYQTY], fields[c.C_S_TAG_TOTSELLQTY]]
  if (bids !== undefined) record.TotalBuyQty = real(bids)
  if (offers !== undefined) record.TotalSellQty = whole(offers)
  const range = fields[c.C_S_TAG_TRADE_EXECUTION_RANGE]
  if (range !== undefined) record.TER = clsTradingMethod.ParseTER(scrip.key.MktSegId, range)

  const indicative = fields[c.C_S_TAG_INDICATIVECLOSEPRICE]
  if (!indicative) record.IndicativeClosePrice = 0
  else if (Number(indicative) !== 0) record.IndicativeClosePrice = scale.price(indicative)
  return record
})

export const processLTPMultiTouchLineResponse = operation(
  'processLTPMultiTouchLineResponse',
  (message: string) => {
    const fields = quoteFields(message)
    const scrip = scripOf(fields[c.C_S_TAG_MKTSEGID], fields[c.C_S_TAG_SCRIPTOKEN])
    const scale = scaleFor(fields[c.C_S_TAG_DECIMALLOCATOR], scrip.key.MapMktSegId)
    const record = getLTPTouchLineResponseObject(scrip.keyText, true)
    begin(record, scrip, fields[c.C_S_TAG_LUT] ?? '', scale)
    record.LTP = scale.price(fields[c.C_S_TAG_LTP])
    record.ClosePrice = scale.price(fields[c.C_S_TAG_CLOSEPRICE])
    return record
  },
)
