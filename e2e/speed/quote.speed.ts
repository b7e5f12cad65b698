import { expect, test } from '../app'
import { openCard } from '../orderentry/ticket-steps'
import { compareOpening } from './opening'

test('the quote shows price and depth within 1.5 times the opening of an empty screen', async ({
  signedIn: page,
}) => {
  const ratio = await compareOpening(page, 'the quote', {
    before: () => openCard(page, 'RELIANCE'),
    button: page.getByRole('button', { name: 'Scrip details' }).first(),
    // The depth is requested when the screen opens; the price is there before it.
    ready: '.overview table[aria-label=Bids] .p',
    text: /\d/,
  })
  expect(ratio).toBeLessThanOrEqual(1.5)
})
