/*
 * Runs repeating fund plans, which wait in the ledger with the day of their next instalment.
 * payInstalments walks that day forward until it lies after today, and each step of an active plan
 * goes through pay. There a SIP adds units, an SWP turns units into money set aside, and other
 * kinds carry the worth from one scheme into the target. The plan completes when its list of
 * instalments is full or units run short.
 */
import { DAY, dayText, momentOf } from '../clock'
import { navAt } from '../corporate/schemes'
import { paise } from './contract-value'
import {
  addUnits,
  change,
  fourDecimals,
  fundStates,
  isWaiting,
  newCommon,
  takeUnits,
  type Asked,
  type FundPlan,
} from './fund-account'
import type { Ledger } from './ledger'
import { nextNumber } from './numbers'

export function startPlan({ funds }: Ledger, asked: Asked<FundPlan>): FundPlan {
  const plan = { ...asked, ...newCommon(fundStates.active), registration: nextNumber('fund'), done: [] }
  funds.plans.push(plan)
  return plan
}

const months: Record<string, number> = { M: 1, Q: 3, H: 6, Y: 12 }

/** The next day, or the same day of the month one, three, six or twelve months later; no month is too short for it. */
function dayAfter(day: string, frequency: string): string {
  if (frequency === 'D') return dayText(momentOf(day) + DAY)
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number)
  // Months are counted from year 0, so the year carries by itself: 2024-11-15 plus three gives
  // 24301, which is 2025 with remainder 1, so 2025-02-15.
  const count = year * 12 + month - 1 + (months[frequency] ?? 1)
  const two = (part: number) => String(part).padStart(2, '0')
  return `${Math.floor(count / 12)}-${two((count % 12) + 1)}-${two(Math.min(date, 28))}`
}

function pay(ledger: Ledger, plan: FundPlan, day: string): void {
  const { scheme, target, kind, folio, mode } = plan
  const nav = navAt(scheme, momentOf(day))
  // Units of 0 mean the plan goes by amount: 1000 at a value of 40 takes 25 units.
  const units = kind === 'SIP' ? 0 : plan.units || fourDecimals(plan.amount / nav)
  const worth = kind === 'SIP' ? plan.amount : takeUnits(ledger, scheme, units, nav, folio)
  if (worth === undefined) return change(plan, fundStates.completed, 'Not enough units')
  if (kind === 'SWP') ledger.aside = paise(ledger.aside + worth)
  const moved =
    kind === 'SWP'
      ? units
      : addUnits(ledger, target ?? scheme, worth, target ? navAt(target, momentOf(day)) : nav, folio, mode)
  plan.done.push({ day, units: moved, amount: worth })
  if (plan.done.length >= plan.instalments) change(plan, fundStates.completed)
}

/** All that are due until this day. */
export function payInstalments(ledger: Ledger, plan: FundPlan, today: string): void {
  // Days compare as texts because the year comes first and parts are padded. Several missed days
  // are caught up in turn, each at its own day's value.
  while (isWaiting(plan) && plan.next <= today) {
    // While it is paused, its days pass.
    if (plan.state === fundStates.active) pay(ledger, plan, plan.next)
    plan.next = dayAfter(plan.next, plan.frequency)
  }
}
