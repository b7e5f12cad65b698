/*
 * Answers three questions about a mutual fund scheme: its returns, its terms and what it holds.
 * Each route finds the scheme by the code in the query, then hands it to one function that builds
 * the record. Holdings are added up by sector and by company size with the same helper.
 */
import { spelledDay } from '../../clock'
import { findScheme, navDay, returnOver, type Scheme } from '../../corporate/schemes'
import type { Call } from '../../http/router'
import type { Company, Sector } from '../../market/companies'
import { corporate, record, rows, type Row } from './reply'

const WEEKS = 7 / 365.25

/** Per cent a year over each span; a younger scheme has none. */
function returns(scheme: Scheme): Row {
  // Age of the scheme in years, used as the span since inception: 1461 days after launch it is 4.
  const since = (navDay() - scheme.launchedAt) / (365.25 * 86_400_000)
  const spans: [name: string, years: number][] = [
    ['one_week', WEEKS],
    ['one_month', 1 / 12],
    ['three_month', 1 / 4],
    ['six_month', 1 / 2],
    ['one_year', 1],
    ['three_year', 3],
    ['five_year', 5],
    ['inception', since],
  ]
  return {
    mf_scheme_code: scheme.textCode,
    ...Object.fromEntries(spans.map(([name, years]) => [name, returnOver(scheme, years) ?? ''])),
  }
}

/**
 * The exit load depends on the type alone, and the flags are Y for every scheme.
 */
const related = ({ type, faceValue, launchedAt }: Scheme): Row => ({
  face_value: faceValue,
  exit_load: /LIQUID|ELSS/.test(type) ? 'Nil' : '1% within a year',
  launch_date: spelledDay(launchedAt),
  ...Object.fromEntries(
    ['purchase_allowed', 'redemption_allowed', 'stp_flag', 'swp_flag', 'switch_flag', 'sip_flag'].map(
      (name) => [name, 'Y'],
    ),
  ),
})

/** Screens colour the greatest sectors by these codes. */
const sectorCodes: Partial<Record<Sector, string>> = {
  BANK: '00000006',
  IT: '00000034',
  FINANCE: '00000026',
  AUTO: '00000005',
  'CAPITAL GOODS': '00000032',
  ENERGY: '00000052',
}

/**
 * The order of the tests matters: a company with a weight is large whether or not it has a lot,
 * and only one with neither is small.
 */
const groupNames = ({ weight, lot }: Company) => (weight ? 'Large Cap' : lot ? 'Mid Cap' : 'Small Cap')

/**
 * Adds up the percentages of holdings that fall in the same group, the greatest first. Two banks
 * at 8.1 and 6.25 become one entry of 14.35.
 */
function sums<T>(scheme: Scheme, group: (company: Company) => T): [name: T, percent: number][] {
  const found = new Map<T, number>()
  for (const { company, percent } of scheme.holdings)
    found.set(group(company), (found.get(group(company)) ?? 0) + percent)
  // Sorting comes before rounding, so the order follows the exact sums.
  return [...found].sort((a, b) => b[1] - a[1]).map(([name, percent]) => [name, Number(percent.toFixed(2))])
}

const portfolio = (scheme: Scheme): Row => ({
  scheme_wise_sector_holding_list: sums(scheme, ({ sector }) => sector).map(([name, percent]) => ({
    sector_code: sectorCodes[name] ?? '00000046',
    sector_name: name,
    perc_hold: percent,
  })),
  scheme_wise_mcap_holding_list: sums(scheme, groupNames).map(([mcaptype, perc_hold]) => ({
    mcaptype,
    perc_hold,
  })),
  scheme_list: scheme.holdings.slice(0, 10).map(({ company, percent }) => ({
    company_name: company.name,
    percentage_hold: percent,
  })),
})

/**
 * A missing code is looked up as an empty string.
 */
const asked = ({ query }: Call) => findScheme(query.mfschemecode ?? '')

export const routes = [
  corporate('mutualfund/scheme/performance', (call) => {
    const scheme = asked(call)
    return rows(scheme ? [returns(scheme)] : [])
  }),
  corporate('mutualfund/scheme/related/data', (call) => {
    const scheme = asked(call)
    return rows(scheme ? [related(scheme)] : [])
  }),
  corporate('mutualfund/scheme/portfolio', (call) => {
    const scheme = asked(call)
    // A scheme without holdings is answered just like an unknown one.
    return record(scheme?.holdings.length ? portfolio(scheme) : undefined)
  }),
]
