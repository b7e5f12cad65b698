/*
 * Runs the watchlist screen against a practice broker whose prices, faults and feed rate each test
 * sets through `broker.cause`. Tests that need a certain price or feed from the start set it
 * before `begin` opens the app; faults are set just before the action that should meet them. The
 * checks then follow the user's path: sorting and filtering, renaming and deleting, opening the
 * depth, leaving the screen and returning, and the first steps of a user without lists or with
 * tours.
 */
import { back, begin, expect, openMenu, screen, tap, test } from '../app'
import { drag } from '../ui/drag'
import { heading, names, row, show } from './steps'

const reliance = { exchange: 'NSE_EQ', token: '100' }

test('a price moves; order and filter are kept for each list', async ({ page, broker }) => {
  await broker.cause('price', { ...reliance, price: 2900 })
  await begin(page)
  await expect(row(page, 'RELIANCE')).toContainText('2,900.00')
  await broker.cause('price', { ...reliance, price: 2999.5 })
  await expect(row(page, 'RELIANCE')).toContainText('2,999.50')

  // Dragged up, the list covers the ticker and keeps its own header.
  await drag(page, [150, 70], [150, 5])
  await expect.poll(async () => (await heading(page).boundingBox())!.y).toBeLessThan(10)
  await tap(page, 'Sort and filter')
  await page.getByRole('button', { name: 'High to Low' }).first().click()
  await tap(page, 'Apply')
  await expect(names(page).first()).toHaveText('MARUTI')
  await show(page, 'TWO HUNDRED')
  // Scrolls a long list to its end, so that the next check shows that MY STOCKS doesn't take over
  // this scroll position.
  await names(page).last().scrollIntoViewIfNeeded()
  await show(page, 'MY STOCKS')
  await expect(names(page).first()).toBeInViewport()
  await show(page, 'F&O')
  await tap(page, 'Sort and filter')
  // Two filters and a sort are applied together. Z to A gives USDINR, GOLD, CRUDEOIL; without the
  // currency filter, GOLD and CRUDEOIL remain in the same order.
  for (const choice of ['Commodity', 'Currency', 'Z - A', 'Apply']) await tap(page, choice)
  await expect(names(page)).toHaveText(['USDINR', 'GOLD', 'CRUDEOIL'])
  await tap(page, /^Remove Currency/)
  await expect(names(page)).toHaveText(['GOLD', 'CRUDEOIL'])
  await page.reload()
  await tap(page, 'Right finger')
  // MARUTI comes first only under the price sort chosen for MY STOCKS before the reload, so the
  // choice was stored. Removing it brings RELIANCE back to the top.
  await expect(names(page).first()).toHaveText('MARUTI')
  await tap(page, /^Remove Price/)
  await expect(names(page).first()).toHaveText('RELIANCE')
})

test('a list is neither renamed nor deleted while the gateway fails or is unreachable', async ({
  signedIn: page,
  broker,
}) => {
  await show(page, 'BANKS')
  const rename = async () => {
    await tap(page, 'More actions')
    await tap(page, 'Rename watchlist')
    await page.getByLabel('Name', { exact: true }).fill('lenders')
    await tap(page, 'Rename')
  }
  const remove = async () => {
    await tap(page, 'More actions')
    await tap(page, 'Delete watchlist')
    await tap(page, 'Confirm')
  }
  // Runs twice, so a message from the first round may still be on the page. `last()` keeps the
  // locator to one element, as Playwright refuses to check a single element when several match.
  const nothingChanges = async () => {
    await rename()
    await expect(page.getByText('Cannot Rename Watchlist').last()).toBeVisible()
    await tap(page, 'Close')
    await expect(heading(page)).toHaveText('BANKS')
    await remove()
    await expect(page.getByText('Something went wrong, Kindly Try Again').last()).toBeVisible()
    await expect(heading(page)).toHaveText('BANKS')
    await expect(names(page).first()).toHaveText('HDFCBANK')
  }
  // Two failures cover one round: one for the rename, one for the deletion.
  await broker.cause('fault', { call: 'appsync/watchlist', status: 500, times: 2 })
  await nothingChanges()
  // Without `times` the fault stays until it is cleared below. Status 0 stands for the unreachable
  // gateway, 500 for the failing one.
  await broker.cause('fault', { call: 'appsync/watchlist', status: 0 })
  await nothingChanges()
  await broker.cause('faults/clear')

  // The same two steps now succeed, which shows that the earlier rounds failed because of the
  // faults and not because of the steps.
  await rename()
  await expect(heading(page)).toHaveText('LENDERS')
  await remove()
  await expect(heading(page)).toHaveText('MY STOCKS')
  await heading(page).getByRole('button').click()
  await expect(page.getByRole('radio', { name: 'TWO HUNDRED' })).toBeVisible()
  await expect(page.getByRole('radio', { name: 'LENDERS' })).toBeHidden()
})

test('a row opens the depth, which follows the card and the exchange in view', async ({ page, broker }) => {
  await broker.cause('price', { ...reliance, price: 2900 })
  await begin(page)
  // The card behind TCS is a little taller, so the strip's height changes while the finger moves it.
  await page.addStyleTag({ content: '.z-cards > :nth-child(3) > * { padding-bottom: 1px }' })
  await row(page, 'TCS').locator('.z-row').click()
  const card = (name: string) => page.getByRole('group').filter({ hasText: name })
  const bestBid = (name: string) => card(name).getByRole('table', { name: 'Bids' }).locator('td.p').first()
  await expect(bestBid('TCS')).toHaveText(/\d/)
  const strip = (await page.locator('.z-cards').boundingBox())!
  // Moves the finger 280 pixels to the right, which brings the card before TCS into view.
  await drag(page, [60, strip.y + 20], [340, strip.y + 20])
  // Accepts 2,890.00 to 2,909.99, since the best bid lies near the price of 2900 set above but
  // need not equal it.
  await expect(bestBid('RELIANCE')).toHaveText(/^2,(89|90)\d\.\d\d$/)
  // The card that has left the view shows a dash in place of its last bid, so no old price lingers
  // there.
  await expect(bestBid('TCS')).toHaveText('-')
  await card('RELIANCE').getByRole('radio', { name: 'BSE' }).click()
  await expect(card('RELIANCE').getByRole('heading')).toContainText('BSE')
  await expect(bestBid('RELIANCE')).toHaveText(/\d/)
  await card('RELIANCE').getByRole('button', { name: 'Sell' }).click()
  await expect(heading(page)).toHaveText('Sell RELIANCE')
  await expect(card('RELIANCE')).toBeHidden()
  await back(page)

  await show(page, 'My Holdings')
  const held = (await names(page).first().textContent())!
  await names(page).first().click()
  await expect(heading(page)).toContainText(held)
  await expect(screen(page).getByRole('tab', { name: 'Overview' })).toBeVisible()
})

test('a screen that has been left subscribes to no prices', async ({ page, broker }) => {
  let received = 0
  // Listens before the app starts, because a socket opened earlier would go unnoticed and the
  // count would stay at zero.
  page.on('websocket', (socket) => {
    if (socket.url().includes('/broadcast'))
      socket.on('framereceived', ({ payload }) => (received += payload.length))
  })
  // Restarts the shared counter, so two calls must run one after the other. The sum below awaits
  // the first before it starts the second, and so asks for two silent seconds.
  const bytesInASecond = async () => {
    received = 0
    await page.waitForTimeout(1000)
    return received
  }
  await broker.cause('feed', { updatesPerSecond: 5 })
  await begin(page)
  await show(page, 'TWO HUNDRED')
  await tap(page, /^Don't Miss/)
  await back(page)
  await names(page).first().click()
  // Waits until the depth receives bids, so that there is a subscription to give up when the
  // screen is left.
  await expect(page.getByRole('table', { name: 'Bids' }).locator('td.p').first()).toHaveText(/\d/)
  await back(page)
  await openMenu(page)
  await page.locator('ion-menu').getByRole('button', { name: 'Links' }).click()
  await expect(heading(page)).toHaveText('Links')
  // A single subscribed scrip or index would send five updates a second.
  await expect.poll(async () => (await bytesInASecond()) + (await bytesInASecond())).toBe(0)
  await back(page)
  // Guards against an empty success: the same counter must rise again once the list is back in
  // view.
  await expect.poll(bytesInASecond).toBeGreaterThan(5000)
})

test('a user without a list is offered to create one, and may decline', async ({ page }) => {
  await begin(page, 'ZOLT02')
  const name = page.getByPlaceholder('Name your watchlist')
  await name.click()
  await tap(page, 'Back')
  await expect(name).toHaveCount(0)
  await heading(page).getByRole('button').click()
  // The count of 0 shows that going back from the name field created nothing.
  await tap(page, 'Create Watchlist (0/10)')
  await expect(screen(page).getByText("Let's create")).toBeVisible()
})

test.describe('with tours', () => {
  test.use({ tours: true })

  test('the tour covers the list until it is ended, and is stored as seen', async ({ signedIn: page }) => {
    await expect(page.getByRole('dialog', { name: 'To view scrip details' })).toBeVisible()
    await tap(page, 'Next')
    await expect(page.getByRole('dialog', { name: 'To create and delete watchlist' })).toBeVisible()
    await tap(page, 'End tour')
    // Switching lists needs taps on the screen beneath, which the tour no longer covers.
    await show(page, 'BANKS')
    expect(await page.evaluate(() => localStorage.getItem('zolt.toursSeen_ZOLT01'))).toContain('watchlist')
  })
})
