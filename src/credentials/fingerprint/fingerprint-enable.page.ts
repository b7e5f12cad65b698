/*
 * Sends the logged-in user an OTP, checks it and then enables fingerprint login for the saved user
 * record. OtpStep runs the sending and checking through callbacks into the page, and the data of
 * its accepted reply goes to enableFingerprint. The record is loaded in onWillEnter and has to be
 * there before an accepted code can have an effect.
 */
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { RestApiService } from '@/services/authentication'
import { messageOf } from '@/shell/public/login/login'
import { savedUser, type SavedUserRecord } from '@/shell/public/login/saved-user'
import { checkOtp } from '@/shell/public/otp/otp-check'
import { maskedAddress, maskedNumber, setTextDescription } from '@/shell/public/otp/otp-destination'
import { OtpStep } from '@/shell/public/otp/otp-step'
import { openPreferredPage } from '@/shell/public/user/landing-page'
import { getUserProfileData } from '@/shell/public/user/user-profile'
import { backTo } from '@/ui/stack'
import { fingerprintEnableScreen } from '../credentials.routes'
import { enableFingerprint } from '../public/fingerprint-login'

const mask = '********'

/** Lets the logged-in user log in by fingerprint or face on this phone, after an OTP. */
export class FingerPrintEnablePage extends Screen {
  private readonly isFromOffer = fingerprintEnableScreen.take() === 'fngpopup'
  private user?: SavedUserRecord
  isSending = false
  /**
   * The callbacks read the user and g.User when they run, not when the step is built, because both
   * may be filled in later.
   */
  readonly step = new OtpStep({
    send: () => this.askForOtp(),
    verify: (otp) => checkOtp(otp, this.user?.userId, g.User.mobile),
    destination: () => (g.User.mobile ? setTextDescription(g.User.mobile, g.User.email, mask) : ''),
    errorsInLine: true,
  })

  get userId() {
    return this.user?.aliasID || this.user?.userId || ''
  }
  get email() {
    const { mobile, email } = g.User
    return mobile ? maskedAddress(email) || '*****' : email
  }
  get mobile() {
    return maskedNumber(g.User.mobile, mask)
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('FINGERPRINT ENABLE', 'FINGERPRINT_ENABLE')
  }

  async onWillEnter() {
    // Not awaited, so loading the saved user does not wait for the profile.
    if (!g.User.mobile && !g.User.email) void getUserProfileData()
    this.user = await savedUser(g.User.userId)
  }

  onBack() {
    // Back first closes an open OTP entry; only without one does it return false.
    if (!this.step.ShowOTPConfirm) return false
    this.step.close()
    return true
  }

  sendOTP() {
    return this.step.sendOTP()
  }

  private async askForOtp() {
    const reply = await RestApiService.getForgotPasswordOtpResponse({ user_id: this.user?.userId ?? '' })
    // Any other status keeps its fields, but its error text is replaced by this fixed one.
    return reply.status === 'success' ? reply : { ...reply, errorString: 'Error while generating otp' }
  }

  async verifyOTPRestAPI() {
    const reply = await this.step.verifyOTP()
    if (!reply || !this.user) return
    this.isSending = true
    try {
      await enableFingerprint(this.user, reply.data ?? '')
    } catch (reason) {
      // This return skips the success message and the navigation, yet the finally block still
      // resets isSending.
      return toastservice.showAtBottom(messageOf(reason))
    } finally {
      this.isSending = false
    }
    toastservice.showAtBottom('Fingerprint/FaceID login is now enable on your device.')
    g.logManager.writeUserAnalytics(
      'FingerprintEnablePage',
      'FingerPrint Enable Success',
      'ENALBE',
      'Success',
    )
    // Fingerprint login is already enabled here; a user who has moved on is only spared the
    // navigation.
    if (this.lifespan.isAway) return
    if (this.isFromOffer) await openPreferredPage()
    else backTo('settings')
  }
}
