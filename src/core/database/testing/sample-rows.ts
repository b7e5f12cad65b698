/*
 * Makes single rows for tests from one complete share, with the given fields laid over it. Futures
 * get an expiry relative to the current time, so they don't go stale.
 */
import type { ScripRow } from '@/core/database'

// For tests: rows as every query gives them.

const share: ScripRow = {
  nMarketSegmentId: 1,
  nToken: 3045,
  sSymbol: 'SBIN',
  sSeries: 'EQ',
  sInstrumentName: 'EQUITIES',
  sExchange: 'NSE',
  nExpiryDate: 0,
  nExpiryDate1: '',
  nStrikePrice1: '',
  sOptionType: '',
  nRegularLot: 1,
  nPriceTick: 5,
  nPriceBdAttribute: '100',
  DecimalLocator: '100',
  sISINCode: '',
  sSecurityDesc: 'State Bank',
  MWSecurityDesc: 'State Bank',
  sDerivitiveDesc: 'State Bank--SBIN EQ',
  nSpread: 0,
  Spread: 0,
  nIsIndex: 0,
}

export const scrip = (more: Partial<ScripRow> = {}): ScripRow => ({ ...share, ...more })

/**
 * Counts from local midnight on 1 January 1980, not from the Unix epoch.
 */
const inSeconds = (date: Date) => (date.getTime() - new Date(1980, 0, 1).getTime()) / 1000

/** A future that ends so many days from now. */
export function future(days: number, more: Partial<ScripRow> = {}) {
  const end = new Date(Date.now() + days * 86_400_000)
  const nExpiryDate = inSeconds(end)
  // "THU MAR 28 2024" loses its weekday and becomes 28MAR2024, in local time like the seconds.
  const [, month, day, year] = end.toDateString().toUpperCase().split(' ')
  return scrip({
    nMarketSegmentId: 2,
    nToken: 50_000 + days,
    sSeries: '',
    sInstrumentName: 'FUTSTK',
    nAssetToken: 3045,
    nExpiryDate,
    nExpiryDate1: `${day}${month}${year}`,
    nRegularLot: 1500,
    ...more,
  })
}
