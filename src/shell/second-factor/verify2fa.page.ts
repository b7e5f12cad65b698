import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { AuthenticationService, type LoginRecord } from '../session'
import { settled } from '@/ui/stack'
import { askForFinger, hasSensor } from './finger'
import { refuseMpin } from './mpin-refusal'
import { completeWithOtp } from './otp-login'
import { OtpStep } from './otp-step'
import { askAdministrator } from './refusal'
import { askForAuthenticatorCode, hasAuthenticator, registration, tokenLogin } from './registration'
import { sentTo } from './sent-to'

/** Completes a login whose first step the gateway has answered with a registration: by finger, M-PIN, OTP or TOTP. */
export class Verify2FAPage extends Screen {
  readonly step = new OtpStep()
  /** The first factor. */
  loginType = ''
  isTOTPEnabled = false
  isFingerAuthAvailable = false
  isVerified = false
  readonly mpinLength = c.MPIN_LENGTH
  mpinValue = ''
  mpinError = ''
  reKycErr = false

  get sentTo() {
    return sentTo()
  }
  get asksMpin() {
    return this.loginType === 'FINGERPRINT'
  }
  get code() {
    return this.isTOTPEnabled ? 'TOTP' : 'OTP'
  }
  /** "Biometric or OTP" */
  get factors() {
    return [this.asksMpin && 'MPIN', this.isFingerAuthAvailable && 'Biometric', this.code]
      .filter(Boolean)
      .join(' or ')
  }

  async onWillEnter() {
    AnalyticsService.setVisitedScreen('VERIFY 2FA', 'VERIFY_2FA')
    this.isTOTPEnabled = hasAuthenticator(registration())
    this.loginType = g.loginType
    this.mpinValue = ''
    const isQuick = ['MPIN', 'FINGERPRINT'].includes(this.loginType)
    if (!this.isTOTPEnabled && !isQuick) void this.verify('OTP')
    if (this.loginType === 'MPIN' && Number(registration().fingerprint_enabled)) await this.offerFinger()
  }

  onBack() {
    const isTyping = this.step.ShowOTPConfirm && !this.isVerified
    if (isTyping) this.goBackOTP()
    return isTyping
  }

  goBackOTP() {
    this.step.close()
  }

  onDestroy() {
    this.step.close()
  }

  /** Who has left the screen no longer wants to be taken on. */
  private get isLeft() {
    return this.lifespan.phase === 'left' || this.lifespan.phase === 'gone'
  }

  async offerFinger() {
    this.isFingerAuthAvailable = await hasSensor()
    if (this.isFingerAuthAvailable && !this.isLeft) await this.showFingerAunthenticate()
  }

  verify(kind: 'OTP' | 'TOTP') {
    if (kind === 'TOTP') return askForAuthenticatorCode()
    return this.step.sendOTP()
  }

  async verifyOTP() {
    this.isVerified = true
    await completeWithOtp(this.step)
    this.isVerified = false
  }

  async onPinCodeComplete(code: string) {
    this.mpinError = ''
    this.reKycErr = false
    this.mpinValue = code
    await this.validateMPIN()
  }

  async validateMPIN() {
    // The registration goes when the session opens.
    const { user_id = g.User.userId } = registration()
    await this.complete(tokenLogin('MPIN', this.mpinValue.trim()), (reason) => {
      this.mpinValue = ''
      Object.assign(this, refuseMpin(reason, mpinTexts))
    })
    if (g.User.sessionId) await LocalStorageService.setItem(`${c.LOCAL_STORAGE_MPIN_TYPE}_${user_id}`, 'MPIN')
  }

  async showFingerAunthenticate() {
    const answer = await askForFinger()
    if (answer === 'missing') {
      this.isFingerAuthAvailable = false
      toastservice.showAtBottom(unrecognised)
    }
    if (answer !== 'recognised' || this.isLeft) return
    await this.complete(tokenLogin('FINGERPRINT', d.DeviceUDID), () =>
      toastservice.showAtBottom(unrecognised),
    )
  }

  /**
   * Sends the second step. The session service opens the first screen, or says why there is none; in either case
   * nothing is left to wait for.
   */
  private async complete(login: LoginRecord, refused: (reason: unknown) => unknown) {
    this.isVerified = true
    try {
      await AuthenticationService.login(login)
      await settled()
    } catch (reason) {
      if (!this.isLeft) await refused(reason)
    }
    this.isVerified = false
  }
}

const unrecognised = 'Unable to verify Fingerprint authentication'

const mpinTexts = {
  [c.ECODE_MPIN_LOCKED_RESET_MPIN]:
    'No more attempts left. Try resetting your M-PIN to unlock and access your account!',
  [c.ECODE_RESPONSE_FAILURE]: askAdministrator,
}
