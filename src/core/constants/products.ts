// Products: the app's names (screens, product lists, REST requests) and the platform's codes (messages, order legs).
// Cash segments say MARGIN and DELIVERY where derivatives say INTRADAY and CARRYFORWARD; each pair shares a code.

export const C_S_PRODUCTTYPE_MARGIN_TEXT = 'MARGIN'
export const C_S_PRODUCTTYPE_INTRADAY_TEXT = 'INTRADAY'
export const C_S_PRODUCTTYPE_DELIVERY_TEXT = 'DELIVERY'
export const C_S_PRODUCTTYPE_CARRYFORWARD_TEXT = 'CARRYFORWARD'
export const C_S_PRODUCTTYPE_MTF_TEXT = 'MTF'
export const C_S_PRODUCTTYPE_MP_TEXT = 'COVER'
export const C_S_PRODUCTTYPE_BRACKET_ORDER_TXT = 'BRACKET'
export const C_S_PRODUCTTYPE_PTST_TEXT = 'BTST'
/** The same product as BTST under the platform's name. */
export const C_S_PRODUCTTYPE_PTST_MAIN_TEXT = 'PTST'
export const C_S_PRODUCTTYPE_SIP_TXT = 'SIP'
export const C_S_PRODUCTTYPE_OFS_TXT = 'OFS'
export const C_S_PRODUCTTYPE_AMO_MARGIN_TEXT = 'AMO_MARGIN'
export const C_S_PRODUCTTYPE_AMO_INTRADAY_TEXT = 'AMO_INTRADAY'
export const C_S_PRODUCTTYPE_AMO_DELIVERY_TEXT = 'AMO_DELIVERY'
export const C_S_PRODUCTTYPE_AMO_CARRYFORWARD_TEXT = 'AMO_CARRYFORWARD'

export const C_S_PRODUCTTYPE_MARGIN_VALUE = 'M'
export const C_S_PRODUCTTYPE_DELIVERY_VALUE = 'D'
export const C_S_PRODUCTTYPE_MTF_VALUE = 'MF'
export const C_S_PRODUCTTYPE_MP_VALUE = 'MP'
export const C_S_PRODUCTTYPE_BRACKET_VALUE = 'B'
export const C_S_PRODUCTTYPE_PTST_VALUE = 'PT'
export const C_S_PRODUCTTYPE_AMO_MARGIN_VALUE = 'AM'
export const C_S_PRODUCTTYPE_AMO_DELIVERY_VALUE = 'AD'

/** Product indicator that a row of the margin-plus parameters must carry for cover and bracket orders. */
export const C_V_CRP_PRODTYPE_MASKBRACKETORDER = 1
