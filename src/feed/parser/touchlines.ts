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
  closeOf(price(fields.value(c.C_S_TAG_CLOSEPRICE)), price(fields.value(c.C_S_TAG_DISABLEPREVCLOSEPRICE)))

/** Sets the close, and the last price: the close until there is a trade. */
export function setPrices(record: clsTouchlineResponse, last: string, close: string) {
  record.ClosePrice = close
  record.LTP = last === '' || last === '-' || last === '0.00' ? close : last
}

/** These keep their values when a message leaves them out. */
function setWhatIsSent(record: clsTouchlineResponse, fields: QuoteFields, scale: Scale) {
  const price = (tag: string) => {
    const value = fields.value(tag)
    return value === undefined ? value : scale.price(value)
  }
  record.OpenPrice = price(c.C_S_TAG_OPENPRICE) ?? record.OpenPrice
  record.HighPrice = price(c.C_S_TAG_HIGHPRICE) ?? record.HighPrice
  record.LowPrice = price(c.C_S_TAG_LOWPRICE) ?? record.LowPrice
  record.LifeTimeHigh = price(c.C_S_TAG_LIFETIMEHIGH) ?? record.LifeTimeHigh
  record.LifeTimeLow = price(c.C_S_TAG_LIFETIMELOW) ?? record.LifeTimeLow
  record.NetChangeInRs = fields.text(c.C_S_TAG_NETCHANGEINRS) ?? record.NetChangeInRs
  record.DPR = fields.text(c.C_S_TAG_DPR) ?? record.DPR
  record.OpenInt = fields.text(c.C_S_TAG_OPENINTEREST) ?? record.OpenInt
  record.PercOpenInt = fields.text(c.C_S_TAG_PERC_OPENINTEREST) ?? record.PercOpenInt
  record.HighOpenInt = fields.text(c.C_S_TAG_HIGH_OPENINTEREST) ?? record.HighOpenInt
  record.LowOpenInt = fields.text(c.C_S_TAG_LOW_OPENINTEREST) ?? record.LowOpenInt
  record.TotalBuyQty = real(fields.value(c.C_S_TAG_TOTBUYQTY) ?? record.TotalBuyQty)
  record.TotalSellQty = whole(fields.value(c.C_S_TAG_TOTSELLQTY) ?? record.TotalSellQty)
}

/** The scrip that a message names. */
export const scripIn = (fields: QuoteFields) =>
  scripOf(fields.value(c.C_S_TAG_MKTSEGID), fields.text(c.C_S_TAG_SCRIPTOKEN))

export const processMultiTouchLineResponse = operation('processMultiTouchLineResponse', (message: string) => {
  const fields = quoteFields(message)
  const scrip = scripIn(fields)
  const scale = scaleFor(fields.value(c.C_S_TAG_DECIMALLOCATOR), scrip.key.MapMktSegId)
  const record = begin(
    getTouchLineResponseObject(scrip.keyText, true),
    scrip,
    fields.text(c.C_S_TAG_LUT) ?? '',
    scale,
  )
  record.PercNetChange = percent(fields.text(c.C_S_TAG_NETCHANGEFROMPREVCLOSE))
  record.LTQ = whole(fields.value(c.C_S_TAG_LTQ))
  record.LTT = fields.text(c.C_S_TAG_LTT) ?? ''
  record.BuyQty = whole(fields.value(c.C_S_TAG_BUYQTY))
  record.BuyPrice = scale.price(fields.value(c.C_S_TAG_BUYPRICE))
  record.SellQty = whole(fields.value(c.C_S_TAG_SELLQTY))
  record.SellPrice = scale.price(fields.value(c.C_S_TAG_SELLPRICE))
  record.Volume = whole(fields.value(c.C_S_TAG_VOLUME))
  setPrices(record, scale.price(fields.value(c.C_S_TAG_LTP)), sentClose(fields, scale))
  record.ATP = scale.price(fields.value(c.C_S_TAG_ATP))

  setWhatIsSent(record, fields, scale)
  const range = fields.text(c.C_S_TAG_TRADE_EXECUTION_RANGE)
  if (range !== undefined) record.TER = clsTradingMethod.ParseTER(scrip.key.MktSegId, range)

  const indicative = fields.text(c.C_S_TAG_INDICATIVECLOSEPRICE)
  if (!indicative) record.IndicativeClosePrice = 0
  else if (Number(indicative) !== 0) record.IndicativeClosePrice = scale.price(indicative)
  return record
})

export const processLTPMultiTouchLineResponse = operation(
  'processLTPMultiTouchLineResponse',
  (message: string) => {
    const fields = quoteFields(message)
    const scrip = scripIn(fields)
    const scale = scaleFor(fields.value(c.C_S_TAG_DECIMALLOCATOR), scrip.key.MapMktSegId)
    const record = getLTPTouchLineResponseObject(scrip.keyText, true)
    begin(record, scrip, fields.text(c.C_S_TAG_LUT) ?? '', scale)
    record.LTP = scale.price(fields.value(c.C_S_TAG_LTP))
    record.ClosePrice = scale.price(fields.value(c.C_S_TAG_CLOSEPRICE))
    return record
  },
)
