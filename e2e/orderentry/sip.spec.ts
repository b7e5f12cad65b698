/*
 * Places a monthly SIP, then turns it into a weekly one and checks that the broker still has the
 * same plan. The terms are filled in on the ticket's SIP tab, repeated in the confirmation and
 * compared with the account. The plan read after placing serves as the reference for the
 * modification, which starts from the order list.
 */
import type { Page } from '@playwright/test'
import { expect, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { rows } from '../orderbook/steps'
import { confirm, field, keepResult, openTicket, pick } from './ticket-steps'

/**
 * Waits for the sheet to go, since the next row can't be tapped behind it.
 */
async function choose(page: Page, row: RegExp, option: string) {
  await tap(screen(page), row)
  await pick(page, option)
  await expect(sheet(page)).toBeHidden()
}

test('a monthly SIP is placed with its terms, then changed with its cap kept', async ({
  signedIn: page,
  broker,
}) => {
  const plan = async () => (await broker.account()).sips.filter(({ symbol }) => symbol === 'RELIANCE')

  await openTicket(page, 'RELIANCE')
  await screen(page).getByRole('tab', { name: /^SIP/i }).click()
  await field(page, 'Value').fill('5000.75')
  await field(page, 'Cap Price').fill('1234.50')
  await field(page, 'No of Installments').fill('12')
  await choose(page, /^Frequency/, 'Monthly')
  await choose(page, /^Date/, '5')
  await tap(screen(page), /^Start Date/)
  // Going a month ahead makes the 12th a future date whatever the current day is.
  await tap(sheet(page), 'Next month')
  // The commas and spaces around the number match the day within the button's full date.
  await tap(sheet(page), /, 12 /)
  await tap(sheet(page), 'Done')
  await expect(sheet(page)).toBeHidden()
  await expectAccessible(page, 'the SIP form')

  await confirm(page, 'Place Order')
  await expect(sheet(page)).toContainText(
    /Value5000.75.*Cap Price1234.50.*5th for every month.*Starting Date12th/,
  )
  // The order can't be confirmed until the terms are accepted. Reading them and closing their
  // sheet doesn't count as accepting, so the checkbox is ticked separately.
  await expect(sheet(page).getByRole('button', { name: 'Confirm Order' })).toBeDisabled()
  await tap(sheet(page), 'Terms & Conditions')
  await expect(sheet(page).getByRole('heading').first()).toHaveText('Terms & Conditions')
  await tap(sheet(page), 'Close')
  await page.getByRole('checkbox', { name: 'I accept' }).click()
  // The timer is held before the order is confirmed, as the result starts to count down once it
  // shows.
  await keepResult(page)
  await tap(page, 'Confirm Order')
  await expect(page.getByText('BUY 5000.75 Value share(s) of RELIANCE every month for 12')).toBeVisible()
  await tap(page, 'View Order Status')
  const [placed] = await plan()
  // The instalment day (5) and the starting date (the 12th, below) are separate values and must
  // not be mixed up.
  expect(placed).toMatchObject({ frequency_details: 'On 5', cap_price: 1234.5, invested_qty_or_val: 5000.75 })
  expect(placed!.frequency_start_date).toMatch(/-12$/)

  await rows(page, 'RELIANCE').click()
  await tap(sheet(page), /^Modify/)
  await expect(field(page, 'Cap Price')).toHaveValue('1234.50')
  await choose(page, /^Frequency/, 'Weekly')
  await choose(page, /^Day/, 'Friday')
  await expectAccessible(page, 'changing a SIP')
  await confirm(page, 'Modify Order')
  await tap(page, 'Confirm Order')
  // The result stays for two seconds only, and then leads to the list.
  await expect(rows(page, 'RELIANCE')).toContainText('Every Friday')
  // Comparing with a list of one proves that the plan was changed in place: the same id, cap,
  // value and start, and no second SIP beside it.
  const { sip_id, cap_price, invested_qty_or_val, frequency_start_date } = placed!
  expect(await plan()).toMatchObject([{ sip_id, cap_price, invested_qty_or_val, frequency_start_date }])
})
