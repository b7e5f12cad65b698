import { onScopeDispose } from 'vue'
import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { nextCode, readsMessages } from '@/platform/text-message'
import type { ApiResponse } from '@/services/gateway'
import { dismissError, messageOf, showError, tryAgain } from '../../second-factor/refusal'
import { expired, incorrect, rejectionText, type OtpReply } from './otp-check'

export interface OtpStepOptions<Reply = OtpReply> {
  /** Asks the gateway to send an OTP. A rejection, or a status other than "success", is shown in a toast. */
  send(): Promise<{ status?: unknown }>
  /** Sends the typed code to the gateway; usually `checkOtp`. */
  verify(otp: string): Promise<Reply>
  /** Returns the destination line; see `setTextDescription`. */
  destination?(): string
  /** Opens on manual entry even when the broker has switched SMS reading on. */
  alwaysManual?: boolean
  /** Keeps the typed code when the countdown ends. */
  keepsCode?: boolean
  /** Shows a rejected code in the error line under the field instead of a toast. */
  errorsInLine?: boolean
}

/**
 * State of a one-time password (OTP) step: sending, the countdown to a resend, entry and verification. A screen shows
 * `otp-step.component.vue` while `ShowOTPConfirm` is true, and creates the step as a field, so that it is closed when
 * the screen is destroyed. A screen that words rejections in its own way overrides `refuse`.
 */
export class OtpStep<Reply extends ApiResponse = OtpReply> extends Model {
  ShowOTPConfirm = false
  /** True for the entry view, false for the view that waits for the SMS. */
  enterManualOTP = false
  otp = ''
  /** The code has come out of a text message: the view then verifies it as if the user had tapped the button. */
  isRead = false
  otpErr = ''
  /** The destination line. */
  sentTo = ''
  /** The gateway could not send the code, so nothing may say that it has been sent. */
  hasFailed = false
  /** Seconds until a resend is allowed. */
  timerValue = 0
  enableGenerate = false
  isVerifying = false
  /** Single sign-on: the code may have any length, and resending is up to the provider. */
  skipvalid = false
  private tick?: ReturnType<typeof setTimeout>
  /** Incremented to end the wait for a text message. */
  private waits = 0
  /** Incremented by `close`, so that a late reply is not applied to a step that was closed, or opened again. */
  private closings = 0

  constructor(private readonly options: OtpStepOptions<Reply>) {
    super()
    onScopeDispose(this.close, true)
  }

  get enableVerifyOtp() {
    return this.skipvalid ? this.otp.length > 0 : this.otp.length === 6
  }

  /** Shows the step and restarts the countdown without sending, for a screen whose own request has sent the OTP. */
  open() {
    dismissError()
    this.ShowOTPConfirm = true
    this.enableGenerate = this.hasFailed = false
    this.enterManualOTP ||= this.options.alwaysManual || !settings.readsOtpMessages || !readsMessages
    this.checkOTPEnter('')
    this.sentTo = this.options.destination?.() ?? ''
    this.timerValue = settings.otpSeconds
    this.startTimer(Date.now() + this.timerValue * 1000)
    this.waits++
    if (!this.enterManualOTP) void this.retrieveSMS()
  }

  /** Without the message, or without the user's permission to read it, the code is typed. */
  private async retrieveSMS() {
    const { waits } = this
    this.isRead = false
    const code = await nextCode().catch(() => '')
    if (waits !== this.waits || this.otp) return
    this.EnterManualOTP()
    this.checkOTPEnter(code)
    this.isRead = code !== ''
  }

  async sendOTP() {
    const { closings } = this
    this.open()
    const failure = await this.options
      .send()
      .then((reply) => reply.status !== 'success' && messageOf(reply), messageOf)
    if (!failure || closings !== this.closings) return
    toastservice.showAtBottom(failure)
    // No code has gone out, so the user need not wait for the countdown.
    this.enableGenerate = this.hasFailed = true
  }

  /** Ticks once a second. The resend is allowed one tick after the count has reached 0. */
  private startTimer(endsAt: number) {
    clearTimeout(this.tick)
    this.tick = setTimeout(() => {
      if (this.timerValue > 0) {
        // iOS suspends timers in the background, so the count also follows the clock.
        const secondsLeft = Math.max(0, Math.ceil((endsAt - Date.now()) / 1000))
        this.timerValue = Math.min(this.timerValue - 1, secondsLeft)
        this.startTimer(endsAt)
      } else this.endCountdown()
    }, 1000)
  }

  protected endCountdown() {
    this.enableGenerate = true
    if (!this.options.keepsCode) this.otp = ''
  }

  RegenerateOTP() {
    if (this.enableGenerate) return this.sendOTP()
  }

  EnterManualOTP() {
    this.enterManualOTP = true
    this.checkOTPEnter('')
  }

  /** Keeps only the digits: a code pasted from an SMS may contain blanks. */
  checkOTPEnter(text: string) {
    this.otp = text.replace(/\D/g, '').slice(0, 6)
    this.otpErr = ''
  }

  /**
   * Verifies the typed code. Returns the gateway's reply and closes the step when the code is accepted. Returns
   * undefined when it is not (the user has been told why), on a second tap, and when the step was closed meanwhile.
   */
  async verifyOTP(): Promise<Reply | undefined> {
    if (this.isVerifying) return undefined
    const { closings } = this
    dismissError()
    this.isVerifying = true
    const verdict = await verdictOf(() => this.options.verify(this.otp))
    if (closings !== this.closings) return undefined
    this.isVerifying = false
    if (!('reply' in verdict)) {
      this.refuse(verdict.text, verdict.isCodeRejected)
      return undefined
    }
    this.close()
    return verdict.reply
  }

  /** Shows why verification failed. `isCodeRejected` is false when the gateway never judged the code. */
  refuse(text: string, isCodeRejected: boolean) {
    const { errorsInLine } = this.options
    if (isCodeRejected && (errorsInLine || text === expired)) this.otp = ''
    if (errorsInLine) this.otpErr = text === incorrect ? 'Incorrect OTP' : withResendHint(text)
    else showError(withResendHint(text))
  }

  close() {
    this.ShowOTPConfirm = this.enableGenerate = this.isVerifying = false
    this.closings++
    this.waits++
    clearTimeout(this.tick)
  }
}

export const withResendHint = (text: string) =>
  text === expired ? `${text} Try with new OTP by using ‘Resend New OTP' option.` : text

type Verdict<Reply> = { reply: Reply } | { text: string; isCodeRejected: boolean }

async function verdictOf<Reply extends ApiResponse>(verify: () => Promise<Reply>): Promise<Verdict<Reply>> {
  try {
    const reply = await verify()
    if (reply.status !== 'success') return { text: incorrect, isCodeRejected: true }
    return reply.code === 's-101' ? { reply } : { text: tryAgain, isCodeRejected: false }
  } catch (error) {
    logError('OtpStep', 'verifyOTP', error)
    const text = rejectionText(error)
    return { text: text ?? tryAgain, isCodeRejected: text !== undefined }
  }
}
