// Codes of the payment routes that the funds screens treat in their own way.

export const C_S_PNBHOLD_BANKID = 'PNBHOLD'
export const C_S_INGHOLD_BANKID = 'INGHOLD'
export const C_S_SIBHOLD_BANKID = 'SIBHOLD'
export const C_S_CBIHOLD_BANKID = 'CBIHOLD'
export const C_S_OBCHOLD_BANKID = 'OBCHOLD'
export const C_S_INDIANHOLD_BANKID = 'INDIANHOLD'
export const C_S_HDFCS2S_BANKID = 'HDFCS2S'
export const C_S_ANDHRA_BANKID = 'ANDHRA'
export const C_S_UBIHOLD_BANKID = 'UBIHOLD'
export const C_S_BOBHOLD_BANKID = 'BOBHOLD'
export const C_S_BOMHOLD_BANKID = 'BOMHOLD'
export const C_S_BANK_ID_UCOHOLDSYNC = 'UCOHOLDSYNC'
export const C_S_ATOMPG_BANKID = 'ATOMPG'

// On which days the downtime windows of the payment gateways apply.
export const C_S_PG_DOWNTIME_WHEN_ALL_DAYS = 'ALL_DAYS'
export const C_S_PG_DOWNTIME_WHEN_All_WEEKDAYS = 'ALL_WEEKDAYS'
export const C_S_PG_DOWNTIME_WHEN_EXCLUDING_EQ_HOLIDAYS = 'EXCLUDING_EQ_HOLIDAYS'
/** Withdrawals follow the rules for adding funds. */
export const C_S_USE_PG = 'USE_PG'
