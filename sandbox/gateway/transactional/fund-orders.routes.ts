import * as mf from '../../../src/core/constants/mutual-funds'
import type { Client } from '../../accounts/client'
import { clock, momentOf } from '../../clock'
import { findScheme, navOf, type Scheme } from '../../corporate/schemes'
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
import { refusal, success, textOf, fieldsOf, numberOf } from '../gateway'
import { LARGEST_PURCHASE } from './fund-rows'
import { trading, type Fields } from './requests'

function schemeOf(code: unknown): Scheme {
  const scheme = findScheme(textOf(code))
  if (!scheme) throw new Refusal(400, 'There is no such scheme')
  return scheme
}

const wantedOf = (body: Fields) => ({
  scheme: schemeOf(body.SchemeCode),
  amount: numberOf(body.Amount),
  units: numberOf(body.Unit),
  allUnits: body.AllUnitRedeemFlag === 'Y',
  mode: textOf(body.TransactionMode) || mf.C_S_MF_TRANSMODE_DEMAT_VALUE,
  folio: textOf(body.FolioNumber),
})
type Wanted = ReturnType<typeof wantedOf>

const amountFault = ({ scheme, amount }: Wanted, least = scheme.minimum) =>
  amount > LARGEST_PURCHASE
    ? `The amount must not be above Rs. ${LARGEST_PURCHASE.toFixed(2)}`
    : amount < least && `The amount must be at least Rs. ${least.toFixed(2)}`

/** Why units cannot be sold or moved; the folio is found by itself when none is named. */
function unitsFault(ledger: Ledger, wanted: Wanted): string | false {
  const held = holdingOf(ledger, wanted.scheme, wanted.folio)
  if (!held) return 'You hold no units of this scheme'
  wanted.folio = held.folio
  const free = Number((held.units - blockedUnits(ledger, held)).toFixed(4))
  if (wanted.allUnits) return free <= 0 && 'All units are blocked by other orders'
  if (wanted.units <= 0) return 'Please enter the units'
  return wanted.units > free && `Only ${free.toFixed(4)} units are free`
}

const placed = (order: FundOrder | FundPlan) =>
  success({ gatewayOrderNo: order.no }, { message: 'Order placed successfully' })

function oneTime({ ledger }: Client, body: Fields) {
  const wanted = wantedOf(body)
  const isPurchase = body.OrderType === mf.C_S_MF_TRANSACTION_TYPE_PURCHASE
  const isChange = body.TransactionType === 'MOD'
  const old = ledger.funds.orders.find(({ no }) => no === textOf(body.GatewayOrderNumber))
  // What is paid for keeps its amount.
  const changeable =
    old?.kind === (isPurchase ? 'P' : 'R') && old.state === (isPurchase ? fundStates.unpaid : fundStates.open)
  if (isChange && !changeable) return refusal('This order cannot be changed any more')
  // What the old order asks for is free again for the new one.
  const state = old?.state
  if (isChange && old) old.state = fundStates.cancelled
  const fault = isPurchase ? amountFault(wanted) : unitsFault(ledger, wanted)
  if (isChange && old && state) old.state = state
  if (fault) return refusal(fault)
  if (isChange && old) {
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

function exchangeUnits({ ledger }: Client, body: Fields) {
  const wanted = wantedOf(body)
  const target = schemeOf(body.ToSchemeCode)
  const fault = unitsFault(ledger, wanted)
  if (fault) return refusal(fault)
  const out = placeFundOrder(ledger, { ...wanted, kind: 'Switch-Out' })
  const estimate = Number((wanted.units * navOf(wanted.scheme)).toFixed(2))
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

function repeat({ ledger }: Client, body: Fields, kind: FundPlan['kind']) {
  const wanted = wantedOf(body)
  const start = textOf(body[`${kind}StartDate`])
  const instalments = numberOf(body.NOOfInstallment) || numberOf(body.NoOfTransfers)
  const fault =
    (kind === 'SIP'
      ? amountFault(wanted, wanted.scheme.minimum / 2)
      : unitsFault(ledger, { ...wanted, units: wanted.units || 0.001 })) ||
    (!(/^\d{4}-\d\d-\d\d$/.test(start) && momentOf(start) >= momentOf(clock.today())) &&
      'Please choose a start date') ||
    (instalments < 1 && 'Please enter the number of instalments')
  if (fault) return refusal(fault)
  const isToday = body.FirstOrderToday === 'Y'
  const plan = startPlan(ledger, {
    ...wanted,
    kind,
    target: kind === 'STP' ? schemeOf(body.ToSchemeCode) : undefined,
    frequency: textOf(body.Frequency) || mf.C_V_MF_FREQUENCY_MONTHLY,
    instalments,
    next: start,
    mandate: textOf(body.MandateID),
  })
  // The first instalment is an order of its own, and has to be paid like one.
  if (isToday && kind === 'SIP') return placed(placeFundOrder(ledger, { ...wanted, kind: 'P' }))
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
    const found =
      ledger.funds.orders.find((order) => order.no === no) ??
      ledger.funds.plans.find((plan) => plan.no === no || plan.registration === registration)
    if (!found || !isWaiting(found)) return refusal('This order cannot be cancelled any more')
    // Both halves of a switch stand or fall together.
    const out = ledger.funds.orders.find(
      (order) => order.into && [order, order.into].some((half) => half === found),
    )
    for (const one of out?.into ? [out, out.into] : [found]) change(one, fundStates.cancelled)
    return success({ gatewayOrderNo: found.no })
  }),
]
