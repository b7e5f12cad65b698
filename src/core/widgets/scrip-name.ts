import type { clsScripDetail } from '@/core/records'
import { given, spreadMonths } from '@/market/scrips/contract-parts'

export type ScripMode = 'Watchlist' | 'RECO' | ''
export type NamedScrip = Pick<
  clsScripDetail,
  | 'symbol'
  | 'Series'
  | 'ExpiryDate'
  | 'InstrumentName'
  | 'ExchangeName'
  | 'StrikePrice'
  | 'OptionType'
  | 'SecurityDesc'
> & { Spread?: number }

/** How an instrument is written in a list. */
export interface ScripName {
  symbol: string
  exchange: string
  series: string
  /** "25 JAN 48000 CE", "25 JAN FUT", or for a spread "JAN-FEB 25JAN'24 FUT". */
  contract: string
  /** The contract has a line of its own; else it follows the symbol, and the exchange is left out. */
  inTwoLines: boolean
}

const joined = (...words: string[]) => words.filter(Boolean).join(' ')

/** The parts of a scrip's name line; nothing for a kind of spread that has none. */
export function scripName(scrip: NamedScrip, mode: ScripMode = ''): ScripName | undefined {
  const { ExchangeName: exchange = '', InstrumentName: instrument = '' } = scrip
  const symbol = (scrip.symbol ?? '').toUpperCase()
  const isContract = instrument !== '' && !instrument.startsWith('EQU')
  const contract = mode === '' || isContract ? contractOf(scrip) : ''
  if (mode === 'RECO')
    return { symbol, exchange: isContract ? exchange : '', series: '', contract, inTwoLines: true }

  const spread = Number(scrip.Spread ?? 0)
  if (spread !== 0 && spread !== 1) return undefined
  const texts = {
    symbol,
    series: spread ? '' : given(scrip.Series),
    contract: spread ? spreadOf(scrip) : contract,
  }
  if (mode === 'Watchlist') return { ...texts, exchange, inTwoLines: true }
  return {
    symbol,
    series: texts.series.toUpperCase(),
    contract: texts.contract.toUpperCase(),
    exchange: '',
    inTwoLines: false,
  }
}

function contractOf({ ExpiryDate, ExchangeName, InstrumentName, StrikePrice, OptionType }: NamedScrip) {
  const expiry = given(ExpiryDate)
  const isNamedWhole = ExchangeName === 'NSE COMM' || ExchangeName === 'BSE COMM'
  const instrument = isNamedWhole ? InstrumentName : InstrumentName?.startsWith('FUT') ? 'FUT' : ''
  const strike = given(StrikePrice) && String(Number(StrikePrice))
  return joined(expiry.slice(0, 2), expiry.slice(2, 5), instrument, strike, given(OptionType))
}

/** "NIFTY-25JAN24-JAN-FEB" and "25JAN2024" → "JAN-FEB 25JAN'24 FUT" */
function spreadOf({ symbol, SecurityDesc, ExpiryDate }: NamedScrip) {
  const months = spreadMonths(symbol, SecurityDesc).join('-')
  const expiry = given(ExpiryDate)
  return joined(months, expiry && `${expiry.slice(0, 5).trim()}'${expiry.slice(7, 9)} FUT`)
}
