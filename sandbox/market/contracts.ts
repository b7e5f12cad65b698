import { contractDay, DAY, secondsSince1980 } from '../clock'
import type { Instrument } from './instrument'
import type { Segment } from './segments'

/** The price's numerator and denominator, the general numerator and the lot's unit, as the scrip master names them. */
export type Factors = Partial<Pick<Instrument, 'nPriceNum' | 'nPriceDen' | 'nAVMBuyMargin' | 'sQtyUnit'>>

/** What is traded on one underlying in one segment. */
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
  /** For contracts whose lot is counted in another unit than the one that the price is quoted for. */
  factors?: Factors
  freeze: number
  /** The price around which it wanders, and around which the strikes lie. */
  price: number
  /** When the futures end that are listed at a moment, the nearest first. */
  futures: (now: number) => number[]
  /** So many of the later futures make a calendar spread with the nearest. */
  spreads?: number
  options?: {
    expiries: (now: number) => number[]
    /** The gap between two strikes, and how many there are on each side of the price. */
    step: number
    strikes: number
    /** The strike this many steps above the middle has only a call, the one as far below only a put. */
    oneSidedAt?: number
  }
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

/**
 * A token says what it stands for: the underlying's number, the day of expiry and the contract's place on that day. So
 * a contract keeps it as long as it lives, and is found without listing the others. It is used again after `DAYS`.
 */
const FIRST_TOKEN = 1_000_000
const DAYS = 512
const PLACES = 320
/** The first places are those of the future and its spreads; calls and puts lie on both sides of this one. */
const AT_THE_MONEY = 160

/** The number of the underlying to which a token belongs; below 0 when it is no contract's. */
export const numberIn = (token: number): number => Math.floor((token - FIRST_TOKEN) / (DAYS * PLACES))

/** The description's parts are separated by "-", so the symbol may have none. */
const plain = (symbol: string) => symbol.replaceAll('-', ' ')

/** What makes the contracts of one expiry. */
function expiring(of: Underlying, number: number, expiry: number) {
  const day = contractDay(expiry)
  const firstToken = FIRST_TOKEN + (number * DAYS + (Math.floor(expiry / DAY) % DAYS)) * PLACES
  const contract = (place: number, kind: string, code: string, name: string): Instrument =>
    instrumentOf(of.segment, {
      nToken: firstToken + place,
      sSymbol: of.symbol,
      sInstrumentName: kind,
      sSecurityDesc: `${plain(of.symbol)}-${kind}-${code}`,
      sDerivitiveDesc: `${of.name}--${of.symbol} ${day} ${name}`,
      nExpiryDate: secondsSince1980(expiry),
      nExpiryDate1: day,
      nRegularLot: of.lot,
      nPriceTick: Math.round(of.tick * of.segment.locator),
      nAssetToken: of.assetToken,
      nFOExists: 1,
      sQtyUnit: of.unit,
      nMaxSingleTransactionQty: of.freeze,
      ...of.factors,
    })

  const option = (away: number, strike: number, sOptionType: 'CE' | 'PE') => {
    const text = strike.toFixed(of.segment.locator > 100 ? 4 : 2)
    const place = AT_THE_MONEY + 2 * away + (sOptionType === 'CE' ? 0 : 1)
    const kind = `OPT${of.optionKind ?? of.kind}`
    return Object.assign(contract(place, kind, `${day}-${text}-${sOptionType}`, `${text} ${sOptionType}`), {
      nStrikePrice: Math.round(strike * of.segment.locator),
      nStrikePrice1: text,
      sOptionType,
    })
  }

  return {
    future: () => contract(0, `FUT${of.kind}`, day, 'FUT'),

    /** Sells this month and buys the far one in a single order. */
    spread: (far: number, place: number): Instrument => {
      const farDay = contractDay(far)
      const months = `${day.slice(2, 5)}-${farDay.slice(2, 5)}`
      return { ...contract(1 + place, `FUT${of.kind}`, months, `${farDay} SPREAD`), nSpread: 1 }
    },

    chain({ step, strikes, oneSidedAt = Infinity }: NonNullable<Underlying['options']>): Instrument[] {
      const middle = Math.round(of.price / step) * step
      return Array.from({ length: 2 * strikes + 1 }, (_, i) => i - strikes).flatMap((away) => {
        const strike = Number((middle + away * step).toFixed(4))
        if (strike <= 0) return []
        if (Math.abs(away) === oneSidedAt) return [option(away, strike, away > 0 ? 'CE' : 'PE')]
        return [option(away, strike, 'CE'), option(away, strike, 'PE')]
      })
    },
  }
}

/** The futures, spreads and options that are listed on the day of this moment. */
export function contractsOn(of: Underlying, number: number, now: number): Instrument[] {
  const { options, spreads = 0 } = of
  const on = (expiry: number) => expiring(of, number, expiry)
  const months = of.futures(now)
  const [near = 0, ...later] = months
  return [
    ...months.map((expiry) => on(expiry).future()),
    ...later.slice(0, spreads).map(on(near).spread),
    ...(options ? [...new Set(options.expiries(now))].flatMap((expiry) => on(expiry).chain(options)) : []),
  ]
}
