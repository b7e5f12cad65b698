import { menuController } from '@ionic/vue'
import { BackButtonService, BrowserService, ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { app } from '@/platform/app'
import { showAppUpdatePopup } from '../initialize/app-update'
import { checkOtp } from '../second-factor/otp-check'
import { OtpStep } from '../second-factor/otp-step'
import { isReactivable, readRefusal } from '../second-factor/refusal'
import { needsAuthenticator, openSecondFactor, registration, tokenLogin } from '../second-factor/registration'
import { sentTo } from '../second-factor/sent-to'
import { AuthenticationService, readRecord, type LoginResponse } from '../session'
import { go, root, settled } from '@/ui/stack'
import { forgotUserIdScreen } from '../screen-names'
import { LoginInfo } from './login-info'
import { PasswordForm } from './password-form'

/** Signs a client in with user id and password, and asks for the first one-time password. */
export class SigninPage extends Screen<{ canReturn?: boolean }> {
  readonly info = new LoginInfo()
  readonly form = new PasswordForm()
  readonly step = new OtpStep()
  userId = ''
  userIdErr = ''
  reKycErr = false
  /** A login or a check of the one-time password is under way. */
  isVerified = false

  get skipvalid() {
    return Number(settings.singleSignOn?.ignorevalidations) === 1
  }
  get isGuestFlagExist() {
    return settings.offersGuestAccess && g.CMOTMode === 2
  }
  get canLogin() {
    return /^[a-z\d^_`]{1,10}$/i.test(this.userId) && this.form.isValid && !this.form.loginClicked
  }
  get sentTo() {
    return sentTo()
  }

  async onCreate() {
    AnalyticsService.setVisitedScreen('SIGNIN', 'SIGNIN')
    void menuController.enable(false)
    g.User.sessionId = ''
    // The broker's configuration may arrive after the screen.
    this.observe(() => settings.contentServer, this.info.load)
    await this.info.load()
  }

  async onWillEnter() {
    const isFound = ParamService.page === 'forgotUserID'
    ParamService.page = ''
    if (isFound) g.User.aliasID = ''
    this.isVerified = false
    this.step.close()
    this.clearErrors()
    this.form.clear()
    this.userId = g.User.aliasID || g.User.userId
    g.lstAllIndicesList = []
    g.User.bannerAlreadyShown = false
    void app.hideSplash().catch(() => undefined)
    await LocalStorageService.remove(c.LOCAL_STORAGE_USER_DETAILS)
    await this.useProvidersAccount(this.userId)
  }

  /** Single sign-on has left an account, unless the client has begun to type another. */
  private async useProvidersAccount(shown: string) {
    const stored = await LocalStorageService.getItem(c.LOCAL_STORAGE_SSOUSER_DETAILS)
    const account = readRecord<{ userId?: string }>(stored)
    if (account?.userId && this.userId === shown) this.userId = account.userId
  }

  onBack() {
    const { ShowOTPConfirm, enterManualOTP } = this.step
    if (this.params.canReturn && !ShowOTPConfirm && !this.isVerified) return false
    if (ShowOTPConfirm && enterManualOTP && !this.isVerified) {
      this.gotoSignin()
      this.step.enterManualOTP = false
    } else void BackButtonService.backButton('SIGNIN')
    return true
  }

  onDestroy() {
    this.step.close()
  }

  clearErrors() {
    this.userIdErr = this.form.passErr = ''
    this.reKycErr = false
  }

  /** False, mostly with a reason, when there is no sense in sending it. */
  validateData() {
    this.clearErrors()
    const userId = this.userId.trim()
    if (!userId) this.userIdErr = g.dMsgMaster.getItem('KXQT3') ?? ''
    else if (userId.includes(' ')) this.userIdErr = 'Incorrect User ID'
    else if (!this.skipvalid && !/^[a-z\d]+$/i.test(userId))
      this.userIdErr = 'Special characters not allowed in User Id field'
    else return this.form.validateData()
    return false
  }

  async login() {
    if (!this.validateData()) return
    const user_id = this.userId.trim().toUpperCase()
    Object.assign(g.User, { userId: user_id, aliasID: '', registerresponse: undefined })
    this.form.loginClicked = this.isVerified = true
    try {
      await this.goOn(
        await AuthenticationService.login({
          user_id,
          login_type: 'PASSWORD',
          password: this.form.password.trim(),
          UDID: d.DeviceUDID,
          second_auth: '',
          second_auth_type: 'REGISTER',
        }),
      )
    } catch (reason) {
      this.refuse(reason)
    }
    this.form.loginClicked = this.isVerified = false
  }

  private async goOn({ status, data }: LoginResponse) {
    if (status !== 'success' || !data) {
      this.form.passErr = 'Oops something went wrong.'
      return
    }
    this.form.clear()
    const { register_token, user_id, alias_id } = registration()
    if (register_token) {
      if (user_id) g.User.userId = user_id
      if (alias_id) g.User.aliasID = alias_id
      if (!openSecondFactor()) void this.sendOTP()
    }
    // The form must not show while the next screen is on its way.
    await settled()
  }

  private refuse(reason: unknown) {
    const { code } = readRefusal(reason)
    if (code === c.ECODE_VERSION_CHECK) void showAppUpdatePopup(true)
    else if (isReactivable(code)) this.reKycErr = true
    else this.form.refuse(reason)
  }

  sendOTP() {
    this.step.skipvalid = this.skipvalid
    return this.step.sendOTP()
  }

  /** Out of the one-time password, back to the form. */
  gotoSignin() {
    this.step.close()
  }

  async verifyOTP() {
    this.isVerified = true
    if (settings.isSingleSignOn) await this.loginwithOTP()
    else await this.checkOTP()
    this.isVerified = false
  }

  private async checkOTP() {
    const { reply, refusal } = await checkOtp(g.User.userId, this.step.otp)
    if (refusal !== undefined) return this.step.refuse(refusal)
    this.step.close()
    const data = registration()
    ParamService.myParam = reply
    if (data.mpin_enabled != null && !Number(data.mpin_enabled)) root(c.C_S_PAGE_ROUTE_SETMPIN, { id: '' })
    else if (needsAuthenticator(data)) {
      ParamService.page = 'FIRSTTIME'
      root(c.C_S_PAGE_ROUTE_TOTP)
    } else go(c.C_S_PAGE_VERIFY_2FA)
    await settled()
  }

  /** The provider of the single sign-on has sent the password; the gateway passes it on. */
  private async loginwithOTP() {
    const login = { ...tokenLogin('TP_OTP', this.step.otp), user_id: g.User.userId }
    try {
      await AuthenticationService.login({ ...login, sso_response: registration().sso_response })
      await settled()
    } catch (reason) {
      this.step.refuse(typeof reason === 'string' ? reason : 'Incorrect OTP. Please try again.')
    }
  }

  forgotPassClick() {
    const { url, title = '', ...modes } = settings.singleSignOn ?? {}
    if (url) return BrowserService.openLink(title, url, modes)
    Object.assign(g.User, { userId: this.userId.trim().toUpperCase(), aliasID: '' })
    this.clearErrors()
    this.form.clear()
    go(c.C_S_PAGE_ROUTE_FORGOT_PASSWORD)
  }

  forgotUserIdClick() {
    go(forgotUserIdScreen)
  }

  signUp() {
    this.clearErrors()
    go(c.C_S_PAGE_ROUTE_HOME)
  }
}
