import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { AuthenticationService } from '../session'
import { expired } from './otp-check'
import { complain, messageOf, withdrawComplaint } from './refusal'
import { setTextDescription } from './sent-to'

/**
 * The one-time password of a login: has it sent, counts down to when a new one may be asked for, and takes it. What
 * it is good for is the screen's business.
 */
export class OtpStep extends Model {
  ShowOTPConfirm = false
  /** The client types it; else the app waits for the message. */
  enterManualOTP = false
  otp = ''
  otpErr = ''
  /** Where it has gone. */
  sentTo = ''
  /** Seconds until a new one may be asked for. */
  timerValue = 0
  enableGenerate = false
  /** Single sign-on: the password may have any length, and the provider sends new ones. */
  skipvalid = false
  private tick?: ReturnType<typeof setTimeout>

  get enableVerifyOtp() {
    return this.skipvalid ? this.otp.length > 0 : this.otp.length === 6
  }

  async sendOTP() {
    withdrawComplaint()
    this.ShowOTPConfirm = true
    this.enableGenerate = false
    this.enterManualOTP ||= !settings.readsOtpMessages
    this.checkOTPEnter('')
    this.sentTo = setTextDescription()
    this.timerValue = settings.otpSeconds
    this.startTimer()
    const failure = await AuthenticationService.OtpGenerate({}).then(
      (reply) => reply.status !== 'success' && messageOf(reply),
      messageOf,
    )
    if (failure && this.ShowOTPConfirm) toastservice.showAtBottom(failure)
  }

  /** One tick a second. The last one comes after the count has stood at 0 for a second. */
  private startTimer() {
    clearTimeout(this.tick)
    this.tick = setTimeout(() => {
      if (this.timerValue > 0) {
        this.timerValue--
        this.startTimer()
      } else {
        this.enableGenerate = true
        this.otp = ''
      }
    }, 1000)
  }

  RegenerateOTP() {
    if (this.enableGenerate) return this.sendOTP()
  }

  EnterManualOTP() {
    this.enterManualOTP = true
    this.checkOTPEnter('')
  }

  /** What is pasted from a message may bring blanks along. */
  checkOTPEnter(text: string) {
    this.otp = text.replace(/\D/g, '').slice(0, 6)
    this.otpErr = ''
  }

  /** Says why the password was not taken. A lost line is not its fault: it may be sent again as it is. */
  refuse(text: string, isJudged: boolean) {
    this.otpErr = isJudged ? 'Please check the OTP.' : ''
    complain(text === expired ? `${text} Try with new OTP by using ‘Resend New OTP' option.` : text)
  }

  close() {
    this.ShowOTPConfirm = this.enableGenerate = false
    clearTimeout(this.tick)
  }
}
