import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { isMixed } from '@/shell/public/login/password-rule'

const rules = [
  {
    // The word joiners keep "(A-Z)" on one line.
    text: 'Contains Uppercase (A-\u2060Z) & Lowercase letters (a-\u2060z)',
    holds: (password: string) => /[a-z]/.test(password) && /[A-Z]/.test(password),
  },
  { text: 'Contains numbers (0-9)', holds: (password: string) => /\d/.test(password) },
  {
    text: 'Contains special characters. Eg : <> &*-_ : $ # @ ! ?',
    holds: (password: string) => /[-+_!@#$%^&<>*.,? ]/.test(password),
  },
]

const shortestOldPassword = 6
const noBlanks = (text: string) => text.replace(/\s/g, '')

/** The fields of a password change, their rules and error lines. */
export class NewPassword extends Model {
  oldPassword = ''
  newPassword = ''
  confirmation = ''
  oldPassError = ''
  newPassError = ''
  confirmPassError = ''
  readonly minPasswordLength = c.MIN_PASSWORD_LENGTH
  readonly maxPasswordLength = c.PASSWORD_LENGTH

  constructor(private readonly asksOld: boolean) {
    super()
  }

  get isComplete() {
    const { minPasswordLength: min, maxPasswordLength: max } = this
    const fits = ({ length }: string, least: number) => length >= least && length <= max
    return (
      (!this.asksOld || fits(this.oldPassword, shortestOldPassword)) &&
      fits(this.newPassword, min) &&
      fits(this.confirmation, min)
    )
  }

  get rules() {
    return rules.map(({ text, holds }) => ({ text, holds: holds(this.newPassword.trim()) }))
  }

  /** Informs only. */
  get passwordStrength() {
    const kept = this.rules.filter(({ holds }) => holds).length
    return kept === 3 ? 'Strong' : kept === 2 ? 'Medium' : 'Weak'
  }

  onKeyUp(text: string) {
    this.oldPassword = noBlanks(text)
    this.clearErrors()
  }
  verifyNewPasswordKeyUp(text: string) {
    this.newPassword = text === ' ' ? '' : text
    this.clearErrors()
  }
  onKeyUpConfirmPass(text: string) {
    this.confirmation = noBlanks(text)
    this.clearErrors()
  }

  clearErrors() {
    this.oldPassError = this.newPassError = this.confirmPassError = ''
  }

  /** Returns false, with an error line, when the passwords must not be sent. */
  verifypassword(userId: string) {
    const { oldPassword, newPassword, confirmation } = this
    const policy = 'Password does not meet the policy requirement or cannot be blank'
    this.clearErrors()
    if (newPassword.includes(' ')) this.newPassError = 'kindly enter new password'
    else if (this.asksOld && !(/^[!-~]+$/.test(oldPassword) && /[a-z\d]/i.test(oldPassword)))
      this.oldPassError = policy
    else if (!isMixed(newPassword)) this.newPassError = `New ${policy}`
    else if (newPassword !== confirmation)
      this.confirmPassError = 'Your new password and confirm password do not match.'
    else if (this.asksOld && oldPassword === newPassword)
      this.confirmPassError = 'Your password should not be same as previous password'
    else if (newPassword === userId)
      this.newPassError = 'Your username & password cannot be same. Try using different words'
    else return true
    return false
  }

  empty(...fields: ('oldPassword' | 'newPassword' | 'confirmation')[]) {
    for (const field of fields) this[field] = ''
  }
}
