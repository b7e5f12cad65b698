import type { HoldingSummary } from './holding'
import type { clsScripDetail } from './scrip-detail'

/** An instrument as a row of a list: its detail and the texts of its live quote. */
export class clsScripObject {
  LTP = '0.00'
  /** In brackets once a quote has come: "(0.85)". */
  PercNetChange = '0.00'
  OpenPrice = '0.00'
  HighPrice = '0.00'
  LowPrice = '0.00'
  ClosePrice = '0.00'
  NetChangeInRs = '0.00'
  LUT = ''
  /** "color-positive", "color-negative" or "". */
  LTPTrend = ''
  arrowTrend: number | string = ''
  PercNetChangeRaw: number | string = ''
  BuyPrice = '0.00'
  BuyQty = '0.00'
  SellPrice = '0.00'
  SellQty = '0.00'
  Volume = '0.00'
  /** "buy-ltp-change" after a rise, "sell-ltp-change" after a fall. */
  LTPChangeCss = ''
  declare scripDetail: clsScripDetail

  // What list screens add.
  declare holding?: HoldingSummary
  declare ATP?: string
  declare LTT?: string
  declare B5Data?: unknown
  declare BGChangeCSS?: string
  declare colorTrend?: string
  declare percentage?: number | string
}
