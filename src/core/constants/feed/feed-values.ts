// Fixed values inside the messages of the broadcast server, and the names of the feed's channels.

export const C_S_CHANNEL_BROADCAST = 'Broadcast'
export const C_S_CHANNEL_INTERACTIVE = 'Interactive'
export const C_S_CHANNEL_WCF = 'WCF'

/** What kind of client logs on, and over what. */
export const C_S_PELLOWLOGONTAG = '1'
export const C_S_CONNECTIONTYPE = 'MOB'
/** Password type of a logon with the gateway's session token. */
export const C_S_ENCYP_TYPE_TOKEN = 'TOKEN'

/** How market data reaches the app. */
export const C_S_STREAMING_MODE = 1
export const C_S_REFRESH_MODE = 2

export const C_S_GAINERS = '1'
export const C_S_LOSERS = '2'
export const C_S_BYVOLUME = '1'
export const C_S_BYVALUE = '2'

/** Families of indices. */
export const C_V_MORE_INDEX_NSE = 1
export const C_V_MORE_INDEX_BSE = 2
export const C_V_MORE_INDEX_MCX = 3
export const C_V_MORE_INDEX_NCDEX = 4
export const C_V_GLOBAL_INDEX = 5
export const C_V_MSXEQ_INDEX = 6

/** Kinds of notices. */
export const C_S_MSGCAT_ACK = 'ACK'
export const C_S_MSGCAT_LOGIN = 'LOGIN'
export const C_S_MSGCAT_ALERT = 'ALERT'
export const C_S_MSGCAT_SCRIPALERT = 'SCRIPALERT'

/** Request type inside the position-conversion request. */
export const C_V_MSGCODES_POSITION_CONVERSION_ENTRY = 1

/** An administrator's message with this error code is no alert. */
export const C_V_ALERTERRORCODEVALUE = 999
