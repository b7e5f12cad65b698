import type { Numeric } from '@/market/figures/numbers'
import type { LimitLine } from '@/services'

export interface Figure {
  label: string
  value: string
}

/** The captions whose figure is in `nTotal`. All others have it in `nTrading`. */
const totals = new Set([
  'Limit Utilization',
  'MTM Profit/Loss',
  'Booked Profit/Loss',
  'Total Trading Power Limit',
  'Total Utilization',
  'Net Available Funds',
  'For Allocation/Withdrawal',
])

export const linesOf = (lines: readonly LimitLine[], caption: string) =>
  lines.filter(({ sDescription }) => sDescription === caption)

/** Whether a caption that is not found can be one that the gateway has left out. */
const hasUnnamed = (lines: readonly LimitLine[]) => lines.some(({ sDescription }) => !sDescription)

/** The amount of the first line with this caption; 0 when there is none, undefined when it is unknown. */
export function amountOf(lines: readonly LimitLine[], caption: string): Numeric | undefined {
  const [line] = linesOf(lines, caption)
  if (!line) return hasUnnamed(lines) ? undefined : 0
  return totals.has(caption) ? line.nTotal : line.nTrading
}

/** Of lines with the same caption, which only their order tells apart: the one in this place, counted from 0. */
export function amountAt(lines: readonly LimitLine[], caption: string, place: number): Numeric | undefined {
  if (hasUnnamed(lines)) return undefined
  const line = linesOf(lines, caption)[place]
  return line ? line.nTrading : 0
}

/** The last line with the caption may rename it. */
export const figureOf = (
  lines: readonly LimitLine[],
  caption: string,
  format: (amount: Numeric | undefined) => string,
): Figure => ({
  label: linesOf(lines, caption).at(-1)?.sDisplayLable || caption,
  value: format(amountOf(lines, caption)),
})
