import type { Page } from '@playwright/test'
import { expect, logIn, openMenu, screen } from '../app'

/** How the sensor answers, also when the app asks before the test could say so. */
export const finger = (page: Page, answer: 'accept' | 'refuse' | 'missing') =>
  page.addInitScript((kind) => {
    Object.defineProperty(window, 'phone', {
      configurable: true,
      set(phone: NonNullable<Window['phone']>) {
        Object.defineProperty(window, 'phone', { value: phone, configurable: true })
        phone.finger(kind)
      },
    })
  }, answer)

export const tap = (page: Page, name: string) =>
  screen(page).getByRole('button', { name, exact: true }).click()

export async function typeMpin(page: Page, mpin: string) {
  for (const digit of mpin) await tap(page, digit)
}

/** A session has been opened, and it is this client's. */
export async function isIn(page: Page, name: string) {
  const login = /Enter M-Pin|Verify OTP|Verifying your|Login/
  await expect(screen(page).getByText(login)).toHaveCount(0, { timeout: 10_000 })
  await openMenu(page)
  await expect(page.locator('ion-menu')).toContainText(name)
}

/** Somebody has logged in on this phone; now the app starts anew. */
export async function comeBack(page: Page) {
  await page.goto('/')
  await logIn(page)
  await isIn(page, 'Asha Rao')
  await page.reload()
  await expect(screen(page).getByText('Enter M-Pin')).toBeVisible()
}

/** The first factor alone, on the sign-in screen. */
export async function signIn(page: Page, userId: string) {
  await screen(page).getByLabel('User ID').fill(userId)
  await screen(page).getByLabel('Password', { exact: true }).fill('Practice@1')
  await tap(page, 'Login')
}

export const shows = (page: Page, text: string) => expect(screen(page).getByText(text).first()).toBeVisible()
