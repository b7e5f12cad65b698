import { expect, test, vi } from 'vitest'
import { legsOf } from '@/account/order-rows'
import type { clsScripKey } from '@/core/records'
import type { QuoteHolder } from '@/feed'
import { TransactionService, type GTDOrderDay, type SipInstalment } from '@/services'
import { hasExited } from '../public/order-profit'
import { legPriceText } from '../public/order-terms'
import { SelectedOrder } from '../public/selected-order'
import { gtdOrder, multilegOrder, normalOrder, sipOrder } from '../testing/rows'
import { instalmentCells, singleLines, sipLines } from './detail-lines'
import { gtdTotalsOf, sipTotalsOf, valueOfSip } from './history-totals'
import { OrderHistory } from './order-history'

const byLabel = ({ details, additional }: ReturnType<typeof sipLines>) =>
  Object.fromEntries([...details, ...additional].map(({ text, value }) => [text, value]))

const instalment = (traded_quantity: number, amount: string, remarks = ''): SipInstalment => ({
  transaction_date: '2025-06-05 09:15:00',
  order_quantity: 5,
  traded_quantity,
  traded_price: 0,
  amount,
  trade_status: traded_quantity ? 'COMPLETED' : 'REJECTED',
  remarks,
})
const history = [instalment(0, '520.00', 'No funds'), instalment(5, '500.00'), instalment(5, '510.50')]

test("a SIP's totals count what has traded, and its profit follows the price", () => {
  const sip = sipOrder('1')
  const totals = sipTotalsOf(sip, history)
  expect(byLabel(sipLines(sip, totals, 1100))).toMatchObject({
    Invested: '1010.50',
    CMV: '1100.00',
    'Pending Installments ': '9',
    'Installments Completed': '2',
    'Failed Installments': '1',
    'Rejection Reason': 'No funds',
  })
  expect(valueOfSip(sip, totals, '110.00')).toEqual({
    CMV: 1100,
    profit: { PandL: '89.50', perPandL: '8.86' },
  })
  expect(valueOfSip({ ...sip, transaction_type: 'SELL' }, totals, '110.00')?.profit?.PandL).toBe('-89.50')
  expect(valueOfSip(sip, totals, 0)).toBeUndefined()
  expect(sipTotalsOf({ ...sip, status: 'DEACTIVATED' }, [...history].reverse())).toMatchObject({
    pending_installments: 0,
    rejectionReason: '',
  })
  expect(instalmentCells(instalment(0, '', 'OMSREJECT'))).toEqual(['0', "5 Jun'25", '-', 'Rejected'])
})

test.each([
  ['0.00', 'Market'],
  ['-1.50', '-1.50'],
])('the price %s of a leg or a spread reads "%s"', (price, text) => {
  expect(legPriceText(price)).toBe(text)
})

test.each([
  [{ product_type: 'BRACKET', bracket_details: { bo_order_status: 'PENDING' } }, false],
  [{ product_type: 'BRACKET', bracket_details: { bo_order_status: 'CONVERTED' } }, false],
  [{ product_type: 'BRACKET', bracket_details: { bo_order_status: 'COMPLETED' } }, true],
  [
    {
      product_type: 'BRACKET',
      bracket_details: { bo_order_status: 'PENDING' },
      'Profit Leg': normalOrder('2', { traded_quantity: 4 }),
    },
    true,
  ],
  [{ product_type: 'COVER', cover_exit: true }, false],
  [{ product_type: 'COVER', cover_exit: false }, true],
  [{ product_type: 'DELIVERY' }, false],
] as const)('%j: its shares have been sold again: %s', (fields, isOver) => {
  expect(hasExited(normalOrder('1', { status: 'EXECUTED', ...fields }))).toBe(isOver)
})

test('totals that are not loaded do not read 0', () => {
  expect(byLabel(sipLines(sipOrder('1')))).toMatchObject({
    Invested: '-',
    CMV: '-',
    'Failed Installments': '-',
  })
})

test('a good-till-date order has its last day, and the totals of its days', () => {
  const order = gtdOrder('1', {
    order_timestamp: '2024-03-28 10:00:00',
    validity_days: 5,
    gateway_order_id: 'G',
  })
  expect(byLabel(singleLines(order))).toMatchObject({ Validity: "2 Apr'24", 'GTD Order ID': 'G' })
  const days = [3, 0, 1].map((traded_quantity) => ({
    gtd_order_id: '',
    order_date: '',
    traded_quantity,
    order_price: '100.10',
  }))
  expect(gtdTotalsOf(days, 1)).toEqual({ child_orders_qty: 4, total_invested_value: '400.40' })
  // Lots of 100, and a contract that is unknown.
  expect([100, undefined].map((factor) => gtdTotalsOf(days, factor).total_invested_value)).toEqual([
    '40040.00',
    '–',
  ])
})

test('an order in lots that never reached the exchange', () => {
  const lines = byLabel(
    singleLines(normalOrder('1', { exchange: 'MCX_FO', status: 'OMSREJECT', disclosed_quantity: 2 })),
  )
  expect(lines).toMatchObject({ 'Disclosed Lot': '2 Lot', 'Exchange Date & Time': '-' })
  expect(Object.keys(lines)).not.toContain('SL Trigger')
})

test("one order's late history is not shown for another", async () => {
  const reply = (gtd_order_id: string) => ({ status: 'success', data: [{ gtd_order_id } as GTDOrderDay] })
  let answerLate!: (answer: ReturnType<typeof reply>) => void
  vi.spyOn(TransactionService, 'getGTDOrderSummary')
    .mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
    .mockResolvedValue(reply('second'))
  const history = new OrderHistory()
  const late = history.follow(gtdOrder('1'))
  await history.follow(gtdOrder('2'))
  answerLate(reply('first'))
  await late
  expect(history.days.data).toEqual([{ gtd_order_id: 'second' }])
})

test('an order and each of its legs have their own prices', () => {
  const tokenOf = ({ token }: clsScripKey) => token
  const quotes = { tick: tokenOf, last: tokenOf } as unknown as QuoteHolder
  const selection = new SelectedOrder({ orders: [] }, quotes)
  const order = multilegOrder('9')
  const priced = [undefined, ...legsOf(order)]
  expect(priced.map((leg) => selection.tick(order, leg))).toEqual([9, 1, 2])
  expect(priced.map((leg) => selection.lastQuote(order, leg))).toEqual([9, 1, 2])
})
