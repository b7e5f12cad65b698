// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import { isMultileg, isWholeSip, Kind, type MultilegOrder, type Order } from '@/account/order-rows'
import { clsScripDetail } from '@/core/records'
import { buttonsOf } from '@/orderactions/actions/buttons'
import { ticketRecordOf } from '@/orderactions/actions/ticket-records'
import { prepareGTD, prepareMultileg, prepareNormal, prepareSip } from '@/orderactions/public/prepare-rows'
import { legRow, multilegRow, orderRow, sipRow } from '@/orderactions/testing/rows'
import OrderRow from '@/orderbook/list/order-row.vue'
import { sipOrder } from '@/services/records/equity-sips'
import * as kinds from '@/services/records/order-book'
import { withGaps } from '@/services/testing/gaps'

function wordsOf(order: Order) {
  const root = document.createElement('div')
  createApp(OrderRow, { order }).mount(root)
  const texts = [...root.querySelectorAll('*')].flatMap((one) => [...one.childNodes])
  return texts
    .filter((node) => node.nodeType === 3)
    .flatMap((node) => node.textContent!.split(/\s+/).filter(Boolean))
}

const exits = { bo_order_status: 'PENDING', stoploss_price: '95.00', profit_price: '1100.00' }
const normal = (row: object) => prepareNormal(kinds.orderRow(row))
const multileg = (kind: MultilegOrder['kind']) => (row: object) =>
  prepareMultileg(kinds.multilegOrder(row), kind)
const orders: [string, object, (row: object) => Order][] = [
  ['a limit order', orderRow('1'), normal],
  ['a market order', orderRow('1', { order_type: 'RL-MKT', order_price: '0.00' }), normal],
  ['a sale that is partly filled', orderRow('1', { transaction_type: 'SELL', traded_quantity: 4 }), normal],
  ['a stop-loss', orderRow('1', { order_type: 'SL', trigger_price: '99.00' }), normal],
  ['a bracket order', orderRow('1', { product_type: 'BRACKET', bracket_details: exits }), normal],
  [
    'a good-till-date order',
    orderRow('1', { status: 'ACTIVE', validity_days: 5 }),
    (row) => prepareGTD(kinds.orderRow(row)),
  ],
  ['a spread', multilegRow('1'), multileg(Kind.spread)],
  [
    'three legs',
    multilegRow('1', { leg_indicator: '3L', leg_no_3: legRow({ scrip_token: 3 }) }),
    multileg(Kind.multileg),
  ],
  ['a SIP', sipRow('1', { status: 'PENDING', cap_price: 500 }), (row) => prepareSip(sipOrder(row))],
]

/** Besides signs for what is unknown: the gateway's own status, the order's time in place of the exchange's, and a SIP's frequency without its day. */
const unknown = ['–', '-', '₹–', 'Open', '09:15:03', 'Monthly']

test.each(orders)('of %s a gap takes texts and buttons away, and never changes one', (_, row, prepare) => {
  const whole = prepare(row)
  const words = [...wordsOf(whole), ...unknown]
  const buttons = JSON.stringify(buttonsOf(whole))
  const scrip = new clsScripDetail()
  const ticketOf = (order: Order) =>
    isMultileg(order) || (order.kind === Kind.sip && !isWholeSip(order))
      ? undefined
      : ticketRecordOf(order, 'modify', scrip)
  const faults: string[] = []
  for (const [gap, odd] of withGaps(row)) {
    const order = prepare(odd)
    const added = wordsOf(order).filter((word) => !words.includes(word))
    if (added.length) faults.push(`${gap}: ${added.join(' ')}`)
    const offered = buttonsOf(order).flat()
    const isNew = offered.filter(({ text }) => !buttons.includes(text))
    if (isNew.length) faults.push(`${gap} offers ${isNew.map(({ text }) => text).join()}`)
    if (offered.some(({ action }) => action === 'modify') && !isMultileg(order)) {
      const [sent, right] = [ticketOf(order)!, ticketOf(whole)!]
      // Cover and bracket requests have no validity.
      if (right.productType === 'BRACKET') sent.validity = right.validity
      // Of a trail that is not told, the request says nothing.
      sent.SLJumpPrice ??= right.SLJumpPrice
      for (const field of [
        'buySell',
        'orderQty',
        'orderPrice',
        'orderTrigPrice',
        'orderType',
        'discQty',
        'tradedQty',
        'productType',
        'validity',
        'SLOrderPrice',
        'SLTrigOrderPrice',
        'SLJumpPrice',
        'LTPJumpPrice',
        'profitOrderPrice',
      ] as const)
        if (String(sent[field]) !== String(right[field]))
          faults.push(`${gap} sends ${field} ${String(sent[field])}`)
    }
  }
  expect(faults).toEqual([])
})
