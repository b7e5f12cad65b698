import { prices } from '../market/prices'
import { chance } from '../random'
import { shareOf, type Firm } from './firms'
import { schemes, type Scheme } from './schemes'

const CRORE = 1e7
/** One scheme seldom owns more of a company than that. */
const MOST = 0.04

/** The schemes that hold a company's shares, the greatest first. */
export function fundsHolding(firm: Firm): { scheme: Scheme; shares: number; percent: number }[] {
  const price = prices.close(shareOf(firm))
  return schemes
    .filter(({ option }) => option === 'G')
    .flatMap((scheme) => {
      const part = scheme.holdings.find(({ company }) => company.symbol === firm.symbol)?.percent
      if (!part) return []
      const bought = (scheme.size * CRORE * part) / 100 / price
      const shares = Math.round(Math.min(bought, MOST * firm.shares))
      return [{ scheme, shares, percent: (100 * shares) / firm.shares }]
    })
    .sort((a, b) => b.percent - a.percent)
}

/** Who owns the company, in per cent. */
export function ownersOf(firm: Firm): { promoters: number; foreign: number; funds: number; others: number } {
  const luck = chance(`owners ${firm.isin}`)
  const funds = fundsHolding(firm).reduce((sum, { percent }) => sum + percent, 0)
  const promoters = luck.between(0.3, 0.7) * (100 - funds)
  const foreign = luck.between(0.1, 0.5) * (100 - funds - promoters)
  return { promoters, foreign, funds, others: 100 - funds - promoters - foreign }
}
