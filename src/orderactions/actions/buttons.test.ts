import { expect, test } from 'vitest'
import type { Order } from '@/account/order-rows'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { gtdOrder, multilegOrder, normalOrder, sipOrder } from '../testing/rows'
import { buttonsOf } from './buttons'

const plain = (status: string) => normalOrder('1', { status })
const cover = (fields: object) => normalOrder('1', { product_type: 'COVER', ...fields })
const bracket = (status: string, bo_order_status: string, traded_quantity = 0) =>
  normalOrder('1', { product_type: 'BRACKET', status, traded_quantity, bracket_details: { bo_order_status } })

const textOf = (order: Order) =>
  buttonsOf(order)
    .map((row) => row.map(({ text }) => text).join(', '))
    .join(' / ')

test.each<[string, Order, string]>([
  ['open', plain('PENDING'), 'Modify, Cancel / Re-Order'],
  ['partly filled, other spelling', plain('PARTIALLY_COMPLETED'), 'Modify, Cancel / Re-Order'],
  ['in transmission', plain('OMS_XMITTED'), 'Cancel / Re-Order'],
  ['after-market', plain('AMOACCEPTED'), 'Modify, Cancel'],
  ['after-market, other spelling', plain('AMO_ACCEPTED'), 'Modify, Cancel'],
  ['call auction', normalOrder('1', { order_type: 'CA' }), 'Cancel / Re-Order'],
  ['rejected', plain('OMSREJECT'), 'Re-Order'],
  ['unlisted status', plain('COMPLETED'), ''],
  ['cover that allows nothing', cover({ cover_exit: false }), ''],
  ['open cover whose flags are not told', cover({}), 'Modify, Exit Order'],
  ['ended cover whose flags are not told', cover({ status: 'EXECUTED' }), 'Re-Order'],
  ['running cover', cover({ cover_modify: true, cover_exit: true }), 'Modify, Exit Order'],
  ['ended cover', cover({ status: 'EXECUTED', cover_reorder: true }), 'Re-Order'],
  ['waiting bracket', bracket('PENDING', 'PENDING'), 'Re-Order / Modify order, Exit Order'],
  [
    'partly filled bracket',
    bracket('PENDING', 'PENDING', 4),
    'Re-Order / Modify order, Exit Order, Convert Position',
  ],
  [
    'filled bracket',
    bracket('EXECUTED', 'PENDING', 10),
    'Re-Order / Modify order, Exit Order, Convert Position',
  ],
  [
    'exiting bracket',
    { ...bracket('EXECUTED', 'PENDING', 10), 'Exit Leg': plain('PENDING') },
    'Re-Order / Convert Position',
  ],
  [
    'filled bracket without a main side',
    normalOrder('1', {
      product_type: 'BRACKET',
      status: 'EXECUTED',
      main_leg_transaction_type: undefined,
      bracket_details: { bo_order_status: 'PENDING' },
    }),
    'Re-Order / Modify order, Exit Order, Convert Position',
  ],
  ['converted bracket', bracket('EXECUTED', 'CONVERTED', 10), 'Re-Order'],
  ['active GTD', gtdOrder('1', { status: 'ACTIVE' }), 'Modify order, Cancel Order / Re-Order'],
  [
    'GTD in the words of the order book, with fewer figures',
    gtdOrder('1', { status: 'PENDING', pending_quantity: undefined, disclosed_quantity: undefined }),
    'Modify order, Cancel Order / Re-Order',
  ],
  ['completed GTD', gtdOrder('1', { status: 'COMPLETED' }), 'Re-Order'],
  ['cancelled GTD', gtdOrder('1', { status: 'CANCELLED' }), ''],
  ['open spread', multilegOrder('1'), 'Modify, Cancel / Re-Order'],
  ['spread of no kind', { ...multilegOrder('1'), leg_indicator: undefined }, 'Modify, Cancel / Re-Order'],
  ['open multileg', multilegOrder('1', { leg_indicator: '2L' }), 'Cancel / Re-Order'],
  ['filled spread', multilegOrder('1', { status: 'EXECUTED' }), 'Re-Order'],
  ['pending SIP', sipOrder('1', { status: 'PENDING' }), 'Modify order, Cancel Order'],
  ['running SIP', sipOrder('1', { status: 'RUNNING' }), 'Stop Order, Pause Order'],
  ['paused SIP', sipOrder('1', { status: 'STOPPED' }), 'Stop Order, Resume Order'],
  ['stopped SIP', sipOrder('1', { status: 'DEACTIVATED' }), ' Re-Order'],
])('%s', (_, order, expected) => {
  expect(textOf(order)).toBe(expected)
})

test('a gateway that never tells how a bracket order trails hides only what would end a trail', () => {
  const order = normalOrder('1', {
    product_type: 'BRACKET',
    bracket_details: {
      bo_order_status: 'PENDING',
      stoploss_jump_price: undefined,
      ltp_jump_price: undefined,
    },
  })
  expect(textOf(order)).toBe('Re-Order / Modify order, Exit Order')
  g.User = Object.assign(new clsUser(), { TSLAllowed: 1 })
  expect(textOf(order)).toBe('Modify order, Exit Order')
})
