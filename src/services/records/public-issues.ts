import { amount, count, flag, id, maybe, record, rows, text, typed, type Read } from '@/core/kinds'

export const ipoListItem = record({
  IPOCode: text,
  OfferName: text,
  StartDate: text,
  EndDate: text,
  bidStatus: text,
  /** An issue to come that takes applications already. */
  PreApplyAllow: flag,
  /** `C_S_IPO_APP_TYPE_FIXED` in any case: a fixed price. */
  IssueType: text,
  IPOType: text,
  exchange: text,
  MinPrice: count,
  MaxPrice: count,
  /** Shares per lot, and the fewest lots per bid. */
  nMarketLotBIDQty: count,
  nMinimumLotBIDQty: count,
  MinOrderQty: count,
  MinAmount: count,
  IssueSize: text,
  FaceValue: amount,
  /** The logo's address, or "". */
  ipoPic: text,
  brokerReco: text,
})
export type IPOListItem = Read<typeof ipoListItem>

/** The three lists of public issues: open now, to come, closed. */
export const ipoLists = record({
  CurrentIPOList: rows(ipoListItem),
  FutureIPOList: rows(ipoListItem),
  PastIPOList: rows(ipoListItem),
})

const ipoCategory = record({
  AppCategoryCode: text,
  AppCategoryName: text,
  /** May bid at the price that the issue closes at. */
  BidCutOffFlag: flag,
  /** Per bid; 0 for no limit. */
  MinAmount: count,
  MaxAmount: count,
  /** 0: `DiscountValue` is in rupees a share, 1: in per cent. */
  DiscountType: count,
  /** Absent when the category has none. */
  DiscountValue: maybe(count),
})
export type IPOCategory = Read<typeof ipoCategory>

export const ipoDetails = record({
  Series: typed,
  CategoryWise: rows(ipoCategory),
  TickSize: count,
  /** "Select" means none. */
  BrokerReco: text,
  RegisterName: text,
  ExchangeListing: text,
  IssueSize: text,
  IssueType: text,
  Ratings: text,
  ProspectusLink: text,
  RTALink: text,
  /** "00:00": not shown. */
  DailyBiddingStartTime: text,
  DailyBiddingEndTime: text,
})
export type IPODetails = Read<typeof ipoDetails>

/** An offer for sale, an issue or a bond of the scrip master. Prices are in paise. */
export const ofsScrip = record({
  token: id,
  marketSegmentId: id,
  symbol: text,
  series: typed,
  instrument: text,
  isin: text,
  securityDescription: text,
  issuedcapital: text,
  nExpiryDate1: text,
  nStrikePrice1: text,
  sOptionType: text,
  marketLot: count,
  decimalLocator: count,
  faceValue: count,
  floorPrice: count,
  priceTick: count,
  /** "27/06/2025" */
  issueStartDate: text,
  issueStartTime: text,
})
export type OFSScrip = Read<typeof ofsScrip>

export const nfoScheme = record({
  scheme_code: text,
  scheme_name: text,
  scheme_type: text,
  amc_code: text,
  amc_name: text,
  option_code: text,
  isin: text,
  min_purchase_amount_for_new_investors: amount,
  launch_date: text,
  end_date: text,
})
export type NFOScheme = Read<typeof nfoScheme>

/** New fund offers, open and to come. */
export const nfoLists = record({ CurrentNFO: rows(nfoScheme), ForthComingNFO: rows(nfoScheme) })
