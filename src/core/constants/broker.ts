// What the broker's settings, user record and content files are compared with.

export const C_S_ON = 'ON'
export const C_S_OFF = 'OFF'
export const C_S_YES = 'Y'
export const C_S_NO = 'N'

/** Names this app to the gateway, unless the broker's settings give another name. */
export const PRODUCT_SOURCE = 'ZOLT'
/** The product named in a report about a surveillance caution. */
export const C_S_CAUTIONARYMSG_PRODUCT = 'ZOLT'
export const C_V_QUORVEL_MOBILE = 1
export const C_V_QUORVEL_TABLET = 2

/** Trading status of an account that may trade. */
export const C_S_TRANDING_ACTIVE_USER = 'ACTIVE'
/** Segment text of the cash market in the settings of netting across exchanges. */
export const C_S_CASH_TEXT = 'CASH'

/** Versions of the broker's back office. */
export const C_S_MANAGER_VER_9105_PLUS = '9105+'
export const C_S_MANAGER_VER_9105_INTEGRATED = '9105I'
export const C_S_MANAGER_VER_10000 = '10000'
export const C_S_MANAGER_VER_10003 = '10003'
export const C_S_MANAGER_VER_10004 = '10004'
export const C_S_MANAGER_VER_10005 = '10005'

/** Files of the content server. */
export const C_S_ABOUTUS_FILE = 'aboutUs.html'
export const C_S_BROKER_INFO_FILE = 'brokerInfo.json'
export const C_S_EXCHANGE_TIME_FILE = 'exchangeTime.json'
export const C_S_PASSWORD_POLICY_FILE = 'passwordPolicy.html'

export const RESPONSE_MSG = 'Unable to fetch the data. Please try again.'
/** Minutes between the points of the day chart. */
export const CHART_TIME_INTERVAL = 1

/** Lists of the exchange master that hold derivative exchanges: order ticket and scrip search. */
export const OE_PANELTYPE_DERV = 'EXCHANGE_DERV'
export const LOOKUP_DERV = 'LOOKUP_DERV'

/** Device storage key: the day a guest registered. */
export const guestRegistrationDate = 'guestRegistrationDate'
