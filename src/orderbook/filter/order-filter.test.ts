// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { Order } from '@/account/order-rows'
import { normalOrder, sipOrder } from '@/orderactions/testing/rows'
import { narrowOrders, noChoices, type OrderChoices } from './narrow-orders'
import { OrderFilter } from './order-filter'

const orders: Order[] = [
  normalOrder('a', {
    symbol: 'TCS',
    status: 'OMSREJECT',
    order_type: 'RL-MKT',
    order_price: 0,
    is_amo_order: true,
  }),
  normalOrder('b', { symbol: 'ACC', status: 'ADMINREJECT', transaction_type: 'SELL', order_price: 600 }),
  normalOrder('c', {
    product_type: 'BRACKET',
    status: 'EXECUTED',
    bracket_details: { bo_order_status: 'PENDING' },
  }),
  {
    ...normalOrder('d', { status: 'OMS_XMITTED', is_amo_order: true, exchange: 'BSE_EQ' }),
    fullCartName: 'BANKS',
  },
  sipOrder('e', { symbol: 'ZEEL', status: 'STOPPED' }),
  sipOrder('f', { symbol: 'ZEEL' }),
]
const shown = (choices: OrderChoices) =>
  narrowOrders(orders, choices)
    .map(({ id }) => id)
    .join('')

test.each<[Partial<OrderChoices>, string]>([
  [{ ordersFilterObject: { orderStatus: 'REJECTED' } }, 'ab'],
  [{ ordersFilterObject: { orderStatus: 'PENDING' } }, 'cf'],
  [{ ordersFilterObject: { orderStatus: 'EXECUTED' } }, ''],
  [{ ordersFilterObject: { orderStatus: 'In-process' } }, 'd'],
  [{ ordersFilterObject: { orderStatus: 'Paused' } }, 'e'],
  [{ ordersFilterObject: { sortalpha: 'desc' } }, 'efacdb'],
  [{ ordersFilterObject: { productType: 'DELIVERY', exchangeType: 'NSE', transactionType: 'BUY' } }, 'a'],
  [{ minOrderPriceFilter: '100', maxOrderPriceFilter: '500' }, 'cd'],
  [{ orderTypeName: ['RL', 'AMO'] }, 'adbc'],
  [{ cartOrders: ['BANKS'] }, 'd'],
])('%j shows %s', (choices, ids) => expect(shown({ ...noChoices(), ...choices })).toBe(ids))

test('choices count once they are applied, and removing a chip leaves the amount in force', () => {
  const filter = new OrderFilter(() => orders)
  expect(filter.orderTypes).toEqual(['RL-MKT', 'AMO', 'RL'])
  filter.setOrdersFilter('transactionType', 'SELL')
  filter.choices.minOrderPriceFilter = '100'
  expect([filter.chips, shown(filter.applied)]).toEqual([[], 'abcdef'])

  filter.applySortFilter()
  expect(filter.chips.map(({ text }) => text)).toEqual(['Order Type : Sell', 'Amount : Min 100'])
  filter.chips[0]!.clear()
  expect(shown(filter.applied)).toBe('bcd')
  filter.chips[0]!.clear()
  expect(filter.isFilterApply).toBe(false)
})
