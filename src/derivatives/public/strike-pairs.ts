import { CommonMethods } from '@/core/common'
import type { ScripRow, ScripSearchHit } from '@/core/database'
import { clsScripKey } from '@/core/records'
import { feedKeyOf } from '@/services/scrips'

// The options of one expiry as a chain shows them: calls on the left, puts on the right, strike by strike.

type Figures = Record<'LTP' | 'NetChangeInRs' | 'PercNetChange' | 'OI' | 'PercOI' | 'IV', string>
/** Where there is no contract, `_source` is empty. */
type Side = Figures & { _source: ScripRow | Record<string, never> }

export interface StrikePair {
  ceData: Side
  peData: Side
}

function sideOf(hit?: ScripSearchHit): Side {
  const blank = hit ? '0.00' : '-'
  const figures = { LTP: blank, NetChangeInRs: blank, PercNetChange: blank, OI: blank, PercOI: blank }
  return { _source: {}, ...hit, ...figures, IV: hit ? '0' : '-' }
}

/** Pairs the calls and puts of one expiry. `contracts` must be sorted by strike, as the scrip master returns them. */
export function addExpiryWiseStrikePrice(contracts: readonly ScripSearchHit[], expiry: string) {
  const of = (type: string) =>
    contracts.filter(
      ({ _source }) => _source.nExpiryDate1 === expiry.toUpperCase() && _source.sOptionType === type,
    )
  const [calls, puts] = [of('CE'), of('PE')]
  const next = ([hit]: ScripSearchHit[]) => (hit ? Number(hit._source.nStrikePrice) || 0 : Infinity)
  const pairs: StrikePair[] = []
  while (calls.length + puts.length) {
    const strike = Math.min(next(calls), next(puts))
    const take = (hits: ScripSearchHit[]) => sideOf(next(hits) === strike ? hits.shift() : undefined)
    pairs.push({ ceData: take(calls), peData: take(puts) })
  }
  return pairs
}

/** The keys to subscribe to: the contracts, then their underlying. */
export function keysOfStrikePairs(pairs: readonly StrikePair[]) {
  const rows = pairs
    .flatMap(({ ceData, peData }) => [ceData._source, peData._source])
    .filter((row): row is ScripRow => 'nToken' in row)
  const underlying = rows
    .slice(0, 1)
    .map((row) => new clsScripKey(CommonMethods.getMarketSegmentIdForIndex(row.sExchange), row.nAssetToken))
  return [...rows.map(feedKeyOf), ...underlying]
}

/** The number of days between now and an expiry ("25JAN2024"), rounded up. */
export function dateDiffernece(expiry: string) {
  const month = Number(CommonMethods.getNumericMonth(expiry.slice(2, 5)))
  const day = new Date(Number(expiry.slice(-4)), month, Number(expiry.slice(0, 2)))
  return Math.ceil(Math.abs(day.getTime() - Date.now()) / 86_400_000)
}
