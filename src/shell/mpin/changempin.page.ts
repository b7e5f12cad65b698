import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { Unanswered } from '@/services/authentication/refusal'
import { back, root } from '@/ui/stack'
import { dismissError, messageOf, readRefusal, showError } from '../second-factor/refusal'
import { AuthenticationService } from '../session'

/** Changes the M-PIN, by choice or because the old one has expired. */
export class ChangempinPage extends Screen {
  oldMPIN = ''
  newMPIN = ''
  confirmMPIN = ''
  oldmpinErr = ''
  newmpinErr = ''
  confirmmpinErr = ''
  isSending = false
  isChanged = false

  get rows() {
    return [
      {
        label: 'Enter Old M-PIN',
        code: this.oldMPIN,
        error: this.oldmpinErr,
        take: this.onOldPinCodeComplete,
      },
      {
        label: 'Enter New M-PIN',
        code: this.newMPIN,
        error: this.newmpinErr,
        take: this.onNewPinCodeComplete,
      },
      {
        label: 'Confirm New M-PIN',
        code: this.confirmMPIN,
        error: this.confirmmpinErr,
        take: this.onConfirmPinCodeComplete,
      },
    ]
  }

  /** True when all three codes are complete and consistent. */
  get loginClicked() {
    const isComplete = [this.oldMPIN, this.newMPIN, this.confirmMPIN].every((code) => this.isFull(code))
    return isComplete && !this.newmpinErr && !this.confirmmpinErr
  }
  private isFull(code: string) {
    return code.length === settings.mpinLength
  }

  onWillEnter() {
    AnalyticsService.setVisitedScreen('CHANGE MPIN', 'CHANGE_MPIN')
    // The success view was covered before it could move on.
    if (this.isChanged) this.goBack()
  }

  onBack() {
    this.goBack()
    return true
  }

  onOldPinCodeComplete(code: string) {
    this.oldMPIN = code
    this.check()
  }
  onNewPinCodeComplete(code: string) {
    this.newMPIN = code
    this.check()
  }
  onConfirmPinCodeComplete(code: string) {
    this.confirmMPIN = code
    this.check()
  }

  private check() {
    const { oldMPIN, newMPIN, confirmMPIN } = this
    const isSame = this.isFull(newMPIN) && newMPIN === oldMPIN
    const isOther = this.isFull(confirmMPIN) && confirmMPIN !== newMPIN
    this.oldmpinErr = ''
    this.newmpinErr = isSame ? 'New MPIN should be different from Old MPIN.' : ''
    this.confirmmpinErr = isOther ? 'Confirm MPIN should be same as New MPIN.' : ''
  }

  async changeSetMPIN() {
    if (this.isSending) return
    dismissError()
    this.isSending = true
    try {
      const { userId: user_id } = g.User
      const record = { user_id, old_mpin: this.oldMPIN, new_mpin: this.newMPIN }
      const reply = await AuthenticationService.changeMPIN(record)
      if (reply.status === 'success') this.succeed()
      else showError(messageOf(reply))
    } catch (reason) {
      this.refuse(reason)
    }
    this.isSending = false
  }

  /** Shows an error about the old M-PIN under its row, and any other error in a toast. */
  private refuse(reason: unknown) {
    // The M-PIN may have been changed: one more tap would send the old one again, until the M-PIN is locked.
    if (reason instanceof Unanswered) this.oldMPIN = this.newMPIN = this.confirmMPIN = ''
    const { code } = readRefusal(reason)
    const isAboutOld = code === c.ECODE_INVALID_MPIN || code === c.ECODE_MPIN_LOCKED_RESET_MPIN
    if (!isAboutOld) return showError(messageOf(reason))
    this.oldMPIN = ''
    this.oldmpinErr = messageOf(reason)
  }

  private succeed() {
    this.isChanged = true
    if (this.lifespan.isAway) toastservice.showAtBottom('M-PIN updated successfully!')
    this.after(2000, this.goBack)
  }

  /** Returns to the previous screen, or without a session to the M-PIN login. Waits for the answer to a change. */
  goBack() {
    if (this.isSending) return
    if (g.User.sessionId) back()
    else root(c.C_S_PAGE_ROUTE_MPIN)
  }
}
