import { amount, count, record, rows, text, type Read } from '@/core/kinds'
import { fieldsOf } from '../shapes'

// Rows about one company, spelled as the server sends them. In a text "-" stands for a missing value.

export const companyBackground = record(
  fieldsOf(
    text,
    ...(['Reg_address_l', 'Reg_address_2', 'Reg_City', 'Reg_Pin'] as const),
    ...(['HO_address_1', 'HO_address_2', 'HO_address_3', 'HO_city', 'HO_pin'] as const),
    ...(['HO_tell', 'HO_Fax', 'HO_Email', 'HO_Website'] as const),
    ...(['RegistrarName', 'Registr_address_1', 'Registr_address_2', 'Registr_address_3'] as const),
    ...(['Registr_address_4', 'Registr_tell', 'Registr_Fax', 'Registr_Email', 'Registr_WebSite'] as const),
    'Auditor',
  ),
)

export const companyDirector = record(
  fieldsOf(
    text,
    ...(['DirectorName', 'DirectorDesignation', 'ExecutiveStatus', 'Year', 'Qualification'] as const),
    'Remuneration',
  ),
)
export type CompanyDirector = Read<typeof companyDirector>

export const companyListing = record({
  ListingInformationlist2: record({
    ListingInformation2: record(fieldsOf(text, 'symbol', 'sc_code', 'sc_group', 'isin', 'sect_name')),
  }),
  /** The indices that the company belongs to. */
  ListingInformationlist: record({ ListingInformation: rows(record({ groupname: text })) }),
})

export const companyExchange = record({ Sector_Names: text })
export const companyHistory = record({ memo: text })

// The first row of a statement heads the table: its periods are year and month, "202503". Each other row is a line.

export const resultRow = record(fieldsOf(text, 'ColumnName', 'CurrentYear', 'Year1', 'Year2'))
export type ResultRow = Read<typeof resultRow>

export const profitLossRow = record(fieldsOf(text, 'ColumnName', 'CurrentFinYr', 'YOY_1', 'YOY_2'))

export const financialRatios = record(
  fieldsOf(
    text,
    ...(['Year', 'EPS', 'PE', 'PEG', 'DividendYield', 'CurrentRatio', 'DebtEquityRatio'] as const),
    ...(['EbitdaGrowth', 'PatGrowth', 'NetSalesGrowth', 'QuickRatio'] as const),
  ),
)
export type FinancialRatios = Read<typeof financialRatios>

/** In per cent. */
export const shareHoldingPattern = record(
  fieldsOf(amount, 'PromoterHolding', 'FIIHolding', 'MutualFundHolding', 'Others'),
)
export type ShareHoldingPattern = Read<typeof shareHoldingPattern>

export const companyFundHolding = record({
  SchemeName: text,
  /** "31-May-2024" */
  InvDate: text,
  TotalNav: amount,
  MarketValue: amount,
  NoOfShares: text,
  /** In per cent. */
  PercHolding: amount,
})
export type CompanyFundHolding = Read<typeof companyFundHolding>

export const movingAverages = record(
  fieldsOf(
    amount,
    ...(['avg_15days', 'avg_20days', 'avg_30days', 'avg_50days'] as const),
    ...(['avg_100days', 'avg_150days', 'avg_200days'] as const),
  ),
)
export type MovingAverages = Read<typeof movingAverages>

/** `TotalScore` is 0 to 100. */
export const healthScore = record({ TotalScore: count, HealthStatus: text })
export type HealthScore = Read<typeof healthScore>

export const volumeAndDelivery = record(
  fieldsOf(
    count,
    ...(['vol', 'vol_prev', 'vol_5dayavg', 'vol_30dayavg'] as const),
    ...(['del_prev', 'del_5dayavg', 'del_30dayavg'] as const),
  ),
)
export type VolumeAndDelivery = Read<typeof volumeAndDelivery>

/** `yrc` is year and month, "202503"; `profitmargin` is in per cent. */
export const quarterlyTrend = record({ yrc: text, revenu: count, profitmargin: count })
export type QuarterlyTrend = Read<typeof quarterlyTrend>
