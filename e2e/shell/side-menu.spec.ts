/*
 * Tests what the side menu does beyond navigation: signing out with and without a network, adding
 * funds, and swiping inside it. For the sign-outs, `watchSession` keeps hold of a session's token,
 * so a test can ask the gateway whether that session still lives after the app has forgotten it. A
 * status of 200 means that it does, 401 that it has ended.
 */
import type { Page } from '@playwright/test'
import { begin, expect, logIn, openMenu, screen, tap, test } from '../app'
import { drag } from '../ui/drag'

const phoneState = (page: Page) => page.evaluate(() => JSON.stringify(window.phone!.state))

/** Logs in, and returns a function that asks the gateway for the profile with that session's token. */
async function watchSession(page: Page, login: () => Promise<void>) {
  // The wait is set up before the login, because the profile request is made in the course of it.
  const profile = page.waitForRequest(/user\/profile/)
  await login()
  const request = await profile
  const headers = { authorization: request.headers().authorization! }
  // Sent through Playwright and not by the page, so it works while the simulated phone is offline
  // and leaves the app's state alone. The query is cut off; the authorization header is what names
  // the session.
  return async () => (await page.request.get(request.url().split('?')[0]!, { headers })).status()
}

async function signOut(page: Page) {
  await openMenu(page)
  await tap(page, 'Sign out')
  await tap(page, 'Confirm')
  await expect(screen(page).getByLabel('User ID')).toBeVisible()
}

test('a sign-out without network reaches the gateway when it returns, and clears the reports', async ({
  page,
  broker,
}) => {
  await broker.cause('setting', { key: 'APP_ANALYTICS', value: '{"status":"on"}' })
  const status = await watchSession(page, () => begin(page))
  await expect.poll(() => phoneState(page)).toMatch(/Asha Rao.*"crashUser":"ZOLT01-/)
  // The crash reports may name the user, but must not carry the phone's stored id as it is.
  expect(await phoneState(page)).not.toContain(await page.evaluate(() => localStorage.getItem('phone-id')))

  await page.evaluate(() => window.phone!.offline())
  await signOut(page)
  expect(await phoneState(page)).not.toMatch(/ZOLT01|Asha Rao/)
  // The app already shows the login, yet the gateway has heard nothing: the old session is still
  // valid until the network returns.
  expect(await status()).toBe(200)
  await page.evaluate(() => window.phone!.online())
  await expect.poll(status).toBe(401)
})

test('a lost sign-out is repeated after a restart and leaves the next session alone', async ({ page }) => {
  const oldStatus = await watchSession(page, () => begin(page))
  await page.evaluate(() => window.phone!.offline())
  await signOut(page)

  // Hold the repeated request back until the same user has a new session.
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/user/session', async (route) => {
    const request = route.request()
    // Like a gateway that accepts only encrypted requests.
    if (!request.headers()['x-bts-enc']) return route.fulfill({ status: 400 })
    // Only the repeated sign-out waits. The login uses the same address with another method and
    // has to pass, or the new session would never begin.
    if (request.method() === 'DELETE') await released
    await route.continue()
  })
  await page.reload()
  const newStatus = await watchSession(page, () => logIn(page))
  release()
  // The late sign-out must end the session it was meant for. If it were sent with the current
  // token, the old session would answer 200 and the new one 401.
  await expect.poll(oldStatus).toBe(401)
  expect(await newStatus()).toBe(200)
  await expect(screen(page).getByText('RELIANCE').first()).toBeVisible()
})

test('"Add Funds" rejects an amount with a point or a comma', async ({ signedIn: page }) => {
  const complaint = page.getByText('Special Characters are not allowed in Add Funds')
  await openMenu(page)
  for (const amount of ['499.75', '499,75']) {
    await page.getByLabel('Amount').clear()
    // Types key by key, so the field handles the point or comma as it would from a keyboard.
    await page.getByLabel('Amount').pressSequentially(amount)
    await tap(page, 'Add Funds')
    await expect(complaint).toBeVisible()
    await tap(page, 'OK')
    await expect(complaint).toHaveCount(0)
  }
})

test('a swipe over the offers or the help questions scrolls them and leaves the menu open', async ({
  page,
  broker,
}) => {
  const offers = [1, 2].map((number) => ({
    type: 'menu',
    mode: 'register',
    img: `{http}/content/banners/${number}`,
  }))
  await broker.cause('setting', { key: 'APP_PROMOTIONAL_DATA', value: JSON.stringify(offers) })
  await begin(page)
  await openMenu(page)
  const second = page.getByRole('group', { name: '2 of 2' })
  await expect(second).not.toBeInViewport()
  const first = (await page.getByRole('group', { name: '1 of 2' }).boundingBox())!
  // Drags 220 pixels to the left. That the second offer is then fully in view also shows that the
  // menu did not close.
  await drag(page, [260, first.y + 40], [40, first.y + 40])
  await expect(second).toBeInViewport({ ratio: 1 })

  const questions = page.locator('ion-menu').getByRole('button', { name: /\?$/ })
  await questions.first().scrollIntoViewIfNeeded()
  // The next question may already peek in at the edge, so half of it is the dividing line: less
  // before the swipe, at least that much after it.
  await expect(questions.nth(1)).not.toBeInViewport({ ratio: 0.5 })
  const { y } = (await questions.first().boundingBox())!
  await drag(page, [280, y + 20], [70, y + 20])
  await expect(questions.nth(1)).toBeInViewport({ ratio: 0.5 })
})

test('an entry closes the menu, also while it still slides in', async ({ signedIn: page }) => {
  // The menu is still closed here, and a lookup by role skips hidden elements unless told
  // otherwise.
  const entry = page.locator('ion-menu').getByRole('button', { name: 'Sign out', includeHidden: true })
  await entry.evaluate((entry: HTMLElement) => {
    const menu = entry.closest('ion-menu')!
    // Ionic fires `ionWillOpen` before the slide begins, so the click lands while the menu is
    // still on its way in.
    menu.addEventListener('ionWillOpen', () => entry.click())
    return menu.open()
  })
  await expect(page.getByText('Are you sure you want to logout?')).toBeVisible()
  await expect(page.locator('ion-menu')).toBeHidden()
})
