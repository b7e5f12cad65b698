import { briefAmount, shortAmount, shortPlainAmount, toPaise } from '@/market/figures/money'
import type { Numeric } from '@/market/figures/numbers'
import type { LimitLine } from '@/services'
import { amountOf, figureOf, linesOf } from '../limit-lines'

/** `section` is the one that the details screen opens; 0 opens none. */
const rows: [caption: string, section: number, format?: (amount: Numeric | undefined) => string][] = [
  ['Deposit', 1],
  ['Funds Transferred Today', 8],
  ['Funds withdrawal/Allocation', 9],
  ['Collateral', 2, briefAmount],
  ['Credit For Sale', 3],
  ['Option CFS', 4],
  ['Multiplier', 0, shortPlainAmount],
  ['Total Trading Power Limit', 0],
  ['Limit Utilization', 5],
  ['Booked Profit/Loss', 7],
  ['MTM Profit/Loss', 6],
  ['Total Utilization', 0],
  ['Net Available Funds', 0],
]

/** The detailed summary: those of its figures that the periodicity has. */
export const summaryOf = (lines: readonly LimitLine[]) =>
  rows
    .filter(([caption]) => linesOf(lines, caption).length)
    .map(([caption, section, format = shortAmount]) => ({
      ...figureOf(lines, caption, format),
      section,
      isPositive: caption === 'Net Available Funds' && toPaise(amountOf(lines, caption)) > 0,
    }))
