import type { Numeric } from '@/market/numbers'
import type { CDSListings } from './corporate-reply'

/** A future above or below its share: `Premium` or `Discount`, as it was asked for. */
export type PremiumDiscountRow = CDSListings & {
  Symbol: string
  InstName: string
  ExpiryDate: string
  StrikePrice: Numeric
  Optiontype: string
  UpdateTime: string
  Premium?: Numeric
  Discount?: Numeric
} & Record<
    | 'LTP'
    | 'OpenPrice'
    | 'HighPrice'
    | 'LowPrice'
    | 'PrevClose'
    | 'Volume'
    | 'TotalTradedQty'
    | 'OpenInterest'
    | 'FAOValue'
    | 'FAOChange'
    | 'FAOPercChange',
    Numeric
  >

export type BulkBlockDeal = {
  ScripName?: string | null
  /** "B" bought, anything else sold. */
  BuySell: string
  AveragePrice: Numeric
  QuantityShares: Numeric
  ClientName: string
  Date?: string | null
}

export type MergerRow = {
  XDate: string
  RecordDate: string
  /** "MERGER", or a demerger. */
  Flag?: string | null
  MergedFrom_CompanyName?: string | null
  MergedInto_CompanyName: string
  MergerRatio: string
}

/** What institutions bought and sold on a day, in crores. */
export type InstitutionalActivity = { FII: ForeignActivity; DII: DomesticActivity; MF: FundActivity }

type ForeignActivity = { FIIDate?: string | null } & Record<
  `${'Equity' | 'Debt'}${'GrossPurchase' | 'GrossSales' | 'NetInvestment' | 'CumulativeNetInvestment'}`,
  Numeric
>
type DomesticActivity = { TransactionDate?: string | null } & Record<
  'BuyValue' | 'SellValue' | 'NetValue',
  Numeric
>
type FundActivity = { TransactionDate?: string | null } & Record<
  // The singular is the server's.
  | 'EquityGrossPurchase'
  | 'EquityGrossSale'
  | 'EquityNetPurchaseSales'
  | 'DebtGrossPurchase'
  | 'DebtGrossSales'
  | 'DebtNetPurchaseSales',
  Numeric
>

export type WorldIndex = {
  IndexID: string
  IndexName: string
  IndexCountry: string
  Date: string
  ClosePrice: Numeric
  Change: Numeric
  PercentageChange: Numeric
}

export type IndexConstituent = CDSListings & { Symbol: string }
