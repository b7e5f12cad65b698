import { clsTradingMethod } from '@/market'
import { amountText, noFigure, percentText, signedText, trendOf } from '@/market/figures/figure-texts'
import { priceText } from '@/ui/components'
import { isQuoted, type Holding } from './holding'

/** The props of `Change` for a profit or loss. */
const profit = (amount: number | undefined, percent: number | undefined) => ({
  change: signedText(amount),
  percent: percentText(percent),
  trend: trendOf(amount, true),
})

/** The texts of a holding that follow its price. */
export function textsOf({ prices, value }: Holding) {
  const [, percent, trend] = clsTradingMethod.getChangeInRs(prices?.ltp, prices?.closePrice, 2)
  return {
    ltp: prices?.ltp.toFixed(2) ?? noFigure,
    day: { change: '', percent: prices ? percent : '', trend },
    today: profit(value?.TodaysPandL, value?.perTodaysPandL),
    overall: profit(value?.PandL, value?.perPandL),
  }
}

/** "40 @ 2,412.30" */
export const quantityText = ({ stake }: Holding) =>
  priceText(stake.quantity) + (stake.averagePrice ? ` @ ${amountText(stake.averagePrice)}` : '')

/** A share outside the normal market counts with no value in the totals, but it was not free. */
export const investedText = ({ row, stake }: Holding) =>
  stake.quantity !== undefined && stake.averagePrice && isQuoted(row)
    ? amountText(stake.InvestedValue)
    : noFigure
