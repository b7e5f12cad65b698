import { Model, type Screen } from '@/core/screen'
import { g } from '@/core/state'
import { RestApiService } from '@/services/authentication'
import { verifyRecoveryOtp } from '@/services/authentication/recovery'
import { messageOf, readyToLogIn } from '@/shell/public/login/login'

/**
 * The first step of recovering a password or an M-PIN: the user names the account and its registered mobile number. When
 * they match, the gateway sends an OTP.
 */
export class AccountDetails extends Model {
  userID = ''
  mobile = ''
  errorMessage = ''
  /** The check is running. */
  loadData = false
  /** Identifies the last successful check. */
  private requestId = ''

  constructor(private readonly screen: Screen) {
    super()
  }

  get isComplete() {
    return this.id !== '' && this.mobile.length === 10
  }

  /** The user id or alias, as requests carry it. */
  get id() {
    return this.userID.trim().toUpperCase()
  }

  enterUser(text: string) {
    this.userID = text
    this.errorMessage = ''
  }
  enterMobile(text: string) {
    this.mobile = text
    this.errorMessage = ''
  }

  /**
   * Returns true when an OTP has been sent for the details in the form. Otherwise the reason is shown, another check is
   * running, or the user has changed the details or left the screen meanwhile: they may be logged in as somebody else.
   */
  async verifyDetails() {
    if (this.loadData) return false
    const { id, mobile } = this
    const isCurrent = () => !this.screen.lifespan.isAway && this.id === id && this.mobile === mobile
    this.loadData = true
    this.errorMessage = ''
    try {
      const reply = await this.askForOtp()
      if (reply.status !== 'success') throw reply
      if (isCurrent()) this.makeCurrent()
      return isCurrent()
    } catch (reason) {
      if (isCurrent()) this.errorMessage = textOf(reason)
      return false
    } finally {
      this.loadData = false
    }
  }

  /** Sends the details; a resend does so again. */
  async askForOtp() {
    await readyToLogIn()
    const reply = await RestApiService.verifyDetailsforOTPResponse({ user_id: this.id, mobile: this.mobile })
    if (reply.status === 'success') this.requestId = reply.data?.request_id ?? ''
    return reply
  }

  verifyOtp(otp: string) {
    const { id, mobile, requestId } = this
    const record = { user_id: id, otp, mobileNo: mobile, request_id: requestId }
    return verifyRecoveryOtp(record)
  }

  /** The login screens open on this account afterwards. An alias stands for the user who is current already. */
  private makeCurrent() {
    const { userId, aliasID } = g.User
    if (this.id !== userId && this.id !== aliasID) Object.assign(g.User, { userId: this.id, aliasID: '' })
  }
}

const textOf = (reason: unknown) => {
  const { message, errorString } = Object(reason) as Record<string, unknown>
  return typeof reason === 'string' || message || errorString
    ? messageOf(reason)
    : 'Invalid details. Please try again'
}
