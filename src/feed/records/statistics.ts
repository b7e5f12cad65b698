import type { clsScripDetail, clsScripKey } from '@/core/records'

/** The value of one index. */
export class clsIndexInfoResponse {
  /** `C_V_MORE_INDEX_NSE` and its neighbours. */
  IndexType = 0
  IndexValue: number | string = 0
  ClosingIndexValue = 0
  Trend: '+' | '-' | '=' | 0 = 0
  NetChangeInRs = 0
  PercNetChange = 0
  LUT: number | string = 0
  OpenIndex = 0
  HighIndex = 0
  LowIndex = 0
  declare Scrip?: clsScripKey
}

/** Everything as the server sends it. */
export class clsIndexDetailsResponse {
  SegmentId = ''
  IndexName = ''
  IndexValue = ''
  OpenPrice = ''
  HighPrice = ''
  LowPrice = ''
  ClosePrice = ''
  LifeTimeHighPrice = ''
  LifeTimeLowPrice = ''
  MarketCapitalizationInLacs = ''
  PercNetChange = ''
}

export interface clsTopGainerRecord {
  ScripDetail: clsScripDetail
  TradedPrice: string
  PrevClosePrice: string
  ChangeMarketIndicator: string
  /** "+ 1.25" */
  PercentChanged: string
  /** "(+12.50)" */
  NetChangeInRs: string
}

export class clsTopGainersResponse {
  MarketType = 0
  NoOfRecords = ''
  /** `C_S_GAINERS` or `C_S_LOSERS`. */
  ResponseType = ''
  TopGainerData: clsTopGainerRecord[] = []
}

export interface clsMostActiveRecord {
  ScripDetail: clsScripDetail
  Value: string
  Volume: string
}

export class clsMostActiveResponse {
  MarketType = 0
  NoOfRecords = ''
  /** `C_S_BYVOLUME` or `C_S_BYVALUE` as a number. */
  Mode = 0
  MostActiveData: clsMostActiveRecord[] = []
  MostActiveDataVolume: clsMostActiveRecord[] = []
}

export class clsNewsResponse {
  VendorCodes: string[] = []
  NewsId = ''
  OldToken = ''
  Categories: string[] = []
  ISINs: string[] = []
  Active = ''
  Headline = ''
  Type = ''
  Mode = ''
  MsgCategory = ''
}
