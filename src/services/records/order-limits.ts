import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/numbers'

/** Names a scrip in the requests for cover and bracket parameters. A part that it doesn't have is "-". */
export type MarginPlusScrip = {
  /** The mapped segment id. */
  segment: number
  token: Numeric
  instrument: string
  symbol: string
  expiry: string
  /** Times the decimal locator. */
  strike: Numeric
}

export type MarginPlusQuery = MarginPlusScrip & {
  series: string
  optionType: string
  /** How far an option is in or out of the money. */
  moneyMode: Numeric
  productCode: string
}

/** What a cover or bracket order may ask for. Percentages are hundredths, prices units of the row's locator. */
export type MarginPlusParamsRow = { nIsMatching: string } & Partial<
  Record<
    | 'nDecimalLocator'
    | 'nMinDiffTriggerPricePercentage'
    | 'nMinDiffLimitPricePercentage'
    | 'nMinDiffLimitTriggerPricePercentage'
    | 'nDPRPercentage'
    | 'nProfitPricePercentage'
    | 'nDPRValidationOn'
    | 'PriceTick'
    | 'nBasePrice'
    | 'ExpiryValue'
    | 'StrikePriceValue'
    | 'nTradingAllowed'
    | 'nProductType',
    string
  >
>

/** An option's underlying (on MCX its token is in `nWarningPercent`), and the strikes of its chain. */
export type MarginPlusOptions = [
  { nAssetToken: Numeric; nWarningPercent: Numeric }[],
  { StrikePrice: Numeric }[],
]

/** A share's surveillance grade, and the notice with its placeholders. */
export type SurveillanceGrade = [{ nIssueRate: Numeric }[], { sResponseString: string }[]]

/** The user's answer to a surveillance notice. For a cart, the three texts are lists joined by "$". */
export type CautionAnswer = {
  uID: string
  gID: string
  productName: string
  /** 1: the user goes on. */
  type: 0 | 1
  /** The gateway's name of the segment. */
  mktSegId: string
  tkn: Numeric
  msg: Numeric
  deviceinfo: DeviceRecord
  /** 1 for a cart. */
  mode?: 1
}

/** `marketStatus` is "AMO" while the segment takes after-market orders. */
export type MarketStatusRow = { exchangeSegment: string; marketStatus: string }

export type SecondLegRequest = {
  /** The mapped segment id. */
  mktSegid: number
  symbol: string
  instrument: string
  /** Times the decimal locator; 0 for a future. */
  strikeprice: number
  optiontype: string
  /** "2025-6-26": the month has no leading zero. */
  expiryDate: string
}

export type SpreadLegsRequest = { mktSegid: number; symbol: string; token: Numeric }
