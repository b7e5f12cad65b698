import type { Page } from '@playwright/test'
import { expect, test } from '../script-errors'

const settled = (page: Page) => page.evaluate(() => window.stage.settled())
/** What the screens have told since the last time. */
const told = (page: Page) => page.evaluate(() => window.stage.log.splice(0))
const reported = (page: Page) => page.evaluate(() => window.stage.reported.splice(0))
const where = (page: Page) => page.evaluate(() => window.stage.names())
const drawn = (page: Page) => page.locator('ion-router-outlet > .ion-page')

test.beforeEach(async ({ page }) => {
  await page.goto('/')
  await settled(page)
})

test('forward keeps the screen below alive, back destroys the top one, root all others', async ({ page }) => {
  expect(await told(page)).toEqual(['A create', 'A willEnter', 'A didEnter'])

  await page.evaluate(() => window.stage.go('probe', { label: 'B' }))
  await settled(page)
  expect(await told(page)).toEqual(['B create', 'A willLeave', 'B willEnter', 'B didEnter'])
  await expect(page.locator('[data-screen=A]')).toBeHidden()
  await expect(page.locator('[data-screen=B]')).toBeVisible()

  await page.evaluate(() => window.stage.back())
  await settled(page)
  expect(await told(page)).toEqual(['B willLeave', 'A willEnter', 'A didEnter', 'B destroy'])
  await expect(drawn(page)).toHaveCount(1)

  await page.evaluate(() => {
    window.stage.go('probe', { label: 'B' })
    window.stage.go('probe', { label: 'C' })
    window.stage.root('probe', { label: 'D' })
  })
  await settled(page)
  expect((await told(page)).slice(-6)).toEqual([
    'C willLeave',
    'D willEnter',
    'D didEnter',
    'A destroy',
    'B destroy',
    'C destroy',
  ])
  await expect(drawn(page)).toHaveCount(1)
  expect(await where(page)).toEqual([1, 'probe'])

  await page.evaluate(() => window.stage.replace('probe', { label: 'E' }))
  await settled(page)
  expect(await told(page)).toEqual(['E create', 'D willLeave', 'E willEnter', 'E didEnter', 'D destroy'])
})

test('what a visit began ends with it; what the screen began in onCreate lasts', async ({ page }) => {
  const ticks = page.locator('[data-screen=A] [data-ticks]')
  const heard = page.locator('[data-screen=A] [data-heard]')
  await expect(ticks).not.toHaveText('0')
  await page.evaluate(() => window.stage.go('probe', { label: 'B' }))
  await settled(page)
  const before = await ticks.textContent()
  await page.evaluate(() => ['STAGE', 'VISIT'].forEach(window.stage.publish))
  await page.waitForTimeout(200)
  await expect(ticks).toHaveText(before!)
  await expect(heard).toHaveText('1')

  await page.evaluate(() => window.stage.back())
  await settled(page)
  await page.evaluate(() => ['STAGE', 'VISIT'].forEach(window.stage.publish))
  await expect(heard).toHaveText('3')
  await expect(ticks).not.toHaveText(before!)
})

test('a widget that comes late catches up, tells its parent, and leaves with the screen', async ({
  page,
}) => {
  await told(page)
  await page.getByRole('button', { name: 'Part', exact: true }).tap()
  await page.getByRole('button', { name: 'Part of A' }).tap()
  await expect(page.locator('[data-heard]')).toHaveText('1')
  await page.evaluate(() => window.stage.go('probe', { label: 'B' }))
  await settled(page)
  expect(await told(page)).toEqual([
    'A part create',
    'A part willEnter',
    'B create',
    'A willLeave',
    'A part willLeave',
    'B willEnter',
    'B didEnter',
  ])
})

test('a second tap opens nothing more, but different moves at one instant all happen', async ({ page }) => {
  const open = page.getByRole('button', { name: 'Open' })
  await open.dispatchEvent('click')
  await open.first().dispatchEvent('click')
  await settled(page)
  expect(await where(page)).toEqual([2, 'probe'])

  await page.evaluate(() => {
    window.stage.go('probe', { label: 'X', scrip: { token: 1 } })
    window.stage.go('probe', { label: 'X', scrip: { token: 2 } })
    window.stage.go('probe', { label: 'X', scrip: { token: 2 } })
  })
  await settled(page)
  expect(await where(page)).toEqual([4, 'probe'])

  await page.evaluate(() => {
    window.stage.back()
    window.stage.back()
  })
  await settled(page)
  expect(await where(page)).toEqual([3, 'probe'])
  await page.evaluate(() => window.stage.back(5))
  await settled(page)
  expect(await where(page)).toEqual([1, 'probe'])
})

test('a move that fails leaves everything as it was, and the next one happens', async ({ page }) => {
  await page.evaluate(() => {
    window.stage.go('missing')
    window.stage.root('throws')
  })
  await settled(page)
  expect(await reported(page)).toEqual(['open missing', 'open throws'])
  expect(await where(page)).toEqual([1, 'probe'])
  await expect(drawn(page)).toHaveCount(1)
  await expect(page.locator('[data-screen=A]')).toBeVisible()

  await page.evaluate(() => window.stage.go('later'))
  await expect(page.getByText('This part is not there yet.')).toBeVisible()
  await page.getByRole('button', { name: 'Back' }).tap()
  await settled(page)
  await page.evaluate(() => window.stage.goByName('/no-such/page'))
  await expect(page.getByText('There is no page called “/no-such/page”.')).toBeVisible()
})

test('when even the first screen fails, something stands there and offers a second try', async ({ page }) => {
  await page.goto('/?first=missing')
  await settled(page)
  await page.getByRole('button', { name: 'Try again' }).tap()
  await settled(page)
  expect(await reported(page)).toEqual(['open missing', 'open missing'])
  await expect(page.getByText('This page could not be opened.')).toBeVisible()
})

test('a broken method is reported with class and name, and the screen lives on', async ({ page }) => {
  await page.getByRole('button', { name: 'Fail' }).tap()
  await expect.poll(() => reported(page)).toEqual(['Probe.fail'])
  await expect(page.locator('[data-screen=A]')).toBeVisible()
})
