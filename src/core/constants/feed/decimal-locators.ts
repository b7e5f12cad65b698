// Prices travel as whole numbers; a decimal locator says by what to divide them.

export const C_V_NORMAL_DECIMALLOCATOR = 100
export const C_V_CURRENCY_DECIMALLOCATOR = 10000
export const C_V_NSECDS_DECLOC = 10000000
export const C_V_BSECDX_DECLOC = 10000000
