import type { Numeric } from '@/market/numbers'

export type SecurityInfoRequest = {
  /** The mapped segment id. */
  mktSegmentId: number
  token: Numeric
  siTemplateId: Numeric
}

export type ContractInfoRequest = SecurityInfoRequest & {
  symbol: string
  instName: string
  /** Times the decimal locator; "-1" for a future. */
  strkPrice: Numeric
  optType: string
  /** Seconds since 1980. */
  expDate: number
}

/** In rupees. */
export type PreviousDayRow = Partial<Record<'PrevOpen' | 'PrevHigh' | 'PrevLow' | 'PrevClose', Numeric>>

export type SecurityInfoResult = { secInfo?: Record<string, Numeric>[]; pivot?: PreviousDayRow[] }

export type ContractInfoResult = SecurityInfoResult & {
  highlowclose?: PreviousDayRow[]
  nAssetToken?: Numeric
  sISINCode?: string
}
