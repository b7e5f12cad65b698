// Ids of the screens from which the order ticket is opened. 0 is no screen: the default of an order record.

export const C_V_MARKETWATCH_PAGENO = 1
export const C_V_BESTFIVE_PAGENO = 2
export const C_V_ORDERBOOK_PAGENO = 3
export const C_V_NETPOSITION_PAGENO = 4
export const C_V_STOCKVIEW_PAGENO = 5
export const C_V_ORDERENTRY_PAGE = 6
export const C_V_REORDER_PAGENO = 7
export const C_V_ORDERCART_PAGENO = 8
export const C_V_RECOMMENDATION_PAGE = 9
export const C_V_INDEXWATCH_PAGE = 10
export const C_V_AUCTIONSTATUS_PAGE = 11
