import type { SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { dayAndMonth, futureWord, words } from '@/orderentry/public/legs/leg-facts'

/** "29 DEC - 26 JAN FUT" */
export const spreadContract = (legs: readonly SpreadLegDetail[], instrument: string, dateOf = dayAndMonth) =>
  words(legs.map((leg) => dateOf(leg.legexpiryDate)).join(' - '), futureWord(instrument))
