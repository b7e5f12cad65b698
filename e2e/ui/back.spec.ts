import type { Page } from '@playwright/test'
import { expect, test } from '../script-errors'

const settled = (page: Page) => page.evaluate(() => window.harness.settled())
const depth = (page: Page) => page.evaluate(() => window.harness.depth.value)

/** Presses the browser's back button, which the app treats as the hardware back key. */
async function press(page: Page) {
  await page.goBack()
  await settled(page)
}

test.beforeEach(async ({ page }) => {
  await page.goto('/')
  await settled(page)
  await page.getByRole('button', { name: 'Open' }).tap()
  await settled(page)
})

const kinds = {
  sheet: () => document.querySelector<HTMLElement>('[data-screen="A+"] [data-sheet]')!.click(),
  dialog: () => void window.harness.confirm('Sure?'),
  // A double tap opens one.
  menu: () => {
    const openMenu = (tap: Event) => void window.harness.menu(tap, [{ text: 'One', value: 1 }])
    const place = document.querySelector<HTMLElement>('[data-screen="A+"] b')!
    place.addEventListener('click', openMenu)
    place.click()
    place.click()
  },
  toast: () => void window.harness.toast('Sent', { duration: 0 }),
  'side menu': () => window.harness.openSideMenu(),
}

for (const [kind, open] of Object.entries(kinds))
  test(`back closes a ${kind} and leaves the screen alone`, async ({ page }) => {
    await page.evaluate(open)
    await expect.poll(() => page.evaluate(() => window.harness.isOpen())).toBe(true)
    await press(page)
    expect(await depth(page)).toBe(2)
    await expect.poll(() => page.evaluate(() => window.harness.isOpen())).toBe(false)
    await press(page)
    expect(await depth(page)).toBe(1)
  })

test('a toast that goes by itself does not take the key', async ({ page }) => {
  await page.evaluate(() => window.harness.toast('Saved', { duration: 60_000 }).shown)
  await press(page)
  expect(await depth(page)).toBe(1)
  await expect(page.getByText('Saved')).toBeVisible()
})

test('back is ignored under a mandatory dialog or a busy overlay', async ({ page }) => {
  await page.evaluate(
    () =>
      void window.harness.choose({
        message: 'New version',
        mustAnswer: true,
        buttons: [{ text: 'Update', value: 1 }],
      }),
  )
  await page.getByRole('button', { name: 'Update' }).waitFor()
  await press(page)
  await page.getByRole('button', { name: 'Update' }).tap()
  await expect(page.getByText('New version')).toHaveCount(0)
  expect(await depth(page)).toBe(2)

  await page.evaluate(() => void window.harness.busy({ duration: 700 }))
  await page.locator('ion-loading').waitFor()
  await press(page)
  expect(await depth(page)).toBe(2)
  await expect(page.locator('ion-loading')).toHaveCount(0)
})

test('back closes one thing at a time, the topmost first', async ({ page }) => {
  await page.evaluate(kinds.sheet)
  await page.getByText('Sheet of A+').waitFor()
  await page.evaluate(kinds.dialog)
  await page.getByText('Sure?').waitFor()
  await press(page)
  await expect(page.getByText('Sure?')).toHaveCount(0)
  await expect(page.getByText('Sheet of A+')).toBeVisible()
  await press(page)
  await expect(page.getByText('Sheet of A+')).toHaveCount(0)
  expect(await depth(page)).toBe(2)
})

test('back is offered to the screen first, and to the shell at the root', async ({ page }) => {
  await page.evaluate(() => {
    window.harness.go('probe', { label: 'B', keepsBack: 2 })
    window.harness.onBackAtRoot(() => window.harness.log.push('exit?'))
  })
  await settled(page)
  for (const left of [3, 3, 2, 1, 1]) {
    await press(page)
    expect(await depth(page)).toBe(left)
  }
  expect((await page.evaluate(() => window.harness.log)).at(-1)).toBe('exit?')
  expect(page.url()).toContain('127.0.0.1')
})

test('a root move closes menus and sheets and keeps dialogs and toasts', async ({ page }) => {
  await page.evaluate(kinds.sheet)
  await page.getByText('Sheet of A+').waitFor()
  await page.evaluate(() => {
    void window.harness.tell('Your session has ended.')
    void window.harness.toast('Session Expired!', { duration: 0 })
    window.harness.root('probe', { label: 'B' })
  })
  await settled(page)
  await expect(page.getByText('Sheet of A+')).toHaveCount(0)
  await expect(page.getByText('Session Expired!')).toBeVisible()
  await page.getByRole('button', { name: 'OK' }).tap()
  await page.getByRole('button', { name: 'Open' }).tap()
  await settled(page)
  expect(await depth(page)).toBe(2)
})

test('screen readers find the screen again when two dialogs have closed together', async ({ page }) => {
  await page.evaluate(async () => {
    const dialogs = ['One', 'Two'].map((message) => window.harness.dialog({ message, buttons: [] }))
    await Promise.all(dialogs.map(({ shown }) => shown))
    window.harness.closeOverlays()
    await Promise.all(dialogs.map(({ result }) => result))
  })
  await expect(page.getByRole('button', { name: 'Open' })).toBeVisible()
})

test('toasts are stacked, not repeated, and leave the back arrow of a screen working', async ({ page }) => {
  await page.evaluate(async () => {
    window.harness.go('plain')
    await window.harness.settled()
    for (const text of ['No Internet.', 'No Internet.', 'A long reason. '.repeat(9)])
      window.harness.toast(text, { duration: 60_000 })
  })
  const toasts = page.locator('ion-toast .toast-wrapper')
  await expect(toasts).toHaveCount(2)
  await expect(async () => {
    const [older, newer] = [(await toasts.first().boundingBox())!, (await toasts.last().boundingBox())!]
    expect(older.y + older.height).toBeLessThan(newer.y)
  }).toPass()

  await page.getByRole('button', { name: 'Back' }).tap()
  await expect.poll(() => depth(page)).toBe(2)
})
