/*
 * Gives a client a past in mutual funds and public issues: units bought earlier, a mandate with a
 * monthly plan drawing on it, one new purchase and a few applications. All of it is written to the
 * client's ledger, with times counted back from the sandbox's clock.
 */
import * as mf from '@/core/constants/mutual-funds'
import { C_S_IPO_APP_CATEGORY_RETAIL } from '@/core/constants/public-issues'
import { clock, DAY, dayText, indianTime } from '../clock'
import { issues, type Issue } from '../corporate/issues'
import { navAt, schemes, type Scheme } from '../corporate/schemes'
import { placeBid, type Bid, type BidLine } from '../exchange/bids'
import { addUnits } from '../exchange/fund-account'
import { placeFundOrder } from '../exchange/fund-orders'
import { payInstalments, startPlan } from '../exchange/fund-plans'
import { nextNumber } from '../exchange/numbers'
import type { Client } from './client'

/**
 * Matches a part of the name and takes the first hit, so the part has to be distinctive enough to
 * reach the scheme that is meant.
 */
export function scheme(name: string): Scheme {
  const found = schemes.find((one) => one.name.includes(name) && one.option === 'G')
  if (!found) throw new Error(`There is no scheme ${name}`)
  return found
}

/** A retail application, paid by UPI. */
export const applyFor = ({ ledger, depository, userId }: Client, issueCode: string, lines: BidLine[]): Bid =>
  placeBid(ledger, {
    issueCode,
    category: C_S_IPO_APP_CATEGORY_RETAIL,
    lines,
    upi: `${userId.toLowerCase()}@practice`,
    depositoryId: depository.id,
    beneficiary: depository.account,
  })

/** Funds that ZOLT01 holds, a plan that has been running for half a year, and applications for new shares. */
export function invest(client: Client): void {
  const { ledger, banks } = client
  // Each amount is turned into units at the value of the day it was invested, so the gain since
  // then follows from the scheme's own history.
  for (const [name, amount, days] of [
    ['Deccan Bluechip Equity', 60_000, 700],
    ['Hilltop Small Company', 25_000, 420],
    ['Coast Tax Saver', 50_000, 900],
    ['Deccan Liquid', 40_000, 60],
  ] as const)
    addUnits(ledger, scheme(name), amount, navAt(scheme(name), clock.now() - days * DAY))

  const [bank] = banks
  // It has to exist before the plan, which refers to it by id.
  const mandate = {
    id: nextNumber('fund'),
    type: 'E',
    amount: 25_000,
    bankId: bank?.id ?? '',
    account: bank?.account ?? '',
    micr: '400000001',
    from: clock.now() - 200 * DAY,
    until: dayText(clock.now() + 30 * 365 * DAY),
    approvedAt: 0,
    refusal: '',
  }
  ledger.funds.mandates.push(mandate)

  const demat = { mode: mf.C_S_MF_TRANSMODE_DEMAT_VALUE, folio: '', units: 0 }
  // Only the month is taken from this day: 190 days before 20 July is 11 January, so the first
  // instalment falls on 5 January.
  const { year, month } = indianTime(clock.now() - 190 * DAY)
  const plan = startPlan(ledger, {
    ...demat,
    kind: 'SIP',
    scheme: scheme('Hilltop Flexi Cap'),
    amount: 2500,
    frequency: mf.C_V_MF_FREQUENCY_MONTHLY,
    instalments: 36,
    next: `${year}-${String(month).padStart(2, '0')}-05`,
    mandate: mandate.id,
  })
  plan.placedAt = clock.now() - 195 * DAY
  payInstalments(ledger, plan, clock.today())
  placeFundOrder(ledger, {
    ...demat,
    kind: 'P',
    scheme: scheme('Coast Nifty 50 Index'),
    amount: 5000,
    allUnits: false,
  })

  const apply = ({ code, high, lot, leastLots }: Issue, at: number) => {
    const bid = applyFor(client, code, [{ price: high, quantity: lot * leastLots, cutOff: true }])
    // The bid is stamped afterwards, so that an application for a past issue carries that issue's
    // opening day.
    Object.assign(bid, { placedAt: at, changedAt: at })
  }
  const { open, past } = issues()
  // Slices cope with short lists: with no open issue or too few past ones, fewer applications are
  // made and nothing fails.
  for (const issue of past.slice(1, 4)) apply(issue, issue.opens)
  for (const issue of open.slice(0, 1)) apply(issue, clock.now())
}
