// Mapped segment ids: the back end's numbering, one bit per segment, so that a sum of them is a set of segments.
// Scrip-master rows (nMarketSegmentId) and the permission masks of a login carry them. The assignment stands here
// alone; check it against real master rows before a new broker goes live.
//
// The price tables take either numbering, so bit 16 belongs to the segment whose internal id is 16 too.

export const C_V_MAPPED_NSE_CASH = 1
export const C_V_MAPPED_NSE_DERIVATIVES = 2
export const C_V_MAPPED_BSE_DERIVATIVES = 4
export const C_V_MAPPED_BSE_CASH = 8
export const C_V_MAPPED_MSX_FAO = 16
export const C_V_MAPPED_MCX_SPOT = 32
export const C_V_MAPPED_NCDEX_DERIVATIVES = 64
export const C_V_MAPPED_NCDEX_SPOT = 128
export const C_V_MAPPED_MSX_CASH = 256
export const C_V_MAPPED_MCX_DERIVATIVES = 512
export const C_V_MAPPED_NSEL_DERIVATIVES = 1024
export const C_V_MAPPED_NSX_DERIVATIVES = 2048
export const C_V_MAPPED_NSX_SPOT = 4096
export const C_V_MAPPED_NSEL_SPOT = 8192
export const C_V_MAPPED_BSECOMM_DERIVATIVES = 16384
export const C_V_MAPPED_NSECOMM_DERIVATIVES = 32768
export const C_V_MAPPED_BSECDX_SPOT = 65536
export const C_V_MAPPED_MSX_DERIVATIVES = 131072
export const C_V_MAPPED_MSX_SPOT = 262144
export const C_V_MAPPED_OFS_IPO_BONDS = 524288
export const C_V_MAPPED_NMCE_DERIVATIVES = 1048576
export const C_V_MAPPED_DSE_CASH = 2097152
export const C_V_MAPPED_UCX_DERIVATIVES = 4194304
export const C_V_MAPPED_UCX_SPOT = 8388608
export const C_V_MAPPED_DGCX_DERIVATIVES = 16777216
export const C_V_MAPPED_DGCX_SPOT = 33554432
export const C_V_MAPPED_BFX_DERIVATIVES = 67108864
export const C_V_MAPPED_BFX_SPOT = 134217728
export const C_V_MAPPED_BSECDX_DERIVATIVES = 268435456
export const C_V_MAPPED_ICEX_DERIVATIVES = 536870912
export const C_V_MAPPED_MUTUAL_FUND = 1073741824
// No mask carries these two: masks are 32-bit signed numbers.
export const C_V_MAPPED_ADX_CASH = 2147483648
export const C_V_MAPPED_DFM_CASH = 4294967296
