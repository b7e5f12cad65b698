import { BrowserService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { copyText } from '@/platform/clipboard'
import { phoneKind } from '@/platform/runtime'
import { RestApiService } from '@/services/authentication'
import { registerTotp, verifyTotp, type TotpRegistration } from '@/services/authentication/recovery'
import {
  dismissError,
  login,
  messageOf,
  readyToLogIn,
  registration,
  returnToLogin,
  tokenLogin,
} from '@/shell/public/login/login'
import { checkOtp } from '@/shell/public/otp/otp-check'
import { OtpStep } from '@/shell/public/otp/otp-step'
import { back, settled } from '@/ui/stack'
import { totpScreen } from '../credentials.routes'
import { markTotp } from '../public/totp'
import { authenticators, type Authenticator } from './authenticators'

/** Sets up an authenticator app and checks its codes (TOTPs), during a login or from the settings. */
export class TOTPpage extends Screen {
  private readonly request = totpScreen.take()
  /** "FORGOTTOTP": a login that has replaced the lost authenticator. */
  mode: 'FIRSTTIME' | 'TOTPENABLE' | 'SETTINGS' | 'FORGOTTOTP' = this.request?.page ?? 'FIRSTTIME'
  /** The token of a verified OTP. */
  private otpToken = this.request && 'reply' in this.request ? (this.request.reply.data ?? '') : ''
  readonly step = new OtpStep({
    send: () => sendOtp(g.User.userId),
    verify: (otp) => checkOtp(otp, g.User.userId),
  })
  key?: TotpRegistration
  totp = ''
  /** Shows the entry of a code instead of the set-up. */
  isEntering = this.mode === 'TOTPENABLE'
  isVerifying = false
  isLoading = false

  get canSkip() {
    const isLogin = this.mode === 'FIRSTTIME'
    return isLogin && registration().ptnType === 'TOTP_OPT'
  }
  get canForget() {
    return this.mode === 'TOTPENABLE'
  }
  get enableVerify() {
    return this.totp.length === 6
  }

  async onCreate() {
    AnalyticsService.setVisitedScreen('TOTP', 'TOTP')
    await (this.mode === 'TOTPENABLE' ? this.getUserDetails() : this.registerTOTPClick())
  }

  onWillLeave() {
    this.step.close()
    dismissError()
  }

  private async getUserDetails() {
    const userId = (g.User.aliasID || g.User.userId).trim().toUpperCase()
    const { status } = await RestApiService.getUserDetailsResponse(userId)
    if (status !== 1 && !this.lifespan.isAway)
      toastservice.showAtBottom('Unable to fetch details. Incorrect User Id.')
  }

  // Setting up

  async registerTOTPClick() {
    this.isLoading = true
    try {
      const { data } = await registerTotp(g.User.userId, this.otpToken)
      if (!data?.authSecret) throw ''
      this.key = data
    } catch (reason) {
      if (!this.lifespan.isAway) await this.refuse(reason)
    } finally {
      this.isLoading = false
    }
  }

  /** Shows why a request was refused. Some refusals end the attempt. */
  private async refuse(reason: unknown) {
    const text = messageOf(reason) || 'Oops something went wrong. Unable to proceed'
    toastservice.showAtBottom(text)
    if (!clsTradingMethod.handleErrorMsges(text)) return
    if (this.mode === 'SETTINGS') back()
    else await returnToLogin()
  }

  async copyKey() {
    await copyText(this.key?.authSecret ?? '')
    toastservice.showAtBottom('Secret Key copied to clipboard.')
  }

  openAuth(app: Authenticator) {
    return BrowserService.openBrowser('Market Apps', authenticators[app][phoneKind], 1)
  }

  enterTOTP() {
    this.isEntering = true
  }

  // Entering a code

  checkTOTPEnter(text: string) {
    this.totp = text.replace(/\D/g, '').slice(0, 6)
  }

  async verifyTOTP() {
    if (!this.enableVerify) return
    if (this.mode === 'SETTINGS') return this.whileVerifying(this.confirm)
    await this.whileVerifying(() => login(tokenLogin('TOTP', this.totp)))
  }

  private async confirm() {
    const reply = await verifyTotp(this.totp)
    if (reply.status !== 'success') throw reply
    await markTotp('Y')
    if (!this.lifespan.isAway) back()
    toastservice.showAtBottom('TOTP Setting Enable Successfully')
  }

  /** Shows the verifying view while `work` runs, however it ends: a login also resolves when it opened no session. */
  private async whileVerifying(work: () => Promise<unknown>) {
    if (this.isVerifying) return
    this.isVerifying = true
    dismissError()
    try {
      await work()
      await settled()
    } catch (reason) {
      if (!this.lifespan.isAway) await this.refuse(reason)
    } finally {
      this.isVerifying = false
    }
  }

  async skip() {
    const title = settings.alertTitle || d.AppName
    const message = 'You can set your TOTP later from Settings in the Menu'
    if (!(await askToGoOn(title, message, ['OK', 'Cancel'])) || this.lifespan.isAway) return
    await this.whileVerifying(() => login(tokenLogin('OTP_TOKEN', this.otpToken)))
  }

  // A lost authenticator

  forgotTOTP() {
    this.totp = ''
    return this.step.sendOTP()
  }

  /** A verified OTP gives a new key, to be set up like the first one. */
  async verifyOTP() {
    const reply = await this.step.verifyOTP()
    if (!reply) return
    this.otpToken = reply.data ?? ''
    this.mode = 'FORGOTTOTP'
    this.isEntering = false
    await this.registerTOTPClick()
  }

  // Going back

  onBack() {
    void this.openCloseTOTP()
    return true
  }

  openCloseTOTP() {
    if (this.isVerifying || this.step.isVerifying) return
    this.totp = ''
    if (this.step.ShowOTPConfirm) {
      dismissError()
      this.step.close()
    } else if (this.isEntering && this.mode !== 'TOTPENABLE') this.isEntering = false
    else if (this.mode === 'FIRSTTIME') return returnToLogin()
    else back()
    return undefined
  }
}

async function sendOtp(user_id: string) {
  await readyToLogIn()
  return RestApiService.getForgotPasswordOtpResponse({ user_id })
}
