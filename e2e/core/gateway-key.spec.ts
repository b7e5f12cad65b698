/*
 * Checks how the app copes with a gateway that replaces its key, and with the setting that has
 * passwords encrypted. The tests change the broker through `broker.cause` and then read the result
 * off the screen. Order decides what is tested: a new key makes an old one stale only after a
 * handshake or a login has used it.
 */
import type { Page } from '@playwright/test'
import { expect, logIn, screen, tap, test } from '../app'

const handshake = (page: Page) =>
  page.waitForResponse((reply) => reply.url().endsWith('/handshake') && reply.ok())

async function resume(page: Page) {
  await page.evaluate(() => window.phone!.pause())
  await page.evaluate(() => window.phone!.resume())
}

test('a login succeeds although the gateway has changed its key since the start', async ({
  page,
  broker,
}) => {
  // The wait is set up along with the navigation, so that a quick handshake isn't missed, and the
  // key changes only after it has succeeded.
  await Promise.all([handshake(page), page.goto('/')])
  await broker.cause('new-key')
  await logIn(page)
  await expect(page.getByLabel('OTP', { exact: true })).toBeHidden()
  await expect(screen(page).getByText('MY STOCKS').first()).toBeVisible()
})

test('a session that has ended with the old key is noticed', async ({ signedIn: page, broker }) => {
  await broker.cause('new-key')
  await resume(page)
  await expect(page.getByText(/session (has )?expired/i).first()).toBeVisible()
  await expect(screen(page).getByText('User ID : ZOLT01')).toBeVisible()
})

test('with encrypted passwords, unusable characters are named and a plain password logs in', async ({
  page,
  broker,
}) => {
  await broker.cause('setting', { key: 'APP_TDES_MODE', value: 'ON' })
  await page.goto('/')
  await page.getByLabel('User ID').fill('ZOLT01')
  await page.getByLabel('Password', { exact: true }).fill('Prac₹ice@1')
  await tap(page, 'Login')
  await expect(page.getByText('These characters cannot be used in a password: ₹')).toBeVisible()
  await logIn(page)
  await expect(screen(page).getByText('MY STOCKS').first()).toBeVisible()
})
