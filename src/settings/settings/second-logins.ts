import { AlertService, toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { totpScreen } from '@/credentials/credentials.routes'
import { disableFingerprint } from '@/credentials/public/fingerprint-login'
import { disableTotp } from '@/credentials/public/totp'
import { biometrics } from '@/platform/senses/biometrics'
import { RestApiService } from '@/services/authentication'
import { savedUser } from '@/shell/public/login/saved-user'
import { checkOtp } from '@/shell/public/otp/otp-check'
import { setTextDescription } from '@/shell/public/otp/otp-destination'
import { OtpStep } from '@/shell/public/otp/otp-step'
import { getUserProfileData, isProfileKnown } from '@/shell/public/user/user-profile'
import { go } from '@/ui/stack'

const ask = (title: string, message: string) => askToGoOn(title, message, ['Yes', 'No'])

/**
 * The switches for fingerprint login and authenticator codes. They show what this phone has stored about the user, so
 * a set-up that is abandoned, or a question that is closed, leaves them as they were.
 */
export class SecondLogins extends Model {
  isFingerAuthAvailable = false
  fingetPrintStatus = false
  totpStatus = false
  /** The gateway is being asked to switch one of them off. */
  isBusy = false
  /** The OTP has been accepted, and the screen for the authenticator is about to open. */
  isLeaving = false

  readonly otpStep = new OtpStep({
    send: () => RestApiService.getForgotPasswordOtpResponse({ user_id: g.User.userId }),
    verify: (otp) => checkOtp(otp, undefined, g.User.mobile),
    destination: () => setTextDescription(g.User.mobile, g.User.email, '********'),
  })

  /** The OTP step stands in place of the settings. */
  get isAsking() {
    return this.isLeaving || this.otpStep.isVerifying || this.otpStep.ShowOTPConfirm
  }

  /** To be called each time the screen comes into view. */
  async verifyFingerPrintAvalOnDevice() {
    this.isLeaving = false
    this.isFingerAuthAvailable = await biometrics.available().catch(() => false)
    const user = await savedUser(g.User.userId)
    if (!user) {
      toastservice.showAtBottom('User Details not found!')
      return
    }
    this.fingetPrintStatus = user.Fingerprint === 'Y'
    this.totpStatus = user.TOTPEnable === 'Y'
  }

  /** One-time passwords go to the registered number. The login may have failed to load the profile. */
  async checkMobile() {
    const { sessionId } = g.User
    if (!g.User.mobile) await getUserProfileData()
    if (!g.User.mobile && isProfileKnown() && g.User.sessionId === sessionId)
      void AlertService.showAlert('Mobile number not set. Kindly contact administrator.')
  }

  async onFingerPrintChange(isOn: boolean) {
    if (this.isBusy || isOn === this.fingetPrintStatus) return
    if (isOn) return go('fingerprint-enable')
    const question = 'Do you want to disable Fingerprint/FaceID?'
    if (await ask('Fingerprint / FaceID', question)) await this.disableFingerPrint()
  }

  private async disableFingerPrint() {
    g.logManager.writeUserAnalytics('SettingPage', 'Finger Print Disable', 'FingerPrintChange')
    const isDone = await this.whileBusy(disableFingerprint)
    if (isDone) this.fingetPrintStatus = false
    else toastservice.showAtBottom('Failed to disable Fingerprint/FaceID. Please try again.')
  }

  async onTOTPChange(isOn: boolean) {
    if (this.isBusy || isOn === this.totpStatus) return
    if (isOn) return this.otpStep.sendOTP()
    if (await ask('TOTP', 'Do you want to disable TOTP?')) await this.getTOTPRequest()
  }

  private async getTOTPRequest() {
    g.logManager.writeUserAnalytics('SettingPage', 'TOTP Disable', 'onTOTPChange')
    let message = ''
    const isDone = await this.whileBusy(async () => (message = await disableTotp()))
    if (isDone) this.totpStatus = false
    toastservice.showAtBottom(isDone ? message || 'TOTP is disabled.' : 'Failed to Disable TOTP Setting')
  }

  /** Resolves with false when the work fails or another is still running. */
  private async whileBusy(work: () => Promise<unknown>) {
    if (this.isBusy) return false
    this.isBusy = true
    try {
      await work()
      return true
    } catch {
      return false
    } finally {
      this.isBusy = false
    }
  }

  /** The authenticator is set up on a screen of its own, with the token of the accepted OTP. */
  async verifyOTP() {
    const reply = await this.otpStep.verifyOTP()
    if (!reply) return
    this.isLeaving = true
    totpScreen.go({ page: 'SETTINGS', reply })
  }
}
