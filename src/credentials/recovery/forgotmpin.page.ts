import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { RestApiService } from '@/services/authentication'
import { Unanswered } from '@/services/authentication/refusal'
import { dismissError, messageOf, readyToLogIn, rememberTab, showError } from '@/shell/public/login/login'
import { savedUser, type SavedUserRecord } from '@/shell/public/login/saved-user'
import { OtpStep } from '@/shell/public/otp/otp-step'
import { backTo } from '@/ui/stack'
import { AccountDetails } from './account-details'

/** Sets a new M-PIN in place of a forgotten or locked one, after an OTP. */
export class ForgetMpinPage extends Screen {
  readonly details = new AccountDetails(this)
  readonly step = new OtpStep({
    send: () => sendAgain(this.details.id),
    verify: (otp) => this.details.verifyOtp(otp),
    alwaysManual: true,
  })
  /** What is shown while the OTP step is closed. */
  view: 'details' | 'mpin' | 'done' = 'details'
  newMPIN = ''
  confirmMPIN = ''
  confirmMpinErr = ''
  isSending = false
  /** The token of the verified OTP. */
  private otpValue = ''
  private user?: SavedUserRecord

  get disclaimerText() {
    return (
      settings.loginNotes?.forgotmpin ||
      'The new MPIN should be different from last 5 MPIN’s. If the entered MPIN does not meet this criterion then the entire process will be reinitiated with a new OTP.'
    )
  }

  get rows() {
    return [
      { label: 'Enter New M-Pin', code: this.newMPIN, take: this.onNewPinCodeComplete },
      {
        label: 'Confirm New M-Pin',
        code: this.confirmMPIN,
        error: this.confirmMpinErr,
        take: this.onConfirmPinCodeComplete,
      },
    ]
  }

  /** Both M-PINs are complete. */
  get loginClicked() {
    return [this.newMPIN, this.confirmMPIN].every(({ length }) => length === settings.mpinLength)
  }

  async onCreate() {
    AnalyticsService.setVisitedScreen('FOREGT MPIN', 'FOREGT_MPIN')
    rememberTab(g.User.userId, 'MPIN')
    this.user = await savedUser(g.User.userId)
    if (this.user) this.details.userID ||= this.user.aliasID || this.user.userId
  }

  onWillLeave() {
    this.step.close()
    dismissError()
  }

  onBack() {
    if (this.view !== 'done' && !this.isSending) this.goBack()
    return true
  }

  goBack() {
    backTo('mpinlogin')
  }

  async verifyDetails() {
    if (await this.details.verifyDetails()) this.step.open()
  }

  async verifyOTPRestAPI() {
    const reply = await this.step.verifyOTP()
    if (!reply) return
    this.otpValue = reply.data ?? ''
    this.emptyBoxes()
    this.view = 'mpin'
  }

  onNewPinCodeComplete(code: string) {
    this.newMPIN = code
    this.confirmMpinErr = ''
  }
  onConfirmPinCodeComplete(code: string) {
    this.confirmMPIN = code
    this.confirmMpinErr = ''
  }
  private emptyBoxes() {
    this.newMPIN = this.confirmMPIN = ''
  }

  async changeSetMPIN() {
    if (this.isSending || !this.loginClicked) return
    if (this.newMPIN !== this.confirmMPIN) {
      this.confirmMpinErr = 'Confirm M-PIN should be same as New M-PIN.'
      return this.emptyBoxes()
    }
    dismissError()
    this.isSending = true
    try {
      const reply = await RestApiService.getForgotMpinResponse({
        user_id: this.details.id,
        otp: this.otpValue,
        mpin: this.newMPIN,
        mobile_udid: this.enrolledDevice(),
      })
      if (reply.status !== 'success' || reply.code !== 's-101') throw reply
      this.view = 'done'
      this.after(2000, this.goBack)
    } catch (reason) {
      if (reason instanceof Unanswered) {
        toastservice.showWithButton(reason.message)
        this.emptyBoxes()
      } else if (!this.lifespan.isAway) this.refuse(reason)
    } finally {
      this.isSending = false
    }
  }

  /** The phone's id keeps a fingerprint login that the user has set up here. Another account must not get one unasked. */
  private enrolledDevice() {
    const { userId = '', aliasID = '', Fingerprint } = this.user ?? {}
    const isOwn = [userId, aliasID].some((id) => id && id.toUpperCase() === this.details.id)
    return isOwn && Fingerprint === 'Y' ? d.DeviceUDID : null
  }

  /** The token counts once, so a refused M-PIN needs a new OTP. Without an answer of the gateway the user may try again. */
  private refuse(reason: unknown) {
    const text = messageOf(reason).trim()
    if (typeof reason === 'string') return toastservice.showAtBottom(text)
    if (text === 'MPIN cannot be same as last 5 mpin') this.emptyBoxes()
    if (overTokens.includes(text)) this.after(2000, this.startAgain)
    void showError(shownTexts[text] ?? text)?.result.then((isTapped) => {
      if (isTapped && !this.lifespan.isAway) return this.step.sendOTP()
    })
  }

  /** Returns to the details, unless the user has already asked for another OTP. */
  private startAgain() {
    if (!this.step.ShowOTPConfirm) this.view = 'details'
  }
}

async function sendAgain(user_id: string) {
  await readyToLogIn()
  return RestApiService.getForgotMpinOtpResponse({ user_id })
}

const overTokens = [
  'Incorrect OTP.',
  'OTP should be Numeric and should not contain special characters or underscores.',
]
const shownTexts: Record<string, string> = {
  ...Object.fromEntries(overTokens.map((text) => [text, 'Enter OTP is Invalid. Kindly regenerate OTP.'])),
  'MPIN cannot be same as last 5 mpin': 'M-PIN cannot be same as last 5 M-PIN',
}
