import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { RestApiService } from '@/services/authentication'
import { resetPassword } from '@/services/authentication/recovery'
import { Unanswered } from '@/services/authentication/refusal'
import {
  anonymousUser,
  logout,
  messageOf,
  readyToLogIn,
  rememberTab,
  returnToLogin,
} from '@/shell/public/login/login'
import { savedUser, saveUser } from '@/shell/public/login/saved-user'
import { backTo } from '@/ui/stack'
import { changePasswordScreen, type PasswordChange, type PasswordReset } from '../credentials.routes'
import { NewPassword } from './new-password'

/** Sets a new password: by choice, because the old one has expired, or in place of a forgotten one. */
export class ChangepasswordPage extends Screen {
  /** A menu can open the screen without a record: whoever is signed in then has no expired password. */
  private readonly change: PasswordChange = changePasswordScreen.take() ?? {
    pageSource: g.User.sessionId ? 'settingChangePass' : 'Signin',
  }
  readonly form = new NewPassword(this.change.pageSource !== 'forgotPass')
  private readonly sessionId = g.User.sessionId
  isSending = false
  /** The password is changed. */
  changeMpinLoader = false

  get isForgotten() {
    return this.change.pageSource === 'forgotPass'
  }
  get isExpired() {
    return this.change.pageSource === 'Signin'
  }
  get pageTitle() {
    return this.isExpired ? 'Set a new Password' : 'Change Password'
  }
  get disclaimerText() {
    return (
      settings.loginNotes?.forgotpassword ||
      'The new PASSWORD should be different from last 5 PASSWORD’s. If the entered PASSWORD does not meet this criterion then the entire process will be reinitiated with a new OTP.'
    )
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('CHANGE PASSWORD', 'CHANGE_PASSWORD')
    rememberTab(g.User.userId, 'PASSWORD')
  }

  /** A changed password ends the session, so the client waits for the answer. The success view moves on by itself. */
  onBack() {
    return this.isSending || this.changeMpinLoader
  }

  async changePassword() {
    const { form, change } = this
    if (this.isSending || !form.isComplete || !form.verifypassword(g.User.userId)) return
    const refused = settings.refusedNewPassword
    if ([refused.toLowerCase(), refused.toUpperCase()].includes(form.newPassword))
      return toastservice.showAtBottom(g.dMsgMaster.getItem('KXQT280') || 'Please choose another password.')
    this.isSending = true
    try {
      if (change.pageSource === 'forgotPass') await this.processChangeForgetPassword(change)
      else await this.processChangePassword()
    } finally {
      this.isSending = false
    }
  }

  private async processChangePassword() {
    try {
      const reply = await sendChange(this.form.oldPassword, this.form.newPassword)
      if (reply.status === 'success' && reply.code === 's-101') await this.succeed()
      else toastservice.showWithButton('Unable to change password.')
    } catch (reason) {
      if (reason instanceof Unanswered) this.tellOfUnanswered(reason)
      else this.refuse(reason)
    }
  }

  /** It stays until it is read, also on the next screen. The same passwords must not go out with one more tap. */
  private tellOfUnanswered({ message }: Unanswered) {
    toastservice.showWithButton(message)
    this.form.empty('oldPassword', 'newPassword', 'confirmation')
  }

  private refuse(reason: unknown) {
    const { form } = this
    const text = messageOf(reason)
    if (text === 'Incorrect Old/Previous password') form.empty('oldPassword')
    // Without an answer of the gateway the same passwords may be sent again.
    else if (typeof reason !== 'string') form.empty('newPassword', 'confirmation')
    form.confirmPassError =
      text === '1|Password already used' ? 'Your password should not be same as previous password' : text
    if (text === 'Invalid client Id or password') form.empty('oldPassword')
    if (text.trim().toUpperCase() !== locked.toUpperCase()) return
    form.empty('oldPassword')
    this.after(2000, this.leave)
  }

  private async processChangeForgetPassword(change: PasswordReset) {
    const { form } = this
    try {
      const reply = await sendReset(change, form.newPassword)
      if (reply.status !== 'success' || reply.code !== 's-101') throw 'Kindly contact administrator.'
      await this.succeed()
    } catch (reason) {
      if (reason instanceof Unanswered) this.tellOfUnanswered(reason)
      if (this.lifespan.isAway) return
      form.empty('newPassword', 'confirmation')
      // The gateway puts a code before some messages: "1|Password already used".
      if (!(reason instanceof Unanswered))
        form.confirmPassError = `Password reset failed. ${messageOf(reason).replace(/^\d+\|/, '')}`
      this.after(2000, () => {
        ParamService.page = 'forgotPass'
        backTo('forgotpassword')
      })
    }
  }

  private async succeed() {
    this.changeMpinLoader = true
    this.form.empty('oldPassword', 'newPassword', 'confirmation')
    const isCovered = this.lifespan.isAway
    if (isCovered) toastservice.showAtBottom('Password updated successfully!')
    // The session may have expired meanwhile, and another may have begun.
    if (g.User.sessionId !== this.sessionId) return
    // The next login loads watchlists and preferences in full.
    await Promise.allSettled(
      (['watchlistAt', 'userPrefAt'] as const).map((kind) => SqliteService.storeSyncTime(kind, 0)),
    )
    if (isCovered) return this.leave()
    endSession()
    this.after(3000, this.leave)
  }

  /** Opens the user's login screen. */
  private async leave() {
    const { userId } = g.User
    endSession()
    await returnToLogin(userId)
    await LocalStorageService.remove(c.LOCAL_STORAGE_USER_DETAILS)
    if (this.isForgotten && this.changeMpinLoader) await noteLogin(userId)
  }
}

const locked =
  'Your account has been locked due to too many attempts. Please reset your password by using Forgot Password option only can able to login.'

async function sendChange(old_password: string, new_password: string) {
  await readyToLogIn()
  const user_id = g.User.userId.trim().toUpperCase()
  return RestApiService.getChangePasswordResponse({ user_id, old_password, new_password })
}

async function sendReset({ userId, mobile, otp }: PasswordReset, new_password: string) {
  await readyToLogIn()
  return resetPassword({ user_id: userId, new_password, otp, mobileNo: mobile })
}

/** Logs out, so that the gateway ends the session too. Without one, only the unfinished login is forgotten. */
function endSession() {
  const { userId, sessionId } = g.User
  if (sessionId)
    logout().catch(() => undefined) // already logged, and the local session has ended
  else g.User = Object.assign(anonymousUser(), { userId })
}

/** A reset counts as a login of today. */
async function noteLogin(userId: string) {
  const user = await savedUser(userId)
  const LastLoginTime = g.dateFormatter.format(new Date(), 'yyyy-MMM-dd HH:mm:ss')
  if (user) await saveUser({ ...user, LastLoginTime })
}
