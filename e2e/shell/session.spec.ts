import { createCipheriv, createHash } from 'node:crypto'
import { expect, logIn, openMenu, screen, test } from '../app'

const first = 'Watchlist'

test('an ended session leads back to the sign-in, with a word why', async ({ page, broker }) => {
  await page.goto('/')
  await logIn(page)
  await expect(screen(page).getByText(first).first()).toBeVisible()
  await broker.cause('expire', { userId: 'ZOLT01' })
  // The next call to the gateway tells; the app makes one when it returns from the background.
  await page.evaluate(() => {
    window.phone!.pause()
    window.phone!.resume()
  })
  await expect(page.getByText('Your session has expired.')).toBeVisible()
  await expect(page.getByText('M-Pin', { exact: true })).toBeVisible()
})

test('after a logout another client finds nothing of the one before', async ({ page, broker }) => {
  // Then one password by message is enough, as for the other client.
  await broker.cause('client', { userId: 'ZOLT02', biometrics: true })
  await page.goto('/')
  await logIn(page)
  await expect(screen(page).getByText(first).first()).toBeVisible()
  await openMenu(page)
  await expect(page.locator('ion-menu')).toContainText('Asha Rao')
  await page.locator('ion-menu').getByRole('button', { name: 'Sign out' }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()

  await logIn(page, 'ZOLT02')
  await expect(screen(page).getByText(first).first()).toBeVisible()
  await openMenu(page)
  await expect(page.locator('ion-menu')).toContainText('User ID: ZOLT02')
  await expect(page.locator('ion-menu')).not.toContainText('Asha Rao')
  // What the phone keeps may name the first client only where it says that he has been here.
  const kept = await page.evaluate(() => Object.entries(localStorage))
  expect(kept.filter(([, value]) => value.includes('Asha'))).toEqual([])
})

test('from the menu another client of this phone takes over', async ({ page, broker }) => {
  await broker.cause('client', { userId: 'ZOLT02', biometrics: true })
  const menu = page.locator('ion-menu')
  await page.goto('/')
  await logIn(page, 'ZOLT02')
  await expect(screen(page).getByText(first).first()).toBeVisible()
  await openMenu(page)
  await menu.getByRole('button', { name: 'Switch Account' }).click()
  await page.getByRole('button', { name: 'Use another account' }).click()

  await logIn(page)
  await expect(screen(page).getByText(first).first()).toBeVisible()
  await openMenu(page)
  await menu.getByRole('button', { name: 'Switch Account' }).click()
  await page.getByRole('button', { name: 'User ID: ZOLT02' }).click()
  await expect(screen(page).getByText('Vikram Mehta')).toBeVisible()
})

test('a guest comes back as the one who he was', async ({ page }) => {
  await page.goto('/')
  await expect(page.getByLabel('User ID')).toBeVisible()
  // As the registration of guests leaves it.
  await page.evaluate(() => {
    const guest = { guestMode: true, userId: '9000000001', access_token: 'G.1', isGuestUser: true }
    localStorage.setItem('zolt.savedUser', JSON.stringify(JSON.stringify(guest)))
  })
  await page.reload()
  await expect(screen(page).getByText('Create your watchlist')).toBeVisible()
  await openMenu(page)
  await expect(page.locator('ion-menu')).toContainText('9000000001')
  await page.locator('ion-menu').getByRole('button', { name: 'Funds', exact: true }).click()
  await expect(page.getByText('Register or Login to access this feature.')).toBeVisible()
  await page.getByRole('button', { name: 'Login', exact: true }).click()
  await expect(page.getByLabel('User ID')).toBeVisible()
})

/** A link as the app's share button makes it, with the practice broker's key. */
function linkTo(sRedirectUrl: string) {
  const digest = createHash('md5').update('4071936258').digest()
  const cipher = createCipheriv('des-ede3', Buffer.concat([digest, digest.subarray(0, 8)]), null)
  const record = JSON.stringify({ data: { nWatchListId: 'w1', sWatchListName: 'ASHA', sRedirectUrl } })
  return encodeURIComponent(cipher.update(record, 'utf8', 'base64') + cipher.final('base64'))
}

test('a shared watchlist waits for the login', async ({ page }) => {
  await page.goto(`/?data=${linkTo('create-watch-list-global')}`)
  await logIn(page)
  await expect(screen(page).getByRole('heading', { name: 'Review & add this watchlist' })).toBeVisible()
})

test('a link can open nothing but a shared watchlist', async ({ page }) => {
  await page.goto('/')
  await logIn(page)
  const view = screen(page)
  await expect(view.getByText(first).first()).toBeVisible()
  await page.evaluate(
    (data) => window.phone!.link(`https://broker.example/?data=${data}`),
    linkTo('settings'),
  )
  await page.waitForTimeout(300)
  await expect(view.getByText(first).first()).toBeVisible()
})
