import { BackButtonService } from '@/core/browser'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { settled } from '@/ui/stack'
import { LoginOtpStep } from './login-otp-step'
import { completeWithOtp } from './otp-login'
import { dismissError } from './refusal'

/**
 * Base class of the login screens. Each shows one of three views: its own form, the OTP step, or the verifying view.
 */
export abstract class LoginScreen<Params extends object = object> extends Screen<Params> {
  readonly step = new LoginOtpStep()
  /** A login or verification request is running. */
  isVerified = false
  /** The user is suspended and can be re-activated. */
  reKycErr = false

  /** The broker's configuration may arrive after the screen. */
  get mpinLength() {
    return settings.mpinLength
  }

  onWillLeave() {
    this.step.close()
  }

  /** Shows the verifying view while `work` runs, however it ends. Does nothing when another request is running. */
  protected async whileVerifying(work: () => Promise<unknown>) {
    if (this.isVerified) return
    dismissError()
    this.isVerified = true
    try {
      await work()
      // Keep the verifying view until the next screen is shown, so that the form does not flash.
      await settled()
    } finally {
      this.isVerified = false
    }
  }

  verifyOTP() {
    return this.whileVerifying(() => completeWithOtp(this.step))
  }

  goBackOTP() {
    dismissError()
    this.step.close()
  }

  /** The back key on a first login screen: closes the OTP entry if it is open, else offers to exit the app. */
  protected leaveStepOrApp(screen: 'SIGNIN' | 'MPIN') {
    const { step } = this
    if (step.ShowOTPConfirm && step.enterManualOTP && !this.isVerified) {
      this.goBackOTP()
      step.enterManualOTP = false
    } else void BackButtonService.backButton(screen)
  }
}
