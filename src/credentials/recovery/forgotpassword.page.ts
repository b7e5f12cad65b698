import { ParamService } from '@/core/browser'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { dismissError } from '@/shell/public/login/login'
import { OtpStep } from '@/shell/public/otp/otp-step'
import { changePasswordScreen } from '../credentials.routes'
import { AccountDetails } from './account-details'

/** Verifies the owner of an account by OTP, so that a new password can be set without the old one. */
export class ForgotPassowrd extends Screen {
  readonly details = new AccountDetails(this)
  readonly step = new OtpStep({
    send: () => this.details.askForOtp(),
    verify: (otp) => this.details.verifyOtp(otp),
    alwaysManual: true,
  })

  onCreate() {
    AnalyticsService.setVisitedScreen('FORGOT PASSWORD', 'FORGOT_PASSWORD')
    this.details.userID = g.User.aliasID || (g.User.userId === g.FreeStreamWFHId ? '' : g.User.userId)
  }

  /** After a refused new password the process starts again, with the same details. */
  async onWillEnter() {
    const isRestart = ParamService.page === 'forgotPass'
    ParamService.page = ''
    if (isRestart && this.details.isComplete) await this.verifyDetails()
  }

  onWillLeave() {
    dismissError()
  }

  onBack() {
    if (!this.step.ShowOTPConfirm) return false
    dismissError()
    this.step.close()
    return true
  }

  async verifyDetails() {
    if (await this.details.verifyDetails()) this.step.open()
  }

  async gotoChangePassword() {
    const reply = await this.step.verifyOTP()
    if (!reply) return
    const { id: userId, mobile } = this.details
    changePasswordScreen.go({ pageSource: 'forgotPass', userId, mobile, otp: reply.data ?? '' })
  }
}
