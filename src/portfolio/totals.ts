/** What the summary card shows, in rupees and per cent. A figure that is not known yet is missing. */
export interface Totals {
  currentValue?: number
  investedValue?: number
  overall?: number
  overallPercent?: number
  today?: number
  todayPercent?: number
}
