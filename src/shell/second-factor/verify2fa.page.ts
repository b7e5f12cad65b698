import { BackButtonService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { d, g } from '@/core/state'
import { back } from '@/ui/stack'
import { AuthenticationService, type LoginRecord } from '../session'
import { askForFinger, hasSensor, unrecognised } from './finger'
import { LoginScreen } from './login-screen'
import { rememberTab } from './login-tab'
import { askAdministrator, refuseMpin } from './refusal'
import { askForAuthenticatorCode, hasAuthenticator, registration, tokenLogin } from './registration'

/** The second step of a login, by fingerprint, M-PIN, OTP or TOTP. */
export class Verify2FAPage extends LoginScreen {
  /** The first factor. */
  loginType = ''
  isTOTPEnabled = false
  isFingerAuthAvailable = false
  mpinValue = ''
  mpinError = ''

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
    if (this.loginType === 'MPIN' && registration().fingerprint_enabled)
      await this.verifyFingerPrintAvalOnDevice()
  }

  /** A running request may still open a session, so the user must not go back and start another login. */
  onBack() {
    if (this.isVerified) void BackButtonService.backButton('SIGNIN')
    else if (this.step.ShowOTPConfirm) this.goBackOTP()
    else return false
    return true
  }

  goBack() {
    back()
  }

  private async verifyFingerPrintAvalOnDevice() {
    this.isFingerAuthAvailable = await hasSensor()
    if (this.isFingerAuthAvailable && !this.lifespan.isAway) await this.showFingerAunthenticate()
  }

  verify(kind: 'OTP' | 'TOTP') {
    if (kind === 'TOTP') return askForAuthenticatorCode()
    return this.step.sendOTP()
  }

  async onPinCodeComplete(code: string) {
    this.mpinError = ''
    this.reKycErr = false
    this.mpinValue = code
    await this.validateMPIN()
  }

  private async validateMPIN() {
    await this.complete(tokenLogin('MPIN', this.mpinValue.trim()), (reason) =>
      Object.assign(this, refuseMpin(reason, mpinTexts)),
    )
    this.mpinValue = ''
    if (g.User.sessionId) rememberTab(g.User.userId, 'MPIN')
  }

  async showFingerAunthenticate() {
    const answer = await askForFinger('')
    if (answer === 'missing') {
      this.isFingerAuthAvailable = false
      toastservice.showAtBottom(unrecognised)
    }
    if (answer !== 'recognised' || this.lifespan.isAway) return
    await this.complete(tokenLogin('FINGERPRINT', d.DeviceUDID), () =>
      toastservice.showAtBottom(unrecognised),
    )
  }

  /** Sends the second step. On success `login` opens the first screen. */
  private complete(login: LoginRecord, refused: (reason: unknown) => unknown) {
    return this.whileVerifying(() =>
      AuthenticationService.login(login).catch((reason: unknown) => this.lifespan.isAway || refused(reason)),
    )
  }
}

const mpinTexts = {
  [c.ECODE_MPIN_LOCKED_RESET_MPIN]:
    'No more attempts left. Try resetting your M-PIN to unlock and access your account!',
  [c.ECODE_RESPONSE_FAILURE]: askAdministrator,
}
