// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { h, render, type Component } from 'vue'
import { applicationOf } from '@/account/testing/applications'
import { ipoListItem, nfoScheme, ofsScrip } from '@/services/records/public-issues'
import IssueOrApplication from './issue-or-application.vue'
import NewFundCard from './new-fund-card.vue'
import OfferCard from './offer-card.vue'

const issue = ipoListItem({ OfferName: 'ACME', MinAmount: 14130 })
const applied = { ...issue, OrderBookData: [applicationOf({ Highestbid: 1250 })] }
const fund = { ...nfoScheme({ launch_date: '5 Mar', end_date: '9 Mar' }), type: 'Current' }
const offer = { ...ofsScrip({ issuedcapital: '50000000' }), bidStatus: 'ONGOING' }

test.each<[string, Component, object]>([
  ['Min. Amount: ₹14130', IssueOrApplication, { issue }],
  ['Min. Amount: ₹14,130', IssueOrApplication, { issue, isAtHome: true }],
  ['Highest Bid: ₹1250', IssueOrApplication, { issue: applied }],
  ['Date Range 5 Mar-9 Mar', NewFundCard, { fund }],
  ['Date Range 5 Mar - 9 Mar', NewFundCard, { fund, within: 'search' }],
  ['Date Range 5 Mar - 9 Mar', NewFundCard, { fund, isAtHome: true }],
  ['Issue Size 50000000', OfferCard, { offer, withStatus: true }],
])('a card says "%s"', (text, card, props) => {
  const page = document.createElement('div')
  render(h(card, props), page)
  expect(page.textContent).toContain(text)
})
