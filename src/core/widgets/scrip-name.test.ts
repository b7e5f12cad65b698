/*
 * Checks the name line that scripName builds for shares, options, futures and spreads in each
 * ScripMode. One table drives a single test: a row gives the mode, the instrument and the text
 * expected once the returned parts are joined by spaces.
 */
import { expect, test } from 'vitest'
import { scripName, type NamedScrip, type ScripMode } from './scrip-name'

/**
 * Unless overridden, this is an NSE index future; the expected texts leave out the fields that
 * hold 'NA'.
 */
const scrip = (given: Partial<NamedScrip>): NamedScrip => ({
  symbol: 'Nifty',
  Series: 'NA',
  ExpiryDate: '25JAN2024',
  InstrumentName: 'FUTIDX',
  ExchangeName: 'NSE',
  StrikePrice: 'NA',
  OptionType: 'NA',
  SecurityDesc: 'NIFTY-25JAN24-JAN-FEB',
  ...given,
})
const share = scrip({ symbol: 'Itc', Series: 'Eq', ExpiryDate: '0', InstrumentName: 'EQUITIES' })
const option = scrip({ InstrumentName: 'OPTIDX', StrikePrice: '48000', OptionType: 'CE' })
const crude = scrip({ InstrumentName: 'FUTCOM', ExchangeName: 'NSE COMM' })
const spread = scrip({ Spread: 1 })
/**
 * The symbol has a hyphen of its own, so splitting SecurityDesc at a fixed hyphen would give the
 * wrong months.
 */
const hyphenated = { ...spread, symbol: 'BAJAJ-AUTO', SecurityDesc: 'BAJAJ-AUTO-FUTSTK-JAN-FEB' }

test.each<[ScripMode, NamedScrip, string]>([
  ['', share, 'ITC EQ'],
  ['', option, 'NIFTY 25 JAN 48000 CE'],
  ['', { ...option, StrikePrice: '21400.00' }, 'NIFTY 25 JAN 21400 CE'],
  ['', { ...option, StrikePrice: '83.2500' }, 'NIFTY 25 JAN 83.25 CE'],
  ['', scrip({ StrikePrice: 'NaN' }), 'NIFTY 25 JAN FUT'],
  ['', scrip({ StrikePrice: '-0.01', OptionType: 'XX', Series: 'XX' }), 'NIFTY 25 JAN FUT'],
  ['', scrip({ StrikePrice: '0.00', OptionType: '  ' }), 'NIFTY 25 JAN FUT'],
  ['', spread, "NIFTY JAN-FEB 25JAN'24 FUT"],
  ['', hyphenated, "BAJAJ-AUTO JAN-FEB 25JAN'24 FUT"],
  ['Watchlist', share, 'ITC [NSE] Eq'],
  ['Watchlist', option, 'NIFTY [NSE] / 25 JAN 48000 CE'],
  ['Watchlist', crude, 'NIFTY [NSE COMM] / 25 JAN FUTCOM'],
  ['Watchlist', spread, "NIFTY [NSE] / JAN-FEB 25JAN'24 FUT"],
  ['RECO', share, 'ITC'],
  ['RECO', scrip({ Spread: 2 }), 'NIFTY [NSE] / 25 JAN FUT'],
  ['Watchlist', scrip({ Spread: 2 }), ''],
])('in the mode "%s" %o reads "%s"', (mode, given, text) => {
  const name = scripName(given, mode)
  // Brackets and slash are added here, not by scripName. A missing name gives no parts and so the
  // empty text of the last row.
  const parts = name && [
    name.symbol,
    name.exchange && `[${name.exchange}]`,
    name.series,
    name.contract && name.inTwoLines && '/',
    name.contract,
  ]
  expect((parts ?? []).filter(Boolean).join(' ')).toBe(text)
})
