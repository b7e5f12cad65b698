import type { Numeric } from '@/market/numbers'

/** A contract that the server points out, with the reason. */
export type PulseContract = {
  /** "FUTSTK", "OPTIDX" … */
  sInstrumentName: string
  /** Seconds since 1980. */
  nExpiryDate: Numeric
  /** The mapped id. */
  nMarketSegmentId: number
  nToken: Numeric
  nLTP: string
  /** In per cent, without a sign for a rise. */
  nPercChange: string
  /** "color-positive", "color-negative" or "". */
  ltpClass: string
  sDataDesc: string
  /** Of an option. */
  nStrikePrice1?: string
  sOptionType?: string
}

/** A share that the server points out, with the reason. */
export type VisTrelRow = Pick<
  PulseContract,
  'nMarketSegmentId' | 'nToken' | 'nLTP' | 'nPercChange' | 'ltpClass' | 'sDataDesc'
> & {
  sSymbol: string
  /** Seconds since 1970 on the clock of the exchange. */
  nTimeStamp: Numeric
}
