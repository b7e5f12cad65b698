import type { Page } from '@playwright/test'
import { expect, logIn, openMenu, screen, tap } from '../app'

/** Sets the fingerprint sensor's result for every start of the app, before the app can ask for it. */
export const finger = (page: Page, result: 'accept' | 'refuse' | 'missing') =>
  page.addInitScript((kind) => {
    Object.defineProperty(window, 'phone', {
      configurable: true,
      set(phone: NonNullable<Window['phone']>) {
        Object.defineProperty(window, 'phone', { value: phone, configurable: true })
        phone.finger(kind)
      },
    })
  }, result)

export async function typeMpin(page: Page, mpin: string) {
  for (const digit of mpin) await tap(page, digit)
}

/** Expects an open session of the user with this name. */
export async function expectLoggedIn(page: Page, name: string) {
  const login = /Enter M-Pin|Verify OTP|Verifying your|Login/
  await expect(screen(page).getByText(login)).toHaveCount(0, { timeout: 10_000 })
  await openMenu(page)
  await expect(page.locator('ion-menu')).toContainText(name)
}

/** Logs in with password and OTP, then restarts the app, which opens on the M-PIN screen. */
export async function logInAndRestart(page: Page) {
  await page.goto('/')
  await logIn(page)
  await expectLoggedIn(page, 'Asha Rao')
  await page.reload()
  await expect(screen(page).getByText('Enter M-Pin')).toBeVisible()
}

/** Sends user ID and password from the sign-in screen, without the second factor. */
export async function signIn(page: Page, userId: string) {
  await screen(page).getByLabel('User ID').fill(userId)
  await screen(page).getByLabel('Password', { exact: true }).fill('Practice@1')
  await tap(page, 'Login')
}

export const shows = (page: Page, text: string) => expect(screen(page).getByText(text).first()).toBeVisible()

export async function chooseNewPassword(page: Page, password: string) {
  await screen(page).getByLabel('New password', { exact: true }).fill(password)
  await screen(page).getByLabel('Confirm new password').fill(password)
  await tap(page, 'Change password')
}
