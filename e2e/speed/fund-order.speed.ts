/*
 * Compares the opening of a fund's order entry with that of an empty screen. Before the opening, a
 * click on the fund's row brings up the sheet that holds the Redeem button; an enabled input in
 * the modal marks the entry as ready.
 */
import { expect, screen, sheet, test } from '../app'
import { openPortfolio } from '../portfolio/steps'
import { compareOpening } from './opening'

test('the fund order entry opens again within 1.5 times the opening of an empty screen', async ({
  signedIn: page,
}) => {
  await openPortfolio(page)
  await page.getByRole('radio', { name: 'MF' }).click()
  const ratio = await compareOpening(page, 'the fund order entry', {
    before: () => screen(page).locator('.z-rows li').filter({ hasText: 'Bluechip' }).click(),
    button: sheet(page).getByRole('button', { name: 'Redeem' }),
    ready: 'ion-modal .z-control input:enabled',
  })
  expect(ratio).toBeLessThanOrEqual(1.5)
})
