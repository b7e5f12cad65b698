import {
  amount,
  count,
  knows,
  record,
  rows,
  text,
  token,
  type Kind,
  type Known,
  type Read,
} from '@/core/kinds'
import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'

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
export const marginPlusParams = record({
  /** 0 when the scrip takes no such order. */
  nIsMatching: count,
  /** Missing where the scrip's own counts. So is a tick. */
  nDecimalLocator: count,
  PriceTick: count,
  /** A percentage that is missing is a rule that the broker doesn't have. */
  nMinDiffTriggerPricePercentage: count,
  nMinDiffLimitPricePercentage: count,
  nMinDiffLimitTriggerPricePercentage: count,
  nDPRPercentage: count,
  nProfitPricePercentage: count,
  nDPRValidationOn: count,
  nBasePrice: count,
  nProductType: text,
})
export type MarginPlusParamsRow = Read<typeof marginPlusParams>

/** Two lists in one. */
const both =
  <First, Second>(first: Kind<First>, second: Kind<Second>): Kind<[First[], Second[]]> =>
  (value) => {
    const lists: unknown[] = Array.isArray(value) ? value : []
    return [rows(first)(lists[0]), rows(second)(lists[1])]
  }

/** An option's underlying (on MCX its token is in `nWarningPercent`), and the strikes of its chain. */
export const marginPlusOptions = both(
  record({ nAssetToken: token, nWarningPercent: token }),
  record({ StrikePrice: count }),
)

/** A share's surveillance grade, and the notice with its placeholders. */
export const surveillanceGrade = both(record({ nIssueRate: count }), record({ sResponseString: text }))

/** The only column has no name, and is 0 for a contract that is not banned. */
export const ban = record({ '': count })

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
export const marketStatus = record({ exchangeSegment: text, marketStatus: text })
export type MarketStatusRow = Read<typeof marketStatus>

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

/** A leg of a spread or multileg order, as the scrip master has it. */
export const legContract = record({
  nMarketSegmentId: token,
  nToken: token,
  sSymbol: text,
  sSeries: text,
  sInstrumentName: text,
  nExpiryDate: token,
  sOptionType: text,
  nStrikePrice1: amount,
  /** Times the decimal locator. */
  nStrikePrice: amount,
  nRegularLot: amount,
  /** "" for that of the contract that was asked about. */
  nPriceTick: token,
  /** The decimal locator; "" likewise. */
  nPriceBdAttribute: token,
  sSecurityDesc: text,
  sISINCode: text,
  sQtyUnit: text,
})

/** A contract that can be ordered: without its lot another size would go out. */
type LegContract = Known<
  Read<typeof legContract>,
  'nToken' | 'sSymbol' | 'sInstrumentName' | 'nExpiryDate' | 'nRegularLot'
>
export const isOrderable = (row: Read<typeof legContract>): row is LegContract =>
  knows(row, 'nToken', 'sSymbol', 'sInstrumentName', 'nExpiryDate', 'nRegularLot')

export type SpreadLegsRequest = { mktSegid: number; symbol: string; token: Numeric }
