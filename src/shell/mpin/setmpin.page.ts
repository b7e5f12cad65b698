import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { HttpService, serverMessage } from '@/core/http'
import { AnalyticsService, logError } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { handleChangeError, Unanswered } from '@/services/authentication/refusal'
import { replyText } from '@/services/gateway'
import { root } from '@/ui/stack'
import type { OtpReply } from '../public/otp/otp-check'
import { askForFinger, hasSensor, unrecognised } from '../second-factor/finger'
import { tryAgain } from '../second-factor/refusal'
import { continueAfterOtp } from '../second-factor/registration'
import { contentFile } from '../signin/login-info'
import { setMpinScreen } from './mpin.routes'

/** Lets the user choose an M-PIN during the first login. */
export class SetmpinPage extends Screen<{ id?: string }> {
  newMPIN = ''
  confirmMPIN = ''
  mpinErr = ''
  confirmMpinErr = ''
  isFingerAuthAvailable = false
  isFingerPrintSelected = false
  termsSelected = false
  openTermsconditions = false
  termsConditionData = ''
  /** The M-PIN is set. */
  isVerified = false
  isSending = false
  /** The reply of the OTP check. Its token goes out with the M-PIN, and then on to the authenticator set-up. */
  private readonly otpReply = setMpinScreen.take()

  get isComplete() {
    const rows = [this.newMPIN, this.confirmMPIN]
    return rows.every(({ length }) => length === settings.mpinLength) && this.termsSelected
  }

  async onCreate() {
    this.isFingerAuthAvailable = await hasSensor()
  }

  async onWillEnter() {
    // With the M-PIN already set (back from the second factor), or without a verified OTP, the login starts again.
    if (this.isVerified || !this.otpReply) return root(c.C_S_PAGE_ROUTE_SIGNIN)
    AnalyticsService.setVisitedScreen('SET MPIN', 'SET_MPIN')
    await this.getTermsConditionsData()
  }

  /** The client waits for the answer, and the success view moves on by itself. */
  onBack() {
    return this.isSending || this.isVerified
  }

  async getTermsConditionsData() {
    this.termsConditionData = await contentFile('v1/TermsCondition.txt')
  }

  onNewPinCodeComplete(code: string) {
    this.newMPIN = code
    this.mpinErr = this.confirmMpinErr = ''
  }
  onConfirmPinCodeComplete(code: string) {
    this.confirmMPIN = code
    this.mpinErr = this.confirmMpinErr = ''
  }

  showTermsconditions() {
    this.openTermsconditions = !this.openTermsconditions
  }

  /** The box stays ticked only if the fingerprint is recognised. */
  async checkFingerprint(isOn: boolean) {
    this.isFingerPrintSelected = isOn
    if (!isOn || (await askForFinger()) === 'recognised') return
    this.isFingerPrintSelected = false
    toastservice.showAtBottom(unrecognised)
  }

  private validateMPIN() {
    if (this.newMPIN.length < settings.mpinLength) this.mpinErr = 'Please enter valid MPIN.'
    else if (this.confirmMPIN !== this.newMPIN)
      this.confirmMpinErr = 'Confirm MPIN should be same as New MPIN.'
    return !this.mpinErr && !this.confirmMpinErr
  }

  async setMPIN() {
    const { otpReply } = this
    if (!otpReply || this.isSending || !this.validateMPIN()) return
    this.isSending = true
    try {
      const reply = await send(this.newMPIN, otpReply.data ?? '', this.isFingerPrintSelected)
      if (reply.status && reply.code === 's-101') this.succeed(otpReply)
      else this.refuse(replyText(reply) || tryAgain)
    } catch (reason) {
      logError('SetmpinPage', 'setMPIN', reason)
      const told = handleChangeError('M-PIN', reason)
      if (told instanceof Unanswered) {
        toastservice.showWithButton(told.message)
        root(c.C_S_PAGE_ROUTE_SIGNIN)
      }
      // When offline, the interceptor has shown a toast already.
      else if (d.NetWorkConnected) this.refuse(serverMessage(reason) || tryAgain)
    }
    this.isSending = false
  }

  private refuse(text: string) {
    toastservice.showAtBottom(text)
    // The OTP token has expired, and only a new sign-in can get another.
    if (clsTradingMethod.handleErrorMsges(text)) root(c.C_S_PAGE_ROUTE_SIGNIN)
  }

  private succeed(otpReply: OtpReply) {
    this.isVerified = true
    g.firstMPINSet = true
    this.after(2000, () => continueAfterOtp(otpReply))
  }
}

function send(mpin: string, otp: string, enrolsFinger: boolean) {
  const path = g.Authentication + g.versionId + c.C_S_API_AUTHENTICATION_VERIFY_MPIN_OTP
  return HttpService.postJson<OtpReply>(g.VirtualDirectory, path, {
    user_id: g.User.userId,
    mpin,
    api_key: settings.loginApiKey,
    source: c.PRODUCT_SOURCE,
    otp,
    mobile_udid: enrolsFinger ? d.DeviceUDID : null,
  })
}
