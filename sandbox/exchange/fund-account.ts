import { clock } from '../clock'
import type { Scheme } from '../corporate/schemes'
import { paise } from './contract-value'
import type { Ledger } from './ledger'
import { nextNumber } from './numbers'

/** The gateway's numbers for the states of fund orders and plans. */
export const fundStates = {
  open: 1,
  inProcess: 2,
  executed: 3,
  rejected: 4,
  cancelled: 5,
  paused: 6,
  active: 7,
  completed: 8,
  unpaid: 10,
  sent: 11,
} as const
export type FundState = (typeof fundStates)[keyof typeof fundStates]

interface Common {
  no: string
  scheme: Scheme
  /** Rupees, or units; the other one is 0. */
  amount: number
  units: number
  /** Demat or physical. */
  mode: string
  folio: string
  state: FundState
  reason: string
  placedAt: number
  changedAt: number
}

export interface FundOrder extends Common {
  kind: 'P' | 'R' | 'Switch-In' | 'Switch-Out'
  allUnits: boolean
  /** The value of a unit at which it was carried out; 0 until then. */
  nav: number
  /** Where the money of a switch goes. */
  into?: FundOrder
}

/** Buys, sells or moves units again and again. */
export interface FundPlan extends Common {
  kind: 'SIP' | 'SWP' | 'STP'
  registration: string
  target?: Scheme
  frequency: string
  instalments: number
  /** "2025-07-05" */
  next: string
  mandate: string
  done: { day: string; units: number; amount: number }[]
}

export interface FundHolding {
  scheme: Scheme
  folio: string
  mode: string
  units: number
  /** What the units cost. */
  cost: number
}

/** The bank's leave to take money for plans. */
export interface Mandate {
  id: string
  type: string
  amount: number
  bankId: string
  account: string
  micr: string
  from: number
  /** "2055-06-27" */
  until: string
  approvedAt: number
  /** Why the bank has refused it; empty unless it has. */
  refusal: string
}

export interface FundAccount {
  orders: FundOrder[]
  plans: FundPlan[]
  holdings: FundHolding[]
  mandates: Mandate[]
}

export const emptyFundAccount = (): FundAccount => ({ orders: [], plans: [], holdings: [], mandates: [] })

export const newCommon = (state: FundState) => ({
  no: nextNumber('fund'),
  state,
  reason: '',
  placedAt: clock.now(),
  changedAt: clock.now(),
})

/** What a client says; the rest is added here. */
export type Asked<T> = Omit<
  T,
  'no' | 'state' | 'reason' | 'placedAt' | 'changedAt' | 'nav' | 'registration' | 'done'
>

const ended: readonly FundState[] = [
  fundStates.executed,
  fundStates.rejected,
  fundStates.cancelled,
  fundStates.completed,
]
export const isWaiting = ({ state }: Common): boolean => !ended.includes(state)

export function change(order: Common, state: FundState, reason = ''): void {
  Object.assign(order, { state, reason, changedAt: clock.now() })
}

export const holdingOf = (
  { funds }: Ledger,
  scheme: Scheme,
  folio = '',
  mode = '',
): FundHolding | undefined =>
  funds.holdings.find(
    (one) =>
      one.scheme.code === scheme.code && (!folio || one.folio === folio) && (!mode || one.mode === mode),
  )

/** What open orders will take away. */
export const blockedUnits = ({ funds }: Ledger, { scheme, folio, units }: FundHolding): number =>
  funds.orders
    .filter((order) => isWaiting(order) && order.scheme.code === scheme.code)
    .filter((order) => (order.kind === 'R' || order.kind === 'Switch-Out') && order.folio === folio)
    .reduce((sum, order) => sum + (order.allUnits ? units : order.units), 0)

export const fourDecimals = (units: number) => Number(units.toFixed(4))

export function addUnits(
  ledger: Ledger,
  scheme: Scheme,
  amount: number,
  nav: number,
  folio = '',
  mode = 'D',
) {
  const units = fourDecimals(amount / nav)
  const held = holdingOf(ledger, scheme, folio, mode)
  if (held) Object.assign(held, { units: fourDecimals(held.units + units), cost: paise(held.cost + amount) })
  else {
    const known =
      folio ||
      ledger.funds.holdings.find((one) => one.scheme.house === scheme.house && one.mode === mode)?.folio
    ledger.funds.holdings.push({ scheme, folio: known ?? nextNumber('folio'), mode, units, cost: amount })
  }
  return units
}

/** Returns what they are worth; nothing when there are not that many. */
export function takeUnits(
  ledger: Ledger,
  scheme: Scheme,
  wanted: number,
  nav: number,
  folio: string,
): number | undefined {
  const held = holdingOf(ledger, scheme, folio)
  if (!held || held.units < wanted || wanted <= 0) return undefined
  held.cost = paise(held.cost * (1 - wanted / held.units))
  held.units = fourDecimals(held.units - wanted)
  ledger.funds.holdings = ledger.funds.holdings.filter(({ units }) => units > 0)
  return paise(wanted * nav)
}
