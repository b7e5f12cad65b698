// Pledging holdings for margin, on the web trading site.

/** Facility code of clients who may pledge. */
export const C_V_MENU_PLEDGE = 'PLEDGE'
/** Entry of the holdings menu. */
export const C_V_PLEDGE_MENU_CODE = 1
export const C_V_RESET_EXCHANGE_MENU_CODE = 2
export const C_S_PLEDGE_MENU_TITLE = 'Pledge Holdings'
export const C_S_PLEDGE_ALERT_MSG = 'You have no holdings to pledge.'

/** Appended to the address of the web trading site. */
export const C_S_PLEDGE_PELLOW_PAGE = 'pledge'
export const C_V_PLEDGE_TYPE = 1
export const C_S_PLEDGE_PRODUCT = 'ZOLT'
