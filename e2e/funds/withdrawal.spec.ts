import { begin, doubleTap, expect, screen, sheet, tap, test } from '../app'
import { act, amount, openFunds } from './steps'

test('a double tap on an account only chooses it, although the sheet uncovers the request', async ({
  page,
}) => {
  await begin(page)
  await openFunds(page)
  await act(page, 'Withdraw Funds')
  await amount(page).fill('2000')
  await tap(page, /^Linked Account/)
  await doubleTap(sheet(page).getByRole('radio').last())
  await expect(sheet(page)).toHaveCount(0)
  await expect(screen(page).getByRole('button', { name: 'Request for Withdrawal' })).toBeEnabled()
})
