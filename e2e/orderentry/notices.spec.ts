/*
 * Checks what is left on screen when a trade notice pulls the user away from an order that is
 * being sent or has just been answered. Each case reaches a certain stage, lets viewTrade open the
 * Notification Hub over it, and then goes back. A refused order must leave its form filled in,
 * while one that may have reached the broker must not leave a form to send again.
 */
import type { Page } from '@playwright/test'
import { back, expect, holdTimers, screen, sheet, tap, test, type Broker } from '../app'
import { openPositionsPane } from '../positions/steps'
import { heading } from '../watchlist/steps'
import { confirm, field, openTicket, swipe } from './ticket-steps'

/**
 * A trade of another order is reported, and the user taps "View". A notice is short-lived, and the order's own trade may
 * replace it, so it is sent again until the tap succeeds.
 */
async function viewTrade(page: Page, broker: Broker) {
  const trade = { MessageType: 'TRADE', Exchange: '1', Symbol: 'TCS', Series: 'EQ', Buy_Sell: '1' }
  const message = { ...trade, OrderNumber: '25', OrderPrice: 294500, TradeQty: 10, TradeTime: '09:15:04' }
  // An open sheet can hide the notice from the accessibility tree, so hidden buttons count too.
  // Repeated messages can leave several, of which the last is taken.
  const view = page.getByRole('button', { name: 'View', exact: true, includeHidden: true }).last()
  await expect(async () => {
    await broker.cause('message', { userId: 'ZOLT01', kind: 'TRADE', message })
    await view.click({ timeout: 3000 })
  }).toPass()
  await expect(screen(page).filter({ hasText: 'Notification Hub' })).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
}

test('a trade notice that is viewed while an order is sent hides neither its outcome nor the form', async ({
  signedIn: page,
  broker,
}) => {
  await openTicket(page, 'RELIANCE')
  await field(page, 'Quantity').fill('9000')
  await confirm(page, 'Buy')
  // The promise runs its callback at once, so release is set before anything calls it; the "!"
  // tells the compiler so.
  let release!: () => void
  const held = new Promise<void>((resolve) => (release = resolve))
  // The order stays in the browser until release() is called. The route remains in place
  // afterwards, but its promise is then settled, so the second order passes without waiting.
  await page.route('**/orders/regular*', (route) => held.then(() => route.continue()))
  await swipe(page)
  await viewTrade(page, broker)
  release()
  const refusal = page.locator('ion-toast').filter({ hasText: 'Insufficient funds' })
  await expect(refusal).toBeVisible()
  await expect(sheet(page)).toHaveCount(0)
  await tap(refusal, 'Ok')
  await tap(screen(page), 'Back')
  await expect(field(page, 'Quantity')).toHaveValue('9000')

  await field(page, 'Quantity').fill('1')
  await confirm(page, 'Buy')
  // This has to be set after the first order has been answered, or that one would use it up.
  await broker.cause('fault', { call: 'orders/regular', status: 504, loseReply: true })
  await swipe(page)
  await expect(sheet(page)).toContainText('The outcome is unknown')
  await viewTrade(page, broker)
  await expect(sheet(page)).toContainText('The outcome is unknown')
  await back(page)
  await expect(sheet(page)).toHaveCount(0)
  await tap(screen(page), 'Back')
  // The watchlist, and not the form, shows that the order can't be sent twice by mistake.
  await expect(heading(page)).toHaveText('MY STOCKS')
})

test('the square-off screen is gone when the user returns from the notice of its trade', async ({
  signedIn: page,
  broker,
}) => {
  await openPositionsPane(page)
  await tap(page, 'Square-off')
  await screen(page).getByRole('checkbox').filter({ hasText: '@' }).first().click()
  await tap(page, 'Done')
  // The result would close by itself.
  await holdTimers(page, 5000)
  await tap(page, 'Square Off Orders')
  await expect(sheet(page)).toContainText('Square Off order has been submitted.')
  // The notice is viewed while the result is still open, which is why its timer had to be held
  // before the order was sent.
  await viewTrade(page, broker)
  await expect(sheet(page)).toHaveCount(0)
  await tap(screen(page), 'Back')
  await expect(heading(page)).toHaveText(/Orders/)
})
