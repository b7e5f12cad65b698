import { menuController } from '@ionic/vue'
import { BackButtonService, ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { app } from '@/platform/app'
import { go, root, settled } from '@/ui/stack'
import { forgotMpinScreen } from '../screen-names'
import { askForFinger, hasSensor } from '../second-factor/finger'
import { refuseMpin } from '../second-factor/mpin-refusal'
import { completeWithOtp } from '../second-factor/otp-login'
import { OtpStep } from '../second-factor/otp-step'
import { readRefusal } from '../second-factor/refusal'
import { openSecondFactor, registration } from '../second-factor/registration'
import { AuthenticationService, sessionTokenOf, type LoginRecord, type SavedUserRecord } from '../session'
import { LoginInfo } from '../signin/login-info'
import { PasswordForm } from '../signin/password-form'
import { signin } from '../signin/signin.routes'
import { refuseFinger } from './finger-refusal'
import { LandingChoice } from './landing-choice'
import { SavedAccounts } from './saved-accounts'
import { ShownAccount } from './shown-account'

type Tab = 'MPIN' | 'PASSWORD'

/** Logs in somebody whom this phone knows: with M-PIN, finger or face, or the password. */
export class MpinloginPage extends Screen {
  readonly info = new LoginInfo()
  readonly accounts = new SavedAccounts()
  readonly who = new ShownAccount()
  readonly landing = new LandingChoice()
  readonly form = new PasswordForm()
  readonly step = new OtpStep()
  readonly tabs: { value: Tab; text: string }[] = [
    { value: 'MPIN', text: 'M-Pin' },
    { value: 'PASSWORD', text: 'Password' },
  ]
  tab: Tab = 'MPIN'
  changeprofile = false
  /** A login is under way. */
  isVerified = false
  readonly mpinLength = c.MPIN_LENGTH
  mpinValue = ''
  mpinError = ''
  reKycErr = false
  isFingerAuthAvailable = false
  /** Once the gateway has locked the M-PIN there is no sense in sending more. */
  private invalidAttempt = 1
  private mpinMaxInvalidAttempt = Infinity

  private get isLeft() {
    return this.lifespan.phase === 'left' || this.lifespan.phase === 'gone'
  }

  async onCreate() {
    void menuController.enable(false)
    // The broker's configuration may arrive after the screen.
    this.observe(() => settings.contentServer, this.info.load)
    void this.info.load()
    await this.accounts.load()
    const user = this.accounts.first(g.User.userId)
    if (user) await this.show(user)
    else root(c.C_S_PAGE_ROUTE_SIGNIN)
  }

  async onWillEnter() {
    void app.hideSplash().catch(() => undefined)
    this.clearFields()
    this.mpinMaxInvalidAttempt = Infinity
    if (!this.who.user) return
    this.who.nameInSession()
    await this.getDefaultTab()
  }

  onBack() {
    if (this.step.ShowOTPConfirm && this.step.enterManualOTP && !this.isVerified) {
      this.step.close()
      this.step.enterManualOTP = false
    } else void BackButtonService.backButton('MPIN')
    return true
  }

  onWillLeave() {
    this.step.close()
  }

  // Who

  /** Everything on the screen now belongs to this client. */
  private async show(user: SavedUserRecord) {
    this.clearFields()
    this.clearErrors()
    this.form.clear()
    this.isFingerAuthAvailable = false
    this.invalidAttempt = 1
    this.mpinMaxInvalidAttempt = Infinity
    await Promise.all([
      this.who.show(user),
      this.landing.getLandingPage(user.userId),
      this.getDefaultTab(),
      user.Fingerprint === 'Y' && this.verifyFingerPrintAvalOnDevice(),
    ])
  }

  async selectNewUser(user: SavedUserRecord) {
    if (user.userId === this.who.userId) return
    this.changeprofile = false
    this.who.dropCaches()
    const shown = this.show(user)
    await Promise.all([shown, this.who.getUserDetails()])
  }

  anotherAcc() {
    this.changeprofile = false
    Object.assign(g.User, { userId: '', aliasID: '' })
    go(signin, { canReturn: true })
  }

  /** The way in that the client used last. Who has neither M-PIN nor fingerprint can only use the password. */
  async getDefaultTab() {
    const { user, userId } = this.who
    const stored = await LocalStorageService.getItem(tabKey(userId)).catch(() => null)
    if (this.who.userId !== userId) return
    const last = this.tabs.find(({ value }) => value === String(stored).trim())
    const hasQuickLogin = user?.MPINEnable !== 'N' || user.Fingerprint !== 'N'
    this.tab = last?.value ?? (hasQuickLogin ? 'MPIN' : 'PASSWORD')
  }
  private rememberTab(tab: Tab) {
    void LocalStorageService.setItem(tabKey(this.who.userId), tab).catch(() => undefined)
  }

  // The three ways in

  clearFields() {
    this.mpinValue = ''
  }
  clearErrors() {
    this.mpinError = this.form.passErr = ''
    this.reKycErr = false
  }

  async onPinCodeComplete(code: string) {
    this.clearErrors()
    this.mpinValue = code
    if (code.length === this.mpinLength) await this.validateMPIN()
  }

  async validateMPIN() {
    if (this.invalidAttempt >= this.mpinMaxInvalidAttempt) {
      void AlertService.showAlert('You have exceeded maximum invalid attempt.', 'MPIN Login')
      this.clearFields()
      return this.forgotMPIN()
    }
    const reply = await this.send('MPIN', this.mpinValue.trim(), (reason) => {
      const { code } = readRefusal(reason)
      if (code === c.ECODE_INVALID_MPIN) this.invalidAttempt++
      if (code === c.ECODE_MPIN_LOCKED_RESET_MPIN) this.mpinMaxInvalidAttempt = this.invalidAttempt
      Object.assign(this, refuseMpin(reason, mpinTexts))
    })
    this.clearFields()
    if (reply) this.rememberTab('MPIN')
  }

  async verifyFingerPrintAvalOnDevice() {
    const { userId } = this.who
    const isAvailable = await hasSensor()
    if (this.who.userId !== userId) return
    this.isFingerAuthAvailable = isAvailable
    if (isAvailable) await this.enterFingerPrint()
  }

  async enterFingerPrint() {
    const { userId } = this.who
    const isFree = () => !this.isVerified && !this.isLeft && !this.step.ShowOTPConfirm
    if (!isFree()) return
    const answer = await askForFinger(`Login to ${settings.alertTitle || d.AppName}`)
    // A finger opens nobody else's account.
    if (this.who.userId !== userId || !isFree()) return
    if (answer === 'missing') this.isFingerAuthAvailable = false
    if (answer === 'missing' || answer === 'refused')
      toastservice.showAtBottom('Unable to verify Fingerprint authentication. Kindly login with MPIN.')
    if (answer !== 'recognised') return
    await this.send('FINGERPRINT', d.DeviceUDID, (reason) => {
      this.reKycErr = refuseFinger(reason)
    })
  }

  async login() {
    if (!this.form.validateData()) return
    this.rememberTab('PASSWORD')
    const reply = await this.send('PASSWORD', this.form.password.trim(), (reason) => this.form.refuse(reason))
    if (!reply) return
    if (reply.status === 'success' && reply.data) this.form.clear()
    else this.form.passErr = 'Oops something went wrong.'
  }

  /** Sends the first factor of the client who is shown, and goes on as the gateway wants it. */
  private async send(type: FirstFactor, password: string, refuse: (reason: unknown) => unknown) {
    this.clearErrors()
    this.isVerified = true
    this.who.nameInSession()
    try {
      const reply = await AuthenticationService.login(await this.recordOf(type, password))
      if (!this.isLeft) this.goOn(type)
      // When the session has been opened, its first screen is on the way.
      await settled()
      return reply
    } catch (reason) {
      await refuse(reason)
    } finally {
      this.isVerified = false
    }
  }

  private async recordOf(login_type: FirstFactor, password: string): Promise<LoginRecord> {
    const record = { user_id: this.who.loginId, login_type, password, UDID: d.DeviceUDID }
    if (login_type === 'PASSWORD') return { ...record, second_auth: '', second_auth_type: 'REGISTER' }
    const token = settings.quickLogin === 'token' ? await sessionTokenOf(this.who.user) : ''
    const registers = settings.quickLogin === 'registration'
    const second_auth_type = token ? 'SESSION_TOKEN' : registers ? 'REGISTER' : undefined
    return { ...record, second_auth: token, second_auth_type }
  }

  /** Only a registration wants a second factor. */
  private goOn(type: FirstFactor) {
    const { register_token, user_id, alias_id } = registration()
    if (!register_token) return
    if (user_id) g.User.userId = user_id
    if (alias_id) g.User.aliasID = alias_id
    if (type === 'FINGERPRINT') go(c.C_S_PAGE_VERIFY_2FA)
    else if (!openSecondFactor()) void this.step.sendOTP()
  }

  async verifyOTP() {
    this.isVerified = true
    await completeWithOtp(this.step)
    this.isVerified = false
  }

  forgotMPIN() {
    this.who.nameInSession()
    go(forgotMpinScreen)
  }

  forgotPassClick() {
    this.form.clear()
    this.who.nameInSession()
    this.rememberTab('PASSWORD')
    ParamService.page = '2FA'
    go(c.C_S_PAGE_ROUTE_FORGOT_PASSWORD)
  }
}

type FirstFactor = 'MPIN' | 'FINGERPRINT' | 'PASSWORD'

const tabKey = (userId: string) => `${c.LOCAL_STORAGE_MPIN_TYPE}_${userId}`

const mpinTexts = {
  [c.ECODE_RESPONSE_FAILURE]: 'No response from server, Kindly contact administrator.',
}
