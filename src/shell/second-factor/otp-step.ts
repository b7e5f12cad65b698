import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { AuthenticationService } from '../session'
import { expired } from './otp-check'
import { messageOf } from './refusal'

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
  /** Seconds until a new one may be asked for. */
  timerValue = 0
  enableGenerate = false
  /** Single sign-on: the password may have any length, and the provider sends new ones. */
  skipvalid = false
  private isSending = false
  private tick?: ReturnType<typeof setTimeout>

  get enableVerifyOtp() {
    const { length } = this.otp.trim()
    return this.skipvalid ? length > 0 : length === 6
  }

  sendOTP() {
    this.ShowOTPConfirm = true
    if (!settings.readsOtpMessages) this.EnterManualOTP()
    this.timerValue = settings.otpSeconds
    this.startTimer()
    return this.send()
  }

  private async send() {
    if (this.isSending) return
    this.isSending = true
    try {
      const { status } = await AuthenticationService.OtpGenerate({})
      if (status === 'success') this.enableGenerate = false
    } catch (reason) {
      if (this.ShowOTPConfirm) toastservice.showAtBottom(messageOf(reason))
    } finally {
      this.isSending = false
    }
  }

  /** One tick a second. The last one comes after the count has stood at 0 for a second. */
  startTimer() {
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
    this.otp = ''
    this.otpErr = ''
  }

  checkOTPEnter() {
    this.otpErr = ''
  }

  /** Says why the password was not taken; the message stays until it has been read. */
  refuse(text: string) {
    this.otpErr = 'Please check the OTP.'
    const advice = text === expired ? ` Try with new OTP by using ‘Resend New OTP' option.` : ''
    toastservice.showWithButton(text + advice)
  }

  close() {
    this.ShowOTPConfirm = this.enableGenerate = false
    clearTimeout(this.tick)
  }
}
