/*
 * Compares the search with the empty screen; no text is asked for, so a visible search field that
 * takes touches ends the timing.
 */
import { expect, screen, test } from '../app'
import { compareOpening } from './opening'

test('the search opens within 1.5 times the opening of an empty screen', async ({ signedIn: page }) => {
  const button = screen(page).getByRole('button', { name: 'Search' }).last()
  const ratio = await compareOpening(page, 'the search', { button, ready: 'input[type=search]' })
  expect(ratio).toBeLessThanOrEqual(1.5)
})
