/*
 * Serves a firm's accounts as the app's tables: results, balance sheet, profit and loss, yearly
 * ratios and quarterly trends. Each route takes the firm and scope from the path, gathers figures
 * for a few periods back from the latest one, and hands them to a builder. The statements share
 * one builder that is fed with lists of lines, so a new line in a list reaches every table that
 * uses it. All amounts are computed from the corporate figures on each call, and nothing is
 * stored.
 */
import { latestQuarter, latestYear } from '../../corporate/actions'
import {
  balanceOf,
  characterOf,
  earningsOf,
  lastMonthOf,
  perShare,
  yearlyEarningsOf,
  type Balance,
  type Earnings,
  type Quarter,
  type Scope,
} from '../../corporate/figures'
import { shareOf, type Firm } from '../../corporate/firms'
import { prices } from '../../market/prices'
import { aboutCompany, company, decimal, type Row } from './reply'

/**
 * Anything other than "C" counts as "S", including a missing scope.
 */
const scopeOf = ({ scope }: Record<string, string>): Scope => (scope === 'C' ? 'C' : 'S')

/**
 * Names a quarter by its last month, padded so that codes sort as text: June 2025 gives "202506".
 */
const monthCode = (quarter: Quarter) => {
  const { year, month } = lastMonthOf(quarter)
  return `${year}${String(month).padStart(2, '0')}`
}

/** A table whose first row names the periods; every other row is one line of the statement. */
function statement<T>(
  names: readonly string[],
  periods: readonly { code: string; figures: T }[],
  lines: readonly [name: string, figure: (figures: T) => number][],
): Row[] {
  // Names and values are paired by position, so the periods must come in the order of the column
  // names and be as many.
  const row = (title: string, values: readonly string[]) => ({
    ColumnName: title,
    ...Object.fromEntries(names.map((name, i) => [name, values[i]])),
  })
  return [
    row(
      '',
      periods.map(({ code }) => code),
    ),
    ...lines.map(([title, figure]) =>
      row(
        title,
        periods.map(({ figures }) => decimal(figure(figures))),
      ),
    ),
  ]
}

/**
 * Totals are derived so that the lines agree. With sales 100, other income 10 and EBITDA 30, total
 * income is 110 and expenditure 80; EBITDA thus includes the other income.
 */
const earningsLines: readonly [string, (figures: Earnings) => number][] = [
  ['Net Sales', ({ sales }) => sales],
  ['Other Income', ({ otherIncome }) => otherIncome],
  ['Total Income', ({ sales, otherIncome }) => sales + otherIncome],
  ['Total Expenditure', ({ sales, otherIncome, ebitda }) => sales + otherIncome - ebitda],
  ['Operating Profit (EBITDA)', ({ ebitda }) => ebitda],
  ['Depreciation', ({ depreciation }) => depreciation],
  ['Interest', ({ interest }) => interest],
  ['Profit Before Tax', ({ profit, tax }) => profit + tax],
  ['Tax', ({ tax }) => tax],
  ['Net Profit', ({ profit }) => profit],
]

/**
 * Both totals read the same figure, so the two sides of the sheet cannot differ.
 */
const balanceLines: readonly [string, (balance: Balance) => number][] = [
  ['Share Capital', ({ capital }) => capital],
  ['Reserves and Surplus', ({ reserves }) => reserves],
  ["Total Shareholders' Funds", ({ capital, reserves }) => capital + reserves],
  ['Total Debt / Loan Funds', ({ debt }) => debt],
  ['Current Liabilities', ({ payables }) => payables],
  ['Total Liabilities', ({ total }) => total],
  ['Fixed Assets', ({ fixedAssets }) => fixedAssets],
  ['Investments', ({ investments }) => investments],
  ['Current Assets', ({ receivables }) => receivables],
  ['Cash and Bank', ({ cash }) => cash],
  ['Total Assets', ({ total }) => total],
]

const threeYears = <T>(firm: Firm, figures: (year: number) => T) =>
  [0, 1, 2].map((step) => {
    // Newest first, to match the column names. Years are coded by their closing March: 2025 gives
    // "202503", then "202403" and "202303".
    const year = latestYear(firm) - step
    return { code: `${year}03`, figures: figures(year) }
  })

/**
 * Divides by the size of the earlier figure, so an improvement stays positive after a loss: from
 * -50 to 25 is 150, not -150.
 */
const growth = (now: number, before: number) => decimal((100 * (now - before)) / Math.abs(before))

function ratios(firm: Firm, scope: Scope): Row[] {
  const { payout, debt } = characterOf(firm)
  // One price serves all three years, so an older PE sets the latest price against that year's
  // earnings.
  const price = prices.last(shareOf(firm))
  return [0, 1, 2].map((step) => {
    const year = latestYear(firm) - step
    // Growth needs the year before, so the oldest of the three rows reads figures from a fourth
    // year.
    const [now, before] = [yearlyEarningsOf(firm, year, scope), yearlyEarningsOf(firm, year - 1, scope)]
    const earned = perShare(firm, year, scope)
    const { receivables, cash, payables } = balanceOf(firm, year, scope)
    // Keeps the sign of the earlier profit, unlike the growth columns, and PEG shows "-" unless
    // the result is above 0. At a price of 500 and earnings of 25 a share, PE is 20, and a gain of
    // 10 makes PEG 2.
    const gain = (100 * (now.profit - before.profit)) / before.profit
    // The quick ratio counts only 0.7 of the receivables. With receivables 100, cash 30 and
    // payables 80, the current ratio is 1.625 and the quick one 1.25. The dividend yield leaves
    // the scope out, so it is the same for both.
    return {
      Year: `${year}03`,
      EPS: decimal(earned),
      PE: decimal(price / earned),
      PEG: gain > 0 ? decimal(price / earned / gain) : '-',
      DividendYield: decimal((100 * perShare(firm, year) * payout) / price),
      CurrentRatio: decimal((receivables + cash) / payables),
      DebtEquityRatio: decimal(debt),
      EbitdaGrowth: growth(now.ebitda, before.ebitda),
      PatGrowth: growth(now.profit, before.profit),
      NetSalesGrowth: growth(now.sales, before.sales),
      QuickRatio: decimal((0.7 * receivables + cash) / payables),
    }
  })
}

/** What a quarter's trend can be about, and what the margin beside it compares. */
const trends: Record<string, [amount: (of: Earnings) => number, margin: (of: Earnings) => number]> = {
  Revenue: [({ sales }) => sales, ({ ebitda }) => ebitda],
  EBIT: [
    ({ ebitda, depreciation }) => ebitda - depreciation,
    ({ ebitda, depreciation }) => ebitda - depreciation,
  ],
  EBITDA: [({ ebitda }) => ebitda, ({ ebitda }) => ebitda],
  Netprofit: [({ profit }) => profit, ({ profit }) => profit],
}

function trend(firm: Firm, kind = ''): Row[] {
  // Compares the whole name, so "QuarterlyTrend-EBITDA" is not taken for EBIT. An unknown kind
  // gives no rows instead of an error.
  const [, figures] = Object.entries(trends).find(([name]) => kind === `QuarterlyTrend-${name}`) ?? []
  if (!figures) return []
  const [amount, margin] = figures
  // Oldest quarter first, the reverse of the statements. A quarter is a plain running number, so
  // the subtraction can cross a year's end.
  return [4, 3, 2, 1, 0].map((step) => {
    const quarter = latestQuarter(firm) - step
    const earnings = earningsOf(firm, quarter)
    // The margin is a share of sales. For Revenue it uses EBITDA: sales of 200 with EBITDA of 50
    // give 25.
    return {
      yrc: monthCode(quarter),
      revenu: decimal(amount(earnings)),
      profitmargin: decimal((100 * margin(earnings)) / earnings.sales),
    }
  })
}

export const routes = [
  aboutCompany(`${company}/:scope/:period/GetCompanyResultData`, (firm, params) => {
    // Results come by the quarter; whoever asks for years gets years.
    const yearly = /year|annual/i.test(params.period ?? '')
    // Both branches yield three periods, newest first, in the shape that the statement builder
    // takes.
    const periods = yearly
      ? threeYears(firm, (year) => yearlyEarningsOf(firm, year, scopeOf(params)))
      : [0, 1, 2].map((step) => ({
          code: monthCode(latestQuarter(firm) - step),
          figures: earningsOf(firm, latestQuarter(firm) - step, scopeOf(params)),
        }))
    return statement(['CurrentYear', 'Year1', 'Year2'], periods, earningsLines)
  }),
  aboutCompany(`${company}/:scope/GetCompanyBalanceSheetData`, (firm, params) =>
    statement(
      ['CurrentYear', 'Year1', 'Year2'],
      threeYears(firm, (year) => balanceOf(firm, year, scopeOf(params))),
      balanceLines,
    ),
  ),
  aboutCompany(`${company}/:scope/GetProfitLossData`, (firm, params) =>
    statement(
      ['CurrentFinYr', 'YOY_1', 'YOY_2'],
      threeYears(firm, (year) => yearlyEarningsOf(firm, year, scopeOf(params))),
      earningsLines,
    ),
  ),
  aboutCompany(`${company}/:scope/GetCompanyFinancialRatioData`, (firm, params) =>
    ratios(firm, scopeOf(params)),
  ),
  aboutCompany(`${company}/:kind/GetQuarterlyTrend`, (firm, { kind }) => trend(firm, kind)),
]
