import type { Page } from '@playwright/test'
import { expect, test } from '../script-errors'

const settled = (page: Page) => page.evaluate(() => window.stage.settled())
const depth = (page: Page) => page.evaluate(() => window.stage.depth.value)

/** Presses the browser's back button, as the phone's key does the same. */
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
  dialog: () => void window.stage.confirm('Sure?'),
  menu: () => {
    document.addEventListener('click', (tap) => void window.stage.menu(tap, [{ text: 'One', value: 1 }]), {
      once: true,
    })
    document.querySelector<HTMLElement>('[data-screen="A+"] b')!.click()
  },
  toast: () => void window.stage.toast('Sent', { duration: 0 }),
  'side menu': () => window.stage.openSideMenu(),
}

for (const [kind, open] of Object.entries(kinds))
  test(`back closes a ${kind} and leaves the screen alone`, async ({ page }) => {
    await page.evaluate(open)
    await expect.poll(() => page.evaluate(() => window.stage.isOpen())).toBe(true)
    await press(page)
    expect(await depth(page)).toBe(2)
    await expect.poll(() => page.evaluate(() => window.stage.isOpen())).toBe(false)
    await press(page)
    expect(await depth(page)).toBe(1)
  })

test('back neither closes nor passes what must be answered, nor a busy overlay', async ({ page }) => {
  await page.evaluate(
    () =>
      void window.stage.choose({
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

  await page.evaluate(() => void window.stage.busy({ duration: 700 }))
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

test('back asks the screen before it goes, and the shell at the root', async ({ page }) => {
  await page.evaluate(() => {
    window.stage.go('probe', { label: 'B', keepsBack: 2 })
    window.stage.onBackAtRoot(() => window.stage.log.push('exit?'))
  })
  await settled(page)
  for (const left of [3, 3, 2, 1, 1]) {
    await press(page)
    expect(await depth(page)).toBe(left)
  }
  expect((await page.evaluate(() => window.stage.log)).at(-1)).toBe('exit?')
  expect(page.url()).toContain('127.0.0.1')
})

test('a root move takes menus and sheets with it and leaves dialogs and toasts', async ({ page }) => {
  const errors: string[] = []
  page.on('pageerror', (error) => errors.push(error.message))
  await page.evaluate(kinds.sheet)
  await page.getByText('Sheet of A+').waitFor()
  await page.evaluate(() => {
    void window.stage.tell('Your session has ended.')
    void window.stage.toast('Session Expired!', { duration: 0 })
    window.stage.root('probe', { label: 'B' })
  })
  await settled(page)
  await expect(page.getByText('Sheet of A+')).toHaveCount(0)
  await expect(page.getByText('Session Expired!')).toBeVisible()
  await page.getByRole('button', { name: 'OK' }).tap()
  await page.getByRole('button', { name: 'Open' }).tap()
  await settled(page)
  expect(await depth(page)).toBe(2)
  expect(errors).toEqual([])
})

test('toasts make room for each other, say nothing twice, and leave the arrow of a screen working', async ({
  page,
}) => {
  await page.evaluate(async () => {
    window.stage.go('later')
    await window.stage.settled()
    for (const text of ['No Internet.', 'No Internet.', 'A long reason. '.repeat(9)])
      window.stage.toast(text, { duration: 60_000 })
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
