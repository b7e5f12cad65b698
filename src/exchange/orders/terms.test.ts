import { expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsScripDetail } from '@/core/records'
import { newDraft, type Exits } from './draft'
import { describeChanges, followBook, termsOf } from './terms'

const orderAt = (price: string) => newDraft(new clsScripDetail(), { priceTab: c.C_S_ORDER_LIMIT_TEXT, price })
const atMarket = { priceTab: c.C_S_ORDER_MARKET_TEXT, price: '', trigger: '' }

test.each([
  ['100.00', atMarket],
  ['95.00', { priceTab: c.C_S_ORDER_LIMIT_TEXT, price: '95.00' }],
])('an order that now is at market: a form with the limit %s, where it was 100.00', (typed, then) => {
  const draft = orderAt(typed)
  followBook(draft, termsOf(orderAt('100.00')), atMarket)
  expect(draft).toMatchObject(then)
})

test.each([
  ['trails', '1.00', ''],
  ['may trail', undefined, ''],
  ['does not trail', '', 'its stop-loss trigger is now 91.00, not 90.00'],
])('a stop that has moved and %s', (_, stopJump, changes) => {
  const [was, now] = [{ stopTrigger: '90.00' }, { stopTrigger: '91.00' }]
  expect(describeChanges({ ...was, stopJump }, { ...now, stopJump })).toBe(changes)
})

test('the stop of a cover order never moves by itself', () => {
  const exits = { kind: 'cover', stopTrigger: '90.00' } as Exits
  const was = termsOf(newDraft(new clsScripDetail(), { exits }))
  expect(describeChanges(was, { stopTrigger: '91.00' })).toContain('now 91.00, not 90.00')
})
