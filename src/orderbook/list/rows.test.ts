// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import { scripKeysOf, type Order } from '@/account/order-rows'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { FormattedDatePipe, GTDDatePipe } from '@/orderactions/public/order-dates'
import { profitOfFills, type Fill } from '@/orderactions/public/order-profit'
import { OrderStatusTextPipe, statusSets } from '@/orderactions/public/order-status'
import { gtdOrder, legRow, multilegOrder, normalOrder, sipOrder } from '@/orderactions/testing/rows'
import OrderRow from './order-row.vue'

function linesOf(order: Order) {
  const root = document.createElement('div')
  createApp(OrderRow, { order }).mount(root)
  const cells = root.querySelectorAll('.z-line > :not(.z-notes), .z-notes, .reason')
  const textOf = (cell: Element) =>
    cell.matches('.z-notes')
      ? [...cell.childNodes].map((part) => part.textContent).join(' ')
      : cell.textContent
  return [...cells]
    .map((cell) => textOf(cell).replace(/\s+/g, ' ').trim())
    .filter(Boolean)
    .join(' | ')
}

const threeLegs = multilegOrder('1', { leg_indicator: '3L', leg_no_3: legRow({ scrip_token: 3 }) })
const exits = { bo_order_status: 'PENDING', stoploss_price: '95.00', profit_price: '1100.00' }

test.each<[Order, string]>([
  [
    normalOrder('1'),
    'RELIANCE NSE | 0 / 10 Qty | Buy : 10 Qty @ ₹100.00 | Open Delivery Limit | 09:15:04 AM',
  ],
  [
    { ...normalOrder('1', { traded_quantity: 4, transaction_type: 'SELL' }), average_trade_price: '0.65' },
    '4 / 10 Qty | Sell : 10 Qty @ ₹100.00 | Partially Completed Delivery Limit | 09:15:04 AM | Sold : 4 Qty @ ₹0.65',
  ],
  [normalOrder('1', { traded_quantity: 10, status: 'EXECUTED' }), '09:15:04 AM | Bought : 10 Qty'],
  [
    normalOrder('1', {
      order_type: 'SL-MKT',
      trigger_price: '99.00',
      status: 'OMSREJECT',
      error_reason: 'No funds',
    }),
    '@ Market / 99.00 | Rejected Delivery SL-Mkt | 09:15:03 AM | No funds',
  ],
  [normalOrder('1', { order_type: 'CA', order_price: '0.00' }), 'Buy : 10 Qty | Open Delivery | 09:15:04 AM'],
  [
    normalOrder('1', {
      product_type: 'BRACKET',
      status: 'EXECUTED',
      traded_quantity: 10,
      bracket_details: exits,
    }),
    'Open Bracket Limit Entry filled | 09:15:04 AM | SL @ 95.00 & BP @ 1,100.00 | Check Status >',
  ],
  // The gateway calls a bracket order completed as soon as nothing of it is open.
  [
    normalOrder('1', {
      product_type: 'BRACKET',
      status: 'OMSREJECT',
      error_reason: 'No funds',
      bracket_details: { ...exits, bo_order_status: 'COMPLETED' },
    }),
    'Rejected Bracket Limit | 09:15:03 AM | SL @ 95.00 & BP @ 1,100.00 | Check Status > | No funds',
  ],
  [
    normalOrder('1', { product_type: 'COVER', leg_indicator_num: 2 }),
    'Cover Stop Loss Leg Limit | 09:15:04 AM',
  ],
  [normalOrder('1', { exchange: 'NSE_OTS', is_amo_order: true }), 'Open OFS Limit AMO | 09:15:04 AM'],
  [
    gtdOrder('1', { status: 'ACTIVE', validity_days: 5, traded_quantity: 2 }),
    "Active Delivery Limit | GTD 2 Jul'25 | Bought : 2 Qty @ ₹100.00",
  ],
  [
    multilegOrder('1', { status: 'REJECTED', error_reason: 'RMS|1|No margin' }),
    'JUN - JUL 26 JUN 2025 FUT NSE | 0 / 50 Qty | Sell - Buy : 50 Qty @ ₹120.00 | Rejected Carryforward | 09:15:03 AM | No margin',
  ],
  [threeLegs, 'NIFTY 26 JUN 2025 FUT NSE | Open 3 Leg Multileg | 09:15:03 AM'],
  [sipOrder('1'), '2 / 12 Installments | Buy : 5 Qty @ Market | Active EQ SIP | 5th day of every month'],
  [sipOrder('1', { installment_date: '2026-NOV-28' }), 'EQ SIP | 5th day of every month'],
  [sipOrder('1', { frequency_details: 'Every 1 month' }), 'EQ SIP | 5th day of every month'],
  [
    sipOrder('1', {
      status: 'STOPPED',
      installment_date: 'NA',
      investment_type: 'VALUE',
      invested_qty_or_val: 2000,
    }),
    'Buy : 2,000.00 Value @ Market | Paused EQ SIP | Monthly',
  ],
])('row %#', (order, ending) => expect(linesOf(order).slice(-ending.length)).toBe(ending))

test('a plain order keeps its product code and its own price, and a SIP its start as a full date', () => {
  expect(normalOrder('1')).toMatchObject({ displayProductType: 'DELIVERY', mainleg: false })
  expect(sipOrder('1').frequency_start_date).toBe('2024-03-05 00:00:00')
})

test('every scrip of an order is subscribed', () => {
  const tokens = (order: Order) => scripKeysOf(order).map(({ token }) => token)
  const emptyThird = { leg_no_3: legRow({ scrip_token: '0' }) }
  const twoLegs = multilegOrder('1', { leg_indicator: '2L', ...emptyThird })
  const untold = multilegOrder('1', { leg_indicator: undefined, ...emptyThird })
  expect([multilegOrder('1'), twoLegs, untold, threeLegs].map(tokens).join(' ')).toBe('9,1,2 1,2 1,2 1,2,3')
})

test('statuses and dates', () => {
  const statuses = ['OMS_XMITTED', 'M.PENDING', 'DEACTIVATED', 'GATEWAYREJECT', 'constructor', undefined]
  expect(statuses.map(OrderStatusTextPipe).join()).toBe(
    'In-Process,Admin Pending,Stopped,GATEWAYREJECT,constructor,',
  )
  expect(statusSets.reorder.size).toBe(24)
  expect(['2024-11-09 18:30:00', '2026-DEC-05', 'NA', ''].map(FormattedDatePipe).join()).toBe(
    "9 Nov'24,5 Dec'26,NA,",
  )
  expect(GTDDatePipe({ order_timestamp: '2023-12-30 10:00:00', validity_days: '5' })).toBe("4 Jan'24")
})

const scripOf = (exchange: string, fields: Partial<clsScripDetail> = {}) =>
  Object.assign(new clsScripDetail(), fields, {
    scripDet: new clsScripKey(clsTradingMethod.getMktSegFromApiExchangeName(exchange), 1),
  })
const share = scripOf('NSE_EQ')
const future = scripOf('NSE_FO', { MarketLot: 50 })
const pair = (symbol: string) => scripOf('NSE_CUR', { symbol, MarketLot: 1000, InstrumentName: 'FUTCUR' })
const fill = (
  side: Fill['transaction_type'],
  quantity: number,
  average: number,
  scrip = share,
  price?: number,
  order_price = '0',
) => ({
  fill: {
    transaction_type: side,
    total_quantity: quantity,
    traded_quantity: quantity,
    order_price,
    average_trade_price: average,
  },
  scrip,
  price,
})

test.each([
  ['a purchase', [fill('BUY', 10, 100, share, 105.5)], '55.00 5.50'],
  ['a sale', [fill('SELL', 10, 100, share, 105.5)], '-55.00 -5.50'],
  ['an average below 1', [fill('BUY', 50, 0.65, future, 1.3)], '32.50 100.00'],
  ['lots', [fill('BUY', 2, 83, pair('USDINR'), 83.1)], '200.00 0.12'],
  [
    'an unmoved spread',
    [fill('SELL', 50, 22000, future, 22000), fill('BUY', 50, 22120, future, 22120)],
    '0.00 0.00',
  ],
  [
    'a spread, against its own price',
    [fill('SELL', 50, 22000, future, 22000, '-120'), fill('BUY', 50, 21880, future, 21892)],
    '600.00 10.00',
  ],
  ['legs at market', [fill('SELL', 50, 60, future, 60), fill('BUY', 50, 40, future, 45)], '250.00 5.00'],
  ['a pair without a rupee rate', [fill('BUY', 2, 1.08, pair('EURUSD'), 1.09)], undefined],
  [
    'a leg without a price',
    [fill('SELL', 50, 22000, future, 22010), fill('BUY', 50, 22120, future)],
    undefined,
  ],
  ['an unknown average', [fill('BUY', 10, 0, share, 100)], undefined],
  ['nothing traded', [fill('BUY', 0, 0, share, 100)], undefined],
])('the profit of %s', (_, fills, expected) => {
  const profit = profitOfFills(fills)
  expect(profit && `${profit.PandL} ${profit.perPandL}`).toBe(expected)
})
