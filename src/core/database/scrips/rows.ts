import { clsConstants as c } from '@/core/constants'
import type { ScripMasterRow } from '@/core/records'

type Numeric = number | string

/** An instrument as every query gives it, from the phone or from the gateway. */
export interface ScripRow extends ScripMasterRow {
  sExchange: string
  /** "25JAN2024", "" for none. */
  nExpiryDate1: string
  nStrikePrice1: string
  /** "Reliance Industries--RELIANCE EQ": what stands before the dashes is shown. */
  sDerivitiveDesc: string
  nSpread: number
  nIsIndex: number
  // The names by which older screens know some of them.
  DecimalLocator: Numeric
  MWSecurityDesc: string
  Spread: number
}

/** How screens keep a row to which they add prices and marks of their own. */
export interface ScripSearchHit {
  _source: ScripRow
}

/** An expiry that options have; the first of a list also names the underlying. */
export interface ExpiryBucket {
  /** "25JAN2024" */
  key: string
  sSymbol?: string
}

/** An underlying with the expiries of its options. */
export interface OptionExpiryRow {
  sSymbol: string
  sExchange: string
  sDesc: string
  expryDates: ExpiryBucket[]
}

/** The same as the gateway gives it. */
export interface OptionAggregation {
  key: { symbol: string; exchange: string; desc: string }
  optexp: { buckets: ExpiryBucket[] }
}

const trimmed = (value: unknown) => String(value ?? '').trim()
const text = (value: unknown) => {
  const given = trimmed(value)
  return given === 'NA' || given === 'XX' ? '' : given
}

const exchangeNames: Record<string, string> = {
  [c.C_V_MAPPED_NSECOMM_DERIVATIVES]: 'NSECOMM',
  [c.C_V_MAPPED_BSECOMM_DERIVATIVES]: 'BSECOMM',
}

type GivenRow = ScripMasterRow & { nExpiryDate1?: string; sDerivitiveDesc?: string }

/** Masters differ in how they say "none" and in what is a number: here that ends. */
export function finished(row: GivenRow): ScripRow {
  const nSpread = Number(row.nSpread) || 0
  const sInstrumentName = text(row.sInstrumentName)
  return {
    ...row,
    sSymbol: trimmed(row.sSymbol),
    sInstrumentName,
    sExchange: exchangeNames[row.nMarketSegmentId] ?? row.sExchange ?? '',
    // Some debentures are listed as the series "NA".
    sSeries: sInstrumentName === c.C_S_INSTRUMENT_EQUITIES_TEXT ? trimmed(row.sSeries) : text(row.sSeries),
    sOptionType: text(row.sOptionType),
    nExpiryDate1: text(row.nExpiryDate1),
    nStrikePrice1: text(row.nStrikePrice1),
    sDerivitiveDesc: row.sDerivitiveDesc ?? '',
    nIsIndex: Number(row.nIsIndex) || 0,
    nSpread,
    Spread: nSpread,
    DecimalLocator: Number(row.nPriceBdAttribute) === 0 ? '100' : row.nPriceBdAttribute,
    MWSecurityDesc: row.sSecurityDesc,
  }
}
