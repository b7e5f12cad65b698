/*
 * Supplies the little markets in two forms. Commodities become underlyings, from which contracts
 * are made elsewhere, while offers and bonds become finished listings with a close of their own.
 * Both are built from short tables, and universe.ts merges them into its lists.
 */
import { DAY, secondsSince1980 } from '../clock'
import { instrumentOf, type Underlying } from './contracts'
import { datedExpiries } from './expiries'
import { segments, type Segment } from './segments'
import { isin, type Listing } from './shares'

/** Commodities of the exchanges that hardly anybody trades on any more. */
const contracts: readonly { segment: Segment; symbol: string; name: string; price: number; kind: string }[] =
  [
    { segment: segments.nsel, symbol: 'EGOLD', name: 'E-Series Gold', price: 6188, kind: 'SPT' },
    { segment: segments.nsel, symbol: 'ESILVER', name: 'E-Series Silver', price: 7241, kind: 'SPT' },
    { segment: segments.icex, symbol: 'DIAMOND1CT', name: 'Diamond 1 carat', price: 3270, kind: 'COM' },
    { segment: segments.icex, symbol: 'STEELLONG', name: 'Steel Long', price: 46150, kind: 'COM' },
    { segment: segments.nmce, symbol: 'RUBBER', name: 'Rubber', price: 15640, kind: 'COM' },
    { segment: segments.nmce, symbol: 'PEPPER', name: 'Pepper', price: 58300, kind: 'COM' },
  ]

/** These have no underlying of their own: each contract has its own price. */
export const smallMarketUnderlyings = (): Underlying[] =>
  contracts.map((contract) => ({
    ...contract,
    assetToken: 0,
    lot: 1,
    tick: 1,
    freeze: 500,
    unit: 'UNIT',
    // A function and not a list, so the expiries are worked out for the moment that is passed in.
    futures: (now) => datedExpiries(now, 15, 3, 1, '17:00'),
  }))

/** Shares that the owners of a company offer on the exchange's own platform, and bonds. */
const offers = [
  { symbol: 'NHPC', name: 'NHPC Limited', price: 66, years: 0 },
  { symbol: 'IRCON', name: 'Ircon International Limited', price: 154, years: 0 },
  { symbol: 'GS2033', name: '7.18% Government of India 2033', price: 100.35, years: 9 },
  { symbol: 'GS2053', name: '7.30% Government of India 2053', price: 101.1, years: 29 },
  { symbol: 'TB91D', name: 'Treasury Bill 91 days', price: 98.28, years: 0.25 },
  { symbol: 'TB364D', name: 'Treasury Bill 364 days', price: 93.31, years: 1 },
  { symbol: 'SGBSERIES4', name: 'Sovereign Gold Bond Series IV', price: 6263, years: 8 },
] as const

/**
 * The years decide three things. 0 gives series IS, no maturity and a lot of 1; 0.25 gives GB, a
 * maturity 91.25 days after now and still a lot of 1; 9 gives GB, 3285 days and a lot of 100.
 * Token and ISIN come from the place in the table, so a new offer belongs at its end: the first
 * has token 901, and an entry put before it would shift all the others.
 */
export const offerListings = (now: number): Listing[] =>
  offers.map(({ symbol, name, price, years }, index) => ({
    close: price,
    instrument: instrumentOf(segments.offers, {
      nToken: 901 + index,
      sSymbol: symbol,
      sSeries: years ? 'GB' : 'IS',
      sInstrumentName: 'EQUITIES',
      sSecurityDesc: name,
      sDerivitiveDesc: `${name}--${symbol}`,
      sISINCode: isin(`IN002024${String(100 + index)}`),
      nRegularLot: years > 1 ? 100 : 1,
      nIssueMaturityDate: years ? secondsSince1980(now + years * 365 * DAY) : 0,
      nIssuedCapital: 5e7,
    }),
  }))
