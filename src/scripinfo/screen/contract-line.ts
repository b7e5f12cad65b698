import type { clsScripDetail } from '@/core/records'
import { given, spreadMonths } from '@/market/scrips/contract-parts'

const joined = (...words: string[]) => words.filter(Boolean).join(' ')
/** Their commodity contracts are told apart by the whole name of the instrument. */
const named = new Set(['NSE COMM', 'BSE COMM'])

/** "NIFTY-25JAN24-JAN-FEB" and "25JAN2024" → "JAN-FEB 25JAN '24 FUT" */
function spreadLineOf({ symbol, SecurityDesc, ExpiryDate }: clsScripDetail) {
  const months = spreadMonths(symbol, SecurityDesc).join('-')
  const expiry = given(ExpiryDate)
  return joined(months, expiry.slice(0, 5).trim(), expiry && `'${expiry.slice(7, 9)} FUT`)
}

/** What stands under a scrip's symbol: "NSE EQ", or "NSE 25JAN2024 OPT 48000 CE". Exchanges share their contracts' names. */
export function contractLineOf(scrip: clsScripDetail) {
  const { InstrumentName, ExchangeName, Series } = scrip
  if (Number(scrip.Spread) === 1) return joined(ExchangeName, spreadLineOf(scrip))
  if (InstrumentName.toUpperCase() === 'EQUITIES') return joined(ExchangeName, given(Series))
  const instrument = named.has(ExchangeName) ? InstrumentName : InstrumentName.slice(0, 3)
  const { displayExpiryDate, displayStrikePrice, displayOptionType } = scrip
  return joined(ExchangeName, displayExpiryDate, instrument, displayStrikePrice, displayOptionType)
}
