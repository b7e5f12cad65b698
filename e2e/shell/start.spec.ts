import { gzipSync } from 'node:zlib'
import { expect, logIn, screen, test } from '../app'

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

test('what the phone loads before the first screen stays small', async ({ page, request }) => {
  await page.addInitScript(() => {
    const look = () => {
      if (document.querySelector('.ion-page:not(.ion-page-invisible) input')) performance.mark('first screen')
      else requestAnimationFrame(look)
    }
    requestAnimationFrame(look)
  })
  await page.goto('/')
  await expect(page.getByLabel('User ID')).toBeVisible()
  const files = await page.evaluate(() => {
    const stands = performance.getEntriesByName('first screen')[0]!.startTime
    const loaded = performance.getEntriesByType('resource').filter(({ startTime }) => startTime < stands)
    const names = [...new Set(loaded.map(({ name }) => name))].filter((name) => name.includes('/assets/'))
    // A phone has a database of its own; only a browser needs one that is loaded.
    return names.filter((name) => !name.includes('/sqlite-'))
  })
  const sizes = await Promise.all(
    files.map(async (file) => {
      const body = await (await request.get(file)).body()
      return file.endsWith('.woff2') ? body.length : gzipSync(body).length
    }),
  )
  expect(files.length).toBeGreaterThan(3)
  expect(sizes.reduce((sum, size) => sum + size, 0)).toBeLessThan(300_000)
})
