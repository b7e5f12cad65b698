/*
 * Drives the app through expiries, logouts, restarts and account changes, and checks what survives
 * them, above all that nothing of one user reaches the next. ZOLT01 (Asha Rao) and ZOLT02 (Vikram
 * Mehta) share the device, `broker.cause` sets up faults and messages on the broker's side, and
 * `window.phone` stands for the device itself. Where timing matters, a reply is held back by a
 * delay or a route until the next user is in. The last tests cover a stored guest session and the
 * encrypted links that `linkTo` builds.
 */
import { createCipheriv, createHash } from 'node:crypto'
import type { Page } from '@playwright/test'
import { back, begin, expect, logIn, openMenu, screen, tap, test } from '../app'

const first = 'Watchlist'
const menuOf = (page: Page) => page.locator('ion-menu')
const tapMenu = (page: Page) => tap(screen(page), 'Menu')

/** A user without a watchlist is asked to create one. */
const skipFirstList = (page: Page) => screen(page).getByRole('button', { name: 'Skip' }).click()

/**
 * The word "wedding" in the remarks occurs nowhere else, so the logout test can search the page
 * for it to prove that this notice went away with its user.
 */
const alert = {
  MessageType: 'ALERT',
  alertId: '7',
  triggered: 1,
  createDate: '2025-06-27T03:45:00.000Z',
  data: { symbol: 'RELIANCE', remarks: 'Sell for the wedding' },
  condition: [
    {
      operand1: { field: 'LASTTRADEDPRICE', marketsegment: 1 },
      operator: '>=',
      operand2: { field: 'USE_VALUE', value: 295000 },
    },
  ],
}

test('an expired session returns to the login with a message', async ({ signedIn: page, broker }) => {
  await tapMenu(page)
  await menuOf(page).getByRole('button', { name: 'Contact us' }).click()
  await expect(page.getByText('Call us 2')).toBeVisible()
  await broker.cause('expire', { userId: 'ZOLT01' })
  // The app learns of it with its next request, which it makes when it returns from the background.
  await page.evaluate(() => {
    window.phone!.pause()
    window.phone!.resume()
  })
  await expect(page.getByText('Your session has expired.')).toBeVisible()
  await expect(screen(page).getByText('Asha Rao')).toBeVisible()
  await expect(page.getByRole('button', { name: 'View Branches' })).toBeHidden()
  await expect(menuOf(page)).toBeHidden()
  // A hidden menu could still be opened by a swipe. Ionic's `open()` resolves to false when the
  // menu did not open, which shows that it is out of reach on the login screen.
  expect(await menuOf(page).evaluate((menu: HTMLIonMenuElement) => menu.open())).toBe(false)

  // The request that fails may also be that of a sheet that is still opening.
  await page.getByRole('button', { name: 'Right finger' }).click()
  await tapMenu(page)
  // The session expires inside the route, just before the request goes on. So it is this request,
  // made by the opening sheet, that gets the refusal, and not an earlier one.
  await page.route('**/segmentVersion*', async (route) => {
    await broker.cause('expire', { userId: 'ZOLT01' })
    await route.continue()
  })
  await menuOf(page).getByRole('button', { name: 'Segment wise Version' }).click()
  // The message of the first expiry may still be in the page, so the last match is the one that
  // counts.
  await expect(page.getByText('Your session has expired.').last()).toBeInViewport()
  await page.getByRole('button', { name: 'Right finger' }).waitFor()
  // A sheet that finished opening after the return to the login would stay above it and block it.
  await expect(page.locator('ion-modal.show-modal')).toHaveCount(0)
})

test('after a logout the next user sees nothing of the previous one', async ({ page, broker }) => {
  const menu = menuOf(page)
  // With biometrics the login needs one OTP instead of two.
  await broker.cause('client', { userId: 'ZOLT02', biometrics: true })
  await begin(page)
  await expect(screen(page).getByText('MY STOCKS')).toBeVisible()
  await tapMenu(page)
  await expect(menu).toContainText('Asha Rao')
  // The amount and the font size are state that the first user leaves behind. Both are checked
  // again after ZOLT02 has logged in.
  await menu.getByLabel('Amount').fill('75000')
  await menu.getByRole('radio', { name: 'Large' }).click()
  await expect(page.locator('body')).toHaveClass(/fontsize-lg/)
  await menu.getByRole('button', { name: 'Sign out' }).dblclick() // a double tap opens one dialog
  // This notice stays until it is dismissed.
  await broker.cause('message', { userId: 'ZOLT01', kind: 'ALERT', message: alert })
  await expect(page.getByText('Sell for the wedding')).toBeVisible()
  // The response to the logout arrives only after the next user has logged in.
  await broker.cause('fault', { call: 'user/session', method: 'DELETE', delay: 5000, times: 1 })
  // Both waits start before the click, since either event could otherwise pass unnoticed.
  // `loggedOut` is awaited after the next login, so the checks that follow run with the late reply
  // already in.
  const loggedOut = page.waitForResponse((reply) => reply.request().method() === 'DELETE')
  const backOffice = page.waitForRequest(/backoffice\/logoff/)
  await page.getByRole('button', { name: 'Confirm' }).click()
  // The back office gets the user in the `enct` parameter as plain base64, which `atob` turns back
  // into `uid=ZOLT01`.
  expect(atob(new URL((await backOffice).url()).searchParams.get('enct')!)).toBe('uid=ZOLT01')

  await logIn(page, 'ZOLT02')
  await loggedOut
  await skipFirstList(page)
  await tapMenu(page)
  await expect(menu).toContainText('User ID: ZOLT02')
  // The lookahead makes the pattern match any amount other than 1.00 Lac. "₹ 1.00 Lac" passes, "₹
  // 2.00 Lac" would fail, and a menu that shows no amount yet passes too. The dot stands for
  // whatever kind of space follows the sign.
  await expect(menu).not.toContainText(/Buying power ₹.(?!1\.00 Lac)/)
  await expect(menu.getByLabel('Amount')).toHaveValue('')
  await expect(page.locator('body')).not.toHaveClass(/fontsize-lg/)
  await expect(page.getByText(/Asha|MY STOCKS|wedding/)).toHaveCount(0)
  // The screen can be clean while the device still keeps the data, so the stored values are
  // searched for the first user's name as well.
  const kept = await page.evaluate(() => Object.entries(localStorage))
  expect(kept.filter(([, value]) => value.includes('Asha'))).toEqual([])
})

test('late replies to the previous user reach no screen of the next one', async ({ page, broker }) => {
  await broker.cause('client', { userId: 'ZOLT02', biometrics: true })
  await begin(page)
  await expect(screen(page).getByText('MY STOCKS')).toBeVisible()
  // `release` gets its real body when the promise is created, which happens synchronously, so it
  // is ready before the route below can use it.
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  const held: Promise<void>[] = []
  let holds = true
  await page.route(/\/(transactional|alerts)\//, async (route) => {
    // The request goes out at once, while the first user's session is valid, so the reply carries
    // that user's data. Only its delivery to the page waits.
    const reply = await route.fetch()
    const passOn = () => route.fulfill({ response: reply })
    if (!holds) return passOn()
    held.push(released.then(passOn))
    // The last element is the promise pushed one line above, as nothing is awaited in between.
    // Returning it keeps the handler running until the reply is delivered.
    return held.at(-1)
  })
  const open = async (tab: string) => {
    await screen(page).getByRole('link', { name: tab }).click()
    await expect(screen(page).getByRole('heading', { name: tab, exact: true })).toBeVisible()
    // During a transition two screens can match, so this waits until one is left before the next
    // step acts on it.
    await expect(screen(page)).toHaveCount(1)
  }
  await open('Portfolio')
  await open('Orders')
  await tapMenu(page)
  // Signing out too early would leave nothing to arrive late. At least four replies have to be
  // waiting first.
  await expect.poll(() => held.length).toBeGreaterThan(3)
  await menuOf(page).getByRole('button', { name: 'Sign out' }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()

  // Must come before the login: otherwise the replies for ZOLT02 would be held as well, and the
  // empty portfolio could not appear.
  holds = false
  await logIn(page, 'ZOLT02')
  await skipFirstList(page)
  await open('Portfolio')
  await expect(page.getByText('Your holdings seems empty')).toBeVisible()
  // The portfolio was seen empty before this point. Once the held replies are delivered, Orders,
  // Portfolio and the menu are looked at again, and they must still show the second user's state.
  release()
  await Promise.all(held)
  await open('Orders')
  await expect(page.getByText('No orders available')).toBeVisible()
  await open('Portfolio')
  await expect(page.getByText('Your holdings seems empty')).toBeVisible()
  await tapMenu(page)
  await expect(menuOf(page)).toContainText('Buying power ₹ 1.00 Lac')
})

test('after the app was killed in a session, the next user sees nothing of the previous one', async ({
  page,
  broker,
}) => {
  await broker.cause('client', { userId: 'ZOLT02', biometrics: true })
  await begin(page)
  await expect(screen(page).getByText('MY STOCKS')).toBeVisible()
  // Waits until the first user's watchlist has left its timestamp on the device, as there would be
  // nothing to leak otherwise. A missing key gives `Number(null)`, which is 0, so the wait goes
  // on.
  await page.waitForFunction(() => Number(localStorage.getItem('zolt.watchlistAt')) > 0)

  // The next user's sync fails, so whatever is shown comes from the device.
  await broker.cause('fault', { call: 'appsync/user', status: 500, times: 100 })
  // No logout takes place here. The saved user is removed by hand and the page reloaded, so a
  // cleanup at sign-out cannot be what hides the old data; the next login has to do it.
  await page.evaluate(() => localStorage.removeItem('zolt.savedUser_ZOLT01'))
  await page.reload()
  await logIn(page, 'ZOLT02')
  await expect(screen(page).getByText('Your watchlists could not be loaded.')).toBeVisible()
  await tapMenu(page)
  await expect(menuOf(page)).toContainText('User ID: ZOLT02')
  await expect(page.getByText(/Asha|MY STOCKS/)).toHaveCount(0)
})

test('tabs, menu, trade notices and the back key open the right screens', async ({
  signedIn: page,
  broker,
}) => {
  const heading = (name: string) => screen(page).getByRole('heading', { name })
  // The back key acts on whatever is on top. Pressed during a transition or with the menu still
  // closing, it would hit the wrong target, so both have to settle first.
  const goBack = async () => {
    await expect(screen(page)).toHaveCount(1)
    await expect(page.locator('ion-menu.show-menu')).toHaveCount(0)
    await back(page)
  }
  await screen(page).getByRole('link', { name: 'Orders' }).click()
  await expect(heading('Orders')).toBeVisible()

  await tapMenu(page)
  await menuOf(page).getByRole('radio', { name: 'Dark' }).click()
  await menuOf(page).getByRole('button', { name: 'Contact us' }).click()
  await page.getByRole('button', { name: 'View Branches' }).click()
  await expect(heading('Contact Us')).toBeVisible()
  await expect(page.getByRole('button', { name: 'View Branches' })).toBeHidden()
  await goBack()
  await expect(heading('Orders')).toBeVisible()

  const trade = { MessageType: 'TRADE', Exchange: '1', Symbol: 'RELIANCE', Series: 'EQ', Buy_Sell: '1' }
  // The price travels in hundredths: 294500 appears in the notice as 2945.00. Exchange "1" and
  // Buy_Sell "1" appear as NSE and BUY.
  const message = { ...trade, OrderNumber: '25', OrderPrice: 294500, TradeQty: 10, TradeTime: '09:15:04' }
  await broker.cause('message', { userId: 'ZOLT01', kind: 'TRADE', message })
  await expect(page.getByText('09:15:04 NSE BUY RELIANCE EQ 10 @ 2945.00 Order # 25')).toBeVisible()
  await page.getByRole('button', { name: 'View', exact: true }).click()
  await expect(heading('Notification Hub')).toBeVisible()
  // From the next notice there is no second hub above the first.
  await broker.cause('message', {
    userId: 'ZOLT01',
    kind: 'TRADE',
    message: { ...message, OrderNumber: '26' },
  })
  await page.getByRole('button', { name: 'View', exact: true }).click()
  await expect(page.getByRole('button', { name: 'View', exact: true })).toBeHidden()
  // A single step back has to reach Orders. With a second hub in the stack it would end on the
  // first one.
  await goBack()
  await expect(heading('Orders')).toBeVisible()

  await goBack()
  await expect(screen(page).getByText('MY STOCKS')).toBeVisible()
  await goBack()
  await expect(page.getByText('Do you want to exit the app?')).toBeVisible()
  await page.getByRole('button', { name: 'Confirm' }).click()
  // The simulated exit just sets a flag and the page lives on, so the reload below serves as the
  // restart that the dark theme must survive.
  await page.waitForFunction(() => window.phone!.state.exited)

  await page.reload()
  await expect(page.locator('body')).toHaveClass(/dark/)
})

test('the menu switches to another user of this device', async ({ page, broker }) => {
  await broker.cause('client', { userId: 'ZOLT02', biometrics: true })
  const menu = page.locator('ion-menu')
  await begin(page, 'ZOLT02')
  await skipFirstList(page)
  await tapMenu(page)
  await menu.getByRole('button', { name: 'Switch Account' }).click()
  await page.getByRole('button', { name: 'Use another account' }).click()

  // Now both users are known to the device, ZOLT02 from the first login and ZOLT01 from this one,
  // so the account list can offer ZOLT02.
  await logIn(page)
  await expect(screen(page).getByText(first).first()).toBeVisible()
  await openMenu(page)
  await menu.getByRole('button', { name: 'Switch Account' }).click()
  await page.getByRole('radio', { name: 'User ID: ZOLT02' }).click()
  await expect(screen(page).getByText('Vikram Mehta')).toBeVisible()
})

test("a guest's session is restored after a restart", async ({ page, request }) => {
  const menu = menuOf(page)
  const data = { token: 'practice-host' }
  const reply = await request.post('/gateway/authentication/1/v1/doSSOGuestLogin', { data })
  const { user_id, access_token } = ((await reply.json()) as { data: Record<string, string> }).data
  await page.goto('/')
  // Local storage belongs to the app's origin, so the page must be open before the record can be
  // written. The record is encoded as JSON twice: the stored value is a JSON string whose content
  // is JSON text again.
  await expect(page.getByLabel('User ID')).toBeVisible()
  // The record that a guest's registration stores.
  await page.evaluate(
    (guest) => localStorage.setItem('zolt.savedUser', JSON.stringify(JSON.stringify(guest))),
    { guestMode: true, userId: user_id, access_token, isGuestUser: true },
  )
  await page.reload()
  await skipFirstList(page)
  await screen(page).getByRole('link', { name: 'Orders' }).click()
  await expect(page.getByText('Register or Login to access this feature.')).toBeVisible()
  await page.getByRole('button', { name: 'Register', exact: true }).click()
  await expect(screen(page).getByRole('heading', { name: 'Register Now!' })).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
  await screen(page).getByRole('button', { name: 'Back' }).click()
  await tapMenu(page)
  await expect(menu).toContainText(`User ID: ${user_id}`)
  await expect(menu).not.toContainText(/Last Login|Segment wise/)
  await menu.getByRole('button', { name: /^Funds/ }).click()
  await page.getByRole('button', { name: 'Login', exact: true }).click()
  // The guest's id was in the menu a moment ago, but it is no login name and must not be filled in
  // here.
  await expect(page.getByLabel('User ID')).toHaveValue('')
})

/** A link as the app's share button makes it, with the practice broker's key. */
function linkTo(sRedirectUrl: string) {
  // MD5 gives 16 bytes, while triple DES takes a key of 24, so the first 8 bytes are repeated at
  // the end. The mode is ECB, which has no initialization vector, hence the `null`.
  const digest = createHash('md5').update('4071936258').digest()
  const cipher = createCipheriv('des-ede3', Buffer.concat([digest, digest.subarray(0, 8)]), null)
  const record = JSON.stringify({ data: { nWatchListId: 'w1', sWatchListName: 'ASHA', sRedirectUrl } })
  // Base64 can contain "+", "/" and "=", and a bare "+" in a query would be read as a space, so
  // the result is escaped.
  return encodeURIComponent(cipher.update(record, 'utf8', 'base64') + cipher.final('base64'))
}

test('a shared watchlist waits for the login', async ({ page }) => {
  await page.goto(`/?data=${linkTo('create-watch-list-global')}`)
  await logIn(page)
  await expect(screen(page).getByRole('heading', { name: 'Review & add this watchlist' })).toBeVisible()
})

test('a link can open nothing but a shared watchlist', async ({ signedIn: page }) => {
  const view = screen(page)
  await expect(view.getByText(first).first()).toBeVisible()
  // This link asks for another screen and must do nothing. The valid link sent after it gives the
  // test something to wait for; the stack of two pages then shows that the first opened no screen.
  await page.evaluate(
    (data) => window.phone!.link(`https://broker.example/?data=${data}`),
    linkTo('settings'),
  )
  await page.evaluate(
    (data) => window.phone!.link(`https://broker.example/?data=${data}`),
    linkTo('create-watch-list-global'),
  )
  await expect(view.getByRole('heading', { name: 'Review & add this watchlist' })).toBeVisible()
  // Only the watchlist is below it in the stack.
  await expect(page.locator('ion-router-outlet > .ion-page')).toHaveCount(2)
})
