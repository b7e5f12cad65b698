/*
 * Walks through the ways a user's credentials are replaced or first set up: password,
 * authenticator, M-PIN, guest sign-up and web login by QR code. Each test brings the client into
 * the state it needs, goes through the screens, and ends with proof that the new credential works.
 * Where a wrong entry is tried, it comes before the right one, so that recovery on the same screen
 * is covered too.
 */
import { expect, logIn, openMenu, screen, tap, test, typeOtp } from '../app'
import {
  chooseNewPassword,
  expectLoggedIn,
  finger,
  logInAndRestart,
  shows,
  signIn,
  typeMpin,
} from '../logins/steps'

test('an expired password is changed, and the new one logs in', async ({ page, broker }) => {
  await broker.cause('client', { userId: 'ZOLT01', passwordExpired: true })
  await page.goto('/')
  await signIn(page, 'ZOLT01')
  await screen(page).getByLabel('Old password').fill('Wrong@111')
  await chooseNewPassword(page, 'Practice@2')
  await shows(page, 'Incorrect Old/Previous password')
  // Only the old password is typed again, so the new one and its confirmation must have outlived
  // the refusal.
  await screen(page).getByLabel('Old password').fill('Practice@1')
  await tap(page, 'Change password')
  await shows(page, 'Password updated')
  await logIn(page, 'ZOLT01', 'Practice@2')
  await expectLoggedIn(page, 'Asha Rao')
})

test('an authenticator is set up in the middle of a login, and replaced when it is lost', async ({
  page,
  broker,
}) => {
  test.slow() // two logins
  const enterTotp = async (code: string) => {
    await screen(page).getByLabel('TOTP', { exact: true }).fill(code)
    await tap(page, 'Verify')
  }
  await finger(page, 'missing')
  await broker.cause('client', { userId: 'ZOLT02', secondFactor: 'TOTP' })
  await page.goto('/')
  await logIn(page, 'ZOLT02')
  await expect(screen(page).getByAltText('QR code of the key')).toBeVisible()
  await tap(page, 'Enter TOTP')
  // The wrong code goes first, to show that the set-up can go on after it.
  await enterTotp('111111')
  await expect(page.getByText('Incorrect TOTP.')).toBeVisible()
  await enterTotp('123456')
  await expectLoggedIn(page, 'Vikram Mehta')

  await page.reload()
  await typeMpin(page, '1234')
  await expectLoggedIn(page, 'Vikram Mehta')
  // With its storage emptied the app no longer knows the user, so the reload leads to the password
  // and not to the M-PIN as before.
  await page.evaluate(() => localStorage.clear())
  await page.reload()
  await signIn(page, 'ZOLT02')
  await tap(page, 'Forgot TOTP?')
  await typeOtp(page)
  await tap(page, 'Enter TOTP')
  await enterTotp('123456')
  await expectLoggedIn(page, 'Vikram Mehta')
})

test('a locked M-PIN is replaced', async ({ page, broker }) => {
  await finger(page, 'missing')
  await logInAndRestart(page)
  await broker.cause('client', { userId: 'ZOLT01', wrongMpins: 3 })
  // This is the right M-PIN, which must be refused all the same once the lock is set.
  await typeMpin(page, '1234')
  await shows(page, 'Your M-PIN is locked.')
  await tap(page, 'Forgot M-Pin?')
  await screen(page).getByLabel('Mobile No.').fill('9820012310')
  await tap(page, 'Reset M-PIN')
  await typeOtp(page)
  await screen(page).getByLabel('Enter New M-Pin').fill('2468')
  await screen(page).getByLabel('Confirm New M-Pin').fill('2468')
  await tap(page, 'Change M-PIN')
  await shows(page, 'M-PIN Setup')
  await shows(page, 'User ID : ZOLT01')
  await typeMpin(page, '2468')
  await expectLoggedIn(page, 'Asha Rao')
})

test('a visitor becomes a guest, also after a restart', async ({ page }) => {
  await page.goto('/')
  await tap(page, 'Sign Up')
  await screen(page).getByLabel('Mobile number').fill('9876543210')
  await tap(page, 'Verify')
  await typeOtp(page)
  await expectLoggedIn(page, '9876543210')
  // No number or OTP is entered after the reload, so the guest must have been remembered.
  await page.reload()
  await expectLoggedIn(page, '9876543210')
})

test('the phone logs its user in on the web by a QR code, and accepts no foreign code', async ({
  signedIn: page,
  broker,
}) => {
  const site = await (await page.request.get(`${broker.url}/pages/web-login`)).text()
  const code = /[\da-f]{24}/.exec(site)?.[0] ?? ''
  await openMenu(page)
  await page.locator('ion-menu').getByRole('button', { name: 'Scan QR code' }).click()
  for (const [text, message] of [
    ['foreign', 'Unable to login, Invalid QR Code.'],
    [code, 'You have successfully logged in'],
  ] as const) {
    // Checked in both rounds: the camera has to be on show still, or again, after the foreign
    // code.
    await expect(page.getByRole('dialog', { name: 'Camera' })).toBeVisible()
    // The text is passed as an argument because the function runs in the browser, where the loop's
    // variables don't exist.
    await page.evaluate((scanned) => window.phone!.scan(scanned), text)
    await expect(page.getByText(message)).toBeVisible()
  }
  expect(await page.evaluate(() => window.phone!.state.isCameraOn)).toBe(false)
})
