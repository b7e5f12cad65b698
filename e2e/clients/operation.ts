import { userId } from './cart-screens'
import type { Hooks } from '@/core/screen'
import type { Lifespan } from '@/core/screen/lifespan'
import type { Outcome } from '@/services'
import { clients } from '../../sandbox/accounts/client'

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
}

export const ledger = () => clients.find(userId)!.ledger

/** Counts from now on. */
export function since(count: () => number) {
  const before = count()
  return () => count() - before
}
