import type { SchemePerformance } from '@/services'
import { returnOver } from '../public/return-periods'

const horizons = [
  { text: '1M', field: 'one_month', months: 1 },
  { text: '3M', field: 'three_month', months: 3 },
  { text: '6M', field: 'six_month', months: 6 },
  { text: '1Y', field: 'one_year', months: 12 },
  { text: '5Y', field: 'five_year', months: 60 },
] as const
export const horizonTexts = horizons.map(({ text }) => text)

export type GrowthKind = 'onetime' | 'sip'

/** One payment grows by simple interest. */
const ofPayment = (amount: number, percent: number, months: number) =>
  amount + (amount * percent * months) / 1200

/** Monthly payments, each at the start of its month, grow by compound interest. */
function ofInstalments(amount: number, percent: number, months: number) {
  const rate = percent / 1200
  return rate ? (amount * ((1 + rate) ** months - 1) * (1 + rate)) / rate : amount * months
}

/** What an investment would be worth today, for each of the horizons; null where the scheme has no return. */
export function growthOf(returns: SchemePerformance, amount: number, kind: GrowthKind) {
  const grown = kind === 'sip' ? ofInstalments : ofPayment
  return horizons.map(({ field, months }) => {
    const percent = returnOver(returns, field)
    return percent === undefined ? null : Number(grown(amount, percent, months).toFixed(2))
  })
}
