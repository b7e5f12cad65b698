import { count, oneOf, record, rows, text, type Read } from '@/core/kinds'

/** An option in the comparison of calls and puts; prices are in rupees. */
export const putCallRow = record({
  sOptionType: oneOf('CE', 'PE'),
  nStrikePrice: count,
  nLastTradedPrice: count,
  nTotalQtyTraded: count,
  nOpenInterest: count,
  nImpliedVolatility: count,
})
export type PutCallRow = Read<typeof putCallRow>

/** A step of the day, in seconds since 1980, and what it says: "Long Build Up". */
const oiStep = record({ Key: count, Value: text })

/** The steps of 15, 30 and 60 minutes, the earliest first. */
export const oiBuildUp = record({
  sOIBuilUP: rows(oiStep),
  sOIBuilUP30Min: rows(oiStep),
  sOIBuilUP60Min: rows(oiStep),
})
export type OIBuildUp = Read<typeof oiBuildUp>
