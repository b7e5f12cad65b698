/*
 * Takes orders to buy, redeem and switch funds, and plans that repeat them, together with their
 * changes and cancellations. A request is first read into one set of wanted values, then checked,
 * and only then written to the ledger. The checks return the text of the first fault or false, and
 * that text becomes the refusal. The check of units also fills in the folio, so it has to run
 * before the order is placed. For a change, the old order or plan is set aside during the checks
 * and put back before their result is used.
 */
import * as mf from '@/core/constants/mutual-funds'
import type { Client } from '../../accounts/client'
import { clock } from '../../clock'
import { allowedFor, findScheme, navOf, type Scheme } from '../../corporate/schemes'
import {
  blockedUnits,
  change,
  fundStates,
  holdingOf,
  isWaiting,
  type FundOrder,
  type FundPlan,
} from '../../exchange/fund-account'
import { placeFundOrder } from '../../exchange/fund-orders'
import { startPlan } from '../../exchange/fund-plans'
import type { Ledger } from '../../exchange/ledger'
import { Refusal } from '../../http/router'
import { fieldsOf, numberOf, refusal, success, textOf } from '../gateway'
import { LARGEST_PURCHASE, planTerms } from './fund-rows'
import { isApproved, usedOf } from './mandates.routes'
import { trading, type Fields } from './requests'

function schemeOf(code: unknown): Scheme {
  const scheme = findScheme(textOf(code))
  if (!scheme) throw new Refusal(400, 'There is no such scheme')
  return scheme
}

/**
 * Throws for an unknown scheme, so later steps can rely on having one. The result is meant to be
 * written to: the check of units sets the folio, and a transfer told in rupees gets its units.
 */
const wantedOf = (body: Fields) => ({
  scheme: schemeOf(body.SchemeCode),
  amount: numberOf(body.Amount),
  units: numberOf(body.Unit),
  allUnits: body.AllUnitRedeemFlag === 'Y',
  mode: textOf(body.TransactionMode) || mf.C_S_MF_TRANSMODE_DEMAT_VALUE,
  folio: textOf(body.FolioNumber),
})
type Wanted = ReturnType<typeof wantedOf>

/** Prices and units are compared in whole ten-thousandths. */
const isMultiple = (value: number, of: number) => Math.round(value * 1e4) % Math.round(of * 1e4) === 0

/**
 * Picked by the client's `fundMode`: 2 gives "DP", in which both "D" and "P" are found. A number
 * without an entry allows no mode.
 */
const dematAndPaper = ['D', 'P', 'DP']

const modeFault = ({ fundMode }: Client, { scheme, mode }: Wanted) =>
  !(dematAndPaper[fundMode]?.includes(mode) && allowedFor(scheme).modes.includes(mode)) &&
  'Transaction mode not allowed either at User or Scheme level'

/**
 * Both bounds may be met exactly. Plans hand in bounds of their own in place of those for a single
 * purchase. An amount of 500.50 becomes 5,005,000 ten-thousandths, leaves 5,000 when divided by
 * 10,000, and is refused.
 */
function amountFault({ scheme, amount }: Wanted, least = scheme.minimum, most = LARGEST_PURCHASE) {
  if (!allowedFor(scheme).purchase) return 'This scheme cannot be bought at the moment'
  if (amount > most) return `The amount must not be above Rs. ${most.toFixed(2)}`
  if (amount < least) return `The amount must be at least Rs. ${least.toFixed(2)}`
  return !isMultiple(amount, 1) && 'The amount must be in whole rupees'
}

/** Why units cannot be sold or moved; without a number the first folio of the mode is taken. */
function unitsFault(ledger: Ledger, wanted: Wanted): string | false {
  if (!allowedFor(wanted.scheme).redemption) return 'This scheme cannot be redeemed at the moment'
  const held = holdingOf(ledger, wanted.scheme, wanted.folio, wanted.mode)
  if (!held) return 'You hold no units of this scheme'
  // Written back so that the order is placed on the very folio that was checked, even if the
  // request named none.
  wanted.folio = held.folio
  // Rounding removes the dust of floating point: 0.3 - 0.1 gives slightly less than 0.2, and an
  // order for exactly 0.2 units would be refused.
  const free = Number((held.units - blockedUnits(ledger, held)).toFixed(4))
  // Whoever redeems everything need not give a number, so the units are not looked at in this
  // case.
  if (wanted.allUnits) return free <= 0 && 'All units are blocked by other orders'
  if (wanted.units <= 0) return 'Please enter the units'
  return wanted.units > free && `Only ${free.toFixed(4)} units are free`
}

const placed = (order: FundOrder | FundPlan) =>
  success({ gatewayOrderNo: order.no }, { message: 'Order placed successfully' })

function oneTime(client: Client, body: Fields) {
  const { ledger } = client
  const wanted = wantedOf(body)
  const isPurchase = body.OrderType === mf.C_S_MF_TRANSACTION_TYPE_PURCHASE
  const isChange = body.TransactionType === 'MOD'
  const old = ledger.funds.orders.find(({ no }) => no === textOf(body.GatewayOrderNumber))
  // What is paid for keeps its amount.
  const changeable =
    old?.kind === (isPurchase ? 'P' : 'R') && old.state === (isPurchase ? fundStates.unpaid : fundStates.open)
  // A purchase can change only while unpaid, a redemption only while open. The kind has to match
  // too, and an unknown number fails the same test.
  if (isChange && !changeable) return refusal('This order cannot be changed any more')
  // What the old order asks for is free again for the new one.
  const state = old?.state
  // With 10 units held and 8 in the old order, a change to 9 would find only 2 free if the old
  // order still counted.
  if (isChange && old) old.state = fundStates.cancelled
  const fault = modeFault(client, wanted) || (isPurchase ? amountFault(wanted) : unitsFault(ledger, wanted))
  // Has to come before the refusal below, or a change that is turned down would leave the old
  // order cancelled.
  if (isChange && old && state) old.state = state
  if (fault) return refusal(fault)
  if (isChange && old) {
    // Changed in place, so the order keeps its number and the answer names the same one.
    Object.assign(old, {
      amount: wanted.amount,
      units: wanted.units,
      allUnits: wanted.allUnits,
      changedAt: clock.now(),
    })
    return placed(old)
  }
  return placed(placeFundOrder(ledger, { ...wanted, kind: isPurchase ? 'P' : 'R' }))
}

function exchangeUnits(client: Client, body: Fields) {
  const { ledger } = client
  const wanted = wantedOf(body)
  // Looked up before anything is placed: an unknown target throws while the ledger is still
  // untouched.
  const target = schemeOf(body.ToSchemeCode)
  const fault = modeFault(client, wanted) || unitsFault(ledger, wanted)
  if (fault) return refusal(fault)
  const out = placeFundOrder(ledger, { ...wanted, kind: 'Switch-Out' })
  // 100 units at a NAV of 25.50 give an estimate of 2,550.00 rupees for the incoming half.
  const estimate = Number((wanted.units * navOf(wanted.scheme)).toFixed(2))
  // The link from the outgoing to the incoming half is what cancelling relies on to find both. The
  // incoming half is told in rupees, so the units of the other scheme are cleared from it.
  out.into = placeFundOrder(ledger, {
    ...wanted,
    scheme: target,
    units: 0,
    allUnits: false,
    amount: estimate,
    kind: 'Switch-In',
  })
  return placed(out)
}

function mandateFault(client: Client, id: string, amount: number): string | false {
  const mandate = client.ledger.funds.mandates.find((one) => one.id === id)
  if (!mandate) return 'There is no such mandate'
  if (!isApproved(mandate)) return 'The mandate is not approved'
  // The limit itself may be reached: with 8,000 of 10,000 used, 2,000 more pass and 2,001 do not.
  return usedOf(mandate, client) + amount > mandate.amount && 'The amount is above the limit of the mandate'
}

type PlanFields = Pick<FundPlan, 'kind' | 'frequency' | 'instalments' | 'next' | 'mandate'>

function planFault(client: Client, wanted: Wanted, plan: PlanFields): string | false {
  const { kind, mandate } = plan
  if (kind === 'STP' && wanted.mode === mf.C_S_MF_TRANSMODE_DEMAT_VALUE)
    return 'Demat transactions are not allowed for STP'
  // Stays undefined both when the scheme allows no plans and when the frequency is not among its
  // terms.
  const terms = allowedFor(wanted.scheme).plans
    ? planTerms(wanted.scheme).find(({ sip_freq }) => sip_freq === plan.frequency)
    : undefined
  if (!terms) return 'This plan is not offered'
  const { sip_min_dues: fewest, sip_max_dues: most } = terms
  // The chain stops at the first text and gives false when nothing is wrong. A SIP is checked by
  // amount against the terms of the plan, the other kinds by free units. Both bounds for
  // instalments are allowed, the start must be one of the days offered, and an empty mandate skips
  // the last check.
  return (
    modeFault(client, wanted) ||
    (kind === 'SIP'
      ? amountFault(wanted, terms.sip_min_amount, terms.sip_max_amount)
      : unitsFault(client.ledger, wanted)) ||
    (!terms.sip_start_date.split('|').includes(plan.next) && 'Please choose a start date') ||
    ((plan.instalments < fewest || plan.instalments > most) &&
      `The number of instalments must lie between ${fewest} and ${most}`) ||
    (mandate !== '' && mandateFault(client, mandate, wanted.amount))
  )
}

function repeat(client: Client, body: Fields, kind: FundPlan['kind']) {
  const { ledger } = client
  // A transfer of 1,000 rupees at a NAV of 40 becomes 25 units below, so that it can be checked
  // against the free units like any other.
  const wanted = wantedOf(body)
  // A transfer may be told in rupees.
  if (kind === 'STP' && !wanted.units)
    wanted.units = Number((wanted.amount / navOf(wanted.scheme)).toFixed(4))
  // The number of instalments comes under either of two names. The name of the start date is put
  // together from the kind, as in "SWPStartDate".
  const fields = {
    kind,
    frequency: textOf(body.Frequency) || mf.C_V_MF_FREQUENCY_MONTHLY,
    instalments: numberOf(body.NOOfInstallment) || numberOf(body.NoOfTransfers),
    next: textOf(body[`${kind}StartDate`]),
    mandate: textOf(body.MandateID),
  }
  const isChange = body.TransactionType === 'MOD'
  // The test for a change sits inside the search, so a new plan never finds an old one. From here
  // on, having `old` means that a plan is being changed.
  const old = ledger.funds.plans.find(
    (plan) => isChange && plan.kind === kind && plan.no === textOf(body.GatewayOrderNumber),
  )
  if (isChange && !(old && isWaiting(old))) return refusal('This plan cannot be changed any more')
  // What the old plan takes from its mandate is free again for the new one.
  const mandate = old?.mandate
  // If a mandate of 5,000 carries this plan with 3,000, raising it to 4,000 would count as 7,000
  // unless the old share is taken out first.
  if (old) old.mandate = ''
  const fault = planFault(client, wanted, fields)
  // Put back before the refusal, so that a plan whose change fails keeps its mandate. If the
  // change passes, the new fields overwrite it.
  if (old && mandate !== undefined) old.mandate = mandate
  if (fault) return refusal(fault)
  if (old) return placed(Object.assign(old, { ...fields, amount: wanted.amount, changedAt: clock.now() }))
  // The target is looked up while the arguments are built, so an unknown one throws before the
  // plan is started.
  const plan = startPlan(ledger, {
    ...wanted,
    ...fields,
    target: kind === 'STP' ? schemeOf(body.ToSchemeCode) : undefined,
  })
  // The first instalment is an order of its own, and has to be paid like one.
  if (body.FirstOrderToday === 'Y' && kind === 'SIP')
    return placed(placeFundOrder(ledger, { ...wanted, kind: 'P' }))
  // Reached when no first order is wanted today. Otherwise the answer has already carried the
  // number of that order, under which its payment page can be asked for.
  return placed(plan)
}

export const routes = [
  trading('POST', 'v1/mutualfund/order', ({ body }, client) => oneTime(client, fieldsOf(body))),
  trading('POST', 'v1/mutualfund/order/switch', ({ body }, client) => exchangeUnits(client, fieldsOf(body))),
  ...(['SIP', 'SWP', 'STP'] as const).map((kind) =>
    trading('POST', `v1/mutualfund/order/${kind.toLowerCase()}`, ({ body }, client) =>
      repeat(client, fieldsOf(body), kind),
    ),
  ),
  trading('POST', 'v1/mutualfund/order/cancel/:kind', ({ body }, { ledger }) => {
    const { GatewayOrderNumber, RegistrationNo } = fieldsOf(body)
    const [no, registration] = [textOf(GatewayOrderNumber), textOf(RegistrationNo)]
    // Orders are searched first, then plans, which can also be found by registration. The kind in
    // the path is not read; the number decides.
    const found =
      ledger.funds.orders.find((order) => order.no === no) ??
      ledger.funds.plans.find((plan) => plan.no === no || plan.registration === registration)
    if (!found || !isWaiting(found)) return refusal('This order cannot be cancelled any more')
    // Both halves of a switch stand or fall together.
    const out = ledger.funds.orders.find(
      (order) => order.into && [order, order.into].some((half) => half === found),
    )
    // Whichever half was named, `out` is the outgoing order and both halves are cancelled. For
    // anything else only the order or plan that was found changes.
    for (const one of out?.into ? [out, out.into] : [found]) change(one, fundStates.cancelled)
    return success({ gatewayOrderNo: found.no })
  }),
]
