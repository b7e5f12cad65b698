import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { readRefusal, uncoded } from '../second-factor/refusal'
import type { LoginResponse } from '../session'
import { go } from '@/ui/stack'

/** The password of a login: what may be sent, and what its refusals mean. */
export class PasswordForm extends Model {
  password = ''
  passErr = ''

  /** Read anew each time: the broker's configuration may arrive after the screen. */
  get maxPwdLength() {
    return c.PASSWORD_LENGTH
  }
  get isValid() {
    return this.password.length <= this.maxPwdLength && /^\S+$/.test(this.password)
  }

  /** At each change of the text, not at each key: the release of "Go" would wipe the complaint that it has caused. */
  onKeyUp(text = '') {
    this.password = text.trim().replace(' ', '')
    this.passErr = ''
  }

  /** False, mostly with a reason, when there is no sense in sending it. */
  validateData() {
    const problem = problemOf(this.password)
    this.passErr = problem ?? ''
    return problem === undefined
  }

  clear() {
    this.password = this.passErr = ''
  }

  /** The gateway has answered; why it said no, the session service has shown. */
  take({ status, data }: LoginResponse) {
    if (status === 'success' && data) this.clear()
    else this.passErr = 'Oops something went wrong.'
  }

  refuse(reason: unknown) {
    const { code, message } = readRefusal(reason)
    if (code === c.ECODE_ACC_LOCKED || code === c.ECODE_PWD_EXPIRED) this.clear()
    if (code === c.ECODE_PWD_EXPIRED) {
      ParamService.myParam = 'Signin'
      go(c.C_S_PAGE_ROUTE_CHANGEPASSWORD)
    } else {
      this.passErr = code
        ? (texts[code] ?? (message || incorrect))
        : uncoded(message, 'Oops something went wrong, Kindly check internet connection.')
    }
  }
}

const incorrect = ' Incorrect UserId Password.'
const texts: Record<string, string> = {
  [c.ECODE_ACC_LOCKED]:
    'Your account has been locked due to too many attempts. Please reset your password by using Forgot Password option only can able to login.',
  [c.ECODE_REQ_BODY_VALIDATIONS]: incorrect,
}

function problemOf(entered: string) {
  const password = entered.trim()
  if (entered.includes(' ')) return ''
  if (!password) return g.dMsgMaster.getItem('KXQT6') ?? ''
  const isLongEnough = password.length >= 6 && password.length <= settings.passwordLength
  const isOnlyPrintable = /^[!-~]+$/.test(password)
  const isOfOneKind = /^(\d+|[a-z]+|[^a-z\d]+)$/i.test(password)
  if (!isLongEnough || !isOnlyPrintable || isOfOneKind)
    return 'Password does not meet the policy requirement or cannot be blank'
  if (password.length < c.MIN_PASSWORD_LENGTH)
    return `Password should have minimum ${c.MIN_PASSWORD_LENGTH} and maximum ${c.PASSWORD_LENGTH} characters. You can reset your password by using Forgot Password option.`
  return undefined
}
