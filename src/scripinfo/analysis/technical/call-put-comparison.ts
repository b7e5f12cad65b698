import type { PutCallRow } from '@/services'
import type { ChartSeries } from '@/ui/components'

const fields = {
  Price: 'nLastTradedPrice',
  Volume: 'nTotalQtyTraded',
  OI: 'nOpenInterest',
  IV: 'nImpliedVolatility',
} as const satisfies Record<string, keyof PutCallRow>

export type Measure = keyof typeof fields
export const measures = (Object.keys(fields) as Measure[]).map((value) => ({ value, text: value }))

/** Calls and puts strike by strike, the lowest first. A strike that lacks one side has a gap there. */
export function comparisonOf(rows: readonly PutCallRow[], measure: Measure) {
  const strikes = [...new Set(rows.flatMap(({ nStrikePrice = [] }) => nStrikePrice))].sort((a, b) => a - b)
  const valuesOf = (kind: PutCallRow['sOptionType']) => {
    // Of several rows for a strike the first counts.
    const side = rows.filter(({ sOptionType }) => sOptionType === kind).reverse()
    const values = new Map(side.map((row) => [row.nStrikePrice, row[fields[measure]]]))
    return strikes.map((strike) => values.get(strike) ?? null)
  }
  const series: ChartSeries[] = [
    { name: 'call', values: valuesOf('CE') },
    { name: 'put', values: valuesOf('PE') },
  ]
  return { strikes: strikes.map(String), series }
}
