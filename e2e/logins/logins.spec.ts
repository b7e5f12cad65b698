import { expect, logIn, screen, tap, test, typeOtp } from '../app'
import { chooseNewPassword, expectLoggedIn, finger, logInAndRestart, shows, typeMpin } from './steps'

test('a wrong M-PIN may be corrected; the right one opens the session', async ({ page }) => {
  await finger(page, 'missing')
  await logInAndRestart(page)
  await expect(screen(page).getByText('Login using Fingerprint/Face ID')).toHaveCount(0)
  await typeMpin(page, '1111')
  await expect(page.getByText('Incorrect M-PIN. 2 attempts left.')).toBeVisible()
  await typeMpin(page, '1234')
  await expectLoggedIn(page, 'Asha Rao')
})

test('an accepted fingerprint logs the user in without a tap', async ({ page }) => {
  await finger(page, 'accept')
  await page.goto('/')
  await logIn(page)
  await expectLoggedIn(page, 'Asha Rao')
  await page.reload()
  await expectLoggedIn(page, 'Asha Rao')
})

test('a rejected fingerprint is reported and can be tried again', async ({ page }) => {
  await finger(page, 'refuse')
  await logInAndRestart(page)
  await expect(page.getByText('Unable to verify Fingerprint authentication')).toBeVisible()
  await page.evaluate(() => window.phone!.finger('accept'))
  await tap(page, 'Login using Fingerprint/Face ID')
  await expectLoggedIn(page, 'Asha Rao')
})

test('wrong passwords lock the account, and the password can then be reset', async ({ page }) => {
  await page.goto('/')
  const password = page.getByLabel('Password', { exact: true })
  await page.getByLabel('User ID').fill('ZOLT02')
  // The Enter key submits the form too, and the error stays visible.
  await password.fill('secretly')
  await password.press('Enter')
  await shows(page, 'Password does not meet the policy')
  for (const message of [
    'Incorrect User ID or password.',
    'Incorrect User ID or password.',
    'has been locked',
  ]) {
    await password.fill('Wrong@123')
    await tap(page, 'Login')
    await expect(page.getByText(message)).toBeVisible()
  }
  await password.fill('Practice@1')
  await tap(page, 'Login')
  await expect(page.getByText('has been locked')).toBeVisible()
  await tap(page, 'Forgot Password ?')
  await screen(page).getByLabel('Mobile No.').fill('9820012320')
  await tap(page, 'Reset Password')
  await typeOtp(page)
  await chooseNewPassword(page, 'Practice@1')
  // A refused password needs a new OTP, which comes unasked.
  await shows(page, 'Password reset failed. Password already used')
  await typeOtp(page)
  await chooseNewPassword(page, 'Practice@2')
  await shows(page, 'Password updated')
  // Only the new sign-in screen is left.
  await expect(page.getByLabel('User ID')).toHaveCount(1)
  await logIn(page, 'ZOLT02', 'Practice@2')
  await typeOtp(page)
  await expectLoggedIn(page, 'Vikram Mehta')
})

test('two users share a device: each gets into their own account', async ({ page }) => {
  test.slow() // four logins and three restarts
  await finger(page, 'missing')
  await logInAndRestart(page)
  await tap(page, 'Switch Account')
  await page.getByRole('button', { name: 'Use another account' }).click()
  await logIn(page, 'ZOLT02')
  // Without a fingerprint the second factor is a one-time password too.
  await typeOtp(page)
  await expectLoggedIn(page, 'Vikram Mehta')

  await page.reload()
  await expect(screen(page).getByText('User ID : ZOLT02')).toBeVisible()
  await tap(page, 'Switch Account')
  await expect(page.getByRole('radio', { name: /^Vikram Mehta/ })).toBeChecked()
  await page.getByRole('radio', { name: /^Asha Rao/ }).click()
  await expect(screen(page).getByText('User ID : ZOLT01')).toBeVisible()
  await typeMpin(page, '1234')
  await expectLoggedIn(page, 'Asha Rao')

  // The fingerprint login starts while the list of accounts is still closing.
  await page.reload()
  for (const name of [/^Vikram Mehta/, /^Asha Rao/]) {
    await tap(page, 'Switch Account')
    await page.evaluate(() => window.phone!.finger('accept'))
    await page.getByRole('radio', { name }).click()
    await expect(page.getByRole('radio', { name })).toBeHidden()
  }
  await expectLoggedIn(page, 'Asha Rao')
})

test('a first M-PIN is set in the middle of the login', async ({ page, broker }) => {
  await finger(page, 'accept')
  await broker.cause('client', { userId: 'ZOLT02', mpin: '' })
  await page.goto('/')
  await logIn(page, 'ZOLT02')
  await page.getByLabel('Enter M-Pin').fill('2468')
  await page.getByLabel('Confirm M-Pin').fill('2468')
  await page.getByText('Enable quick access with Fingerprint').click()
  await page.getByText('I agree to the').click()
  await tap(page, 'set M-PIN')
  await expect(page.getByText('Your MPIN set')).toBeVisible()
  await expect(screen(page).getByText('Verify OTP')).toBeVisible()
  await typeOtp(page)
  await expectLoggedIn(page, 'Vikram Mehta')
  await page.reload()
  await expectLoggedIn(page, 'Vikram Mehta')
})

test('an expired M-PIN has to be changed before a session opens', async ({ page, broker }) => {
  await finger(page, 'missing')
  await logInAndRestart(page)
  await broker.cause('client', { userId: 'ZOLT01', mpinExpired: true })
  await typeMpin(page, '1234')
  await page.getByLabel('Enter Old M-PIN').fill('1111')
  await page.getByLabel('Enter New M-PIN').fill('1111')
  await expect(page.getByText('New MPIN should be different from Old MPIN.')).toBeVisible()
  await page.getByLabel('Enter New M-PIN').fill('8642')
  await page.keyboard.type('8642') // a full field moves the focus to the next
  await tap(page, 'Change M-PIN')
  await shows(page, 'Incorrect M-PIN.')
  await page.getByLabel('Enter Old M-PIN').pressSequentially('1234')
  await tap(page, 'Change M-PIN')
  await expect(page.getByText('M-PIN updated')).toBeVisible()
  await expect(screen(page).getByText('Enter M-Pin')).toBeVisible()
  await typeMpin(page, '8642')
  await expectLoggedIn(page, 'Asha Rao')
})

test('a login without a network shows an error, and works once the network is back', async ({ page }) => {
  await finger(page, 'missing')
  await logInAndRestart(page)
  await page.evaluate(() => window.phone!.offline())
  await typeMpin(page, '1234')
  await expect(page.getByText('Oops something went wrong, Kindly contact administrator.')).toBeVisible()
  await page.evaluate(() => window.phone!.online())
  await typeMpin(page, '1234')
  await expectLoggedIn(page, 'Asha Rao')
})

test('on a slow network the login waits, and nothing can be sent twice', async ({ page, broker }) => {
  await finger(page, 'missing')
  await logInAndRestart(page)
  await broker.cause('fault', { call: 'user/session', delay: 2500, times: 1 })
  await typeMpin(page, '1234')
  await expect(page.getByText('Verifying your credentials')).toBeVisible()
  await expect(screen(page).getByRole('button')).toHaveCount(0)
  await expectLoggedIn(page, 'Asha Rao')
})
