import { BackButtonService } from '@/core/browser'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { settled } from '@/ui/stack'
import { completeWithOtp } from './otp-login'
import { OtpStep } from './otp-step'
import { withdrawComplaint } from './refusal'

/**
 * A screen that takes a factor of a login. It shows one of three things: its own form, the step of a one-time password,
 * or that the gateway is being asked.
 */
export abstract class LoginScreen<Params extends object = object> extends Screen<Params> {
  readonly step = new OtpStep()
  /** A factor is on its way to the gateway. */
  isVerified = false
  /** The client is suspended and can be re-activated. */
  reKycErr = false

  /** The broker's configuration may arrive after the screen. */
  get mpinLength() {
    return settings.mpinLength
  }

  /** Who has left the screen no longer wants to be taken on. */
  protected get isLeft() {
    return this.lifespan.phase === 'left' || this.lifespan.phase === 'gone'
  }

  onWillLeave() {
    this.step.close()
  }

  /** Only one factor is under way at a time; however it ends, the waiting ends with it. */
  protected async whileVerifying(work: () => Promise<unknown>) {
    if (this.isVerified) return
    withdrawComplaint()
    this.isVerified = true
    try {
      await work()
      // The form must not show while the next screen is on its way.
      await settled()
    } finally {
      this.isVerified = false
    }
  }

  verifyOTP() {
    return this.whileVerifying(() => completeWithOtp(this.step))
  }

  goBackOTP() {
    withdrawComplaint()
    this.step.close()
  }

  /** The back key where a login begins: out of a one-time password that is being typed, else out of the app. */
  protected leaveStepOrApp(screen: 'SIGNIN' | 'MPIN') {
    const { step } = this
    if (step.ShowOTPConfirm && step.enterManualOTP && !this.isVerified) {
      this.goBackOTP()
      step.enterManualOTP = false
    } else void BackButtonService.backButton(screen)
  }
}
