import { monthlyExpiries, weeklyExpiries } from './expiries'
import { companies } from './companies'
import { forgetTokens, future, instrumentOf, optionChain, spread, type Underlying } from './contracts'
import { indices } from './indices'
import type { Instrument } from './instrument'
import { commodityDerivatives, commodityListings } from './commodities'
import { currencyDerivatives, currencyListings } from './currencies'
import { segments, type Segment } from './segments'
import { listShares, type Listing } from './shares'
import { offerListings, smallMarketListings } from './small-markets'
import { strikeStep } from './strikes'

const TUESDAY = 2
const THURSDAY = 4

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

interface IndexContracts {
  lot: number
  step: number
  strikes: number
  weeks: number
}

const indexContracts: Record<string, IndexContracts> = {
  NIFTY: { lot: 50, step: 50, strikes: 60, weeks: 8 },
  BANKNIFTY: { lot: 15, step: 100, strikes: 60, weeks: 0 },
  FINNIFTY: { lot: 40, step: 50, strikes: 50, weeks: 0 },
  MIDCPNIFTY: { lot: 75, step: 25, strikes: 50, weeks: 0 },
  NIFTYNXT50: { lot: 10, step: 100, strikes: 50, weeks: 0 },
  SENSEX: { lot: 10, step: 100, strikes: 70, weeks: 8 },
  BANKEX: { lot: 15, step: 100, strikes: 50, weeks: 0 },
  SENSEX50: { lot: 25, step: 100, strikes: 40, weeks: 0 },
}

function futures(of: Underlying, expiries: readonly number[]): Instrument[] {
  const [near, next, far] = expiries
  const rows = expiries.map((expiry) => future(of, expiry))
  if (near && next) rows.push(spread(of, near, next))
  if (near && far) rows.push(spread(of, near, far))
  return rows
}

function* indexDerivatives(now: number): Generator<Instrument[]> {
  for (const index of indices) {
    const plan = indexContracts[index.symbol]
    if (!plan) continue
    const onNse = index.segment === segments.nse
    const weekday = onNse ? TUESDAY : THURSDAY
    const of: Underlying = {
      segment: onNse ? segments.nseFo : segments.bseFo,
      symbol: index.symbol,
      name: index.name,
      assetToken: index.token,
      kind: 'IDX',
      lot: plan.lot,
      tick: 0.05,
      freeze: plan.lot * 36,
    }
    const months = monthlyExpiries(now, 3, weekday)
    yield futures(of, months)
    const expiries = new Set([...weeklyExpiries(now, weekday, plan.weeks), ...months])
    for (const expiry of expiries) yield optionChain(of, expiry, index.close, plan.step, plan.strikes)
  }
}

function* shareDerivatives(now: number, shares: readonly Listing[]): Generator<Instrument[]> {
  const known = new Map(companies.map((company) => [company.symbol, company]))
  const markets = new Map<number, { segment: Segment; weekday: number; strikes: number }>([
    [segments.nse.id, { segment: segments.nseFo, weekday: TUESDAY, strikes: 36 }],
    [segments.bse.id, { segment: segments.bseFo, weekday: THURSDAY, strikes: 24 }],
  ])
  for (const { instrument, close } of shares) {
    const market = markets.get(instrument.nSegmentId)
    const company = known.get(instrument.sSymbol)
    if (!market || !company?.lot) continue
    const of: Underlying = {
      segment: market.segment,
      symbol: company.symbol,
      name: company.name,
      assetToken: instrument.nToken,
      kind: 'STK',
      lot: company.lot,
      tick: 0.05,
      freeze: company.lot * 40,
    }
    const months = monthlyExpiries(now, 3, market.weekday)
    yield futures(of, months)
    for (const expiry of months) yield optionChain(of, expiry, close, strikeStep(close), market.strikes)
  }
}

export interface Universe {
  instruments: Instrument[]
  /** What has a price of its own, with yesterday's close; everything else follows one of these. */
  listings: Listing[]
}

/** Everything that can be traded, or looked at, on the day of this moment. */
export function buildUniverse(now: number): Universe {
  forgetTokens()
  const shares = listShares()
  const listings = [
    ...indexRows(),
    ...shares,
    ...commodityListings(),
    ...currencyListings(),
    ...smallMarketListings(now),
    ...offerListings(now),
  ]
  const instruments = listings.map(({ instrument }) => instrument)
  const chains = [
    indexDerivatives(now),
    shareDerivatives(now, shares),
    commodityDerivatives(now),
    currencyDerivatives(now),
  ]
  for (const generator of chains) for (const chain of generator) instruments.push(...chain)
  return { instruments, listings }
}
