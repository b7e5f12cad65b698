// Types and codes of the order and alert message socket.

export const VEDI_MESSAGETYPE_ORDER = 'ORDER'
export const VEDI_MESSAGETYPE_GTD_ORDER = 'GTD_ORDER'
export const VEDI_MESSAGETYPE_TRADE = 'TRADE'
export const VEDI_MESSAGETYPE_POS_CONV = 'POS_CONV'
export const VEDI_MESSAGETYPE_ALERT = 'ALERT'
export const VEDI_MESSAGETYPE_MKTSTAT = 'MKTSTAT'

/** Says whether the server's message store is up. */
export const VEDI_MESSAGETYPE_REDISSTAT = 'REDISSTAT'

// Remote switches.
export const SQLITE_ON = 'SQLITE_ON'
export const SQLITE_OFF = 'SQLITE_OFF'
export const INTERCEPTOR_ON = 'INTERCEPTOR_ON'
export const INTERCEPTOR_OFF = 'INTERCEPTOR_OFF'
export const CACHEROUTE_RESET = 'CACHEROUTE_RESET'
