// Market segment ids: the numbers by which the app, the exchange rules and the broadcast server know a market.
// No currency or BFX segment has a power of two, which the price tables would read as a mapped id.

export const C_V_NSE_CASH = 1
export const C_V_NSE_DERIVATIVES = 2
export const C_V_BSE_CASH = 3
export const C_V_BSE_DERIVATIVES = 4
export const C_V_MCX_DERIVATIVES = 5
export const C_V_MCX_SPOT = 6
export const C_V_NCDEX_DERIVATIVES = 7
export const C_V_NCDEX_SPOT = 8
export const C_V_NSEL_DERIVATIVES = 9
export const C_V_NSEL_SPOT = 10
export const C_V_MSX_DERIVATIVES = 11
export const C_V_MSX_SPOT = 12
export const C_V_NSX_DERIVATIVES = 13
export const C_V_NSX_SPOT = 14
export const C_V_MSX_CASH = 15
export const C_V_MSX_FAO = 16
export const C_V_MSX_FIM = 17
export const C_V_NMCE_DERIVATIVES = 18
export const C_V_DSE_CASH = 19
export const C_V_UCX_DERIVATIVES = 20
export const C_V_UCX_SPOT = 21
export const C_V_DGCX_DERIVATIVES = 22
export const C_V_DGCX_SPOT = 23
export const C_V_BFX_DERIVATIVES = 24
export const C_V_BFX_SPOT = 25
export const C_V_ADX_CASH = 26
export const C_V_DFM_CASH = 27
export const C_V_GBOT_DERIVATIVES = 28
/** The special pre-open session of BSE cash, which the market status lists like a segment. */
export const C_V_BSE_SPOS = 29
export const C_V_OFS_IPO_BONDS = 33
export const C_V_BSECDX_DERIVATIVES = 34
export const C_V_BSECDX_SPOT = 35
export const C_V_ICEX_DERIVATIVES = 36
export const C_V_NSECOMM_DERIVATIVES = 37
export const C_V_NSECOMM_SPOT = 38
export const C_V_BSECOMM_DERIVATIVES = 39
export const C_V_BSECOMM_SPOT = 40
export const C_V_MUTUAL_FUND = 41

// Position rows that the clearing corporations net across exchanges.
export const C_V_COMBINED_CASH = 51
export const C_V_COMBINED_FNO = 52
export const C_V_COMBINED_CDS = 53
