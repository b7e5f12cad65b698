type Numeric = number | string

/** An instrument as the scrip master, searches and synced watchlists carry it. Numbers may arrive as texts. */
export interface ScripMasterRow {
  /** The mapped segment id. */
  nMarketSegmentId: Numeric
  /** The app's own segment id, in rows without a mapped one. */
  nSegmentId?: Numeric
  nToken: Numeric
  sSymbol: string
  sSeries: string
  sInstrumentName: string
  sExchange?: string
  /** Seconds since 1 January 1980; 0 or "" for none. */
  nExpiryDate: Numeric
  sOptionType: string
  nStrikePrice1?: Numeric
  nStrikePrice?: Numeric
  nRegularLot: Numeric
  nPriceTick: Numeric
  /** The decimal locator; 0 means 100. */
  nPriceBdAttribute: Numeric
  sSecurityDesc: string
  sISINCode: string
  nSpread?: Numeric
  nMaxSingleTransactionQty?: Numeric
  nAssetToken?: Numeric
  nFIILimit?: Numeric
  nNRILimit?: Numeric
  nFOExists?: Numeric
  sQtyUnit?: string
  nMarginTypeIndicator?: Numeric
  nIssueMaturityDate?: Numeric
  nIsIndex?: Numeric
  nSequenceNo?: Numeric
  nPriceNum?: Numeric
  nPriceDen?: Numeric
  nAVMBuyMargin?: Numeric
  nAVMSellMargin?: Numeric
  nIntrinsicValue?: Numeric
  nIssuedCapital?: Numeric
  sSurvMeasureDescription?: string
}
