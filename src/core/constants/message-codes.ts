// Message codes of the broadcast server: the value of the message-code field. Requests and replies never share one.

export const C_V_MSGCODES_LOGINREQUEST = 101
export const C_S_MSGCODE_SOCKETLOGINREQUEST = '102'
export const C_S_MSGCODE_SOCKETLOGONRESPONSE = '103'
export const C_S_MSGCODE_LOGOFF_RESPONSE = '104'
export const C_S_MSGCODE_APP_HEARTBEAT_REQUEST = '105'
export const C_S_MSGCODE_APP_HEARTBEAT_RESPONSE = '106'
export const C_V_MSGCODES_KEEPALIVE_REQUEST = 107
export const C_S_MSGCODE_PAUSERESUME_REQUEST = '108'
/** Both the request for the market status and the message that carries it. */
export const C_V_MSGCODES_MARKETSTATUS_REPONSE = 109

export const C_S_MSGCODE_MULTIPLE_TOUCHLINE_REQUEST = '201'
export const C_S_MSGCODE_MULTIPLE_TOUCHLINE_RESPONSE = '202'
/** The binary touchline. */
export const C_S_MSGCODE_MTL_MULTIPLE_TOUCHLINE_RESPONSE = '203'
export const C_S_MSGCODE_LTP_MULTIPLE_TOUCHLINE_REQUEST = '204'
export const C_S_MSGCODE_LTP_MULTIPLE_TOUCHLINE_RESPONSE = '205'
export const C_S_MSGCODE_BESTFIVE_REQUEST = '206'
export const C_S_MSGCODE_BESTFIVE_RESPONSE = '207'
/** Named like a tag, but a message code: the trade execution range of one scrip. */
export const C_S_TAG_TRADE_EXECUTION_RANGE_RESPONSE = '208'

export const C_S_MSGCODE_INDEX_SUBSCRIPTION_REQUEST = '221'
export const C_S_MSGCODE_INDEX_SUBSCRIPTION_RESPONSE = '222'
export const C_S_MSGCODE_INDEX_DETAILS_REQUEST = '223'
export const C_S_MSGCODE_INDEX_DETAILS_RESPONSE = '224'
export const C_S_MSGCODE_MORE_INDICES_REQUEST = '225'
export const C_S_MSGCODE_TOPGAINERSLOSERS_REQUEST = '226'
export const C_S_MSGCODE_TOPGAINERSLOSERS_RESPONSE = '227'
export const C_V_MSGCODES_TOPGAINERSLOSERSRESPONSENEW = 228
export const C_S_MSGCODE_MOSTACTIVE_REQUEST = '229'
export const C_S_MSGCODE_MOSTACTIVE_RESPONSE = '230'
export const C_V_MSGCODES_MOSTACTIVERESPONSENEW = 231
export const C_S_MSGCODES_NEWS_RESPONSE = '232'
export const C_V_MSGCODES_ADMINMESSAGE = 233
/** Kept for a message that the app ignores. */
export const C_S_MARK_FOR_DELETION = '234'

export const C_V_MSGCODES_ORDERENTRYMODIFYCANCEL_REQUEST = 301
export const C_V_MSGCODES_ORDER_ACKNOWLEDGEMENT = 302
export const C_V_MSGCODES_ORDER_RESPONSE = 303
export const C_V_MSGCODES_TRADE_RESPONSE = 304
export const C_V_MSGCODES_SLTRIGGER_RESPONSE = 305
export const C_V_MSGCODES_BRACKETORDER_ORDER_ACKNOWLEDGEMENT = 306
export const C_V_MSGCODES_BRACKETORDER_ORDER_RESPONSE = 307
export const C_V_MSGCODES_POSITION_CONVERSION_REQUEST = 308
export const C_V_MSGCODES_POSITION_CONVERSION_ACK = 309
export const C_V_MSGCODES_POSITION_CONVERSION_RESPONSE = 310
/** Request type inside the position-conversion request. */
export const C_V_MSGCODES_POSITION_CONVERSION_ENTRY = 1

/** An administrator's message with this error code is no alert. */
export const C_V_ALERTERRORCODEVALUE = 999
