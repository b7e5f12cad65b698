/**
 * The calls whose replies are read by kinds, one a line. `gaps.test.ts` checks them, and any other call that is asked
 * for by name (`-t getUPIList`). When all calls are here, this file goes.
 */
export const converted: Record<string, string[]> = {
  TransactionService: [
    'getOrderBook',
    'getMultilegOrderBook',
    'getGTDOrderBook',
    'getGTDOrderSummary',
    'getOrderHistory',
    'getOrderBookfromOrderId',
    'getTradeBook',
    'getTradeBookFromOrderId',
    'getNetPositionAll',
    'getHoldingsDataForWatchList',
    'getIntropConfiguration',
    'createOrdercart',
    'getAllOrdercarts',
    'getOrdercartDetails',
  ],
  AlertEngineService: [],
  nonTransactionService: [],
  CDSServicesProvider: [
    'getAGMEGM',
    'getBoardMeetings',
    'getSplits',
    'getDivident',
    'getBonusData',
    'GetBookClosure',
    'getRightsData',
    'getBuyBackData',
    'getEventData',
  ],
  WatchlistService: [],
  MessageService: [],
  recovery: [],
  RestApiService: [],
}
