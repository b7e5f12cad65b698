import { CommonMethods } from '@/core/common'
import { AnalyticsService } from '@/core/log'
import { indianNow } from '@/platform/indian-time'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import type { MergerRow } from '@/services/records'
import type { DayRange } from '@/ui/components'
import { currentMonth, daysAgo, lastMonth, monthsAgo } from '@/ui/components/calendar/periods'
import { mergersScreen } from '../screeners.routes'
import { StatisticsPage } from '../shared/statistics-page'

type Code = 'CM' | 'LM' | 'L3M' | 'L6M'

/** The days are worked out when the chip is tapped. */
export const periods: Record<Code, { text: string; days: (now: Date) => DayRange }> = {
  CM: { text: 'Current Month', days: currentMonth },
  LM: { text: 'Last Month', days: lastMonth },
  L3M: { text: 'Last 3 Month', days: (now) => ({ from: monthsAgo(now, 3), to: now }) },
  L6M: { text: 'Last 6 Month', days: (now) => ({ from: monthsAgo(now, 6), to: now }) },
}

interface Choice {
  days: DayRange
  /** The chip that the days come from, if any. */
  selDtType?: Code
  /** The days are the user's own. */
  isCustom?: boolean
}

const lastDays = (): Choice => ({ days: { from: daysAgo(indianNow(), 90), to: indianNow() } })

/** The mergers and demergers of a period. */
export class MergerDemergerDetailsPage extends StatisticsPage<MergerRow> {
  protected readonly param = mergersScreen.take()
  protected readonly failure = 'The mergers could not be loaded.'
  showFilter = false
  showCustomdatePopup = false
  /** The period of the list on show. */
  applied = lastDays()
  /** The choice in the open filter sheet; closing the sheet drops it. */
  draft = this.applied

  override onCreate() {
    void AnalyticsService.setVisitedScreen('MERGER DEMERGER DETAILS', 'MERGER_DEMERGER_DETAILS')
    return super.onCreate()
  }

  protected async read() {
    const { from, to } = this.applied.days
    return rowsOf(
      await CDSServicesProvider.getMergerDemergerData(
        `${CommonMethods.getCDSDate(from)}/${CommonMethods.getCDSDate(to)}`,
      ),
    )
  }

  get chips() {
    const { selDtType } = this.applied
    return selDtType ? [{ text: `Transactions : ${periods[selDtType].text}`, clear: this.clearFilter }] : []
  }

  /** A range of the user's own is forgotten once it has been applied. */
  showFilterPopup() {
    this.draft = { ...this.applied, isCustom: false }
    this.showFilter = true
  }

  /** A second tap on a chip leaves today alone. */
  setTransactionDate(type: Code) {
    const now = indianNow()
    this.draft =
      this.draft.selDtType === type
        ? { days: { from: now, to: now } }
        : { days: periods[type].days(now), selDtType: type }
  }

  get customRange() {
    return this.draft.isCustom ? this.draft.days : undefined
  }

  openCustomDate() {
    this.draft.selDtType = undefined
    this.showCustomdatePopup = true
  }

  setCustomDate(days: DayRange | undefined) {
    if (days) this.draft = { days, isCustom: true }
  }

  applyFilter() {
    this.showFilter = false
    this.applied = this.draft
    return this.load()
  }

  clearFilter() {
    this.applied = this.draft = lastDays()
    return this.load()
  }
}
