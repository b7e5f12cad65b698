import { expect, test } from 'vitest'
import type { SipInstalment } from '@/services'
import { hasEnded } from '../public/order-profit'
import { legPriceText } from '../public/order-terms'
import { gtdOrder, normalOrder, sipOrder } from '../testing/rows'
import { instalmentCells, singleLines, sipLines } from './detail-lines'
import { gtdTotalsOf, sipTotalsOf, valueOfSip } from './history-totals'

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
  [{ product_type: 'COVER', cover_exit: true }, false],
  [{ product_type: 'COVER', cover_exit: false }, true],
  [{ product_type: 'DELIVERY' }, false],
] as const)('%j: its shares have been sold again: %s', (fields, isOver) => {
  expect(hasEnded(normalOrder('1', { status: 'EXECUTED', ...fields }))).toBe(isOver)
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
