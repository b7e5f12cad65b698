import { amount, id, record, text, token, type Read } from '@/core/kinds'

const pointedOut = {
  /** The mapped id. */
  nMarketSegmentId: id,
  nToken: token,
  nLTP: amount,
  /** In per cent, without a sign for a rise. */
  nPercChange: amount,
  /** "color-positive", "color-negative" or "". */
  ltpClass: text,
  sDataDesc: text,
}

/** A contract that the server points out, with the reason. */
export const pulseContract = record({
  ...pointedOut,
  /** "FUTSTK", "OPTIDX" … */
  sInstrumentName: text,
  /** Seconds since 1980. */
  nExpiryDate: token,
  /** Of an option. */
  nStrikePrice1: amount,
  sOptionType: text,
})
export type PulseContract = Read<typeof pulseContract>

/** A share that the server points out, with the reason. */
export const visTrelRow = record({
  ...pointedOut,
  sSymbol: text,
  /** Seconds since 1970 on the clock of the exchange. */
  nTimeStamp: amount,
})
export type VisTrelRow = Read<typeof visTrelRow>
