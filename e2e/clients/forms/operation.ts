import '../orders/cart-screens'
import { expect } from 'vitest'
import type { Hooks } from '@/core/screen'
import type { Lifespan } from '@/core/screen/lifespan'
import type { Outcome } from '@/services'
import { clients } from '../../../sandbox/accounts/client'
import { cause } from '../app'
import { passTime } from '../fixed-day'
import { userId } from '../orders/cart-screens'

/** A form that moves money or changes an order, one tap away from sending. */
export interface MoneyForm {
  screen: Hooks & { lifespan: Lifespan }
  /** The tap that sends. */
  send(): unknown
  /** What the form itself shows, apart from toasts. */
  shown(): Outcome['state'] | undefined
  /** Whether the back key leaves the form open. Without it the screen is asked. */
  isLocked?(): boolean
  /** How often the broker has carried it out. */
  done(): number
}

export interface Trouble {
  /** What happens to the request at the broker. */
  fault?: object
  /** Instead of a single tap. */
  tap?(form: MoneyForm, operation: Operation): unknown
  /** How often the broker has carried the request out in the end, and what the user has been told. */
  done: 0 | 1
  told: Outcome['state'] | undefined
}

export interface Operation {
  /** The request that carries it out: its method, and a part of its address. */
  request: [method: 'POST' | 'PUT' | 'DELETE', call: string]
  open(): Promise<MoneyForm>
  /** Where a trouble means something else here. */
  differs?: Record<string, Partial<Trouble>>
  /** Another tap after the outcome is a new request, which the user confirms again. */
  mayRepeat?: boolean
  /** What can happen while the form is open. None where the gateway refuses whatever no longer fits. */
  changes: Record<string, Change>
}

export interface Change {
  /** What has to be so before the form opens. */
  prepare?(): Promise<unknown>
  happens(): unknown
  /**
   * What becomes of the request: it is `carried out`, the gateway `refuses` it, or it is `held back`, because the gateway
   * would take it and the client would regret it.
   */
  then: 'carried out' | 'refused' | 'held back'
  /** It is carried out as soon as the client confirms the new state. */
  mayConfirm?: boolean
  /** What the broker's book must say of what was carried out. */
  book?(): void
}

/** Something that the practice broker does to the client's account. */
export const act =
  (what: string, fields: object = {}) =>
  () =>
    cause(what, { userId, ...fields })

const market = (exchange: string, isOpen: boolean) => act(isOpen ? 'resume' : 'halt', { exchange })
const isMarked = (isMarked: boolean) => () =>
  expect(ledger().orders.at(-1)).toMatchObject({ afterMarket: isMarked })

/** New orders go into the open market or wait for the next session, as the market is when they are sent. */
export const marketChanges = (exchange: string): Operation['changes'] => ({
  'the market has opened': {
    prepare: market(exchange, false),
    happens: market(exchange, true),
    then: 'held back',
    mayConfirm: true,
    book: isMarked(false),
  },
  'the market has closed': {
    happens: market(exchange, false),
    then: 'held back',
    mayConfirm: true,
    book: isMarked(true),
  },
})

const partly = (quantity: number) => act('fill', { quantity })
const filled = act('fill')
const cancelled = act('cancel')

/** What would be sent is the quantity that shall stay open: after a trade it would be bought a second time. */
export const orderChanges = (part: number): Operation['changes'] => ({
  'a part is filled': { happens: partly(part), then: 'held back' },
  'it is filled': { happens: filled, then: 'held back' },
  'it is cancelled': { happens: cancelled, then: 'held back' },
})

/** A cancellation states its whole effect. */
export const endedBefore = (part: number): Operation['changes'] => ({
  'a part is filled': { happens: partly(part), then: 'carried out' },
  'it is filled': { happens: filled, then: 'refused' },
})

/** Shares of a position change hands, on another device or because a stop-loss is reached. */
export const traded = (symbol: string, side: 'BUY' | 'SELL', quantity: number, product = 'INTRADAY') =>
  act('trade', { exchange: 'NSE_EQ', symbol, side, product, quantity })

async function beginDay() {
  passTime(24 * 3_600_000)
  // The broker settles the old day at once, not in the middle of the next test.
  await cause('clock', { advance: 0 })
}
export const nextDay: Operation['changes'] = {
  'a new day begins': { happens: beginDay, then: 'held back' },
}
export const noMoney: Operation['changes'] = {
  'the money is gone': { happens: act('client', { cash: 0 }), then: 'refused' },
}

export const client = () => clients.find(userId)!
export const ledger = () => client().ledger

/** Counts from now on. */
export function since(count: () => number) {
  const before = count()
  return () => count() - before
}
