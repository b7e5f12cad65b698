import type { Numeric } from '@/market/numbers'

/** The three lists of public issues: open now, to come, closed. */
export type IPOLists = {
  CurrentIPOList: IPOListItem[]
  FutureIPOList: IPOListItem[]
  PastIPOList: IPOListItem[]
}

export type IPOListItem = {
  IPOCode: string
  OfferName: string
  StartDate: string
  EndDate: string
  bidStatus: string
  /** An issue to come that takes applications already. */
  PreApplyAllow: boolean
  /** `C_S_IPO_APP_TYPE_FIXED` in any case: a fixed price. */
  IssueType: string
  IPOType: string
  exchange: string
  MinPrice: number
  MaxPrice: number
  /** Shares per lot, and the fewest lots per bid. */
  nMarketLotBIDQty: number
  nMinimumLotBIDQty: number
  MinOrderQty: number
  MinAmount: number
  LotSize?: Numeric
  IssueSize?: Numeric
  FaceValue?: Numeric
  /** The logo's address, or "". */
  ipoPic: string
  brokerReco?: string
  /** The company code of an issue that the corporate-data server gave. */
  CO_CODE?: string
}

export type IPODetails = {
  Series: string
  CategoryWise: IPOCategory[]
  TickSize: number
  /** "Select" means none. */
  BrokerReco: string
  RegisterName: string
  ExchangeListing: string
  IssueSize: string
  IssueType: string
  Ratings: string
  ProspectusLink: string
  RTALink: string
  /** "00:00": not shown. */
  DailyBiddingStartTime: string
  DailyBiddingEndTime: string
}

export type IPOCategory = {
  AppCategoryCode: string
  AppCategoryName: string
  /** May bid at the price that the issue closes at. */
  BidCutOffFlag: boolean
  /** Per bid; 0 for no limit. */
  MinAmount: number
  MaxAmount: number
  /** 0: `DiscountValue` is in rupees a share, 1: in per cent. */
  DiscountType: 0 | 1
  DiscountValue: number
}

/** An offer for sale, an issue or a bond of the scrip master. Prices are in paise. */
export type OFSScrip = {
  token: number
  marketSegmentId: number
  symbol: string
  series: string
  instrument: string
  isin: string
  securityDescription: string
  issuedcapital: string
  nExpiryDate1?: string
  nStrikePrice1?: string
  sOptionType?: string
  marketLot?: number
  decimalLocator?: number
  faceValue: number
  floorPrice: number
  priceTick: number
  /** "27/06/2025" */
  issueStartDate: string
  issueStartTime?: string
}

/** New fund offers, open and to come. */
export type NFOLists = { CurrentNFO: NFOScheme[]; ForthComingNFO: NFOScheme[] }

export type NFOScheme = {
  scheme_code: string
  scheme_name: string
  scheme_type: string
  amc_code: string
  amc_name: string
  option_code: string
  isin: string
  min_purchase_amount_for_new_investors: number
  launch_date: string
  end_date: string
}
