import type { FinancialRatios } from '@/services'

export type RatioMode = 'Standalone' | 'Consolidated'
export const ratioModes = [
  { value: 'Standalone', text: 'Standalone' },
  { value: 'Consolidated', text: 'Consolidated' },
] as const

const labels: readonly [field: keyof FinancialRatios, standalone: string, consolidated: string][] = [
  ['EPS', 'EPS (Rs.)', 'EPS'],
  ['PE', 'P/E', 'P/E'],
  ['PEG', 'PEG', 'PEG'],
  ['DividendYield', 'Dividend Yield (%)', 'Dividend Yeild'],
  ['CurrentRatio', 'Current Ratio', 'Current Ratio'],
  ['DebtEquityRatio', 'Debt to Equity Ratio ', 'Debt to Equity Ratio '],
  ['EbitdaGrowth', 'EBITDA growth (%)', 'EBITDA Growth'],
  ['PatGrowth', 'PAT Growth (%)', 'PAT Growth'],
  ['NetSalesGrowth', 'Net Sales growth (%) ', 'Net Sales Growth'],
  ['QuickRatio', 'Quick ratio', 'Quick Ratio'],
]

/** The ratios of the last two financial years, which end in March. */
export function ratioTable(years: readonly FinancialRatios[], mode: RatioMode) {
  const shown = [years[0], years[1]]
  return {
    heads: ['', ...shown.map((year) => (year?.Year ? ` Mar\n${year.Year.slice(0, 4)}` : ''))],
    rows: labels.map(([field, standalone, consolidated]) => [
      mode === 'Standalone' ? standalone : consolidated,
      ...shown.map((year) => year?.[field] ?? ''),
    ]),
  }
}
