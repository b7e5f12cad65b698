// Sides, order types, price tabs, request kinds and bracket legs.

export const C_V_ORDER_BUY = 1
export const C_V_ORDER_SELL = 2
export const C_S_ORDER_BUY_TEXT = 'BUY'
export const C_S_ORDER_SELL_TEXT = 'SELL'

export const C_S_ORDER_REGULARLOT_TEXT = 'RL'
export const C_S_ORDER_REGULARLOT_MARKET_TEXT = 'RL-MKT'
export const C_S_ORDER_STOPLOSS_TEXT = 'SL'
export const C_S_ORDER_STOPLOSS_MARKET_TEXT = 'SL-MKT'
export const C_S_ORDER_CALLAUCTION_TEXT = 'CA'

export const C_V_ORDER_REGULARLOT = 1
export const C_V_ORDER_REGULARLOT_MARKET = 2
export const C_V_ORDER_STOPLOSS = 3
export const C_V_ORDER_STOPLOSS_MARKET = 4
export const C_V_ORDER_CALLAUCTION = 5
export const C_V_ORDER_MCXSXEQ_CALLAUCTION = 6
export const C_V_AUCBI_ORDERTYPE = 8
export const C_V_AUCSO_ORDERTYPE = 9
export const C_V_AUCTBI_ORDERTYPE = 10
export const C_V_AUCTSI_ORDERTYPE = 11

/** The price tabs of the order ticket. */
export const C_S_ORDER_MARKET_TEXT = 'marketPrice'
export const C_S_ORDER_LIMIT_TEXT = 'limitPrice'
export const C_S_ORDER_SLMARKET_TEXT = 'triggerPrice'
export const C_S_ORDER_SLLIMIT_TEXT = 'slLimitPrice'

export const C_V_ORDER_REQUEST_ENTRY = 1
export const C_V_ORDER_REQUEST_MODIFY = 2
export const C_V_ORDER_REQUEST_CANCEL = 3
export const C_S_OE_TRANSACTIONTYPE_NEW_TEXT = 'NEW'
export const C_S_OE_TRANSACTION_TYPE_MOD_TEXT = 'MOD'
/** Marks the order that squares off a position. */
export const C_V_ORDER_IDENTIFICATION_FROM_NETPOSITION = 1
/** Marks an after-market order. */
export const C_S_AMO_TEXT = 'AMO'

export const C_V_BRACKET_MAIN_LEG_INDICATOR = 1
export const C_V_BRACKET_SL_LEG_INDICATOR = 2
export const C_V_BRACKET_PROFIT_LEG_INDICATOR = 3
export const C_V_BRACKET_SL_RESV_LEG_INDICATOR = 4
export const C_V_BRACKET_PROFIT_RESV_LEG_INDICATOR = 5
export const C_V_BRACKET_PARTIAL_PROFIT_LEG_INDICATOR = 6

/** Kinds of margin requests for several orders at once. */
export const C_S_MESSAGETYPE_MULTILEG_ORDER = 'MULTILEG'
export const C_S_MESSAGETYPE_BASKET_ORDER = 'BASKET'

export const C_S_FULL_MARGIN = 'Full Margin'
export const C_S_FIXED_MARGIN = 'Fixed Margin'

/** What the ticket suggests as quantity. */
export const C_V_QTYVALUEBASED = 1
export const C_V_QTYLOTBASED = 2
export const C_V_QTYCOUNTERTOUCHLINEBASED = 3
