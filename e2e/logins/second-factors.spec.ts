import { C_S_API_AUTHENTICATION_SEND_OTP } from '../../src/core/constants/service-paths'
import { expect, logIn, screen, tap, test, typeOtp } from '../app'
import { shiftDate } from '../shift-date'
import { expectLoggedIn, finger, logInAndRestart, shows, signIn, typeMpin } from './steps'

test('when the broker requires two factors, fingerprint and M-PIN each ask for the other', async ({
  page,
  broker,
}) => {
  test.slow() // three logins
  await broker.cause('setting', { key: 'APP_SESSION_TOKEN', value: 'ON' })
  await finger(page, 'refuse')
  await logInAndRestart(page)
  await typeMpin(page, '1234')
  await shows(page, 'Use Biometric or OTP to proceed')
  await page.evaluate(() => window.phone!.finger('accept'))
  await tap(page, 'Login using Fingerprint/Face ID')
  await expectLoggedIn(page, 'Asha Rao')

  await page.reload()
  await expect(page.getByText('Kindly login with MPIN')).toBeVisible()
  await page.evaluate(() => window.phone!.finger('accept'))
  await tap(page, 'Login using Fingerprint/Face ID')
  await shows(page, 'Use MPIN or OTP to proceed')
  await screen(page).getByLabel('Enter M-Pin').fill('1111')
  await shows(page, 'Incorrect M-PIN.')
  await screen(page).getByLabel('Enter M-Pin').pressSequentially('1234')
  await expectLoggedIn(page, 'Asha Rao')
})

test('the login recovers from an expired OTP, a network failure and a session on another device', async ({
  page,
  newDevice,
  broker,
}) => {
  test.slow() // two devices
  await broker.cause('client', { userId: 'ZOLT01', oneSessionOnly: true })
  const other = await newDevice()
  await other.goto('/')
  await logIn(other)
  await expectLoggedIn(other, 'Asha Rao')
  await other.close()

  await page.goto('/')
  const sent = page.waitForResponse((reply) => reply.url().includes(C_S_API_AUTHENTICATION_SEND_OTP))
  await signIn(page, 'ZOLT01')
  await shows(page, 'Resend OTP in')
  await sent
  await broker.cause('expire-otps')
  await typeOtp(page)
  await expect(page.getByText('Try with new OTP')).toBeVisible()
  await page.evaluate(shiftDate, 32_000)
  await tap(page, 'Resend new OTP')

  await broker.cause('fault', { call: 'user/session', status: 0, times: 100 })
  await typeOtp(page)
  await expect(page.getByText('Unable to proceed')).toBeVisible()
  await shows(page, 'Resend OTP in')
  await broker.cause('faults/clear')

  await tap(page, 'Verify')
  await page.getByRole('button', { name: 'cancel' }).click()
  await tap(page, 'Verify')
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expectLoggedIn(page, 'Asha Rao')
  await expect(page.getByText(/Try with new OTP|Unable to proceed/)).toHaveCount(0)
})

test('on iOS every side step of a login has a back button', async ({ page, broker }) => {
  test.slow() // five side steps
  const client = (fields: object) => broker.cause('client', { userId: 'ZOLT02', ...fields })
  await finger(page, 'missing')
  await page.goto('/?phone=ios')
  await logInAndRestart(page)
  await tap(page, 'Switch Account')
  await page.getByRole('button', { name: 'Use another account' }).click()

  await client({ suspended: true })
  await signIn(page, 'ZOLT02')
  await shows(page, 'Click here to Re-Activate')

  await client({ suspended: false, passwordExpired: true })
  await signIn(page, 'ZOLT02')
  await shows(page, 'Set a new Password')
  await tap(page, 'Back')

  await client({ passwordExpired: false, secondFactor: 'TOTP', totp: true })
  await signIn(page, 'ZOLT02')
  await shows(page, 'Enter the 6 digit')
  await tap(page, 'Back')

  await client({ totp: false })
  await signIn(page, 'ZOLT02')
  await shows(page, 'Verify OTP')
  await tap(page, 'Back')

  // Leaving the screen discards the other user's unfinished login.
  await shows(page, 'Forgot User ID?')
  await tap(page, 'Back')
  await shows(page, 'User ID : ZOLT01')
  await typeMpin(page, '1234')
  await expectLoggedIn(page, 'Asha Rao')
})
