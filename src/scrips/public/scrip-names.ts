import { CommonMethods } from '@/core/common'
import type { ScripRow } from '@/core/database'
import type { clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { given, spreadMonths } from '@/market/scrips/contract-parts'

export { feedKeyOf as keyOf } from '@/services/scrips'

/** A bond ends with its maturity, a contract with its expiry, a share never. */
export const isRunning = ({ nIssueMaturityDate, nExpiryDate }: ScripRow) =>
  clsTradingMethod.removeExpiriedScrip(Number(nIssueMaturityDate) || nExpiryDate)

/** "26DEC2024" → "26 DEC'24" */
export const expiryText = (expiry: string) =>
  expiry && `${expiry.slice(0, 2)} ${expiry.slice(2, 5)}'${expiry.slice(7, 9)}`

/** "26DEC2024" → "26 DEC '24", for an expiry that stands alone, as on a chip. */
export const expiryLabel = (expiry: string) => expiryText(expiry).replace("'", " '")

/** "22000.00" → "22000". Currencies keep their four decimals. */
export const strikeLabel = (strike: string) => strike.replace(/\.00$/, '')

/** "26DEC2024" → "DEC'24" */
export const monthText = (expiry: string) => expiryText(expiry).slice(3)

const monthsOf = ({ sSymbol, sSecurityDesc }: ScripRow) => spreadMonths(sSymbol, sSecurityDesc)

/** A spread from its near to its far leg, with the year of the far one: "26 DEC - JAN'25". */
export function spreadText(row: ScripRow) {
  const [near, far = ''] = [row.nExpiryDate1, monthsOf(row)[1]]
  const month = (text: string) => Number(CommonMethods.getNumericMonth(/[A-Z]{3}/.exec(text)?.[0] ?? ''))
  const year = Number(near.slice(5)) + Number(month(far) < month(near))
  return `${expiryText(near).slice(0, 6)} - ${far}'${String(year).slice(2)}`
}

const joined = (...words: string[]) => words.filter(Boolean).join(' ')

/** "21500"; "" for what has no strike. */
export const strikeOf = ({ nStrikePrice1 }: ScripRow) => given(nStrikePrice1) && String(Number(nStrikePrice1))

/** What follows the symbol of a contract: "26DEC'24 25000 CE", "26DEC'24 FUT", a spread's "DEC-JAN 26DEC'24". */
export function contractText(row: ScripRow) {
  const expiry = expiryText(row.nExpiryDate1).replace(' ', '')
  if (row.nSpread) return joined(monthsOf(row).join('-'), expiry)
  return joined(
    expiry,
    strikeOf(row),
    row.sOptionType || (expiry && /^FUT/.exec(row.sInstrumentName)?.[0]) || '',
  )
}

/** The same for a chart, which names every kind but shares: "26 DEC'24 OPT 25000 CE". */
export function chartContractText(row: ScripRow) {
  const kind = row.sInstrumentName === 'EQUITIES' ? '' : row.sInstrumentName.slice(0, 3)
  return joined(expiryText(row.nExpiryDate1), kind, strikeOf(row), row.sOptionType)
}

/** All that tells a scrip from every other, for those who hear the screen. */
export const fullName = (row: ScripRow) =>
  joined(row.sSymbol, contractText(row), given(row.sSeries), row.sExchange)

/** The name of the company, fund or underlying: what stands before the first dashes. */
export const descriptionOf = ({ sDerivitiveDesc }: ScripRow) => sDerivitiveDesc.split('--', 1)[0]!.trim()

/** What a list keeps of a scrip so that a search for its name finds it again. */
export const searchTextOf = (row: ScripRow) =>
  CommonMethods.createDynamicSymbolSearch(
    row.sSymbol,
    row.nStrikePrice1,
    row.sOptionType,
    row.sInstrumentName,
    row.sExchange,
  )
export const searchTextOfScrip = (scrip: clsScripDetail) =>
  CommonMethods.createDynamicSymbolSearch(
    scrip.symbol,
    scrip.StrikePrice,
    scrip.OptionType,
    scrip.InstrumentName,
    scrip.ExchangeName,
  )
