import { begin, doubleTap, expect, screen, sheet, tap, test } from '../app'
import { drag } from '../ui/drag'
import { act, amount, available, hold, openFunds } from './steps'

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

test('on an iPhone the outcome of a withdrawal that arrives during a swipe back is told', async ({
  page,
}) => {
  await page.goto('/?phone=ios')
  await begin(page)
  await openFunds(page)
  await act(page, 'Withdraw Funds')
  await amount(page).fill('2000')
  const release = await hold(page, /fundsWithdrawal/)
  await tap(page, 'Request for Withdrawal')
  await drag(page, [5, 400], [350, 400], async () => {
    const reply = page.waitForResponse(/fundsWithdrawal/)
    release()
    await (await reply).finished()
  })
  // A screen that slides away can be seen, but not tapped.
  await tap(page, 'Back to Fund Management')
  await expect(available(page)).toBeVisible()
})
