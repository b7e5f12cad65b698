import { toastservice } from '@/core/dialogs'
import { settings } from '@/core/settings'
import type { GuestReply } from '@/shell/public/login/guest'
import { expired } from '@/shell/public/otp/otp-check'
import { OtpStep, type OtpStepOptions } from '@/shell/public/otp/otp-step'

/** After so many resends the user starts again with the mobile number. */
const maxEnableRegenerateOTP = 4

/** The OTP step of the guest sign-up, which limits wrong codes and resends. */
export class GuestOtpStep extends OtpStep<GuestReply> {
  private invalidOTPCnt = 0
  private enableRegenerateOTPAttempt = 0

  constructor(options: Pick<OtpStepOptions<GuestReply>, 'send' | 'verify' | 'destination'>) {
    super({ ...options, alwaysManual: true, keepsCode: true })
  }

  override RegenerateOTP() {
    if (this.enableGenerate) this.enableRegenerateOTPAttempt++
    return super.RegenerateOTP()
  }

  protected override endCountdown() {
    if (this.enableRegenerateOTPAttempt < maxEnableRegenerateOTP) return super.endCountdown()
    this.enableRegenerateOTPAttempt = 0
    this.close()
  }

  override refuse(text: string, isCodeRejected: boolean) {
    if (!isCodeRejected) return super.refuse(text, isCodeRejected)
    this.otp = ''
    if (++this.invalidOTPCnt > settings.otpAttempts) {
      this.invalidOTPCnt = 0
      // The next tick ends the countdown.
      this.timerValue = 0
      toastservice.showAtBottom('All attempts Exhausted kindly click Resend OTP Button.')
    } else if (text === expired) super.refuse(text, isCodeRejected)
    else toastservice.showAtBottom('Invalid OTP entered. Please enter valid OTP')
  }
}
