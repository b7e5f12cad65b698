import type { MovingAverages } from '@/services'
import { priceText } from '@/ui/components'

const periods = [15, 20, 30, 50, 100, 150, 200] as const

/** "15 Days" with the average on each exchange. */
export const averageRows = (nse?: MovingAverages, bse?: MovingAverages) =>
  periods.map((days) => [
    `${days} Days`,
    ...[nse, bse].map((averages) => priceText(averages?.[`avg_${days}days`])),
  ])
