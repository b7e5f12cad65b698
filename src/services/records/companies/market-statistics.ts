import { amount, record, text, token, type Read } from '@/core/kinds'
import { fieldsOf } from '../shapes'
import { listings } from './corporate-reply'

/** A future above or below its share: `Premium` or `Discount`, as it was asked for. */
export const premiumDiscountRow = record({
  ...listings,
  Symbol: text,
  InstName: text,
  ExpiryDate: text,
  StrikePrice: token,
  Optiontype: text,
  UpdateTime: text,
  ...fieldsOf(
    amount,
    ...(['Premium', 'Discount', 'LTP', 'OpenPrice', 'HighPrice', 'LowPrice', 'PrevClose'] as const),
    ...(['Volume', 'TotalTradedQty', 'OpenInterest', 'FAOValue', 'FAOChange', 'FAOPercChange'] as const),
  ),
})
export type PremiumDiscountRow = Read<typeof premiumDiscountRow>

export const bulkBlockDeal = record({
  ScripName: text,
  /** "B" bought, any other text sold; without one the side is unknown. */
  BuySell: text,
  AveragePrice: amount,
  QuantityShares: amount,
  ClientName: text,
  Date: text,
})
export type BulkBlockDeal = Read<typeof bulkBlockDeal>

export const mergerRow = record({
  XDate: text,
  RecordDate: text,
  /** "MERGER", or a demerger. */
  Flag: text,
  MergedFrom_CompanyName: text,
  MergedInto_CompanyName: text,
  MergerRatio: text,
})
export type MergerRow = Read<typeof mergerRow>

/** What institutions bought and sold on a day, in crores. */
export const institutionalActivity = {
  FII: record({
    FIIDate: text,
    ...fieldsOf(
      amount,
      ...(['EquityGrossPurchase', 'EquityGrossSales', 'EquityNetInvestment'] as const),
      ...(['DebtGrossPurchase', 'DebtGrossSales', 'DebtNetInvestment'] as const),
      ...(['EquityCumulativeNetInvestment', 'DebtCumulativeNetInvestment'] as const),
    ),
  }),
  DII: record({ TransactionDate: text, ...fieldsOf(amount, 'BuyValue', 'SellValue', 'NetValue') }),
  MF: record({
    TransactionDate: text,
    ...fieldsOf(
      amount,
      // The singular is the server's.
      ...(['EquityGrossPurchase', 'EquityGrossSale', 'EquityNetPurchaseSales'] as const),
      ...(['DebtGrossPurchase', 'DebtGrossSales', 'DebtNetPurchaseSales'] as const),
    ),
  }),
}
export type InstitutionalActivity = {
  [Who in keyof typeof institutionalActivity]: Read<(typeof institutionalActivity)[Who]>
}

export const worldIndex = record({
  IndexID: text,
  IndexName: text,
  IndexCountry: text,
  Date: text,
  ClosePrice: amount,
  Change: amount,
  PercentageChange: amount,
})
export type WorldIndex = Read<typeof worldIndex>

export const indexConstituent = record({ ...listings, Symbol: text })
export type IndexConstituent = Read<typeof indexConstituent>
