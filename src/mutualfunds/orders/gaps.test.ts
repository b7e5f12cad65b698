// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import { fundOrder } from '@/services/records/mutual-funds/fund-orders'
import { withGaps } from '@/services/testing/gaps'
import FundOrderRow from './fund-order-row.vue'
import { cancellationOf, prepareOrder, type FundOrder } from './fund-order-rows'

const purchase = {
  transaction_type: 'P',
  transaction_number: '71',
  sip_registration_number: '0',
  transation_mode: 'D',
  order_status: 1,
  scheme_code: 'S1',
  scheme_name: 'Hilltop Flexi Cap',
  scheme_type: 'EQUITY',
  amc_code: 'HILL',
  exchange_code: 3,
  app_amount: 5000,
  app_units: 0,
  nav: 20,
  term_all_units: 0,
  transaction_req_time: '2025-06-27T10:05:00.000Z',
  last_modified_date: '2025-06-27',
  client_account_number: '',
  pg_exchange_url: 'https://pay.example/71',
}
const redemption = { ...purchase, transaction_type: 'R', app_amount: 0, app_units: 10.5 }
const plan = {
  ...purchase,
  sip_registration_number: '900',
  order_status: 7,
  frequency: 'M',
  installment_amount: 1000,
  installment_unit: 1.5,
  next_transaction_date: '2025-07-22T00:00:00.000Z',
  orderBookType: 'C',
}
const orders: [string, object][] = [
  ['a purchase', purchase],
  ['a redemption', redemption],
  ['a redemption of all units', { ...redemption, term_all_units: 1 }],
  ['a redemption from a folio', { ...redemption, transation_mode: 'P', client_account_number: '77' }],
  ['a SIP', { ...plan, transaction_type: 'SIP' }],
  ['a withdrawal plan', { ...plan, transaction_type: 'SWP' }],
]

function wordsOf(order: FundOrder) {
  const root = document.createElement('div')
  createApp(FundOrderRow, { order }).mount(root)
  const nodes = [...root.querySelectorAll('*')].flatMap((one) => [...one.childNodes])
  const texts = nodes.filter(({ nodeType }) => nodeType === 3).map(({ textContent }) => textContent)
  return [...texts, order.rhythm, order.nextDate].join(' ').split(/\s+/).filter(Boolean)
}

/** What a change of the order sends back; the client enters the new size. */
const changeOf = (order: FundOrder) => [
  order.transaction_number,
  order.scheme_code,
  order.transation_mode,
  order.client_account_number,
]

test.each(orders)('of %s a gap takes texts and buttons away, and never changes one', (_, row) => {
  const read = (one: object) => prepareOrder(fundOrder(one), true)
  const whole = read(row)
  const words = [...wordsOf(whole), '–', ':']
  const { isModifyAllow, isCancelAllow } = whole.modifyCancelbutton
  expect(isCancelAllow).toBe(true)
  const faults: string[] = []
  for (const [gap, odd] of withGaps(row)) {
    const order = read(odd)
    const known = gap.startsWith('nav ') ? [...words, '₹0'] : words
    const added = wordsOf(order).filter((word) => !known.includes(word))
    if (added.length) faults.push(`${gap}: ${added.join(' ')}`)
    const offers = order.modifyCancelbutton
    if (offers.isModifyAllow && (!isModifyAllow || String(changeOf(order)) !== String(changeOf(whole))))
      faults.push(`${gap} begins a change with ${String(changeOf(order))}`)
    // Either of its numbers names a plan.
    const sent = Object.values(cancellationOf(order)).filter(Boolean)
    const numbers = [whole.transaction_number, whole.sip_registration_number]
    if (offers.isCancelAllow && (sent.length !== 1 || !numbers.includes(sent[0]!)))
      faults.push(`${gap} cancels ${sent.join()}`)
  }
  expect(faults).toEqual([])
})
