import { expect, test } from 'vitest'
import { NewPassword } from './new-password'

const notPolicy = 'Password does not meet the policy requirement or cannot be blank'

test.each([
  ['Abcdefg1!', 'Abcdefg1!', {}],
  ['Abcd efg1', 'Abcdefg1', { newPassError: 'kindly enter new password' }],
  // The login screens would not send these.
  ['abcdefgh', 'abcdefgh', { newPassError: `New ${notPolicy}` }],
  ['12345678', '12345678', { newPassError: `New ${notPolicy}` }],
  ['Abcdefg1é', 'Abcdefg1é', { newPassError: `New ${notPolicy}` }],
  ['Abcdefg1', 'Abcdefg2', { confirmPassError: 'Your new password and confirm password do not match.' }],
  ['Practice@1', 'Practice@1', { confirmPassError: 'Your password should not be same as previous password' }],
  [
    'ZOLT0001',
    'ZOLT0001',
    { newPassError: 'Your username & password cannot be same. Try using different words' },
  ],
])('the new password "%s", confirmed as "%s", gives %j', (password, again, errors) => {
  const form = new NewPassword(true)
  form.onKeyUp(' Practice@1')
  form.verifyNewPasswordKeyUp(password)
  form.onKeyUpConfirmPass(again)
  expect(form.isComplete).toBe(true)
  expect(form.verifypassword('ZOLT0001')).toBe(Object.keys(errors).length === 0)
  expect(form).toMatchObject({ oldPassError: '', newPassError: '', confirmPassError: '', ...errors })
})

test.each([
  ['', 'Weak'],
  ['abcdefgh', 'Weak'],
  ['Abcdefg1', 'Medium'],
  ['Abcdefg1!', 'Strong'],
])('the password "%s" is %s', (password, strength) => {
  const form = new NewPassword(false)
  form.verifyNewPasswordKeyUp(password)
  expect(form.passwordStrength).toBe(strength)
})
