import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { changePasswordScreen } from '@/credentials/credentials.routes'
import { unusableCharacters } from '@/services/authentication'
import { isMixed } from '../public/login/password-rule'
import { readRefusal, uncoded } from '../second-factor/refusal'
import type { LoginResponse } from '../session'

/** The password field of a login: its validation and the handling of refusals. */
export class PasswordForm extends Model {
  password = ''
  passErr = ''

  /** Read each time: the broker's configuration may arrive after the screen. */
  get maxPwdLength() {
    return c.PASSWORD_LENGTH
  }
  get isValid() {
    return this.password.length <= this.maxPwdLength && /^\S+$/.test(this.password)
  }

  /** Called on each change of the text, not on key-up: releasing "Go" would clear the error that it has just caused. */
  onKeyUp(text = '') {
    this.password = text.trim().replace(' ', '')
    this.passErr = ''
  }

  /** Returns false, usually with an error line, when the password must not be sent. */
  validateData() {
    const problem = problemOf(this.password)
    this.passErr = problem ?? ''
    return problem === undefined
  }

  clear() {
    this.password = this.passErr = ''
  }

  /** Handles a login reply. If it was unsuccessful, `login` has already shown the reason. */
  take({ status, data }: LoginResponse) {
    if (status === 'success' && data) this.clear()
    else this.passErr = 'Oops something went wrong.'
  }

  refuse(reason: unknown) {
    const { code, message } = readRefusal(reason)
    if (code === c.ECODE_ACC_LOCKED || code === c.ECODE_PWD_EXPIRED) this.clear()
    if (code === c.ECODE_PWD_EXPIRED) {
      changePasswordScreen.go({ pageSource: 'Signin' })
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
  const unusable = unusableCharacters(password)
  if (unusable) return unusable
  const isLongEnough = password.length >= 6 && password.length <= settings.passwordLength
  if (!isLongEnough || !isMixed(password))
    return 'Password does not meet the policy requirement or cannot be blank'
  if (password.length < c.MIN_PASSWORD_LENGTH)
    return `Password should have minimum ${c.MIN_PASSWORD_LENGTH} and maximum ${c.PASSWORD_LENGTH} characters. You can reset your password by using Forgot Password option.`
  return undefined
}
