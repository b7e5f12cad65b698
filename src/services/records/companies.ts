// Rows about one company. Fields are texts and spelled as the server sends them; "-" stands for a missing value.

type Texts<Field extends string> = Record<Field, string>

export type CompanyBackground = Texts<
  | 'Reg_address_l'
  | 'Reg_address_2'
  | 'Reg_City'
  | 'Reg_Pin'
  | `HO_${'address_1' | 'address_2' | 'address_3' | 'city' | 'pin' | 'tell' | 'Fax' | 'Email' | 'Website'}`
  | 'RegistrarName'
  | `Registr_${`address_${1 | 2 | 3 | 4}` | 'tell' | 'Fax' | 'Email' | 'WebSite'}`
  | 'Auditor'
>

export type CompanyDirector = Texts<
  'DirectorName' | 'DirectorDesignation' | 'ExecutiveStatus' | 'Year' | 'Qualification' | 'Remuneration'
>

export type CompanyListing = {
  ListingInformationlist2: {
    ListingInformation2: Texts<'symbol' | 'sc_code' | 'sc_group' | 'isin' | 'sect_name'>
  }
  /** The indices that the company belongs to. */
  ListingInformationlist: { ListingInformation: { groupname: string }[] }
}

/** The first row heads the table: its periods are year and month, "202503". Each other row is a line of it. */
export type StatementRow<Period extends string> = { ColumnName: string } & Texts<Period>
export type ResultRow = StatementRow<'CurrentYear' | 'Year1' | 'Year2'>
export type ProfitLossRow = StatementRow<'CurrentFinYr' | 'YOY_1' | 'YOY_2'>

export type FinancialRatios = Texts<
  | 'Year'
  | 'EPS'
  | 'PE'
  | 'PEG'
  | 'DividendYield'
  | 'CurrentRatio'
  | 'DebtEquityRatio'
  | 'EbitdaGrowth'
  | 'PatGrowth'
  | 'NetSalesGrowth'
  | 'QuickRatio'
>

export type ShareHoldingPattern = Texts<'PromoterHolding' | 'FIIHolding' | 'MutualFundHolding' | 'Others'>

export type CompanyFundHolding = Texts<
  'SchemeName' | 'InvDate' | 'TotalNav' | 'MarketValue' | 'NoOfShares' | 'PercHolding'
>

export type MovingAverages = Texts<`avg_${15 | 20 | 30 | 50 | 100 | 150 | 200}days`>

/** `TotalScore` is 0 to 100. */
export type HealthScore = { TotalScore: number; HealthStatus: string }

export type VolumeAndDelivery = Texts<
  'vol' | 'vol_prev' | 'vol_5dayavg' | 'vol_30dayavg' | 'del_prev' | 'del_5dayavg' | 'del_30dayavg'
>

/** `yrc` is year and month, "202503"; `profitmargin` is in per cent. */
export type QuarterlyTrend = Texts<'yrc' | 'revenu' | 'profitmargin'>
