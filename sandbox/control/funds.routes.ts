/*
 * Gives POST controls that push fund orders, share applications and mandates to a chosen outcome.
 * Each handler finds the client by `userId`, takes the last matching record and alters it in
 * place. When nothing matches, it throws a `Refusal` with status 400 before any record is touched.
 */
import { C_S_IPO_PAYMENT_CODE_S } from '@/core/constants/public-issues'
import { change, fundStates, isWaiting, type FundState } from '../exchange/fund-account'
import { carryOut } from '../exchange/fund-orders'
import { textOf } from '../gateway/gateway'
import { Refusal, type Route } from '../http/router'
import { between, clientOf, post } from './requests'

/**
 * Keyed in capitals, so that a request may write the state in any letter case; the same keys make
 * up the list in the error message below.
 */
const states = new Map<string, FundState>(
  Object.entries(fundStates).map(([name, state]) => [name.toUpperCase(), state]),
)

export const routes: Route[] = [
  /** The latest open order or plan, unless a number is given. */
  post('fund-order', (fields) => {
    const { ledger } = clientOf(fields)
    const { orders, plans } = ledger.funds
    const no = textOf(fields.orderNo)
    // Spread into a new array, because `sort` works in place and would otherwise reorder the
    // ledger. A given number also finds an order that is over, hence the check further down.
    const found = [...orders, ...plans]
      .sort((a, b) => a.no.localeCompare(b.no))
      .findLast((one) => (no ? one.no === no : isWaiting(one)))
    const state = states.get(textOf(fields.state).toUpperCase())
    if (!found) throw new Refusal(400, 'There is no such order')
    if (!state) throw new Refusal(400, `state must be one of ${[...states.keys()].join(', ')}`)
    // Undefined when a plan was found; a plan takes the plain `change` even for the executed
    // state.
    const order = orders.find((one) => one === found)
    if (order && state === fundStates.executed) {
      if (!isWaiting(order)) throw new Refusal(400, 'This order is over')
      order.state = fundStates.open
      carryOut(ledger, order)
    } else change(found, state, textOf(fields.reason))
    return { orderNo: found.no }
  }),
  /** What has become of an application for new shares: the latest, unless a number is given. */
  post('application', (fields) => {
    const no = textOf(fields.applicationNo)
    const bid = clientOf(fields).ledger.bids.findLast((one) => !no || one.no === no)
    if (!bid) throw new Refusal(400, 'There is no such application')
    // An empty status removes the fixed outcome. An `allotted` out of range throws before the
    // assignment, so the earlier outcome stays.
    bid.fixed = textOf(fields.status)
      ? {
          status: textOf(fields.status).toUpperCase(),
          payment: textOf(fields.payment) || C_S_IPO_PAYMENT_CODE_S,
          allotted: between('allotted', fields.allotted, 0, 1e9),
          reason: textOf(fields.reason),
        }
      : undefined
    return { applicationNo: bid.no }
  }),
  /** The latest mandate, unless a number is given; without a reason it is approved. */
  post('mandate', (fields) => {
    const { mandates } = clientOf(fields).ledger.funds
    const id = textOf(fields.mandateId)
    const mandate = mandates.findLast((one) => !id || one.id === id)
    if (!mandate) throw new Refusal(400, 'There is no such mandate')
    Object.assign(mandate, { approvedAt: 0, refusal: textOf(fields.refuse) })
    return { mandateId: mandate.id }
  }),
]
