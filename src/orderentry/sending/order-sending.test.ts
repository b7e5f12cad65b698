import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { holdings } from '@/account/holdings'
import { clsConstants as c } from '@/core/constants'
import { askToGoOn } from '@/core/dialogs/question'
import type { clsOrderEntryFormDetl } from '@/core/records'
import { g } from '@/core/state'
import { orderRow } from '@/orderactions/testing/rows'
import { nonTransactionService, TransactionService } from '@/services'
import { pledgeForMarginFunding } from '../public/pledge'
import { closeTickets, logIn, openTicket, quote, scrips } from '../ticket/testing/open-ticket'
import { waitsForSession } from './confirmation-lines'

vi.mock('@/core/dialogs/question')
vi.mock('../public/pledge', { spy: true })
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

test('the order button waits only briefly for the holdings, which most orders do without', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn(holdings, 'current').mockReturnValueOnce(new Promise(() => {}))
  const { sending } = openTicket(scrips.nse, { orderType: c.C_S_ORDER_REGULARLOT_MARKET_TEXT })
  void sending.validateConfirmation()
  await vi.advanceTimersByTimeAsync(3000)
  expect(sending.stage).toBe('confirming')
})

test('an after-market order is confirmed again when its market says late that it has opened', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  g.dConfigMaster.Add('APP_AMO_MODE', 'true')
  const reply = (marketStatus: string) =>
    ({ status: 'SUCCESS', data: [{ exchangeSegment: 'NSE_EQ', marketStatus }] }) as never
  vi.spyOn(nonTransactionService, 'marketStatus')
    .mockResolvedValueOnce(reply('AMO'))
    .mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 8000, reply('OPEN'))))
  const { sending } = openTicket(scrips.nse, { orderType: c.C_S_ORDER_REGULARLOT_MARKET_TEXT })
  void sending.validateConfirmation()
  await vi.advanceTimersByTimeAsync(9000)
  void sending.placeOrder()
  await vi.advanceTimersByTimeAsync(9000)
  expect([sending.stage, sending.errorMessage]).toEqual(['confirming', expect.stringContaining('has opened')])
})

describe('a pending order for 10 shares', () => {
  function openPending(fields: Partial<clsOrderEntryFormDetl>) {
    const orders = { status: 'success', data: [orderRow('1')] }
    vi.spyOn(TransactionService, 'getOrderBookfromOrderId').mockResolvedValue(orders)
    const terms = { orderType: 'RL', orderPrice: 100, orderQty: 10 }
    return openTicket(scrips.nse, { pageSource: c.C_V_ORDERBOOK_PAGENO, gwOrderNo: '1', ...terms, ...fields })
  }

  test('that sells what is held needs no second authorisation of the depository', async () => {
    Object.assign(g.User, { POAStatus: false, DPDetails: [] })
    const { pricing, sending } = openPending({ productType: 'DELIVERY', buySell: c.C_V_ORDER_SELL })
    pricing.setPrice('101.00')
    await sending.validateConfirmation()
    await sending.placeOrder()
    expect([sending.errorMessage, sending.stage]).toEqual(['', 'result'])
  })

  test('under margin funding pledges only what it adds to the order', async () => {
    g.User.HoldingHash.set(scrips.nse.ISIN, { TOTALFREEQUANTITY: 40 } as never)
    const { size, sending } = openPending({ productType: 'MTF' })
    size.qtyChange('25')
    await sending.validateConfirmation()
    expect(vi.mocked(pledgeForMarginFunding).mock.lastCall).toEqual([scrips.nse, 15])
  })
})

test("a late reply about a share's first listing doesn't hide the caution about the one on show", async () => {
  const reply = (sResponseString: string) =>
    ({ status: true, result: [[{ nIssueRate: 1 }], [{ sResponseString }]] }) as never
  let answerLate!: (answer: never) => void
  g.GSMGradeCategory = true
  vi.spyOn(nonTransactionService, 'getGSMGradeCategory')
    .mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
    .mockResolvedValue(reply('Under surveillance'))
  const page = openTicket(scrips.nse)
  page.setScrip(scrips.bse)
  const notice = () => page.sending.notices.caution?.notice
  await vi.waitFor(() => expect(notice()).toBe('Under surveillance'))
  answerLate(reply(''))
  await new Promise((resolve) => setTimeout(resolve))
  expect(notice()).toBe('Under surveillance')
})
