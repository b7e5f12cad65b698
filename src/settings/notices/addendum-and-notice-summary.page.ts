/*
 * Shows the answered notices and opens the description or the history of one of them. The list
 * comes from `g.addendumAndNoticesSummary` if that holds any notices, otherwise from the gateway,
 * and its dates are turned into text before it is kept. The page on which notices are answered
 * empties the kept list with each answer it sends, which makes this one load again.
 */
import { ParamService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import type { NoticeSummary } from '@/services/records'
import { nonTransactionService } from '@/services/reference-data'
import { failed, loading, ready, type Loaded } from '@/ui/components'

const { getAddendumNoticeDateFormat: dateText } = CommonMethods

/**
 * Builds new objects and leaves the reply as it came. Kept notices already hold formatted dates,
 * so they must not pass through here a second time.
 */
const withDates = (notice: NoticeSummary): NoticeSummary => ({
  ...notice,
  last_action_date_time: dateText(notice.last_action_date_time),
  notice_summary: notice.notice_summary.map(({ status, entered_date }) => ({
    status,
    entered_date: dateText(entered_date),
  })),
})

/** A notice's title as the list shows it. */
export const shortTitle = (title: string) => (title.length > 25 ? `${title.slice(0, 25)}...` : title)

/** "color-positive" for an accepted notice. */
export const colourOf = (status: string) => (status === 'Accepted' ? 'color-positive' : 'color-negative')

/** The notices that the user has answered. */
export class AddendumAndNoticeSummaryPage extends Screen {
  addendumAndNoticesData: Loaded<NoticeSummary[]> = loading()
  isDescriptionOpen = false
  showDescriptionText = ''
  isHistoryOpen = false
  showHistoryData: NoticeSummary['notice_summary'] = []
  historyLabel = ''

  onCreate() {
    delete ParamService.dynamicMenu
    void AnalyticsService.setVisitedScreen('ADDENDUM and NOTICES SUMMARY', 'ADDENDUM_AND_NOTICES_SUMMARY')
    return this.getAddendumAndNoticesSummary()
  }

  /** The list is kept until the next answer or the end of the session. */
  async getAddendumAndNoticesSummary() {
    const kept = g.addendumAndNoticesSummary || []
    if (kept.length) {
      this.addendumAndNoticesData = ready(kept)
      return
    }
    this.addendumAndNoticesData = loading()
    const { sessionId } = g.User
    try {
      const { status, data } = await nonTransactionService.getAddendumAndNoticesSummary()
      if (status !== 'success') throw new Error('The gateway refused the notices.')
      const notices = (data ?? []).map(withDates)
      // An empty list is not kept, so the next visit asks again. The session is compared because
      // it may have changed during the request, and one user's notices must not be kept for the
      // next.
      if (notices.length && g.User.sessionId === sessionId) g.addendumAndNoticesSummary = notices
      this.addendumAndNoticesData = ready(notices)
    } catch {
      this.addendumAndNoticesData = failed<NoticeSummary[]>('Your notices could not be loaded.')()
    }
  }

  showDescription({ notice_desc }: NoticeSummary) {
    this.showDescriptionText = notice_desc
    this.isDescriptionOpen = true
  }

  showHistory({ notice_title, notice_summary }: NoticeSummary) {
    // A title of 30 characters becomes its first 25 and "..."; one of exactly 25 stays whole.
    this.historyLabel = shortTitle(notice_title)
    this.showHistoryData = notice_summary
    this.isHistoryOpen = true
  }
}
