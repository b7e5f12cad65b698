/*
 * Answers the read-only fund calls: the order book, the book of plans, the instalments of one
 * plan, the holdings and their totals. Both books pass through the same filter, which picks
 * entries from the client's ledger, turns them round and cuts out one page before rows are built.
 * An unpaid order also gets a payment page, and the callback handed over with it later moves that
 * order on. The figures of holdings come from the shared totals, once for the whole and once for
 * each fund house or scheme type.
 */
import { C_S_MF_ORDER_STATUS_COMPLETED } from '@/core/constants/mutual-funds'
import type { Client } from '../../accounts/client'
import { clock, DAY, dayText, momentOfDay } from '../../clock'
import type { Scheme } from '../../corporate/schemes'
import { change, fundStates, isWaiting, type FundOrder, type FundPlan } from '../../exchange/fund-account'
import type { Ledger } from '../../exchange/ledger'
import { expectPayment, paymentPage } from '../../exchange/payments'
import type { Call } from '../../http/router'
import { pageOf, refusal, success } from '../gateway'
import { withAddresses } from '../masters'
import { holdingRow, orderRow, planRow, totalOf } from './fund-rows'
import { trading } from './requests'

/** Where an order can be paid; empty when there is nothing to pay. */
function pageFor(client: Client, order: FundOrder | undefined, { headers }: Call): string {
  // A failed lookup may be passed in as it is: an undefined order has no state and so counts as
  // nothing to pay.
  if (order?.state !== fundStates.unpaid) return ''
  const payment = expectPayment({
    key: `fund ${order.no}`,
    payer: client.name,
    amount: order.amount,
    purpose: order.scheme.name,
    // This runs later, when the payment ends. The state is tested again because the order may have
    // been cancelled meanwhile, and a late payment must not open it again.
    settle: (paid) => {
      if (order.state === fundStates.unpaid)
        change(order, paid ? fundStates.open : fundStates.rejected, paid ? '' : 'The payment failed')
    },
  })
  // Built from the headers of the present call, so the address suits whoever is asking now.
  return withAddresses(paymentPage(payment), headers)
}

/** 0, "A" and nothing stand for all; the past is asked for by days. */
function chosen<T extends FundOrder | FundPlan>(list: readonly T[], query: Record<string, string>): T[] {
  const all = (value = '') => ['', '0', '-1', 'A'].includes(value)
  // A missing or unreadable start becomes 0, which leaves the past open.
  const from = momentOfDay(query.fromDate ?? '') ?? 0
  // One day is added so that orders placed during the last day still count. Without an end the sum
  // stays Infinity.
  const to = (momentOfDay(query.toDate ?? '') ?? Infinity) + DAY
  const isPast = query.OBType === 'H' || query.orderBookType === 'H'
  // Used when the past is not asked for; the dates of the query then play no part. An order of
  // last week that still waits is shown, and so is one that was cancelled this morning, until the
  // day ends.
  const today = (one: T) => isWaiting(one) || dayText(one.changedAt) === clock.today()
  // The filters build a new array, so reversing it leaves the ledger's own order alone. It comes
  // before paging, so that the first page holds what was added last. For the sub-status, "1" keeps
  // what is waiting and another value keeps what no longer is.
  const rows = list
    .filter((one) => (isPast ? one.placedAt >= from && one.placedAt < to : today(one)))
    .filter((one) => all(query.amcCode) || one.scheme.house.code === query.amcCode)
    .filter((one) => all(query.transactionType) || one.kind === query.transactionType)
    .filter((one) => all(query.orderStatus) || String(one.state) === query.orderStatus)
    .filter((one) => all(query.subOrderStatus) || isWaiting(one) === (query.subOrderStatus === '1'))
    .reverse()
  return pageOf(rows, query.pageNo, query.noOfRecordPerPage)
}

/**
 * The set keeps one key for several holdings: three holdings in two houses give two rows, each
 * with the totals of its own holdings. Without holdings the list is empty.
 */
const group = (ledger: Ledger, name: string, keyOf: (scheme: Scheme) => string) =>
  [...new Set(ledger.funds.holdings.map(({ scheme }) => keyOf(scheme)))].map((key) => ({
    [name]: key,
    ...totalOf(ledger.funds.holdings.filter(({ scheme }) => keyOf(scheme) === key)),
  }))

export const routes = [
  trading('GET', 'v1/mutualfund/order/pgurl', (call, client) => {
    // An unknown number and an order that is no longer unpaid end in the same refusal, as both
    // give an empty page address.
    const order = client.ledger.funds.orders.find(({ no }) => no === call.query.gateOrdNo)
    const pg_url = pageFor(client, order, call)
    return pg_url ? success({ pg_url }) : refusal('There is nothing to pay for this order')
  }),
  trading('GET', 'v1/mutualfund/order', (call, client) =>
    success(
      chosen(client.ledger.funds.orders, call.query).map((order) =>
        orderRow(order, pageFor(client, order, call)),
      ),
    ),
  ),
  trading('GET', 'v1/mutualfund/order/systematic', ({ query }, { ledger }) =>
    success(chosen(ledger.funds.plans, query).map((plan) => planRow(plan, query.orderBookType))),
  ),
  trading('GET', 'v1/mutualfund/order/systematicdetails', ({ query }, { ledger }) => {
    const plan = ledger.funds.plans.find(({ registration }) => registration === query.SIPRegNo)
    // Copied before it is turned round, since `reverse` works in place and would disturb the
    // plan's own record. An unknown plan gives two empty lists and no refusal.
    const done = pageOf([...(plan?.done ?? [])].reverse(), query.pageNo, query.noOfRecordPerPage)
    return success({
      SIPChildOrders: done.map(({ day, units, amount }) => ({
        units,
        installment_amount: amount,
        transaction_date: day,
        order_status_text: C_S_MF_ORDER_STATUS_COMPLETED,
      })),
      SIPBaseOrders: plan ? [planRow(plan)] : [],
    })
  }),

  trading('GET', 'v1/mutualfund/scheme/holding', ({ query }, { ledger }) => {
    // Only a missing or empty value stands for all here; anything else is compared as a code.
    const held = ledger.funds.holdings.filter(
      ({ scheme }) =>
        (!query.AMCCode || scheme.house.code === query.AMCCode) &&
        (!query.SchemeType || scheme.type === query.SchemeType),
    )
    // Taken over the filtered holdings, so the total always fits the rows beside it.
    const total = totalOf(held)
    return success({
      SchemeWiseHolding: held.map((holding) => holdingRow(ledger, holding)),
      SchemeWiseHoldingTotal: [{ ...total, gl_percentage: total.percentage }],
    })
  }),
  trading('GET', 'v1/mutualfund/portfolio/summary', (_call, { ledger }) =>
    success({
      OverallSummary: totalOf(ledger.funds.holdings),
      AMCWiseSummary: group(ledger, 'amc_code', ({ house }) => house.code),
      SchemeTypeSummary: group(ledger, 'scheme_type', ({ type }) => type),
    }),
  ),
]
