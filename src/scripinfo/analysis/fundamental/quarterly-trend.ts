import { CommonMethods } from '@/core/common'
import type { QuarterlyTrend } from '@/services'
import type { ChartSeries } from '@/ui/components'

/** The measures of a quarter, with the kind by which the server knows each and the names of its bars and its line. */
export const trendMeasures = [
  {
    value: 'newrevenue',
    text: 'New Revenue',
    kind: 'QuarterlyTrend-Revenue',
    names: ['Net Revenue', 'Gross Profit Margin %'],
  },
  { value: 'EBIT', text: 'EBIT', kind: 'QuarterlyTrend-EBIT', names: ['EBIT', 'EBIT Margin %'] },
  { value: 'EBITDA', text: 'EBITDA', kind: 'QuarterlyTrend-EBITDA', names: ['EBITDA', 'EBITDA Margin %'] },
  {
    value: 'Net Profit',
    text: 'Net Profit',
    kind: 'QuarterlyTrend-Netprofit',
    names: ['Net Profit', 'Net Profit Margin %'],
  },
] as const

export type TrendMeasure = (typeof trendMeasures)[number]['value']

/** "202403" → "Mar 2024"; "" when there is none. */
export const periodText = (code: string) =>
  `${CommonMethods.getMonthFormat(code.slice(4, 6))} ${code.slice(0, 4)}`.trim()

/** What is unknown leaves a gap. */
const valueOf = (value: number | undefined) => (value === undefined ? null : Number(value.toFixed(2)))

/** The amounts as bars and the margin as a line over them. */
export function trendChart(quarters: readonly QuarterlyTrend[], measure: TrendMeasure) {
  const [amount, margin] = trendMeasures.find(({ value }) => value === measure)!.names
  const series: ChartSeries[] = [
    { name: amount, tone: 'blue', values: quarters.map(({ revenu }) => valueOf(revenu)) },
    {
      name: margin,
      tone: 'indigo',
      percentLine: true,
      values: quarters.map(({ profitmargin }) => valueOf(profitmargin)),
    },
  ]
  return { categories: quarters.map(({ yrc }) => periodText(yrc).replace(' ', '\n')), series }
}
