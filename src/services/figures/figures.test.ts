import { expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { asHeld, averageTradePrice, headlineReturn, issuesOf } from '.'
import { issueGroup } from '../records/companies/corporate-issues'
import { schemePerformance } from '../records/mutual-funds/fund-analytics'
import { fundHolding } from '../records/mutual-funds/fund-orders'

test.each([
  [{ transaction_mode: c.C_S_MF_TRANSMODE_DEMAT_VALUE, actual_units: 10.5 }, '8.5000', '170.0000'],
  [{ transaction_mode: c.C_S_MF_TRANSMODE_PHYSICAL_VALUE }, '4.0000', '80.0000'],
  [{ transaction_mode: c.C_S_MF_TRANSMODE_PHYSICAL_VALUE, actual_units: 1 }, '0.0000', '0.0000'],
])('of %o can be redeemed %s units worth %s', (fields, actual_order_units, actual_order_amount) => {
  const holding = { total_unit: 5, demat_blocked_units: 2, physical_blocked_units: 1, nav: 20, ...fields }
  expect(asHeld(fundHolding(holding))).toMatchObject({ actual_order_units, actual_order_amount })
})

test('a young scheme shows the longest return that it has', () => {
  const young = schemePerformance({ one_year: '', three_month: '-2.5', one_month: 1.2 })
  expect([headlineReturn(young), headlineReturn(young, '3M'), headlineReturn(undefined)]).toEqual([
    { percent: -2.5, label: '3M' },
    { percent: 1.2, label: '1M' },
    undefined,
  ])
})

test('trades count by their quantities', () => {
  const trades = [
    { trade_price: '100.00', trade_quantity: 9 },
    { trade_price: '110.50', trade_quantity: 1 },
  ]
  expect(
    [trades, [], [...trades, { trade_price: undefined, trade_quantity: 1 }]].map((all) =>
      averageTradePrice(all),
    ),
  ).toEqual(['101.05', 0, 0])
})

test('open and closed issues spell their fields apart, and are listed alike', () => {
  const issue = {
    OPENDATE: '05-Jun-2025',
    CLOSDATE: null,
    ISSUEPRICE: '100',
    ISSUEPRI2: '105',
    Lotsize: '15',
    PARVALUE: 10,
    IssueSize: '250',
    bidStatus: '',
    CO_CODE: '7',
  }
  const [open] = issuesOf(
    issueGroup({ event: 'Open-IPOs', data: [{ ...issue, lname: 'Acme', ISSUETYPE: 'Book' }] }),
  )
  const [closed] = issuesOf(
    issueGroup({ event: 'Closed-IPO', data: [{ ...issue, Lname: 'Acme', IssueType: 'Book' }] }),
  )
  expect(open).toMatchObject({
    OfferName: 'Acme',
    MinAmount: 1500,
    IssueSize: '250 Cr.',
    isclosedIpo: false,
    displayStartDate: "05 JUN '25",
    displayEndDate: '-',
  })
  expect(closed).toEqual({ ...open, isclosedIpo: true })
})
