import { expect, logIn, screen, tap, test } from '../app'
import { names, show } from '../watchlist/steps'

test('the login leaves no caret behind, and a screen that focuses a field keeps its own', async ({
  page,
}) => {
  await page.goto('/')
  await logIn(page)
  await expect(names(page).first()).toHaveText('RELIANCE')
  await expect.poll(() => page.evaluate(() => getSelection()!.type)).toBe('None')

  await tap(page, 'Search')
  await expect(page.locator('ion-router-outlet > .ion-page-hidden')).toHaveCount(1)
  const field = screen(page).locator('input').first()
  await expect(field).toBeFocused()
  await page.keyboard.type('tcs')
  await expect(field).toHaveValue(/^tcs$/i)
})

test('watchlist rows that declare a height have it, on the narrowest screen too', async ({
  signedIn: page,
}) => {
  await page.setViewportSize({ width: 320, height: 2400 })
  await show(page, 'TWO HUNDRED')
  const declared = screen(page).locator('.z-rows > li[style*="min-height"]')
  await expect.poll(() => declared.count()).toBeGreaterThan(20)
  await expect(declared.locator('.z-price').nth(20)).not.toHaveText('0.00')
  const outgrown = await declared.evaluateAll((rows) =>
    rows
      .filter((row) => `${row.getBoundingClientRect().height}px` !== row.style.minHeight)
      .map((row) => row.textContent),
  )
  expect(outgrown).toEqual([])
})
