/*
 * Tests how the app starts under bad conditions: no network, no gateway, a slow handshake, a
 * broken configuration or an outdated version. Faults are put in place before the page opens,
 * since the start itself is under test, and most tests then remove the fault and check that the
 * app recovers. Two tests run in a desktop browser, and the last one weighs what is downloaded
 * before the first screen is drawn.
 */
import { gzipSync } from 'node:zlib'
import { expect, logIn, screen, tap, test } from '../app'
import { firstScreenTime, watchFirstScreen } from '../app/first-screen'
import { logInAndRestart, shows, signIn } from '../logins/steps'

test('a first start without a network shows an error, and continues on a retry', async ({ page }) => {
  // The simulated device has to be offline before the app asks it, so its creation is intercepted.
  await page.addInitScript(() => {
    // The setter catches the moment the simulated phone is assigned, replaces itself with a plain
    // property and switches the phone offline. Without `configurable` the inner `defineProperty`
    // would throw.
    Object.defineProperty(window, 'phone', {
      configurable: true,
      set(phone: NonNullable<Window['phone']>) {
        Object.defineProperty(window, 'phone', { value: phone })
        phone.offline()
      },
    })
  })
  await page.goto('/')
  const refresh = page.getByRole('button', { name: 'Tap to refresh' })
  await refresh.click()
  await expect(page.getByText('No Internet. Please Check your internet connection.')).toBeVisible()

  await page.evaluate(() => window.phone!.online())
  await refresh.click()
  await logIn(page)
  await expect(screen(page).getByText('Watchlist').first()).toBeVisible()
})

test.describe('with the scrip master', () => {
  test.use({ scripMaster: true })

  test('a start without the gateway loads the configuration at the login; the next start needs no gateway', async ({
    page,
    broker,
  }) => {
    const sync = 'appsync/tenant'
    await broker.cause('fault', { call: sync, status: 0, times: 100 })
    await page.goto('/')
    await expect(page.getByLabel('User ID')).toBeVisible()
    // The fault ends once the login form is visible, so the form came up without the
    // configuration, which then has to be fetched with the login.
    await broker.cause('faults/clear')
    const master = page.waitForResponse(/SM\.zip/)
    await logIn(page)
    await expect(screen(page).getByText('Watchlist').first()).toBeVisible()
    await master
    // The next start has nothing but the device to rely on. Reloading before this copy is written
    // would test a start without any configuration.
    await page.waitForFunction(() => localStorage.getItem('zolt.configurationCopy'))

    await page.route(/\/(gateway|content)\//, () => {}) // no request gets a response
    await page.reload()
    await expect(screen(page).getByText('Asha Rao')).toBeVisible({ timeout: 15_000 })
  })
})

test('a password is never sent before a slow handshake has finished', async ({ page, shift }) => {
  const logins: unknown[] = []
  page.on(
    'request',
    (request) => request.url().endsWith('user/session') && logins.push(request.postDataJSON()),
  )
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/handshake', (route) => released.then(() => route.continue()))
  // The clock has to be installed before the page loads, so that the app's timers run on it and
  // can be moved forward.
  await page.clock.install({ time: Date.now() + shift })
  await page.goto('/')
  await signIn(page, 'ZOLT01')
  await shows(page, 'Verifying your credentials')
  // Jumps past the app's patience with the handshake without really waiting 21 seconds.
  await page.clock.fastForward(21_000)
  await shows(page, 'Kindly check internet connection')
  expect(logins).toEqual([])

  await tap(page, 'Login')
  // The second attempt is already waiting when the handshake gets through. One login in the list
  // then shows that the abandoned first attempt was not sent after all, and its single `payload`
  // string that the password is not in a readable field.
  release()
  await shows(page, 'Verify OTP')
  expect(logins).toEqual([{ payload: expect.any(String) }])
})

test.describe('in a desktop browser', () => {
  test.use({ viewport: { width: 1366, height: 768 }, hasTouch: false, isMobile: false })

  test('the M-PIN login works with the keyboard alone', async ({ page }) => {
    await logInAndRestart(page)
    const sensor = page.getByRole('dialog', { name: 'Login to Zolt' })
    await sensor.waitFor()
    await page.keyboard.press('Escape')
    await expect(sensor).toBeHidden()
    // The 9 is a deliberate slip that Backspace removes, so the keys add up to 1234.
    for (const key of ['1', '9', 'Backspace', '2', '3', '4']) await page.keyboard.press(key)
    await shows(page, 'MY STOCKS')
  })

  test("the browser's back button closes the in-app browser and leaves the screen below it", async ({
    page,
  }) => {
    await page.goto('/')
    await tap(page, 'Disclaimer')
    await expect(page.frameLocator('iframe').getByText('Prices here are made up')).toBeVisible()
    await page.evaluate(() => history.back())
    await expect(page.locator('iframe')).toHaveCount(0)
    // The link can be tapped only if the step back in the history closed the iframe and did not
    // leave the login screen too.
    await tap(page, 'Links')
    await shows(page, 'Market hours')
  })
})

test('the app starts on a malformed configuration, and an outdated version must update', async ({
  page,
  broker,
}) => {
  const records = [
    'SSO_MODE',
    'GUEST_EXCHANGE_ALLOWED',
    'FAQ_URLS',
    'PROMOTIONAL_DATA',
    'CONTACTUS',
    'ANALYTICS',
  ]
  // The value breaks off in the middle of an array, so parsing it as JSON throws for each of these
  // settings.
  for (const key of records) await broker.cause('setting', { key: `APP_${key}`, value: '{"mode":[' })
  await broker.cause('setting', { key: 'APP_ANDROID_APPVERSION', value: '2.0.10' })
  await broker.cause('setting', { key: 'APP_VERSION_FORCE_UPDATE', value: '1' })
  await page.goto('/')
  const dialog = page.getByText('New Update Available !')
  await expect(dialog).toBeVisible()
  await expect(page.getByLabel('User ID')).toBeVisible()
  // Tries the ways out of a dialog: the back key, a tap beside it and a Cancel button. None may
  // work while the update is forced.
  await page.evaluate(() => window.phone!.back())
  await page.touchscreen.tap(10, 10)
  await expect(page.getByRole('button', { name: 'Cancel' })).toHaveCount(0)
  await expect(dialog).toBeVisible()
})

test('the download before the first screen stays within 260 kB', async ({ page, request }) => {
  await watchFirstScreen(page)
  await page.goto('/')
  const files = await page.evaluate(
    (drawnAt) => {
      // Counts what was requested before the first screen was drawn, even if it arrived later. The
      // set below keeps a file that was requested twice from being weighed twice.
      const loaded = performance.getEntriesByType('resource').filter(({ startTime }) => startTime < drawnAt)
      const names = [...new Set(loaded.map(({ name }) => name))].filter((name) => name.includes('/assets/'))
      // A phone has native SQLite; only a browser downloads it.
      return names.filter((name) => !name.includes('/sqlite-'))
    },
    await firstScreenTime(page),
  )
  const sizes = await Promise.all(
    files.map(async (file) => {
      const body = await (await request.get(file)).body()
      expect(body.includes('3DES'), `${file} has the cipher: see leadsToCipher in vite.config.ts`).toBe(false)
      // A woff2 font is compressed already, so its size counts as it is; other files count as gzip
      // would send them.
      return file.endsWith('.woff2') ? body.length : gzipSync(body).length
    }),
  )
  // An empty list would weigh 0 and pass the limit, so this makes sure that files were found at
  // all.
  expect(files.length).toBeGreaterThan(3)
  const weight = sizes.reduce((sum, size) => sum + size, 0)
  console.log(`before the first screen: ${files.length} files, ${Math.round(weight / 1000)} kB compressed`)
  expect(weight).toBeLessThanOrEqual(260_000)
})
