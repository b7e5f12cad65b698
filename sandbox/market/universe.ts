/*
 * Gathers everything the sandbox market is made of into two lists: listings, which have a price of
 * their own, and underlyings, which describe the contracts to be made on them. Both are built
 * once, when the module loads. Expiries are different: an underlying carries functions that take
 * the moment, so its contracts can follow the clock. An underlying points to its listing through
 * assetToken, which is why shares and their contracts are built from the same rows.
 */
import { clock } from '../clock'
import { commodityListings, commodityUnderlyings } from './commodities'
import { companies } from './companies'
import { instrumentOf, type Underlying } from './contracts'
import { crossListing, crossUnderlying, currencyListings, currencyUnderlyings } from './currencies'
import { monthlyExpiries, weeklyExpiries } from './expiries'
import { indices } from './indices'
import { segments } from './segments'
import { listShares, type Listing } from './shares'
import { offerListings, smallMarketUnderlyings } from './small-markets'
import { strikeStep } from './strikes'

const TUESDAY = 2
const THURSDAY = 4

/**
 * The row carries the name of the index as its sSymbol; the short symbol only decides whether
 * contracts are said to exist.
 */
const indexRows = (): Listing[] =>
  indices.map(({ segment, token, name, close, symbol }) => ({
    close,
    instrument: instrumentOf(segment, {
      nToken: token,
      sSymbol: name,
      sInstrumentName: 'INDEX',
      sDerivitiveDesc: `${name}--INDEX`,
      nPriceTick: 1,
      nIsIndex: 1,
      nFOExists: symbol ? 1 : 0,
    }),
  }))

/**
 * With weeks at 0 an index asks for no weekly expiries and is left with the three monthly ones.
 */
interface IndexContracts {
  lot: number
  step: number
  strikes: number
  weeks: number
  oneSidedAt?: number
}

/**
 * Keyed by the symbol in indices. An index that is missing here still has its row in listings but
 * gets no futures or options.
 */
const indexContracts: Record<string, IndexContracts> = {
  NIFTY: { lot: 50, step: 50, strikes: 60, weeks: 8 },
  BANKNIFTY: { lot: 15, step: 100, strikes: 60, weeks: 0 },
  FINNIFTY: { lot: 40, step: 50, strikes: 50, weeks: 0 },
  MIDCPNIFTY: { lot: 75, step: 25, strikes: 50, weeks: 0 },
  NIFTYNXT50: { lot: 10, step: 100, strikes: 50, weeks: 0, oneSidedAt: 2 },
  SENSEX: { lot: 10, step: 100, strikes: 70, weeks: 8 },
  BANKEX: { lot: 15, step: 100, strikes: 50, weeks: 0 },
  SENSEX50: { lot: 25, step: 100, strikes: 40, weeks: 0 },
}

/** Where the contracts on the shares and indices of a stock exchange are traded, and on which weekday they end. */
const markets = new Map([
  [segments.nse.id, { segment: segments.nseFo, weekday: TUESDAY, strikes: 36 }],
  [segments.bse.id, { segment: segments.bseFo, weekday: THURSDAY, strikes: 24 }],
  [segments.msx.id, { segment: segments.msxFo, weekday: TUESDAY, strikes: 8 }],
])

/**
 * An index needs both a plan and a derivatives market for its segment, or it is skipped. Options
 * get weekly and monthly expiries, futures the monthly ones alone. The freeze quantity is 36 lots:
 * 1800 for NIFTY with its lot of 50.
 */
const indexUnderlyings = (): Underlying[] =>
  indices.flatMap(({ segment, symbol, name, token, close }) => {
    const [plan, market] = [indexContracts[symbol], markets.get(segment.id)]
    if (!plan || !market) return []
    const { lot, step, strikes, weeks, oneSidedAt } = plan
    const months = (now: number) => monthlyExpiries(now, 3, market.weekday)
    const expiries = (now: number) => [...weeklyExpiries(now, market.weekday, weeks), ...months(now)]
    return {
      segment: market.segment,
      symbol,
      name,
      assetToken: token,
      kind: 'IDX',
      price: close,
      lot,
      tick: 0.05,
      freeze: lot * 36,
      futures: months,
      spreads: 2,
      options: { expiries, step, strikes, oneSidedAt },
    }
  })

/** Futures on an index of commodities, listed beside those on the commodities themselves. */
const commodityIndexUnderlyings = (): Underlying[] =>
  indices
    .filter(({ segment, symbol }) => symbol && segment === segments.mcxSpot)
    .map(({ symbol, name, token, close }) => ({
      segment: segments.mcx,
      symbol,
      name,
      assetToken: token,
      kind: 'IDX',
      price: close,
      lot: 30,
      tick: 1,
      freeze: 3000,
      futures: (now) => monthlyExpiries(now, 3, THURSDAY),
    }))

/**
 * Takes the rows whose company has a lot and whose exchange has a derivatives market. Generated
 * companies never match, since smallCompanies avoids the symbols of the known ones. A share listed
 * on several exchanges gives one underlying for each, with that row's own token and close. At a
 * close of 1000 the strikes stand 20 apart: 12 is wanted, and 20 is the next round step.
 */
function shareUnderlyings(shares: readonly Listing[]): Underlying[] {
  const known = new Map(companies.map((company) => [company.symbol, company]))
  return shares.flatMap(({ instrument, close }) => {
    const [company, market] = [known.get(instrument.sSymbol), markets.get(instrument.nSegmentId)]
    if (!market || !company?.lot) return []
    const { symbol, name, lot } = company
    const { segment, weekday, strikes } = market
    const months = (now: number) => monthlyExpiries(now, 3, weekday)
    return {
      segment,
      symbol,
      name,
      assetToken: instrument.nToken,
      kind: 'STK',
      price: close,
      lot,
      tick: 0.05,
      freeze: lot * 40,
      futures: months,
      spreads: 2,
      options: { expiries: months, step: strikeStep(close), strikes },
    }
  })
}

/**
 * Made once and used for both lists below, so the token and close of an underlying agree with its
 * listed share.
 */
const shares = listShares()

/** What never expires and has a price of its own; nearly everything else follows one of these. */
export const listings: readonly Listing[] = [
  ...indexRows(),
  ...shares,
  ...commodityListings(),
  ...currencyListings(),
  ...offerListings(clock.now()),
  crossListing(),
]

export const underlyings: readonly Underlying[] = [
  ...indexUnderlyings(),
  ...shareUnderlyings(shares),
  ...commodityUnderlyings(),
  ...currencyUnderlyings(),
  ...smallMarketUnderlyings(),
  crossUnderlying(),
  // The last ones, since tokens depend on the places before them.
  ...commodityIndexUnderlyings(),
]
