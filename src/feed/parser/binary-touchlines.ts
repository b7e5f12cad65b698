import { clsTradingMethod } from '@/market'
import { getTouchLineResponseObject, scripOf } from '../store/response-store'
import { scaleFor, whole } from './figures'
import { operation } from './operation'
import { begin, closeOf, setPrices } from './touchlines'

/** Comes before the bytes of a binary touchline, which are always the last field of their message. */
export const binaryMark = '|50='

// Numbers of four bytes, the lowest first. A character is a byte.
const signed = (bytes: string, at: number) =>
  bytes.charCodeAt(at) |
  (bytes.charCodeAt(at + 1) << 8) |
  (bytes.charCodeAt(at + 2) << 16) |
  (bytes.charCodeAt(at + 3) << 24)
const unsigned = (bytes: string, at: number) => signed(bytes, at) >>> 0

/** Most quotes are of the same few seconds, and writing a time costs more than reading all the rest. */
const times = new Map<number, string>()
function timeText(seconds: number) {
  let text = times.get(seconds)
  if (text === undefined) {
    if (times.size >= 1000) times.clear()
    times.set(seconds, (text = clsTradingMethod.getDateTime(seconds)))
  }
  return text
}

/** The short form of a touchline. What it doesn't carry stays as an earlier message has set it. */
export const processMultiMTLResponse = operation('processMultiMTLResponse', (message: string) => {
  const body = message.slice(message.indexOf(binaryMark) + binaryMark.length)
  if (body.length < 8) return undefined
  const scrip = scripOf(unsigned(body, 0), unsigned(body, 4))
  const record = getTouchLineResponseObject(scrip.keyText, true)
  record.Scrip = scrip.key
  if (body.length >= 12) record.LUT = timeText(unsigned(body, 8))
  if (body.length < 56) return record

  const scale = scaleFor(unsigned(body, 52), scrip.key.MapMktSegId)
  begin(record, scrip, record.LUT, scale)
  record.LTT = timeText(unsigned(body, 12))
  record.BuyQty = whole(unsigned(body, 20))
  record.BuyPrice = scale.price(signed(body, 24))
  record.SellQty = whole(unsigned(body, 28))
  record.SellPrice = scale.price(signed(body, 32))
  const substitute = body.length >= 60 ? scale.price(signed(body, 56)) : '0'
  setPrices(record, scale.price(signed(body, 16)), closeOf(scale.price(signed(body, 48)), substitute))
  record.OpenPrice = scale.price(signed(body, 36))
  record.HighPrice = scale.price(signed(body, 40))
  record.LowPrice = scale.price(signed(body, 44))
  if (body.length >= 64) record.IndicativeClosePrice = signed(body, 60) && scale.price(signed(body, 60))
  return record
})
