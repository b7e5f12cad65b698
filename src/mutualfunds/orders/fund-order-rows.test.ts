import { expect, test } from 'vitest'
import { noFigure } from '@/market/figures/figure-texts'
import type { MFOrderRow } from '@/services'
import { fundOrder } from '@/services/records/mutual-funds/fund-orders'
import { cancellationOf, prepareOrder } from './fund-order-rows'

const row = (fields: Partial<MFOrderRow>) =>
  fundOrder({
    transaction_type: 'P',
    transaction_number: '71',
    sip_registration_number: '0',
    transation_mode: 'D',
    order_status: 1,
    scheme_name: 'Hilltop Flexi Cap',
    app_amount: 0,
    app_units: 0,
    nav: 20,
    transaction_req_time: '2025-06-27T10:05:00.000Z',
    pg_exchange_url: '',
    scheme_code: 'S1',
    term_all_units: 0,
    ...fields,
  })

test.each([
  ['a purchase', { app_amount: 7350 }, 'BUY', '7350', ''],
  ['a redemption', { transaction_type: 'R', app_units: 105 }, 'SELL', '2100.00', '105.0000'],
  [
    'one of all units',
    { transaction_type: 'R', term_all_units: 1, app_units: 3 },
    'SELL',
    '60.00',
    'All Units',
  ],
  ['one without a NAV', { transaction_type: 'R', app_units: 2, nav: undefined }, 'SELL', '0', '2.0000'],
  [
    'an open switch, whose units are not known yet',
    { transaction_type: 'Switch-In', app_amount: 900 },
    'BUY',
    '900',
    '',
  ],
  ['its other side', { transaction_type: 'Switch-Out', app_units: 2 }, 'SELL', '40.00', '2.0000'],
  ['a SIP', { transaction_type: 'SIP', installment_amount: 1000 }, 'BUY', '1000', ''],
  ['an SWP', { transaction_type: 'SWP', installment_unit: 1.5 }, 'SELL', '30.00', '1.5000'],
  ['an STP', { transaction_type: 'STP', installment_amount: 1000, nav: 30 }, 'SELL', '1000', '33.3333'],
])('the size of %s', (_name, fields, side, amount, units) => {
  const order = prepareOrder(row(fields), true)
  expect([order.orderType, order.amountText, order.unitsText]).toEqual([side, `₹${amount}`, units])
})

test.each([
  ['redemption', { transaction_type: 'R', term_all_units: 1 }, 'All Units'],
  ['switch', { transaction_type: 'Switch-In' }, ''],
])('an open %s of all units has no amount yet', (_, fields, units) => {
  const order = prepareOrder(row(fields), true)
  expect([order.amountText, order.unitsText]).toEqual([noFigure, units])
})

test.each([
  ['P', 1, true, true],
  ['P', 5, false, false],
  ['P', 10, true, true],
  ['P', 11, false, true],
  ['P', 3, false, false],
  ['P', 12, false, false],
  ['R', 1, true, true],
  ['R', 2, false, true],
  ['SIP', 7, false, true],
  ['SIP', 13, false, false],
  ['SWP', 8, false, false],
  ['Switch-Out', 1, false, false],
])('%s in state %i: change %s, cancel %s', (transaction_type, order_status, modify, cancel) => {
  const prepared = (isCurrent: boolean) =>
    prepareOrder(row({ transaction_type, order_status, pg_exchange_url: 'https://pay' }), isCurrent)
  expect(prepared(true).modifyCancelbutton).toEqual({ isModifyAllow: modify, isCancelAllow: cancel })
  expect(prepared(false).modifyCancelbutton).toEqual({ isModifyAllow: false, isCancelAllow: false })
  // What has ended is no longer paid.
  if (!transaction_type.startsWith('Switch'))
    expect([prepared(true).PayBtn, prepared(false).PayBtn]).toEqual([cancel, false])
})

test.each([
  ['R', 'C', '71', '0', { GatewayOrderNumber: '71' }],
  ['SIP', 'C', '71', '88', { RegistrationNo: '', GatewayOrderNumber: '71' }],
  ['SIP', 'C', '0', '88', { RegistrationNo: '88', GatewayOrderNumber: '' }],
  ['SWP', 'H', '71', '88', { RegistrationNo: '88', GatewayOrderNumber: '' }],
  ['SWP', undefined, '71', '0', { RegistrationNo: '', GatewayOrderNumber: '71' }],
])(
  '%s of book %s is cancelled by its number',
  (transaction_type, orderBookType, number, registration, body) => {
    const order = row({
      transaction_type,
      orderBookType,
      transaction_number: number,
      sip_registration_number: registration,
    })
    expect(cancellationOf(order)).toEqual(body)
  },
)

test('two orders without a number are two rows', () => {
  const idOf = (app_amount: number) => prepareOrder(row({ transaction_number: '', app_amount }), true).id
  expect(idOf(5000)).not.toBe(idOf(2000))
})

test('a plan without any number cannot be stopped, and one that has ended has no next day', () => {
  const plan = { transaction_type: 'SIP', frequency: 'Q', next_transaction_date: '2025-07-22T00:00:00.000Z' }
  const nameless = prepareOrder(row({ ...plan, order_status: 7, transaction_number: ' ' }), true)
  expect(nameless.modifyCancelbutton.isCancelAllow).toBe(false)
  expect([nameless.nextDate, nameless.rhythm]).toEqual(['22 Jul 2025', '22nd of every quarter month'])
  expect(prepareOrder(row({ ...plan, order_status: 5 }), true).nextDate).toBe('')
})
