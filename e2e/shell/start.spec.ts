import { gzipSync } from 'node:zlib'
import { expect, logIn, screen, test } from '../app'
import { firstScreenStands, watchFirstScreen } from '../app/first-screen'

test('a first start without a network waits for one, and goes on when asked', async ({ page }) => {
  // The played phone has to be offline before the app asks it, so it is caught as it appears.
  await page.addInitScript(() => {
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

test('a start that finds no gateway catches up at the login; the next one needs no gateway', async ({
  page,
  broker,
}) => {
  const sync = 'appsync/tenant'
  await broker.cause('fault', { call: sync, status: 0, times: 100 })
  await page.goto('/')
  await expect(page.getByLabel('User ID')).toBeVisible()
  await broker.cause('faults/clear')
  const master = page.waitForResponse(/SM\.zip/)
  await logIn(page)
  await expect(screen(page).getByText('Watchlist').first()).toBeVisible()
  await master
  await page.waitForFunction(() => localStorage.getItem('zolt.configurationCopy'))

  await page.route(/\/(gateway|content)\//, () => {}) // a line on which nothing comes back
  await page.reload()
  await expect(screen(page).getByText('Asha Rao')).toBeVisible({ timeout: 15_000 })
})

test('rubbish in the configuration opens a screen all the same, and an old app is told so', async ({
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
  for (const key of records) await broker.cause('setting', { key: `APP_${key}`, value: '{"mode":[' })
  await broker.cause('setting', { key: 'APP_ANDROID_APPVERSION', value: '2.0.10' })
  await broker.cause('setting', { key: 'APP_VERSION_FORCE_UPDATE', value: '1' })
  await page.goto('/')
  const dialog = page.getByText('New Update Available !')
  await expect(dialog).toBeVisible()
  await expect(page.getByLabel('User ID')).toBeVisible()
  await page.evaluate(() => window.phone!.back())
  await page.touchscreen.tap(10, 10)
  await expect(page.getByRole('button', { name: 'Cancel' })).toHaveCount(0)
  await expect(dialog).toBeVisible()
})

test('what the phone loads before the first screen stays small', async ({ page, request }) => {
  await watchFirstScreen(page)
  await page.goto('/')
  const files = await page.evaluate(
    (stands) => {
      const loaded = performance.getEntriesByType('resource').filter(({ startTime }) => startTime < stands)
      const names = [...new Set(loaded.map(({ name }) => name))].filter((name) => name.includes('/assets/'))
      // A phone has a database of its own; only a browser needs one that is loaded.
      return names.filter((name) => !name.includes('/sqlite-'))
    },
    await firstScreenStands(page),
  )
  const sizes = await Promise.all(
    files.map(async (file) => {
      const body = await (await request.get(file)).body()
      return file.endsWith('.woff2') ? body.length : gzipSync(body).length
    }),
  )
  expect(files.length).toBeGreaterThan(3)
  const weight = sizes.reduce((sum, size) => sum + size, 0)
  console.log(`before the first screen: ${files.length} files, ${Math.round(weight / 1000)} kB compressed`)
  expect(weight).toBeLessThanOrEqual(300_000)
})
