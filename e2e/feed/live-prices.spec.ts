/*
 * Checks that prices move while the app is connected and that a notice appears when they don't.
 * One test has the server log the user off, the other takes the phone offline and back while it
 * keeps a record of the open sockets.
 */
import type { Page } from '@playwright/test'
import { begin, expect, screen, tap, test } from '../app'

const notice = (page: Page) => page.getByText('Prices are not live')

async function expectMovingPrices(page: Page) {
  const price = screen(page).locator('.z-price').first()
  await expect(price).toHaveText(/\d/)
  // Compares with the text read a moment ago, so it passes only when a new price arrives.
  await expect(price).not.toHaveText((await price.textContent())!)
}

test('a log-off by the price server shows its reason once, and a notice above screen and sheets', async ({
  signedIn: page,
  broker,
}) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await expectMovingPrices(page)
  await expect(notice(page)).toBeHidden()
  await broker.cause('log-off', { userId: 'ZOLT01', reason: 'Signed in elsewhere' })
  await expect(page.getByText('Signed in elsewhere')).toHaveCount(1)
  await tap(page, 'Ok')
  await expect(page.getByText('Signed in elsewhere')).toHaveCount(0)

  const strip = (await notice(page).boundingBox())!
  const menu = (await screen(page).getByRole('button', { name: 'Menu' }).boundingBox())!
  // The screen has to start where the strip ends, so that the notice covers none of it.
  expect(menu.y).toBeGreaterThanOrEqual(strip.y + strip.height)
  await screen(page).locator('.z-row').first().click()
  await expect(page.getByRole('button', { name: 'Buy', exact: true }).first()).toBeInViewport({ ratio: 1 })
  // A trial click fails when anything covers its target.
  await notice(page).click({ trial: true })
})

test('offline both sockets are cut and the notice shows; online they return and it goes', async ({
  page,
}) => {
  const open = new Set<string>()
  // Must come before the app starts, as sockets opened earlier aren't reported.
  page.on('websocket', (socket) => {
    const { pathname } = new URL(socket.url())
    // A socket counts from its first frame, not from its connection.
    socket.on('framereceived', () => open.add(pathname))
    socket.on('close', () => open.delete(pathname))
  })
  const sockets = () => [...open].sort()
  await begin(page)
  await expectMovingPrices(page)
  await expect.poll(sockets).toEqual(['/broadcast', '/socket.io/'])

  await page.evaluate(() => window.phone!.offline())
  await expect(notice(page)).toBeVisible()
  // Checked once without polling: when the notice shows, both must already be closed.
  expect(sockets()).toEqual([])

  await page.evaluate(() => window.phone!.online())
  await expect(notice(page)).toBeHidden()
  await expect.poll(sockets).toEqual(['/broadcast', '/socket.io/'])
  await expectMovingPrices(page)
})
