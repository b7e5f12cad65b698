import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { app } from '@/platform/app'
import { go, root } from '@/ui/stack'
import { askForFinger, hasSensor, unrecognised } from '../second-factor/finger'
import { LoginScreen } from '../second-factor/login-screen'
import { lastTab, rememberTab, type LoginTab } from '../second-factor/login-tab'
import { readRefusal, refuseFinger, refuseMpin } from '../second-factor/refusal'
import { openSecondFactor, takeRegistration } from '../second-factor/registration'
import {
  AuthenticationService,
  sessionTokenOf,
  type LoginRecord,
  type LoginResponse,
  type SavedUserRecord,
} from '../session'
import { LoginInfo } from '../signin/login-info'
import { PasswordForm } from '../signin/password-form'
import { LandingChoice } from './landing-choice'
import { SavedAccounts } from './saved-accounts'
import { ShownAccount } from './shown-account'

type FirstFactor = 'MPIN' | 'FINGERPRINT' | 'PASSWORD'

/** Logs in a user who is saved on this phone, by M-PIN, fingerprint or face, or password. */
export class MpinloginPage extends LoginScreen {
  readonly info = new LoginInfo()
  readonly accounts = new SavedAccounts()
  readonly who = new ShownAccount()
  readonly landing = new LandingChoice()
  readonly form = new PasswordForm()
  readonly tabs: { value: LoginTab; text: string }[] = [
    { value: 'MPIN', text: 'M-Pin' },
    { value: 'PASSWORD', text: 'Password' },
  ]
  tab: LoginTab = 'MPIN'
  changeprofile = false
  mpinValue = ''
  mpinError = ''
  isFingerAuthAvailable = false
  /** Counted so that no more M-PINs are sent once the gateway has locked it. */
  private invalidAttempt = 1
  private mpinMaxInvalidAttempt = Infinity

  async onCreate() {
    // The broker's configuration may arrive after the screen.
    this.observe(() => settings.contentServer, this.info.load)
    // The footer's files can wait until the screen stands, on a slow phone too.
    this.after(500, this.info.load)
    await this.accounts.load().catch(() => {})
    const user = this.accounts.first(g.User.userId)
    if (user) await this.show(user)
    else root(c.C_S_PAGE_ROUTE_SIGNIN)
  }

  async onWillEnter() {
    void app.hideSplash().catch(() => undefined)
    this.clearFields()
    this.mpinMaxInvalidAttempt = Infinity
    if (!this.who.user) return
    // The screen above may have set the M-PIN of another account.
    const named = this.accounts.named(g.User.userId)
    if (named && named.userId !== this.who.userId) return this.show(named)
    this.who.nameInSession()
    await this.getDefaultTab()
  }

  onBack() {
    this.leaveStepOrApp('MPIN')
    return true
  }

  // The account

  /** Resets the screen for this account. */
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

  switchUser() {
    this.changeprofile = !this.changeprofile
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
    go('signin', { canReturn: true })
  }

  /** Selects the tab used last. A user with neither M-PIN nor fingerprint starts on the password. */
  async getDefaultTab() {
    const { user, userId } = this.who
    const last = await lastTab(userId)
    if (this.who.userId !== userId) return
    const hasQuickLogin = user?.MPINEnable !== 'N' || user.Fingerprint !== 'N'
    this.tab = last ?? (hasQuickLogin ? 'MPIN' : 'PASSWORD')
  }

  // Logging in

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
    if (reply) rememberTab(this.who.userId, 'MPIN')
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
    // A face is recognised unasked, also while the client is choosing another account in the list, or while the
    // sign-in is opening for one that isn't in it. No account is named then.
    const isChoosing = () => this.changeprofile || !g.User.userId
    const isFree = () =>
      !this.isVerified && !isChoosing() && !this.lifespan.isAway && !this.step.ShowOTPConfirm
    if (!isFree()) return
    const answer = await askForFinger()
    // The account may have been switched while the prompt was open.
    if (this.who.userId !== userId || !isFree()) return
    if (answer === 'missing') this.isFingerAuthAvailable = false
    if (answer === 'missing' || answer === 'refused')
      toastservice.showAtBottom(`${unrecognised}. Kindly login with MPIN.`)
    if (answer !== 'recognised') return
    await this.send('FINGERPRINT', d.DeviceUDID, (reason) => {
      this.reKycErr = refuseFinger(reason)
    })
  }

  async login() {
    if (!this.form.validateData()) return
    rememberTab(this.who.userId, 'PASSWORD')
    const reply = await this.send('PASSWORD', this.form.password.trim(), this.form.refuse)
    if (reply) this.form.take(reply)
  }

  /** Sends the first factor for the shown account, and asks for a second one if the gateway requires it. */
  private async send(type: FirstFactor, password: string, refuse: (reason: unknown) => unknown) {
    let reply: LoginResponse | undefined
    await this.whileVerifying(async () => {
      this.clearErrors()
      this.who.nameInSession()
      try {
        reply = await AuthenticationService.login(await this.recordOf(type, password))
        if (!this.lifespan.isAway && takeRegistration()) this.askForSecondFactor(type)
      } catch (reason) {
        if (!this.lifespan.isAway) refuse(reason)
      }
    })
    return reply
  }

  private async recordOf(login_type: FirstFactor, password: string): Promise<LoginRecord> {
    const record = { user_id: this.who.loginId, login_type, password, UDID: d.DeviceUDID }
    if (login_type === 'PASSWORD') return { ...record, second_auth: '', second_auth_type: 'REGISTER' }
    // A token that cannot be decrypted counts as missing.
    const token = settings.quickLogin === 'token' ? await sessionTokenOf(this.who.user).catch(() => '') : ''
    const registers = settings.quickLogin === 'registration'
    const second_auth_type = token ? 'SESSION_TOKEN' : registers ? 'REGISTER' : undefined
    return { ...record, second_auth: token, second_auth_type }
  }

  private askForSecondFactor(type: FirstFactor) {
    if (type === 'FINGERPRINT') go(c.C_S_PAGE_VERIFY_2FA)
    else if (!openSecondFactor()) void this.step.sendOTP()
  }

  forgotMPIN() {
    this.who.nameInSession()
    go('forgotmpin')
  }

  forgotPassClick() {
    this.form.clear()
    this.who.nameInSession()
    rememberTab(this.who.userId, 'PASSWORD')
    ParamService.page = '2FA'
    go(c.C_S_PAGE_ROUTE_FORGOT_PASSWORD)
  }
}

const mpinTexts = {
  [c.ECODE_RESPONSE_FAILURE]: 'No response from server, Kindly contact administrator.',
}
