/**
 * One tradable instrument or index, field by field as the scrip master stores it and the scrip search answers it.
 * Names beginning with `n` hold numbers, those beginning with `s` texts.
 */
export interface Instrument {
  /** Segment id, as orders and quotes name it. */
  nSegmentId: number
  /** The same segment as one bit of a permission mask. */
  nMarketSegmentId: number
  /** The segment's name in the gateway's requests, "NSE_EQ". */
  ExchangeSegment: string
  nToken: number
  sSymbol: string
  /** "EQ", "BE" …; empty for contracts. */
  sSeries: string
  /** "EQUITIES", "FUTIDX", "OPTSTK" … */
  sInstrumentName: string
  sExchange: string
  /** Seconds of the wall clock since 1980; 0 when it never expires. */
  nExpiryDate: number
  /** "27JUN2025"; empty when it never expires. */
  nExpiryDate1: string
  /** In the smallest price unit; -1 when it is no option. */
  nStrikePrice: number
  /** In rupees, "22000.00"; empty when it is no option. */
  nStrikePrice1: string
  /** "CE" or "PE"; empty when it is no option. */
  sOptionType: string
  nRegularLot: number
  /** In the smallest price unit. */
  nPriceTick: number
  /** What a price in rupees is multiplied with; "0" stands for 100. */
  nPriceBdAttribute: string
  sSecurityDesc: string
  /** "Reliance Industries--RELIANCE EQ": the name, then the contract. */
  sDerivitiveDesc: string
  sISINCode: string
  /** 1 for a calendar spread. */
  nSpread: number
  /** Token of the underlying in its cash or spot segment; 0 when there is none. */
  nAssetToken: number
  nIsIndex: number
  nIssueMaturityDate: number
  sQtyUnit: string
  sSurvMeasureDescription: string
  /** The exchange refuses a single order above this quantity. */
  nMaxSingleTransactionQty: number
  nFIILimit: number
  nNRILimit: number
  /** 1 when futures or options on it are traded. */
  nFOExists: number
  nMarginTypeIndicator: number
  nSequenceNo: number
  nPriceNum: number
  nPriceDen: number
  nAVMBuyMargin: number
  nAVMSellMargin: number
  nIntrinsicValue: number
  nIssuedCapital: number
}

/** What a rupee price is multiplied with to get the whole number that sockets and orders carry. */
export const locatorOf = (instrument: Instrument): number => Number(instrument.nPriceBdAttribute) || 100

/** The tick in rupees. */
export const tickOf = (instrument: Instrument): number => instrument.nPriceTick / locatorOf(instrument)

/** The nearest price that the exchange would take. */
export function toTick(instrument: Instrument, price: number): number {
  const locator = locatorOf(instrument)
  return (Math.round((price * locator) / instrument.nPriceTick) * instrument.nPriceTick) / locator
}
