import { CommonMethods } from '@/core/common'
import type { Numeric } from '@/market/figures/numbers'
import type { InstitutionalActivity } from '@/services/records'

export type Institution = keyof InstitutionalActivity
type Row<Who extends Institution> = InstitutionalActivity[Who]

/** What one kind of institution bought and sold on a day, in crores. */
export interface ActivityBlock {
  /** "" when the server has sent none. */
  date: string
  lines: { text: string; equity: string; debt?: string }[]
}

type Line<Who extends Institution> = [text: string, equity: keyof Row<Who>, debt?: keyof Row<Who>]

const lines: { [Who in Institution]: Line<Who>[] } = {
  FII: [
    ['Gross Purchase', 'EquityGrossPurchase', 'DebtGrossPurchase'],
    ['Gross sales', 'EquityGrossSales', 'DebtGrossSales'],
    ['Net Investment', 'EquityNetInvestment', 'DebtNetInvestment'],
    ['Cumulative Net Investment', 'EquityCumulativeNetInvestment', 'DebtCumulativeNetInvestment'],
  ],
  DII: [
    ['Buy Value', 'BuyValue'],
    ['Sell Value', 'SellValue'],
    ['Net Value', 'NetValue'],
  ],
  MF: [
    ['Gross Purchase', 'EquityGrossPurchase', 'DebtGrossPurchase'],
    ['Gross sales', 'EquityGrossSale', 'DebtGrossSales'],
    ['Net Purchase Sales', 'EquityNetPurchaseSales', 'DebtNetPurchaseSales'],
  ],
}

/** The text "0.00" stays as it is. */
const getFormattedNumbers = (value: unknown) =>
  value ? CommonMethods.getNumberWithCurrencyFormat(value as Numeric) : '0'

export function toBlock<Who extends Institution>(who: Who, row: Row<Who>): ActivityBlock {
  return {
    date: 'FIIDate' in row ? row.FIIDate : (row as Row<'DII' | 'MF'>).TransactionDate,
    lines: lines[who].map(([text, equity, debt]) => ({
      text,
      equity: getFormattedNumbers(row[equity]),
      ...(debt && { debt: getFormattedNumbers(row[debt]) }),
    })),
  }
}
