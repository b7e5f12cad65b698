import { atMost } from '@/core/at-most'
import { BackButtonService } from '@/core/browser'
import { AlertService, toastservice } from '@/core/dialogs'
import { AnalyticsService, logError } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import type { NoticeItem } from '@/services/records'
import { nonTransactionService } from '@/services/reference-data'
import { logOff } from '@/shell/public/login/log-off'
import { navigatetoLandingPage } from '@/shell/public/user/landing-page'

export type AddendumNoticeRow = NoticeItem & { isChecked?: boolean }

/** How long taps on an answer are ignored after another notice has taken its place. */
const doubleTap = 500

/** How long the log-off waits for the answer to arrive: the gateway records nothing from an ended session. */
const longestSend = 4000

/** The notices that the broker wants answered after a login, one at a time. The landing page follows the last answer. */
export class AddendumAndNoticePage extends Screen {
  /** The app-wide list itself: each answered notice is removed from it. */
  readonly addendumAndNoticesData: AddendumNoticeRow[] = g.addendumAndNotices
  slideIndex = 0
  /** The shown notice has only just appeared, so a tap may have been meant for the one before. */
  isTooSoon = false
  isLoggingOff = false
  private appeared = 0

  onCreate() {
    void AnalyticsService.setVisitedScreen('ADDENDUM and NOTICES', 'ADDENDUM_AND_NOTICES')
    if (!this.addendumAndNoticesData.length) return navigatetoLandingPage()
  }

  onWillEnter() {
    this.isTooSoon = false
    void toastservice.dismissed()
  }

  /** The back key never leads past the notices. */
  onBack() {
    void BackButtonService.backButton('NOTICE')
    return true
  }

  get selectedAddendumAndNotice() {
    return this.addendumAndNoticesData[this.slideIndex] ?? ({} as Partial<AddendumNoticeRow>)
  }

  /** A notice that offers no answer would lock the client out, so it can be passed. */
  get answers(): 'both' | 'accept' | 'none' {
    const buttons = Number(this.selectedAddendumAndNotice.ActionBtns)
    return buttons === 2 ? 'both' : buttons === 1 ? 'accept' : 'none'
  }

  get hasCheckbox() {
    return Number(this.selectedAddendumAndNotice.show_checkbox) === 1
  }

  get mayAccept() {
    return !this.hasCheckbox || this.selectedAddendumAndNotice.isChecked === true
  }

  onSlide(steps: 1 | -1) {
    if (this.isLoggingOff || !this.addendumAndNoticesData[this.slideIndex + steps]) return
    this.slideIndex += steps
    this.ignoreTaps()
  }

  noticeCheckboxClick(isChecked: boolean) {
    this.selectedAddendumAndNotice.isChecked = isChecked
  }

  acceptNotice() {
    if (!this.takesAnswer || !this.mayAccept) return
    void this.send('ACCEPT')
    return this.removeNotice()
  }

  async rejectNotice() {
    if (!this.takesAnswer) return
    const notice = this.selectedAddendumAndNotice
    if (Number(notice.action_on_reject) !== 1) {
      void this.send('REJECT')
      return this.removeNotice()
    }
    const title = settings.alertTitle || d.AppName
    const question = notice.log_off_message || 'You will be logged off. Do you want to continue?'
    if (!(await AlertService.showAlertWithCallbackCancelFirst(question, title))) return
    // The session may have expired while the question was open.
    if (this.lifespan.isAway || this.isLoggingOff) return
    this.isLoggingOff = true
    const { sessionId } = g.User
    await atMost(longestSend, this.send('REJECT'))
    if (g.User.sessionId === sessionId) await logOff()
  }

  /** Passes a notice that offers no answer, without sending anything. */
  passNotice() {
    if (this.takesAnswer) return this.removeNotice()
  }

  private get takesAnswer() {
    return !this.isTooSoon && !this.isLoggingOff && this.addendumAndNoticesData.length > 0
  }

  /** A failed answer is only logged: the gateway shows the notice again at the next login. */
  private async send(action: 'ACCEPT' | 'REJECT') {
    // The history has to be loaded again.
    g.addendumAndNoticesSummary = ''
    const { notice_id = '' } = this.selectedAddendumAndNotice
    try {
      await nonTransactionService.updateAddendumAndNotice(notice_id, action)
    } catch (error) {
      logError('AddendumAndNoticePage', action === 'ACCEPT' ? 'acceptNotice' : 'rejectNotice', error)
    }
  }

  private removeNotice() {
    const { addendumAndNoticesData: notices } = this
    notices.splice(this.slideIndex, 1)
    this.slideIndex = Math.max(0, Math.min(this.slideIndex, notices.length - 1))
    if (!notices.length) return navigatetoLandingPage()
    this.ignoreTaps()
  }

  private ignoreTaps() {
    const turn = ++this.appeared
    this.isTooSoon = true
    this.after(doubleTap, () => {
      if (turn === this.appeared) this.isTooSoon = false
    })
  }
}
