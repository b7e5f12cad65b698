/*
 * Ranks the known companies by one figure at a time and answers with the top 25. Each route
 * supplies only a method name and a function from firm to number; ranking does the sorting,
 * cutting and formatting. Figures are worked out anew on each request, so those that divide by the
 * last price follow the market.
 */
import { latestQuarter, latestYear } from '../../corporate/actions'
import {
  balanceOf,
  characterOf,
  earningsOf,
  perShare,
  yearlyEarningsOf,
  type Earnings,
} from '../../corporate/figures'
import { knownFirms, shareOf, type Firm } from '../../corporate/firms'
import { ownersOf } from '../../corporate/holders'
import type { Route } from '../../http/router'
import { prices } from '../../market/prices'
import { corporate, decimal, rows, scripsOf } from './reply'

/** The well-known companies with the highest value of one figure. */
const ranking = (method: string, figure: (firm: Firm) => number): Route =>
  corporate(`*tail/${method}`, () =>
    rows(
      knownFirms
        .map((firm) => ({ firm, value: figure(firm) }))
        .sort((a, b) => b.value - a.value)
        .slice(0, 25)
        .map(({ firm, value }) => ({ CompanyName: firm.name, Value: decimal(value), ...scripsOf(firm) })),
    ),
  )

/**
 * Change in per cent: from 100 to 110 gives 10, and a fall gives a negative number.
 */
const growth = (now: number, before: number) => 100 * (now / before - 1)

const yearlyGrowth = (firm: Firm, figure: keyof Earnings) => {
  // Step 0 is the latest year and step 1 the year before it.
  const [now, before] = [0, 1].map((step) => yearlyEarningsOf(firm, latestYear(firm) - step)[figure])
  return growth(now ?? 0, before ?? 1)
}

/**
 * Capital and reserves are in crore and the result is in rupees a share: 100 and 900 crore over
 * 50,000,000 shares make 200.
 */
function bookValue(firm: Firm): number {
  const { capital, reserves } = balanceOf(firm, latestYear(firm))
  return ((capital + reserves) * 1e7) / firm.shares
}

export const routes = [
  ranking(
    'GetTopDividendYield',
    (firm) =>
      (100 * perShare(firm, latestYear(firm)) * characterOf(firm).payout) / prices.last(shareOf(firm)),
  ),
  ranking('GetFIIHoldingUpwardTrend', (firm) => ownersOf(firm).foreign),
  ranking('GetTurnaroundCompaniesYrOnYr', (firm) => yearlyGrowth(firm, 'profit')),
  ranking('GetTurnaroundCompaniesQtrOnQtr', (firm) => {
    // Quarters are numbered in sequence, so one less is the quarter before.
    const latest = latestQuarter(firm)
    return growth(earningsOf(firm, latest).profit, earningsOf(firm, latest - 1).profit)
  }),
  ranking('GetCAGRofAdjustedNetProfit', (firm) => yearlyGrowth(firm, 'profit')),
  ranking('GetCAGRofAdjustedNetSales', (firm) => yearlyGrowth(firm, 'sales')),
  /** What a rupee pays for in book value. */
  ranking('GetNearestToBookValue', (firm) => bookValue(firm) / prices.last(shareOf(firm))),
]
