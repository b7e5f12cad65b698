import type { ScripRow } from '@/core/database'
import { CommonMethods } from '@/core/common'
import { clsScripKey } from '@/core/records'
import { clsTradingMethod } from '@/market'

type Named = Pick<
  ScripRow,
  | 'sInstrumentName'
  | 'sSeries'
  | 'nExpiryDate1'
  | 'nStrikePrice1'
  | 'sOptionType'
  | 'nSpread'
  | 'sSecurityDesc'
>

/** Tokens are unique only within their segment. */
export const idOf = ({ nMarketSegmentId, nToken }: Pick<ScripRow, 'nMarketSegmentId' | 'nToken'>) =>
  `${nMarketSegmentId}_${nToken}`

/** The name under which the feed knows a scrip. */
export const keyOf = ({ nMarketSegmentId, nToken }: Pick<ScripRow, 'nMarketSegmentId' | 'nToken'>) =>
  new clsScripKey(clsTradingMethod.GetMarketSegmentID(nMarketSegmentId), nToken)

/** "26DEC2024" → "26 DEC'24" */
export const expiryText = (expiry: string) =>
  expiry && `${expiry.slice(0, 2)} ${expiry.slice(2, 5)}'${expiry.slice(7, 9)}`

/** "26DEC2024" → "DEC'24" */
export const monthText = (expiry: string) => expiryText(expiry).slice(3)

/** The two months of a spread, as its description has them: "NIFTY-FUTIDX-28MAR-25APR" → "28MAR-25APR". */
export const spreadText = ({ sSecurityDesc }: Pick<ScripRow, 'sSecurityDesc'>) =>
  sSecurityDesc.split('-').slice(2, 4).join('-')

/** What follows the symbol of a contract: "28 MAR'24 25000 CE", "28 MAR'24 FUT", for a spread its months too. */
export function contractText(row: Named) {
  const expiry = expiryText(row.nExpiryDate1)
  if (row.nSpread) return `${spreadText(row)} ${expiry}`
  const strike = row.nStrikePrice1 && String(Number(row.nStrikePrice1))
  const kind = row.sOptionType || (row.sInstrumentName.startsWith('FUT') ? 'FUT' : '')
  return [expiry, strike, kind].filter(Boolean).join(' ')
}

/** The name of the company, fund or underlying: what stands before the first dashes. */
export const descriptionOf = ({ sDerivitiveDesc }: Pick<ScripRow, 'sDerivitiveDesc'>) =>
  sDerivitiveDesc.split('--', 1)[0]!.trim()

/** What a list keeps of a scrip so that a search for its name finds it again. */
export const searchTextOf = (row: ScripRow) =>
  CommonMethods.createDynamicSymbolSearch(
    row.sSymbol,
    row.nStrikePrice1,
    row.sOptionType,
    row.sInstrumentName,
    row.sExchange,
  )
