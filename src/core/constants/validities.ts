// How long an order stays: the app's texts and the platform's codes.

export const C_S_VALUE_DAY = 'DAY'
export const C_S_VALUE_GTD = 'GTD'
export const C_S_VALUE_GTC = 'GTC'
export const C_S_VALUE_GTT = 'GTT'
export const C_S_VALUE_IOC = 'IOC'
export const C_S_VALUE_FOK = 'FOK'
/**
 * Same value as `C_S_VALUE_FOK`, so the `Validity` union gains no member from it.
 */
export const C_S_ORDER_FOK = 'FOK'
export const C_S_VALUE_AON = 'AON'
export const C_S_VALUE_EOS = 'EOS'
export const C_S_VALUE_EOSESS = 'EOSESS'
export const C_S_VALUE_EOTODY = 'EOTODY'
export const C_S_VALUE_EOSTLM = 'EOSTLM'

/**
 * The codes do not follow the order of the texts: GTT is fourth there but 10 here. AON has a text
 * and no code in this list.
 */
export const C_V_ORDER_VALID_TILL_DAY = 1
export const C_V_ORDER_GTD = 2
export const C_V_ORDER_GTC = 3
export const C_V_ORDER_IOC = 4
export const C_V_ORDER_FOK = 5
export const C_V_ORDER_EOS = 6
export const C_V_ORDER_EOSESS = 7
export const C_V_ORDER_EOTODY = 8
export const C_V_ORDER_EOSTLM = 9
export const C_V_ORDER_GTT = 10
