import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { askToGoOn } from '@/core/dialogs/question'
import { closeTickets, logIn, openTicket, quote, scrips } from '../ticket/testing/open-ticket'
import { waitsForSession } from './confirmation-lines'

vi.mock('@/core/dialogs/question')
const ask = vi.mocked(askToGoOn)

beforeEach(() => {
  logIn()
  ask.mockReset()
})
afterEach(closeTickets)

test.each([
  ['an offer for sale', scrips.offer],
  ['a share', scrips.nse],
])('a price outside the range of %s is no question', async (_, scrip) => {
  const page = openTicket(scrip)
  quote(page, '100.00', '100.05')
  page.pricing.showTab(c.C_S_ORDER_LIMIT_TEXT)
  page.pricing.setPrice('89.00')
  await page.sending.validateConfirmation()
  expect([page.sending.stage, ask.mock.calls.length]).toEqual(['confirming', 0])
})

test.each([
  ['waits for its market to open', '', true],
  ['is at the exchange by now', '1100000000123', false],
])('an after-market order that %s', (_, exchOrderNo, waits) => {
  const pending = { pageSource: c.C_V_ORDERBOOK_PAGENO, isamo: true, exchOrderNo }
  expect(waitsForSession(openTicket(scrips.nse, pending).draft)).toBe(waits)
})
