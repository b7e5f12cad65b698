/*
 * Tests the option chain as a source of contracts for the order ticket, a watchlist, a multileg
 * order and an order cart. Helpers from the steps file open the chain and wait for its spot price,
 * after which rows are addressed by their place among those drawn. Prices move and the list
 * scrolls, so whatever is needed later is read at the moment of the tap. Settings are made before
 * the app begins.
 */
import type { Page } from '@playwright/test'
import { back, begin, expect, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { heading } from '../watchlist/steps'
import { contracts, openChain, openChainFromTabBar, spot } from './steps'

/** The strike in the middle of the list. */
const middleRow = (page: Page) =>
  page.evaluate(() => {
    // Takes the last list in the document, since screens further back may still have theirs.
    const list = [...document.querySelectorAll('.z-chain-list')].at(-1)!.getBoundingClientRect()
    const middle = document.elementFromPoint(list.x + list.width / 2, list.y + list.height / 2)
    // Without a row at that point this is NaN, which is never below the limit, so the poll that
    // calls it tries again.
    return Number(middle?.closest('li')?.querySelector('b.z-chain-strike')?.textContent)
  })

test('a chain opens at the spot price; a tapped bid sells the contract at that price', async ({
  signedIn: page,
}) => {
  await openChainFromTabBar(page)
  // Drops all but digits and points: "Spot Price: 24,850.30" becomes 24850.30.
  const price = Number((await spot(page).textContent())!.replace(/[^\d.]/g, ''))
  await expect.poll(async () => Math.abs((await middleRow(page)) - price)).toBeLessThan(150)
  await expectAccessible(page, 'option chain')

  await contracts(page).nth(10).getByRole('button').first().click()
  const bid = sheet(page).getByRole('table', { name: 'Bids' }).locator('tbody .p').first()
  // An empty cell has no price to sell at, so the tap waits for a digit.
  await expect(bid).toHaveText(/\d/)
  await expectAccessible(page, 'contract sheet')
  // In one step, because the price moves.
  const tapped = await bid.evaluate((cell: HTMLElement) => {
    cell.click()
    return cell.textContent
  })
  await expect(heading(page)).toContainText('Sell NIFTY')
  await expect(screen(page).getByLabel('Limit', { exact: true })).toHaveValue(tapped.replaceAll(',', ''))
  await back(page)
  await expect(spot(page)).toBeVisible()
})

test('contracts are added to a watchlist in the chain, and survive a failed save', async ({
  signedIn: page,
  broker,
}) => {
  await tap(page, 'Add')
  await openChain(page)
  const names: string[] = []
  for (const place of [9, 10]) {
    // In one step, because another row has that place as soon as the list scrolls.
    const strike = await contracts(page)
      .nth(place)
      .evaluate((row) => {
        row.querySelector('button')!.click()
        return row.querySelector('b.z-chain-strike')!.textContent
      })
    names.push(strike)
    // The space before the strike keeps 4800 from matching 24800.
    await sheet(page)
      .getByRole('button', { name: new RegExp(`^Add NIFTY.* ${strike} CE`) })
      .click()
    // The button changes its name once the contract is picked, so this confirms the choice before
    // the sheet closes.
    await expect(sheet(page).getByRole('button', { name: /^Remove NIFTY/ })).toBeVisible()
    await tap(sheet(page), 'Close')
    await expect(page.locator('ion-modal.show-modal')).toHaveCount(0)
  }
  // Limited to one PUT: other methods of the call still work, and the second 'Done' can succeed.
  await broker.cause('fault', { call: 'appsync', method: 'PUT', status: 500, times: 1 })
  await tap(page, 'Done')
  await expect(page.getByText('Something went wrong, Kindly Try Again')).toBeVisible()

  // The search still has what was picked in the chain.
  await tap(screen(page), 'Back')
  await tap(page, 'No')
  await expect(screen(page).getByRole('searchbox')).toBeVisible()
  await tap(page, 'Done')
  await expect(screen(page).getByRole('searchbox')).toHaveCount(0)
  for (const strike of names)
    await expect(screen(page).locator('.z-row', { hasText: `${strike} CE` })).toBeVisible()
})

test('three picked legs reach the multileg ticket, a single one does not', async ({ page, broker }) => {
  await broker.cause('setting', { key: 'APP_DERIVATIVE_CART', value: 'OFF' })
  await begin(page)
  await openChainFromTabBar(page)
  await tap(page, 'Create Strategy')
  await expect(screen(page).getByText('Multileg Order')).toBeVisible()
  await expect(spot(page)).toBeVisible()
  const boxes = screen(page).locator('.z-chain-list [role=checkbox]')
  await boxes.nth(10).click()
  // The same button that began the picking now hands over the legs, and one leg is too few.
  await tap(page, 'Create Strategy')
  await expect(page.getByText('Minimum 2 legs are required')).toBeVisible()
  await expectAccessible(page, 'strategy builder')

  await boxes.nth(13).click()
  const expiry = screen(page).getByRole('group', { name: 'Expiry' }).getByRole('button').nth(1)
  // Keeps the first six characters, day and month, to find the leg on the ticket by.
  const date = (await expiry.innerText()).slice(0, '27 JAN'.length)
  await expiry.click()
  await expect(spot(page)).toBeVisible()
  await boxes.nth(10).click()
  // With three legs picked, a further box can't be ticked.
  await expect(boxes.nth(11)).toBeDisabled()
  await tap(page, 'Create Strategy')
  await expect(screen(page).getByRole('tab', { name: 'Multileg' })).toHaveAttribute('aria-selected', 'true')
  // Finding a leg of the second expiry shows that the picks of different expiries travel together.
  await expect(
    screen(page)
      .getByText(new RegExp(`${date}.* [CP]E`))
      .first(),
  ).toBeVisible()
})

test('picked contracts go into a new order cart', async ({ signedIn: page }) => {
  await openChainFromTabBar(page)
  await tap(page, 'Create Order Cart')
  await expect(spot(page)).toBeVisible()
  const boxes = screen(page).locator('.z-chain-list [role=checkbox]')
  await boxes.nth(10).click()
  await boxes.nth(13).click()
  await tap(page, 'Save Order Cart')
  await tap(page, /^Create New Order Cart/)
  await expect(screen(page).getByText(/NIFTY/)).toHaveCount(2)
})
