import { expect, type ElementHandle, type Locator, type Page } from '@playwright/test'

/** The screen in view. The screens below it stay in the page, hidden. */
export const screen = (page: Page) => page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)')

/** The sheet on top. */
export const sheet = (page: Page) => page.locator('ion-modal.show-modal').last()

/** Taps the button of that name. Of several it takes the last, which is the one in the topmost sheet or dialog. */
export const tap = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true }).last().click()

/** Two quick taps of a finger. The second one hits whatever is in the button's place by then. */
export async function doubleTap(button: Locator) {
  await button.hover() // waits until the screen has slid in, and the button is where the second tap will look
  const { x, y, width, height } = (await button.boundingBox())!
  const tap = () => button.page().touchscreen.tap(x + width / 2, y + height / 2)
  await tap()
  await button.page().waitForTimeout(250)
  await tap()
}

/** Presses the hardware back key. */
export const back = (page: Page) => page.evaluate(() => window.phone!.back())

/** Timers of that length that start from now on never fire. Returns a function after which new ones do again. */
export async function holdTimers(page: Page, milliseconds: number) {
  const original = await page.evaluateHandle((held) => {
    const start = window.setTimeout.bind(window)
    const setTimeout = (work: () => void, delay?: number, ...rest: unknown[]) =>
      start(work, delay === held ? 1e9 : delay, ...rest)
    Object.assign(window, { setTimeout })
    return start
  }, milliseconds)
  return () => original.evaluate((setTimeout) => void Object.assign(window, { setTimeout }))
}

/** Opens the side menu as a swipe from the edge does. Fails where the app does not offer the menu. */
export const openMenu = (page: Page) =>
  expect.poll(() => page.evaluate(() => document.querySelector('ion-menu')!.open())).toBe(true)

/** Opens a main screen from the tab bar, also anew when it is in view, and waits until the earlier screen is gone. */
export async function openTab(page: Page, name: 'Orders' | 'Portfolio') {
  const tab = (await screen(page).getByRole('link', { name }).elementHandle()) as ElementHandle<HTMLElement>
  await tab.click()
  // Right after the same move the app takes a tap for the second of a double tap, and drops it.
  await page.waitForFunction((tab) => !tab.isConnected || void tab.click(), tab, { polling: 500 })
}

/**
 * Starts the app on a device that knows the user, logs in with the M-PIN and waits for the landing screen.
 * The session is a real one, with one login request in place of the password and OTP screens.
 */
export async function begin(page: Page, userId = 'ZOLT01') {
  await page.addInitScript((userId) => {
    // Only once: after a reload the device has what the app has stored.
    if (window !== top || !location.host || sessionStorage.getItem(`begun_${userId}`)) return
    sessionStorage.setItem(`begun_${userId}`, 'true')
    const user = { userId, aliasID: '', userName: userId, MPINEnable: 'Y', Fingerprint: 'N', TOTPEnable: 'N' }
    localStorage.setItem(`zolt.savedUser_${userId}`, JSON.stringify(JSON.stringify(user)))
    localStorage.setItem(`zolt.biometricsOffer_${userId}`, 'false')
  }, userId)
  await page.goto('/')
  const login = await screen(page)
    .filter({ hasText: `User ID : ${userId}` })
    .elementHandle()
  for (const name of '1234')
    await screen(page).getByRole('button', { name, exact: true }).dispatchEvent('click')
  // The login screen is destroyed when the transition to the landing screen has ended.
  await page.waitForFunction((login) => !login!.isConnected, login)
}

/** Logs in as the user who has only what the test gave them, and declines the offer of a first watchlist. */
export async function beginWithEmptyAccount(page: Page) {
  await begin(page, 'ZOLT02')
  await expect(page.getByPlaceholder('Name your watchlist')).toBeVisible()
  await tap(page, 'Back')
}

/** The full login, with password and OTP, from the sign-in screen. */
export async function logIn(page: Page, userId = 'ZOLT01', password = 'Practice@1') {
  await page.getByLabel('User ID').fill(userId)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await tap(page, 'Login')
  await typeOtp(page)
}

export async function typeOtp(page: Page) {
  const view = screen(page)
  await view.getByLabel('OTP', { exact: true }).fill('123456')
  await view.getByRole('button', { name: 'Verify' }).click()
}
