import type { Numeric } from '@/market/numbers'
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

/** The amount of the first line with this caption; 0 when there is none. */
export function amountOf(lines: readonly LimitLine[], caption: string): Numeric {
  const [line] = linesOf(lines, caption)
  return (totals.has(caption) ? line?.nTotal : line?.nTrading) ?? 0
}

/** The last line with the caption may rename it. */
export const figureOf = (
  lines: readonly LimitLine[],
  caption: string,
  format: (amount: Numeric) => string,
): Figure => ({
  label: linesOf(lines, caption).at(-1)?.sDisplayLable || caption,
  value: format(amountOf(lines, caption)),
})
