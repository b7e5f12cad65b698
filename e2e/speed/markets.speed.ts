/*
 * Fails when the markets' median time until an index shows a digit and takes touches exceeds 1.5
 * times the empty screen's: 300 ms against 200 still passes.
 */
import { expect, screen, test } from '../app'
import { compareOpening } from './opening'

test('the markets show their indices within 1.5 times the opening of an empty screen', async ({
  signedIn: page,
}) => {
  const ratio = await compareOpening(page, 'the markets', {
    button: screen(page).getByRole('link', { name: 'Market' }),
    ready: '#dvIndices article',
    text: /\d/,
  })
  expect(ratio).toBeLessThanOrEqual(1.5)
})
