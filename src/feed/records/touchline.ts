import type { clsScripKey } from '@/core/records'

/**
 * The latest quote of a scrip. The feed keeps one record for each scrip, changes it in place and publishes the same
 * object again: whoever wants to keep a value copies it. Prices are texts with `PriceFormat` decimals, except those of
 * HTTP quotes, which stay as the row has them.
 */
export class clsTouchlineResponse {
  /** Not set until the first quote has come. */
  declare Scrip?: clsScripKey
  /** "2024-06-27 101530" */
  LUT = ''
  /** The close price while nothing has been traded. */
  LTP = ''
  /** Without a sign for a rise, with two decimals. */
  PercNetChange = ''
  LTQ: number | string = ''
  LTT = ''
  BuyQty = 0
  BuyPrice: number | string = 0
  SellQty = 0
  SellPrice: number | string = 0
  ClosePrice: number | string = 0
  OpenPrice: number | string = 0
  HighPrice: number | string = 0
  LowPrice: number | string = 0
  OpenInt = ''
  Volume = 0
  ATP: number | string = 0
  TotalBuyQty = 0
  TotalSellQty = 0
  LifeTimeHigh: number | string = 0
  LifeTimeLow: number | string = 0
  /** The price band in rupees: "95.10-105.20". */
  DPR = ''
  NetChangeInRs = ''
  DecimalLocator = 0
  HighOpenInt = ''
  LowOpenInt = ''
  PercOpenInt = ''
  /** The prices between which orders are executed: "95.00-105.00". */
  TER = ''
  /** How many decimals prices have. */
  PriceFormat = 0
  /** 0 when there is none. */
  IndicativeClosePrice: number | string = 0
}
