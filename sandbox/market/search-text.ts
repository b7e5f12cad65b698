/*
 * Joins what a row can be found by into one string, leaving out empty parts; search.ts cuts it
 * into words.
 */
import type { Instrument } from './instrument'

/** Every word by which a client may look for this instrument. */
export function searchText(row: Instrument): string {
  const [name = ''] = row.sDerivitiveDesc.split('--')
  const kind = row.sInstrumentName
  // An expiry of 29JUL2025 also yields JUL, so the month alone finds it.
  return [
    row.sSymbol,
    name,
    row.sSeries,
    row.nExpiryDate1,
    row.nExpiryDate1.slice(2, 5),
    row.nStrikePrice1 && Number(row.nStrikePrice1),
    row.sOptionType,
    kind,
    /^(FUT|OPT)/.exec(kind)?.[0],
    /COM$|OPTFUT/.test(kind) && 'COMMDTY',
    /CUR$/.test(kind) && 'CURNCY',
    row.sExchange,
  ]
    .filter(Boolean)
    .join(' ')
}
