/** Local dates at midnight; both days belong to the range. */
export interface DayRange {
  from: Date
  to: Date
}

const twoDigits = (number: number) => String(number % 100).padStart(2, '0')

/** "05 Mar'21" */
export const dayText = (day: Date) =>
  `${twoDigits(day.getDate())} ${day.toLocaleString('en-US', { month: 'short' })}'${twoDigits(day.getFullYear())}`

/** "05 Mar'21 to 09 Mar'21" */
export const rangeText = ({ from, to }: DayRange) => `${dayText(from)} to ${dayText(to)}`

/** Why the picked days are not a range. Picking neither day is allowed. */
export function rangeProblem({ from, to }: Partial<DayRange>) {
  if (from && to && to < from) return 'To Date should not be before From Date'
  if (!from !== !to) return 'To Date or From Date was not provided.'
}
