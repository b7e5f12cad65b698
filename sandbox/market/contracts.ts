import { contractDay, secondsSince1980 } from '../clock'
import type { Instrument } from './instrument'
import type { Segment } from './segments'

/** What the rows of one underlying in one segment have in common. */
export interface Underlying {
  segment: Segment
  symbol: string
  name: string
  /** Token of the underlying in its cash or spot segment. */
  assetToken: number
  /** The last three letters of its instruments: "IDX", "STK", "CUR", "COM". */
  kind: string
  /** Options on futures carry another ending than their future: "FUT" beside "COM". */
  optionKind?: string
  lot: number
  /** In rupees. */
  tick: number
  unit?: string
  freeze: number
  series?: string
  /** What only some exchanges fill. */
  extra?: Partial<Instrument>
}

/** Fields that hardly any row needs; written out once so that all rows have the same shape. */
export function instrumentOf(
  segment: Segment,
  fields: Partial<Instrument> & Pick<Instrument, 'nToken' | 'sSymbol' | 'sInstrumentName'>,
): Instrument {
  const locator = String(segment.locator)
  return {
    nSegmentId: segment.id,
    nMarketSegmentId: segment.mask,
    ExchangeSegment: segment.api,
    nToken: fields.nToken,
    sSymbol: fields.sSymbol,
    sSeries: fields.sSeries ?? '',
    sInstrumentName: fields.sInstrumentName,
    sExchange: segment.exchange,
    nExpiryDate: fields.nExpiryDate ?? 0,
    nExpiryDate1: fields.nExpiryDate1 ?? '',
    nStrikePrice: fields.nStrikePrice ?? -1,
    nStrikePrice1: fields.nStrikePrice1 ?? '',
    sOptionType: fields.sOptionType ?? '',
    nRegularLot: fields.nRegularLot ?? 1,
    nPriceTick: fields.nPriceTick ?? 5,
    nPriceBdAttribute: fields.nPriceBdAttribute ?? locator,
    sSecurityDesc: fields.sSecurityDesc ?? fields.sSymbol,
    sDerivitiveDesc: fields.sDerivitiveDesc ?? fields.sSymbol,
    sISINCode: fields.sISINCode ?? '',
    nSpread: fields.nSpread ?? 0,
    nAssetToken: fields.nAssetToken ?? 0,
    nIsIndex: fields.nIsIndex ?? 0,
    nIssueMaturityDate: fields.nIssueMaturityDate ?? 0,
    sQtyUnit: fields.sQtyUnit ?? '',
    sSurvMeasureDescription: fields.sSurvMeasureDescription ?? '',
    nMaxSingleTransactionQty: fields.nMaxSingleTransactionQty ?? 0,
    nFIILimit: fields.nFIILimit ?? 0,
    nNRILimit: fields.nNRILimit ?? 0,
    nFOExists: fields.nFOExists ?? 0,
    nMarginTypeIndicator: fields.nMarginTypeIndicator ?? 0,
    nSequenceNo: fields.nSequenceNo ?? 0,
    nPriceNum: fields.nPriceNum ?? 1,
    nPriceDen: fields.nPriceDen ?? 1,
    nAVMBuyMargin: fields.nAVMBuyMargin ?? 1,
    nAVMSellMargin: fields.nAVMSellMargin ?? 1,
    nIntrinsicValue: fields.nIntrinsicValue ?? 0,
    nIssuedCapital: fields.nIssuedCapital ?? 0,
  }
}

const taken = new Map<number, Set<number>>()

/** Tokens are handed out anew for every day's master. */
export const forgetTokens = (): void => taken.clear()

/**
 * A contract keeps its token as long as it lives, whatever else is listed beside it: the token comes from its name.
 * Currency contracts have the same token on every exchange, as some do in life.
 */
function tokenOf({ segment, kind }: Underlying, name: string): number {
  const used = taken.get(segment.id) ?? new Set<number>()
  taken.set(segment.id, used)
  const text = kind === 'CUR' ? name : `${segment.id}${name}`
  let hash = 0x811c9dc5
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193)
  let token = 1_000_000 + ((hash >>> 0) % 8_388_593)
  while (used.has(token)) token++
  used.add(token)
  return token
}

interface Day {
  text: string
  seconds: number
}

const daysOfExpiry = new Map<number, Day>()

/** A hundred thousand contracts share a few dozen expiries. */
function dayOf(expiry: number): Day {
  let day = daysOfExpiry.get(expiry)
  if (!day) daysOfExpiry.set(expiry, (day = { text: contractDay(expiry), seconds: secondsSince1980(expiry) }))
  return day
}

const priceText = (segment: Segment, price: number) => price.toFixed(segment.locator > 100 ? 4 : 2)

/** The description's parts are separated by "-", so the symbol may have none. */
const plain = (symbol: string) => symbol.replaceAll('-', ' ')

function contract(of: Underlying, expiry: number, name: string, fields: Partial<Instrument>): Instrument {
  const day = dayOf(expiry)
  return instrumentOf(of.segment, {
    nToken: tokenOf(of, name),
    sSymbol: of.symbol,
    sInstrumentName: `FUT${of.kind}`,
    sSeries: of.series,
    nExpiryDate: day.seconds,
    nExpiryDate1: day.text,
    nRegularLot: of.lot,
    nPriceTick: Math.round(of.tick * of.segment.locator),
    nAssetToken: of.assetToken,
    sQtyUnit: of.unit,
    nMaxSingleTransactionQty: of.freeze,
    ...of.extra,
    ...fields,
  })
}

export function future(of: Underlying, expiry: number): Instrument {
  const day = dayOf(expiry).text
  return contract(of, expiry, `${of.symbol}${day}FUT`, {
    sSecurityDesc: `${plain(of.symbol)}-FUT${of.kind}-${day}`,
    sDerivitiveDesc: `${of.name}--${of.symbol} ${day} FUT`,
  })
}

/** Sells the near month and buys the far one in a single order. */
export function spread(of: Underlying, near: number, far: number): Instrument {
  const nearDay = dayOf(near).text
  const farDay = dayOf(far).text
  return contract(of, near, `${of.symbol}${nearDay}${farDay}`, {
    sSecurityDesc: `${plain(of.symbol)}-FUT${of.kind}-${nearDay.slice(2, 5)}-${farDay.slice(2, 5)}`,
    sDerivitiveDesc: `${of.name}--${of.symbol} ${nearDay} ${farDay} SPREAD`,
    nSpread: 1,
  })
}

export function option(of: Underlying, expiry: number, strike: number, type: 'CE' | 'PE'): Instrument {
  const day = dayOf(expiry).text
  const strikeText = priceText(of.segment, strike)
  const instrument = `OPT${of.optionKind ?? of.kind}`
  return contract(of, expiry, `${of.symbol}${day}${strikeText}${type}`, {
    sInstrumentName: instrument,
    nStrikePrice: Math.round(strike * of.segment.locator),
    nStrikePrice1: strikeText,
    sOptionType: type,
    sSecurityDesc: `${plain(of.symbol)}-${instrument}-${day}-${strikeText}-${type}`,
    sDerivitiveDesc: `${of.name}--${of.symbol} ${day} ${strikeText} ${type}`,
  })
}

/** Calls and puts at `count` strikes on each side of the price, and at the one nearest to it. */
export function optionChain(of: Underlying, expiry: number, price: number, step: number, count: number) {
  const middle = Math.round(price / step) * step
  const chain: Instrument[] = []
  for (let i = -count; i <= count; i++) {
    const strike = Number((middle + i * step).toFixed(4))
    if (strike <= 0) continue
    chain.push(option(of, expiry, strike, 'CE'), option(of, expiry, strike, 'PE'))
  }
  return chain
}
