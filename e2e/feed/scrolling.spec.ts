/*
 * Guards focus and scrolling in long lists: no stray caret after the login, rows as tall as they
 * declare or else measured, and a position that survives a change of screen. The list draws only
 * part of its rows, so the tests wait for certain rows to exist before they measure or scroll.
 */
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
  // Waits until the old screen is hidden, when the change of screens is over.
  await expect(page.locator('ion-router-outlet > .ion-page-hidden')).toHaveCount(1)
  const field = screen(page).locator('input').first()
  await expect(field).toBeFocused()
  // Types into whatever has the focus, so the text lands in the field only if the focus is real.
  await page.keyboard.type('tcs')
  await expect(field).toHaveValue(/^tcs$/i)
})

test('watchlist rows that declare a height have it, on the narrowest screen too', async ({
  signedIn: page,
}) => {
  // The great height gets enough rows drawn for ten of them to be measured at once.
  await page.setViewportSize({ width: 320, height: 2400 })
  await show(page, 'TWO HUNDRED')
  const declared = screen(page).locator('.z-rows > li[style*="min-height"]')
  await expect.poll(() => declared.count()).toBeGreaterThan(9)
  await expect(declared.locator('.z-price').nth(9)).toHaveText(/\d/)
  const outgrown = await declared.evaluateAll((rows) =>
    rows
      .filter((row) => `${row.getBoundingClientRect().height}px` !== row.style.minHeight)
      .map((row) => row.textContent),
  )
  expect(outgrown).toEqual([])
})

test('rows that outgrow their declared height, as with enlarged system text, are measured', async ({
  signedIn: page,
}) => {
  await page.addStyleTag({ content: '.z-line { line-height: 30px }' })
  await show(page, 'TWO HUNDRED')
  await expect(names(page).nth(8)).toBeAttached()
  const rows = screen(page).locator('.z-rows').first()
  /** How far the last row reaches beyond the room that the list takes up. */
  const overflowAtEnd = () =>
    rows.evaluate(async (list) => {
      // Repeated on each poll, because rows measured on the way change the length of the list.
      await list.closest('ion-content')!.scrollToBottom(0)
      const last = list.querySelector('[data-index="199"]')
      // The last of 200 rows has index 199; until it is drawn, Infinity keeps the poll going.
      if (!last) return Infinity
      return Math.abs(
        last.getBoundingClientRect().bottom - list.parentElement!.getBoundingClientRect().bottom,
      )
    })
  await expect.poll(overflowAtEnd).toBeLessThan(2)
})

test('a list that is left in mid-scroll shows its rows on return', async ({ signedIn: page }) => {
  await show(page, 'TWO HUNDRED')
  await expect(names(page).nth(14)).toBeAttached()
  const rows = screen(page).locator('.z-rows').first()
  const scroll = await rows.evaluateHandle(async (list) => {
    const scroller = await list.closest('ion-content')!.getScrollElement()
    async function scrollUntilCovered() {
      // The height drops to 0 once the screen is hidden. Until then the position switches between
      // 4000 and 4010, so that every frame scrolls.
      for (let step = 0; scroller.clientHeight; step++) {
        scroller.scrollTop = 4000 + (step % 2) * 10
        await new Promise(requestAnimationFrame)
      }
      // Longer than the list's own timer for the end of a scroll.
      await new Promise((resolve) => setTimeout(resolve, 300))
    }
    // Wrapped in an object, because a bare promise would be awaited here and the tap on 'Search'
    // would never come.
    return { covered: scrollUntilCovered() }
  })
  await tap(page, 'Search')
  await scroll.evaluate(({ covered }) => covered)
  await tap(page, 'Back')
  await expect(screen(page).locator('.z-rows [data-index="70"]')).toBeInViewport()
})
