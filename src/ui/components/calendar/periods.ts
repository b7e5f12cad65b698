import { rangeText, type DayRange } from './day-range'

// The periods that the filters of reports offer.

export const daysAgo = (now: Date, days: number) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() - days)

/** The same day some months ago. A day that the month lacks runs over into the next: 31 May → 31 February → 3 March. */
export const monthsAgo = (now: Date, months: number) =>
  new Date(now.getFullYear(), now.getMonth() - months, now.getDate())

export const currentMonth = (now: Date): DayRange => ({
  from: new Date(now.getFullYear(), now.getMonth(), 1),
  to: now,
})

export const lastMonth = (now: Date): DayRange => ({
  from: new Date(now.getFullYear(), now.getMonth() - 1, 1),
  to: new Date(now.getFullYear(), now.getMonth(), 0),
})

/** The text of the chip for a range of the user's own. */
export const customText = (range?: DayRange) => (range ? `Custom Date : ${rangeText(range)}` : 'Custom Date')
