import type { Totals } from '../totals'

/** What valuing needs to know of a holding. */
export interface Stake {
  quantity?: number
  /** 0 when the back office has none. */
  averagePrice: number
  /** 0 without an average price, and outside the normal market. */
  InvestedValue: number
  /** How many of the shares were bought today, and at what average price. */
  boughtToday: number
  todaysPrice: number
}

export interface Prices {
  ltp: number
  /** The previous close; 0 when the exchange has none. */
  closePrice: number
}

/** A holding at one price. Amounts are rounded to the paisa, so that the totals add up to what the rows show. */
export interface Valuation {
  /** Current market value. */
  CMV: number
  /** Missing without an average price. */
  PandL?: number
  perPandL?: number
  TodaysPandL: number
  perTodaysPandL: number
  /** What the shares were worth when their day began: at the previous close, or at today's purchase. */
  dayBase: number
}

const paise = (amount: number) => Math.round(amount * 100)
export const toPaisa = (amount: number) => paise(amount) / 100 || 0
const percentOf = (part: number, base: number) => (base ? toPaisa((part / base) * 100) : 0)

export function valueAt(stake: Stake, { ltp, closePrice }: Prices): Valuation | undefined {
  const { quantity, averagePrice, InvestedValue, boughtToday, todaysPrice } = stake
  if (quantity === undefined) return undefined
  const CMV = toPaisa(ltp * quantity)
  // Without a previous close the older shares have no day's change; their whole value is not today's profit.
  const older = closePrice ? quantity - boughtToday : 0
  const dayBase = toPaisa(todaysPrice * boughtToday + closePrice * older)
  const TodaysPandL = toPaisa(ltp * (boughtToday + older) - dayBase)
  const PandL = averagePrice ? toPaisa(CMV - InvestedValue) : undefined
  return {
    CMV,
    PandL,
    perPandL: PandL === undefined ? undefined : percentOf(PandL, InvestedValue),
    TodaysPandL,
    perTodaysPandL: percentOf(TodaysPandL, dayBase),
    dayBase,
  }
}

/**
 * Sums the rows in whole paise. A holding without a price adds only to the invested value, and one without an invested
 * value stays out of the overall profit. While no holding has a price, only the invested value is known.
 */
export function totalsOf(rows: readonly { stake: Stake; value?: Valuation }[]): Totals {
  const sum = { invested: 0, current: 0, today: 0, dayBase: 0, overall: 0, overallBase: 0 }
  let priced = 0
  for (const { stake, value } of rows) {
    sum.invested += stake.quantity === undefined ? NaN : paise(stake.InvestedValue)
    if (!value) continue
    priced++
    sum.current += paise(value.CMV)
    sum.today += paise(value.TodaysPandL)
    sum.dayBase += paise(value.dayBase)
    if (value.PandL === undefined) continue
    sum.overall += paise(value.PandL)
    sum.overallBase += paise(stake.InvestedValue)
  }
  const investedValue = sum.invested / 100
  if (rows.length && !priced) return { investedValue }
  return {
    investedValue,
    currentValue: sum.current / 100,
    today: sum.today / 100,
    todayPercent: percentOf(sum.today, sum.dayBase),
    overall: sum.overall / 100,
    overallPercent: percentOf(sum.overall, sum.overallBase),
  }
}
