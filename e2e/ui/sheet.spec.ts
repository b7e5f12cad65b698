import type { Page } from '@playwright/test'
import { expect, test } from '../script-errors'
import { drag } from './drag'

const settled = (page: Page) => page.evaluate(() => window.stage.settled())
const stop = (page: Page) => page.locator('[data-stop]')

test('a sheet rests at its named stops, tells where it was let go, and closes when dragged down', async ({
  page,
}) => {
  await page.goto('/')
  await settled(page)
  await page.getByRole('button', { name: 'Sheet' }).tap()
  const title = page.getByText('Sheet of A')
  const top = async () => Math.round((await title.boundingBox())!.y)
  await expect(title).toBeVisible()
  await expect.poll(top).toBe(250 + 16)

  await drag(page, [195, 256], [195, 60])
  await expect.poll(top).toBe(16)
  await expect(stop(page)).toHaveText(/^top \d+$/)

  await page.getByRole('button', { name: 'Half' }).tap()
  await expect.poll(top).toBe(250 + 16)
  await expect(stop(page)).toHaveText(/^middle/)

  // It takes no finger before it has come to rest.
  await expect(async () => {
    await drag(page, [195, 256], [195, 800])
    await expect(title).toHaveCount(0, { timeout: 1000 })
  }).toPass()
  await page.getByRole('button', { name: 'Sheet' }).tap()
  await expect.poll(top).toBe(250 + 16)
})

test('a pane follows the finger to its stops; a sheet without stops is as high as its content', async ({
  page,
}) => {
  await page.goto('/?first=panes')
  await settled(page)
  const y = async (text: string) => Math.round((await page.getByText(text, { exact: true }).boundingBox())!.y)
  await expect.poll(() => y('The pane')).toBe(100)
  await drag(page, [195, 110], [195, 450])
  await expect(page.locator('[data-pane]')).toHaveText(/^bottom 4\d\d$/)
  await expect.poll(() => y('The pane')).toBe(500)
  await page.getByText('Row 60').scrollIntoViewIfNeeded()
  await expect(page.getByText('Row 60')).toBeInViewport({ ratio: 1 })

  await page.getByRole('button', { name: 'Fitting sheet' }).tap()
  await expect.poll(() => y('Fits')).toBeGreaterThan(700)
  await page.getByRole('button', { name: 'Done' }).tap()
  await expect(page.getByText('Fits')).toHaveCount(0)
})

test('on an iPhone a finger from the edge pulls the screen away, unless the screen objects', async ({
  page,
}) => {
  await page.goto('/?phone=ios')
  await settled(page)
  await page.evaluate(() => window.stage.go('probe', { label: 'B', keepsBack: 1 }))
  await settled(page)
  const depth = () => page.evaluate(() => window.stage.depth.value)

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
