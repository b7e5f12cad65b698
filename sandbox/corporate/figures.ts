import { chance } from '../random'
import type { Firm } from './firms'

/** What a company earned in a while, in crores of rupees. */
export interface Earnings {
  sales: number
  otherIncome: number
  ebitda: number
  depreciation: number
  interest: number
  tax: number
  profit: number
}

/** Quarters are counted through the years: 4 times the calendar year, and 0 for the one that ends in March. */
export type Quarter = number

export const quarterOf = (year: number, month: number): Quarter => year * 4 + Math.ceil(month / 3) - 1
export const lastMonthOf = (quarter: Quarter) => ({
  year: Math.floor(quarter / 4),
  month: (quarter % 4) * 3 + 3,
})
/** The accounts of a year end with March. */
const quartersOfYear = (year: number): Quarter[] => [-3, -2, -1, 0].map((step) => year * 4 + step)

const CRORE = 1e7
/** The year in which a company earns what its home price stands for. */
const BASE_YEAR = 2024

interface Character {
  /** Years of profit that its price pays for. */
  multiple: number
  growth: number
  margin: number
  debt: number
  payout: number
}

export function characterOf({ isin }: Firm): Character {
  const luck = chance(`character ${isin}`)
  return {
    multiple: luck.between(9, 55),
    growth: luck.between(-0.04, 0.22),
    margin: luck.between(0.04, 0.22),
    debt: luck.between(0, 1.6),
    payout: luck.between(0, 0.6),
  }
}

export type Scope = 'S' | 'C'

/** Subsidiaries add this much to what the company itself earns. */
const withSubsidiaries = ({ isin }: Firm) => 1 + chance(`subsidiaries ${isin}`).between(0.02, 0.25)

export function earningsOf(firm: Firm, quarter: Quarter, scope: Scope = 'S'): Earnings {
  const { multiple, growth, margin, debt } = characterOf(firm)
  const luck = chance(`quarter ${firm.isin} ${quarter}`)
  const yearly = ((firm.homePrice / multiple) * firm.shares) / CRORE / margin
  const season = [1.08, 0.94, 0.97, 1.01][quarter % 4] ?? 1
  const size = scope === 'C' ? withSubsidiaries(firm) : 1
  const sales =
    (yearly / 4) * (1 + growth) ** (quarter / 4 - BASE_YEAR) * season * luck.between(0.94, 1.06) * size
  const profit = sales * margin * luck.between(0.8, 1.2)
  const tax = profit / 3
  const interest = profit * debt * 0.15
  const depreciation = sales * 0.035
  const otherIncome = sales * luck.between(0.005, 0.03)
  const ebitda = profit + tax + interest + depreciation
  return { sales, otherIncome, ebitda, depreciation, interest, tax, profit }
}

/** A whole year is the sum of its quarters. */
export function yearlyEarningsOf(firm: Firm, year: number, scope: Scope = 'S'): Earnings {
  const sum = { sales: 0, otherIncome: 0, ebitda: 0, depreciation: 0, interest: 0, tax: 0, profit: 0 }
  for (const quarter of quartersOfYear(year)) {
    const part = earningsOf(firm, quarter, scope)
    for (const name of Object.keys(sum) as (keyof Earnings)[]) sum[name] += part[name]
  }
  return sum
}

/** Earnings per share, in rupees. */
export const perShare = (firm: Firm, year: number, scope: Scope = 'S'): number =>
  (yearlyEarningsOf(firm, year, scope).profit * CRORE) / firm.shares

export interface Balance {
  capital: number
  reserves: number
  debt: number
  payables: number
  fixedAssets: number
  investments: number
  receivables: number
  cash: number
  total: number
}

/** What the company owned and owed at the end of March, in crores; both sides have the same sum. */
export function balanceOf(firm: Firm, year: number, scope: Scope = 'S'): Balance {
  const { sales, profit } = yearlyEarningsOf(firm, year, scope)
  const faceValue = faceValueOf(firm)
  const capital = (firm.shares * faceValue) / CRORE
  const reserves = Math.max(profit * 6, capital)
  const debt = characterOf(firm).debt * (capital + reserves)
  const payables = sales * 0.18
  const total = capital + reserves + debt + payables
  return {
    capital,
    reserves,
    debt,
    payables,
    fixedAssets: total * 0.48,
    investments: total * 0.17,
    receivables: total * 0.24,
    cash: total * 0.11,
    total,
  }
}

export const faceValueOf = ({ isin }: Firm): number => chance(`face value ${isin}`).pick([1, 2, 5, 10])
