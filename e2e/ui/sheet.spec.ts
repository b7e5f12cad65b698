import type { Locator, Page } from '@playwright/test'
import { expect, test } from '../script-errors'
import { drag } from './drag'

const settled = (page: Page) => page.evaluate(() => window.harness.settled())
/** NaN while the element is attached but not yet shown, so that a poll tries again instead of throwing. */
const topOf = async (element: Locator) => Math.round((await element.boundingBox())?.y ?? NaN)
const stop = (page: Page) => page.locator('[data-stop]')

test('a sheet rests at its named stops, reports where it was released, and closes when dragged down', async ({
  page,
}) => {
  await page.goto('/')
  await settled(page)
  await page.getByRole('button', { name: 'Sheet' }).tap()
  const title = page.getByText('Sheet of A')
  const top = () => topOf(title)
  await expect(title).toBeVisible()
  await expect.poll(top).toBe(250 + 16)

  await drag(page, [195, 256], [195, 60])
  await expect.poll(top).toBe(16)
  await expect(stop(page)).toHaveText(/^top \d+$/)

  await page.getByRole('button', { name: 'Half' }).tap()
  await expect.poll(top).toBe(250 + 16)
  await expect(stop(page)).toHaveText(/^middle/)

  // The sheet ignores touches until its animation has ended.
  await expect(async () => {
    await drag(page, [195, 256], [195, 800])
    await expect(title).toHaveCount(0, { timeout: 1000 })
  }).toPass()
  await page.getByRole('button', { name: 'Sheet' }).tap()
  await expect.poll(top).toBe(250 + 16)
})

test('a sheet that is given another stop as it reopens, or while it slides in, gets there without a script error', async ({
  page,
}) => {
  await page.goto('/')
  await settled(page)
  const title = page.getByText('Sheet of A')
  const top = () => topOf(title)
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()

  for (const [opener, y] of [
    ['At top', 0],
    ['At middle', 250],
    ['Rising', 0],
  ] as const) {
    await tap(opener)
    await expect(title).toBeVisible()
    await expect.poll(top).toBe(y + 16)
    await page.getByText('Line 1', { exact: true }).tap()
    await page.goBack()
    await expect(title).toHaveCount(0)
  }
})

test('a sheet that closes while it moves to a stop can be opened and touched again', async ({ page }) => {
  await page.goto('/')
  await settled(page)
  const title = page.getByText('Sheet of A')
  await page.getByRole('button', { name: 'At top' }).tap()
  await expect.poll(() => topOf(title)).toBe(16)

  // On a busy phone the move and the closing end in the same frame.
  await page.evaluate(() => {
    const tap = (name: string) =>
      [...document.querySelectorAll('button')].find(({ innerText }) => innerText === name)!.click()
    tap('Half')
    setTimeout(() => tap('Done'), 50)
    setTimeout(() => {
      for (const end = performance.now() + 800; performance.now() < end;);
    }, 150)
  })
  await expect(title).toHaveCount(0)

  await page.getByRole('button', { name: 'At top' }).tap()
  await expect.poll(() => topOf(title)).toBe(16)
  await page.getByText('Line 1', { exact: true }).tap()
  await drag(page, [195, 6], [195, 260])
  await expect.poll(() => topOf(title)).toBe(250 + 16)
})

/**
 * Flicks until something comes of it, as a sheet ignores touches until its animation has ended. The sheet does not follow
 * the first 10 to 20 px.
 */
const flick = (page: Page, from: number, to: number, seen: () => Promise<unknown>) =>
  expect(async () => {
    await drag(page, [195, from], [195, to], undefined, 3)
    await seen()
  }).toPass()
const isGone = (title: Locator) => () => expect(title).toHaveCount(0, { timeout: 1000 })

test('a flick leads to the next stop, and a drag that ends 265 px below the highest place closes the sheet', async ({
  page,
}) => {
  await page.goto('/')
  await settled(page)
  await page.getByRole('button', { name: 'At middle' }).tap()
  const title = page.getByText('Sheet of A')
  await expect.poll(() => topOf(title)).toBe(250 + 16)

  const dragged = (text: RegExp) => () => expect(stop(page)).toHaveText(text, { timeout: 1000 })
  await flick(page, 256, 76, dragged(/^top/))
  await flick(page, 6, 186, dragged(/^middle/))
  await flick(page, 256, 286, dragged(/^middle 26\d$/))
  await expect.poll(() => topOf(title)).toBe(250 + 16)
  await flick(page, 256, 310, isGone(title))
})

test('a sheet that slides away takes no second tap', async ({ page }) => {
  await page.goto('/')
  await settled(page)
  await page.getByRole('button', { name: 'At top' }).tap()
  await page.getByText('Line 1', { exact: true }).tap()

  const reached = await page.evaluate(async () => {
    const content = document.querySelector('ion-modal ion-content')!
    const isReached = () => content.contains(document.elementFromPoint(195, 500))
    const frames = [isReached()]
    const buttons = [...document.querySelectorAll('button')]
    buttons.find(({ innerText }) => innerText === 'Done')!.click()
    while (content.isConnected) {
      await new Promise(requestAnimationFrame)
      frames.push(isReached())
    }
    return frames
  })
  expect(reached.length).toBeGreaterThan(3)
  expect(reached.indexOf(true)).toBe(0)
  expect(reached.lastIndexOf(true)).toBe(0)
})

test('a sheet closes with the part of the screen that it belongs to, and also while it slides out', async ({
  page,
}) => {
  await page.goto('/')
  await settled(page)
  const inside = page.getByText('Inside the part')
  const togglePart = () => page.locator('button', { hasText: /^Part$/ }).dispatchEvent('click')
  for (const isSlidingOut of [false, true]) {
    await togglePart()
    await page.getByRole('button', { name: 'Sheet of the part' }).tap()
    await expect(page.locator('ion-modal.show-modal')).toBeVisible()
    if (isSlidingOut) await page.goBack()
    await togglePart()
    await expect(inside).toHaveCount(0)
  }
})

test('the user leaves the date range only with both days in order; the app can always close it', async ({
  page,
}) => {
  await page.clock.setSystemTime(new Date(2021, 2, 20, 12))
  await page.goto('/?first=dates')
  await settled(page)
  const title = page.getByText('Custom Date')
  const range = page.locator('[data-range]')
  const tap = (name: RegExp) => page.getByRole('button', { name }).tap()

  await range.tap()
  await expect(page.getByRole('button', { name: /\b21 March/ })).toBeDisabled()
  await tap(/\b9 March/)
  await page.goBack()
  await expect(page.getByText('To Date or From Date was not provided.')).toBeVisible()
  await tap(/^To/)
  await tap(/\b5 March/)
  await tap(/^Back/)
  await expect(page.getByText('To Date should not be before From Date')).toBeVisible()
  await tap(/\b9 March/)
  await expect(range).toHaveText('No range')
  await page.goBack()
  await expect(title).toHaveCount(0)
  await expect(range).toHaveText("09 Mar'21 to 09 Mar'21")

  await range.tap()
  await tap(/\b15 March/)
  await page.evaluate(() => window.harness.closeOverlays())
  await expect(title).toHaveCount(0)
  await expect(range).toHaveText("09 Mar'21 to 09 Mar'21")
})

test('a pane follows the finger to its stops; a sheet without stops is as high as its content, and a flick closes it', async ({
  page,
}) => {
  await page.goto('/?first=panes')
  await settled(page)
  const y = (text: string) => topOf(page.getByText(text, { exact: true }))
  await expect.poll(() => y('The pane')).toBe(100)
  await drag(page, [195, 110], [195, 450])
  await expect(page.locator('[data-pane]')).toHaveText(/^bottom 4\d\d$/)
  await expect.poll(() => y('The pane')).toBe(500)
  // The phone draws its own bar over the page.
  await page.addStyleTag({ content: 'html { --safe-area-inset-bottom: 48px }' })
  await page.getByText('Row 60').hover()
  await page.mouse.wheel(0, 10_000)
  const { height } = (await page.getByText('Row 60').boundingBox())!
  await expect.poll(() => y('Row 60')).toBeLessThanOrEqual(844 - 48 - height)

  await page.getByRole('button', { name: 'Fitting sheet' }).tap()
  await expect.poll(() => y('Fits')).toBe(844 - 48 - 400 + 16)
  await flick(page, 450, 540, isGone(page.getByText('Fits')))
})

test('on an iPhone a swipe from the edge goes back, unless the screen consumes it', async ({ page }) => {
  // The swipe is animated even so: Ionic would not report its end otherwise.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.goto('/?phone=ios')
  await settled(page)
  await page.evaluate(() => window.harness.go('probe', { label: 'B', keepsBack: 1 }))
  await settled(page)
  const depth = () => page.evaluate(() => window.harness.depth.value)

  await drag(page, [5, 400], [60, 400])
  await settled(page)
  await expect(page.locator('[data-screen=B]')).toBeVisible()
  expect(await depth()).toBe(2)

  await drag(page, [5, 400], [350, 400])
  await settled(page)
  expect(await depth()).toBe(2)
  await expect(page.locator('[data-screen=B]')).toBeInViewport()

  await drag(page, [5, 400], [350, 400])
  await settled(page)
  expect(await depth()).toBe(1)
  await expect(page.locator('[data-screen=A]')).toBeInViewport()
  await page.getByRole('button', { name: 'Open' }).tap()
  await settled(page)
  expect(await depth()).toBe(2)
})
