import { g } from '@/core/state'
import { toPaise } from '@/market/figures/money'
import { indianToday } from '@/platform/indian-time'
import type { FundsReportRequest } from '@/services'
import type { DayRange } from '@/ui/components'
import { currentMonth, lastMonth, monthsAgo } from '@/ui/components/calendar/periods'

/** A fiscal year or a month preset. Most end today, and the screen can stay open over a night. */
export interface Period {
  name: string
  daysOn(today: Date): DayRange
}

/** At most one of `period` and `custom` is set; without either the report covers today. */
export interface ReportFilter {
  period?: Period
  custom?: DayRange
  dblMinAmt: string
  dblMaxAmt: string
  fundType: FundsReportRequest['fund_type']
}

export const noAmounts = { dblMinAmt: '', dblMaxAmt: '' }
export const noFilter = (): ReportFilter => ({ ...noAmounts, fundType: '' })

export const fundTypeNames = { A: 'Add', W: 'Withdrawal', T: 'Transferred' }

/** The current fiscal year (1 April to 31 March) and the two before it, oldest first. */
export function calculateFinancialYear(today: Date): Period[] {
  const current = today.getFullYear() - (today.getMonth() < 3 ? 1 : 0)
  const short = (year: number) => String(year).slice(-2)
  return [current - 2, current - 1, current].map((year) => ({
    name: `FY ${short(year)}-${short(year + 1)}`,
    daysOn: () => ({ from: new Date(year, 3, 1), to: new Date(year + 1, 2, 31) }),
  }))
}

export const monthPresets: readonly Period[] = [
  { name: 'This Month', daysOn: currentMonth },
  { name: 'Last Month', daysOn: lastMonth },
  { name: 'Last 3 Months', daysOn: (today) => ({ from: monthsAgo(today, 3), to: today }) },
  { name: 'Last 6 Months', daysOn: (today) => ({ from: monthsAgo(today, 6), to: today }) },
]

/** The amount filter needs both bounds. */
export const hasAmounts = ({ dblMinAmt, dblMaxAmt }: ReportFilter) =>
  toPaise(dblMinAmt) > 0 && toPaise(dblMaxAmt) > 0

function requestFor({ from, to }: DayRange, pattern = 'MM-dd-yyyy'): FundsReportRequest {
  const text = (day: Date) => g.dateFormatter.format(day, pattern)
  return { FromDate: text(from), ToDate: text(to), Status: 2, bankId: '', fund_type: '' }
}

export const todaysRequest = () => requestFor({ from: indianToday(), to: indianToday() })

/** The gateway takes a custom range in another date form than the others. */
export function reportRequest(filter: ReportFilter): FundsReportRequest {
  const { custom, period, fundType } = filter
  const dates = custom
    ? requestFor(custom, 'dd-MMM-yyyy')
    : period
      ? requestFor(period.daysOn(indianToday()))
      : todaysRequest()
  const [minAmt, maxAmt] = hasAmounts(filter) ? [filter.dblMinAmt, filter.dblMaxAmt] : [0, 0]
  return { ...dates, minAmt, maxAmt, fund_type: fundType }
}
