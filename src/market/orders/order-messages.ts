import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { toNumber, toWhole, type Numeric } from '../figures/numbers'
import { getExchangeNameDesc } from '../segments/exchange-names'
import { shareSegments } from '../segments/segments'

const isBracket = (product: string) => product === c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT
const isCover = (product: string) => product === c.C_S_PRODUCTTYPE_MP_TEXT

function message(code: string) {
  const text = g.dMsgMaster.getItem(code)
  if (text == null) throw new Error(`No text for the message ${code}`)
  return text
}
const aboutBracket = (code: string) => message(code).replace('{0}', c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT)
/** The platform calls the cover product "Margin Plus". */
const aboutCover = (code: string) => message(code).replace('Margin Plus', c.C_S_PRODUCTTYPE_MP_TEXT)

// Why a cover or bracket order is not possible.

/** For this scrip. */
export const MPNotAllowedMsg = (product: string) =>
  isBracket(product) ? aboutBracket('KXQT372') : aboutCover('KXQT220')

/** With this validity. */
export const MPNotAllowedForValidityMsg = (product: string) => refusal(product, 'KXQT371', 'KXQT218')

/** At this price; 0 or "" for a market order. */
export const MPNotAllowedForLTPMsg = (product: string, price: Numeric) =>
  refusal(product, toNumber(price || 0) === 0 ? 'KXQT370' : 'KXQT374', 'KXQT215')

/** At the last price of the underlying. */
export const MPNotAllowedForUnderlyingLTPMsg = (product: string) => refusal(product, 'KXQT373', 'KXQT219')

function refusal(product: string, ofBracket: string, ofOthers: string) {
  if (isBracket(product)) return aboutBracket(ofBracket)
  return isCover(product) ? aboutCover(ofOthers) : message(ofOthers)
}

/** A position that changed its product, as the platform reports it. */
export interface PositionConversion {
  Product: Numeric
  /** Segment id. */
  Exchange: Numeric
  InstrumentName: string
  Symbol: string
  OrderOriginalQty: Numeric
  LastModifiedTime: string
}

const margin = c.C_S_PRODUCTTYPE_MARGIN_TEXT
const delivery = c.C_S_PRODUCTTYPE_DELIVERY_TEXT
const intraday = c.C_S_PRODUCTTYPE_INTRADAY_TEXT
const carryForward = c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT
const btst = c.C_S_PRODUCTTYPE_PTST_TEXT
const mtf = c.C_S_PRODUCTTYPE_MTF_TEXT

const conversions = new Map<number, [from: string, to: string]>([
  [16, [intraday, carryForward]],
  [32, [carryForward, intraday]],
  [128, [btst, delivery]],
  [256, [delivery, btst]],
  [512, [margin, btst]],
  [1024, [margin, mtf]],
  [2048, [delivery, mtf]],
  [4096, [btst, margin]],
  [16384, [mtf, margin]],
  [32768, [mtf, delivery]],
  [65536, [mtf, btst]],
])
const conversionsOfShares = new Map<number, [from: string, to: string]>([
  [16, [margin, delivery]],
  [32, [delivery, margin]],
])

export function GeneratePositionConversionMessage(position: PositionConversion) {
  const segment = toWhole(position.Exchange)
  const product = toWhole(position.Product)
  const [from, to] = (shareSegments.includes(segment) && conversionsOfShares.get(product)) ||
    conversions.get(product) || [btst, mtf]
  const scrip = `${getExchangeNameDesc(segment)} ${position.InstrumentName} ${position.Symbol}`
  const size = `Quantity = ${position.OrderOriginalQty}`
  return `Position Converted :  from ${from} to ${to} for ${scrip} ${size} at ${position.LastModifiedTime}`
}

/** Refusals of a login after which the second factor has to be started over. */
const finalRefusals = new Set([
  'API KEY EXPIRED.',
  'INCORRECT OTP TOKEN.',
  'PASSWORD TOKEN EXPIRED.',
  'INCORRECT API KEY.',
  'INCORRECT PASSWORD TOKEN.',
  'OTP VERIFY TIME ELAPSED.',
  'LOGIN UNSUCCESSFUL.',
])

export const handleErrorMsges = (refusal: string | null | undefined) =>
  finalRefusals.has((refusal ?? '').trim().toUpperCase())
