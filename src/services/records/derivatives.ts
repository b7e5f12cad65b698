import type { Numeric } from '@/market/numbers'

/** An option in the comparison of calls and puts; prices are in rupees. */
export type PutCallRow = {
  sOptionType: 'CE' | 'PE'
  nStrikePrice: number
  nLastTradedPrice: number
  nTotalQtyTraded: number
  nOpenInterest: number
  nImpliedVolatility: number
}

/** A step of the day, in seconds since 1980, and what it says: "Long Build Up". */
export type OIStep = { Key: Numeric; Value: string }

/** The steps of 15, 30 and 60 minutes, the earliest first. */
export type OIBuildUp = Record<'sOIBuilUP' | 'sOIBuilUP30Min' | 'sOIBuilUP60Min', OIStep[]>
