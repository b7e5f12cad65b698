import type { Locator } from '@playwright/test'
import { expect, test } from '../script-errors'

const isAbove = (upper: Locator, lower: Locator) =>
  expect(async () => {
    const [first, second] = [(await upper.boundingBox())!, (await lower.boundingBox())!]
    expect(first.y + first.height).toBeLessThanOrEqual(second.y)
  }).toPass()

test('of many notices the latest stands, clear of the footer and of a sheet that opens later', async ({
  page,
}) => {
  await page.goto('/')
  await page.evaluate(async () => {
    await window.harness.settled()
    const buttons = [{ text: 'Dismiss', value: true }]
    for (const text of ['First leg', 'Second leg', 'Third leg'])
      await window.harness.toast(text, { header: 'Trade', duration: 60_000, buttons, stacked: true }).shown
  })
  const notice = page.locator('ion-toast .toast-wrapper')
  await expect(notice).toHaveText([/Third leg/])
  await isAbove(notice, page.getByText('Foot', { exact: true }))

  const heading = page.getByRole('heading', { name: 'Sheet of A' })
  await page.getByRole('button', { name: 'At top' }).tap()
  await expect(page.locator('[data-stop]')).toContainText('top')
  await isAbove(heading, notice)
  await isAbove(notice, page.getByRole('button', { name: 'Done' }))
  await page.getByRole('button', { name: 'Half' }).tap()
  await isAbove(notice, heading)
})

test('toasts of a pile take one place, and none of them is lost', async ({ page }) => {
  await page.goto('/')
  await page.evaluate(async () => {
    await window.harness.settled()
    const buttons = [{ text: 'Ok', value: true }]
    for (const text of ['First alert', 'Second alert', 'Third alert'])
      await window.harness.toast(text, { duration: 0, buttons, pile: 'alerts' }).shown
    await window.harness.toast('The order was refused', { duration: 0 }).shown
  })
  for (const text of ['Third alert', 'Second alert', 'First alert']) {
    const shown = page.locator('ion-toast .toast-wrapper:visible')
    await expect(shown.filter({ hasText: 'alert' })).toHaveText([new RegExp(text)])
    await expect(shown.filter({ hasText: 'refused' })).toHaveCount(1)
    await page.getByRole('button', { name: 'Ok' }).tap()
  }
  await expect(page.locator('ion-toast')).toHaveCount(1)
})

test('of hundreds of toasts in a pile one is made, and the end of a session closes them all', async ({
  page,
}) => {
  await page.goto('/')
  const results = await page.evaluateHandle(async () => {
    await window.harness.settled()
    const buttons = [{ text: 'Ok', value: true }]
    const alerts = Array.from({ length: 300 }, (_, index) =>
      window.harness.toast(`Alert ${index}`, { duration: 0, buttons, pile: 'alerts' }),
    )
    void alerts[298]!.close()
    return alerts.map(({ result }) => result)
  })
  const toasts = page.locator('ion-toast')
  await expect(toasts).toHaveText(['Alert 299Ok'])
  await page.getByRole('button', { name: 'Ok' }).tap()
  await expect(toasts).toHaveText(['Alert 297Ok'])
  await page.evaluate(() => window.harness.closeOverlays())
  const answers = await results.evaluate((all) => Promise.all(all))
  expect(answers.filter(Boolean)).toHaveLength(1)
  await expect(toasts).toHaveCount(0)
})

test('what was tapped on a toast counts, also when the next of its pile comes up at that moment', async ({
  page,
}) => {
  await page.goto('/')
  const tapped = await page.evaluate(async () => {
    await window.harness.settled()
    const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))
    const notice = (text: string) =>
      window.harness.toast(text, {
        duration: 60_000,
        buttons: [{ text: 'View', value: true }],
        pile: 'alerts',
      })
    const first = notice('First alert')
    while (!document.querySelector('ion-toast')) await wait(50)
    await wait(500)
    notice('Second alert')
    await wait(400)
    void first.close(true)
    return first.result
  })
  expect(tapped).toBe(true)
  await expect(page.locator('ion-toast')).toHaveText(['Second alertView'])
})

test('a toast without a time limit never covers the buttons of a screen or sheet', async ({ page }) => {
  await page.goto('/')
  await page.evaluate(async () => {
    await window.harness.settled()
    await window.harness.toast('Price alert', { duration: 0 }).shown
  })
  const toast = page.locator('ion-toast .toast-wrapper')
  await isAbove(toast, page.getByText('Foot', { exact: true }))
  await page.getByRole('button', { name: 'At top' }).tap()
  await isAbove(toast, page.getByRole('button', { name: 'Done' }))
  await page.getByRole('button', { name: 'Half' }).tap()
  await isAbove(toast, page.getByRole('heading', { name: 'Sheet of A' }))
})
