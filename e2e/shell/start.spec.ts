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
