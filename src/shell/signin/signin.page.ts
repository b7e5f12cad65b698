import { BrowserService, ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { app } from '@/platform/app'
import { go } from '@/ui/stack'
import { showAppUpdatePopup } from '../initialize/app-update'
import { setMpinScreen } from '../mpin/mpin.routes'
import { incorrect } from '../public/otp/otp-check'
import { LoginScreen } from '../second-factor/login-screen'
import { isReactivable, readRefusal } from '../second-factor/refusal'
import {
  continueAfterOtp,
  openSecondFactor,
  registration,
  takeRegistration,
  tokenLogin,
} from '../second-factor/registration'
import { AuthenticationService, readRecord } from '../session'
import { LoginInfo } from './login-info'
import { PasswordForm } from './password-form'

/** Signs a user in with user id and password, then asks for the OTP. */
export class SigninPage extends LoginScreen<{ canReturn?: boolean }> {
  readonly info = new LoginInfo()
  readonly form = new PasswordForm()
  userId = ''
  userIdErr = ''

  get skipvalid() {
    return Number(settings.singleSignOn?.ignorevalidations) === 1
  }
  get isGuestFlagExist() {
    return settings.offersGuestAccess && g.CMOTMode === 2
  }
  get canLogin() {
    return /^[a-z\d^_`]{1,10}$/i.test(this.userId) && this.form.isValid && !this.isVerified
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('SIGNIN', 'SIGNIN')
    g.User.sessionId = ''
    // The broker's configuration may arrive after the screen.
    this.observe(() => settings.contentServer, this.info.load)
    // The footer's files can wait until the screen stands, on a slow phone too.
    this.after(500, this.info.load)
  }

  async onWillEnter() {
    const isFound = ParamService.page === 'forgotUserID'
    ParamService.page = ''
    if (isFound) g.User.aliasID = ''
    this.clearErrors()
    this.form.clear()
    // The id used for the free price feed is not an account, so it is not filled in.
    this.userId = g.User.aliasID || (g.User.userId === g.FreeStreamWFHId ? '' : g.User.userId)
    g.lstAllIndicesList = []
    g.User.bannerAlreadyShown = false
    void app.hideSplash().catch(() => undefined)
    await LocalStorageService.remove(c.LOCAL_STORAGE_USER_DETAILS)
    await this.useProvidersAccount(this.userId)
  }

  /** Fills in the user id stored by single sign-on, unless the user has started typing another. */
  private async useProvidersAccount(shown: string) {
    const stored = await LocalStorageService.getItem(c.LOCAL_STORAGE_SSOUSER_DETAILS)
    const account = readRecord<{ userId?: string }>(stored)
    if (account?.userId && this.userId === shown) this.userId = account.userId
  }

  onBack() {
    if (this.params.canReturn && !this.step.ShowOTPConfirm && !this.isVerified) return false
    this.leaveStepOrApp('SIGNIN')
    return true
  }

  clearErrors() {
    this.userIdErr = this.form.passErr = ''
    this.reKycErr = false
  }

  /** Returns false, usually with an error line, when the form must not be sent. */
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
    if (this.isVerified || !this.validateData()) return
    const user_id = this.userId.trim().toUpperCase()
    Object.assign(g.User, { userId: user_id, aliasID: '', registerresponse: undefined })
    await this.whileVerifying(async () => {
      try {
        const reply = await AuthenticationService.login({
          user_id,
          login_type: 'PASSWORD',
          password: this.form.password.trim(),
          UDID: d.DeviceUDID,
          second_auth: '',
          second_auth_type: 'REGISTER',
        })
        this.form.take(reply)
        if (!this.lifespan.isAway && takeRegistration() && !openSecondFactor()) void this.sendOTP()
      } catch (reason) {
        if (!this.lifespan.isAway) this.refuse(reason)
      }
    })
  }

  private refuse(reason: unknown) {
    const { code } = readRefusal(reason)
    if (code === c.ECODE_VERSION_CHECK) void showAppUpdatePopup(true)
    else if (isReactivable(code)) this.reKycErr = true
    else this.form.refuse(reason)
  }

  private sendOTP() {
    this.step.skipvalid = this.skipvalid
    return this.step.sendOTP()
  }

  /** On this screen the OTP only verifies the user, and the second factor follows; with single sign-on it logs in. */
  override verifyOTP() {
    return this.whileVerifying(settings.isSingleSignOn ? this.loginwithOTP : this.checkOTP)
  }

  private async checkOTP() {
    const reply = await this.step.verifyOTP()
    if (!reply) return
    if (registration().mpin_enabled === false) setMpinScreen.root(reply, { id: '' })
    else continueAfterOtp(reply)
  }

  /** Logs in with an OTP that the single-sign-on provider has sent; the gateway forwards it. */
  private async loginwithOTP() {
    const login = { ...tokenLogin('TP_OTP', this.step.otp), user_id: g.User.userId }
    try {
      await AuthenticationService.login({ ...login, sso_response: registration().sso_response })
    } catch (reason) {
      if (typeof reason === 'string') this.step.refuse(reason, false)
      else this.step.refuse(incorrect, true)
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
    go('forgot-userid')
  }

  signUp() {
    this.clearErrors()
    go(c.C_S_PAGE_ROUTE_HOME)
  }
}
