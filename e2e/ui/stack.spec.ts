import type { Page } from '@playwright/test'
import { expect, test } from '../script-errors'

const settled = (page: Page) => page.evaluate(() => window.harness.settled())
/** The lifecycle events logged since the last call. */
const logged = (page: Page) => page.evaluate(() => window.harness.log.splice(0))
const reported = (page: Page) => page.evaluate(() => window.harness.reported.splice(0))
const where = (page: Page) => page.evaluate(() => window.harness.names())
const drawn = (page: Page) => page.locator('ion-router-outlet > .ion-page')

test.beforeEach(async ({ page }) => {
  await page.goto('/')
  await settled(page)
})

test('forward keeps the screen below alive, back destroys the top one, root all others', async ({ page }) => {
  expect(await logged(page)).toEqual(['A create', 'A willEnter', 'A didEnter'])

  await page.evaluate(() => window.harness.go('probe', { label: 'B' }))
  await settled(page)
  expect(await logged(page)).toEqual(['B create', 'A willLeave', 'B willEnter', 'B didEnter'])
  await expect(page.locator('[data-screen=A]')).toBeHidden()
  await expect(page.locator('[data-screen=B]')).toBeVisible()

  await page.evaluate(() => window.harness.back())
  await settled(page)
  expect(await logged(page)).toEqual(['B willLeave', 'A willEnter', 'A didEnter', 'B destroy'])
  await expect(drawn(page)).toHaveCount(1)

  await page.evaluate(() => {
    window.harness.go('probe', { label: 'B' })
    window.harness.go('probe', { label: 'C' })
    window.harness.root('probe', { label: 'D' })
  })
  await settled(page)
  expect((await logged(page)).slice(-6)).toEqual([
    'C willLeave',
    'D willEnter',
    'D didEnter',
    'A destroy',
    'B destroy',
    'C destroy',
  ])
  await expect(drawn(page)).toHaveCount(1)
  expect(await where(page)).toEqual([1, 'probe'])

  await page.evaluate(() => window.harness.replace('probe', { label: 'E' }))
  await settled(page)
  expect(await logged(page)).toEqual(['E create', 'D willLeave', 'E willEnter', 'E didEnter', 'D destroy'])
})

test('backTo returns to the screen in the stack, opens a missing one, and ignores the top one', async ({
  page,
}) => {
  await page.evaluate(() => {
    window.harness.go('probe', { label: 'B' })
    window.harness.go('plain')
    window.harness.go('panes')
  })
  await settled(page)
  await logged(page)

  await page.evaluate(() => window.harness.backTo('probe', { label: 'unused' }))
  await settled(page)
  expect(await logged(page)).toEqual(['B willEnter', 'B didEnter'])
  await expect(page.locator('[data-screen=B]')).toBeVisible()
  await expect(drawn(page)).toHaveCount(2)

  // Other parameters, or it would be dropped as a double tap.
  await page.evaluate(() => window.harness.backTo('probe'))
  await settled(page)
  expect([await logged(page), await where(page)]).toEqual([[], [2, 'probe']])

  await page.evaluate(() => window.harness.backTo('plain'))
  await settled(page)
  expect([await logged(page), await where(page)]).toEqual([['B willLeave'], [3, 'plain']])
})

test('timers and listeners end when the screen is left, except those of onCreate', async ({ page }) => {
  const ticks = page.locator('[data-screen=A] [data-ticks]')
  const heard = page.locator('[data-screen=A] [data-heard]')
  await expect(ticks).not.toHaveText('0')
  await page.evaluate(() => window.harness.go('probe', { label: 'B' }))
  await settled(page)
  const before = await ticks.textContent()
  await page.evaluate(() => ['SCREEN', 'VISIT'].forEach(window.harness.publish))
  await page.waitForTimeout(200)
  await expect(ticks).toHaveText(before!)
  await expect(heard).toHaveText('1')

  await page.evaluate(() => window.harness.back())
  await settled(page)
  await page.evaluate(() => ['SCREEN', 'VISIT'].forEach(window.harness.publish))
  await expect(heard).toHaveText('3')
  await expect(ticks).not.toHaveText(before!)
})

test('a widget mounted late gets the lifecycle events, emits to its parent, and leaves with the screen', async ({
  page,
}) => {
  await logged(page)
  await page.getByRole('button', { name: 'Part', exact: true }).tap()
  await page.getByRole('button', { name: 'Part of A' }).tap()
  await expect(page.locator('[data-heard]')).toHaveText('1')
  await page.evaluate(() => window.harness.go('probe', { label: 'B' }))
  await settled(page)
  expect(await logged(page)).toEqual([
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
    window.harness.go('probe', { label: 'X', scrip: { token: 1 } })
    window.harness.go('probe', { label: 'X', scrip: { token: 2 } })
    window.harness.go('probe', { label: 'X', scrip: { token: 2 } })
  })
  await settled(page)
  expect(await where(page)).toEqual([4, 'probe'])

  await page.evaluate(() => {
    window.harness.back()
    window.harness.back()
  })
  await settled(page)
  expect(await where(page)).toEqual([3, 'probe'])
  await page.evaluate(() => window.harness.back(5))
  await settled(page)
  expect(await where(page)).toEqual([1, 'probe'])
})

test('a move that fails leaves everything as it was, and the next one happens', async ({ page }) => {
  await page.evaluate(() => {
    window.harness.go('missing')
    window.harness.root('throws')
  })
  await settled(page)
  expect(await reported(page)).toEqual(['open missing', 'open throws'])
  expect(await where(page)).toEqual([1, 'probe'])
  await expect(drawn(page)).toHaveCount(1)
  await expect(page.locator('[data-screen=A]')).toBeVisible()

  await page.evaluate(() => window.harness.goByName('/no-such/page'))
  await expect(page.getByText('There is no page called “/no-such/page”.')).toBeVisible()
})

test('when the first screen fails, an error screen offers a retry', async ({ page }) => {
  await page.goto('/?first=missing')
  await settled(page)
  await page.getByRole('button', { name: 'Try again' }).tap()
  await settled(page)
  expect(await reported(page)).toEqual(['open missing', 'open missing'])
  await expect(page.getByText('This page could not be opened.')).toBeVisible()
})

test('a method that throws is reported with class and name, and the screen keeps working', async ({
  page,
}) => {
  await page.getByRole('button', { name: 'Fail' }).tap()
  await expect.poll(() => reported(page)).toEqual(['Probe.fail'])
  await expect(page.locator('[data-screen=A]')).toBeVisible()
})
