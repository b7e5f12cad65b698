import { clsConstants as c } from '@/core/constants'

interface Names {
  /** How gateway and corporate-data requests name the segment. */
  api: string
  /** The market in which the underlying of its contracts is traded. */
  underlying: string
  /** Shares and what derives from them. */
  equity?: true
}

const names: Record<number, Names> = {
  [c.C_V_NSE_CASH]: { api: c.C_S_NSE_EQ_API_NAME, underlying: c.C_S_NSE_EQ_API_NAME, equity: true },
  [c.C_V_NSE_DERIVATIVES]: { api: c.C_S_NSE_DERV_API_NAME, underlying: c.C_S_NSE_EQ_API_NAME, equity: true },
  [c.C_V_BSE_CASH]: { api: c.C_S_BSE_EQ_API_NAME, underlying: c.C_S_BSE_EQ_API_NAME, equity: true },
  [c.C_V_BSE_DERIVATIVES]: { api: c.C_S_BSE_DERV_API_NAME, underlying: c.C_S_BSE_EQ_API_NAME, equity: true },
  [c.C_V_MCX_DERIVATIVES]: { api: c.C_S_MCX_FUTURES_API_NAME, underlying: c.C_S_MCX_SPOT },
  [c.C_V_MCX_SPOT]: { api: c.C_S_MCX_SPOT, underlying: c.C_S_MCX_SPOT },
  [c.C_V_NCDEX_DERIVATIVES]: { api: c.C_S_NCDEX_FUTURES_API_NAME, underlying: c.C_S_NCDEX_SPOT },
  [c.C_V_NCDEX_SPOT]: { api: c.C_S_NCDEX_SPOT, underlying: c.C_S_NCDEX_SPOT },
  [c.C_V_MSX_DERIVATIVES]: { api: c.C_S_MCXSX_CURR, underlying: c.C_S_MCXSX_SPOT },
  [c.C_V_MSX_CASH]: { api: c.C_S_MCXSX_EQ_API, underlying: c.C_S_MCXSX_EQ, equity: true },
  [c.C_V_MSX_FAO]: { api: c.C_S_MCXSX_DERV, underlying: c.C_S_MCXSX_EQ, equity: true },
  [c.C_V_MSX_SPOT]: { api: c.C_S_MCXSX_SPOT, underlying: c.C_S_MCXSX_SPOT },
  [c.C_V_NSX_DERIVATIVES]: { api: c.C_S_NSX_DERV, underlying: c.C_S_NSX_SPOT },
  [c.C_V_NSX_SPOT]: { api: c.C_S_NSX_SPOT, underlying: c.C_S_NSX_SPOT },
  [c.C_V_BSECDX_DERIVATIVES]: { api: c.C_S_BSECDX_DERV, underlying: c.C_S_BSECDX_SPOT },
  [c.C_V_BSECDX_SPOT]: { api: c.C_S_BSECDX_SPOT, underlying: c.C_S_BSECDX_SPOT },
  [c.C_V_BSECOMM_DERIVATIVES]: { api: c.C_S_BSE_COMM, underlying: c.C_S_BSE_COMM },
  [c.C_V_NSECOMM_DERIVATIVES]: { api: c.C_S_NSE_COMM, underlying: c.C_S_NSE_COMM },
}

type SegmentId = number | string

/** The gateway's name of a segment; `getExchangeName` of `clsTradingMethod` gives the text that a person reads. */
export const getExchangeName = (segment: SegmentId) => (names[Number(segment)]?.api ?? '').trim()
export const getAssetExchangeName = (segment: SegmentId) => (names[Number(segment)]?.underlying ?? '').trim()
export const getScripSegmentType = (segment: SegmentId) => names[Number(segment)]?.equity ?? false

const indexSegments: Record<string, number> = {
  [c.C_S_NSE_EXCHANGE_TEXT]: c.C_V_NSE_CASH,
  [c.C_S_BSE_EXCHANGE_TEXT]: c.C_V_BSE_CASH,
  [c.C_S_MCX_EXCHANGE_TEXT]: c.C_V_MCX_SPOT,
  [c.C_S_NCDEX_EXCHANGE_TEXT]: c.C_V_NCDEX_SPOT,
  [c.C_S_MSX_EXCHANGE_TEXT]: c.C_V_MSX_CASH,
  [c.C_S_NSX_EXCHANGE_TEXT]: c.C_V_NSX_SPOT,
  [c.C_S_BSECDX_EXCHANGE_TEXT]: c.C_V_BSECDX_SPOT,
  [c.C_S_NSEL_EXCHANGE_TEXT]: c.C_V_NSEL_SPOT,
  [c.C_S_DSE_EXCHANGE_TEXT]: c.C_V_DSE_CASH,
  [c.C_S_NMCE_EXCHANGE_TEXT]: c.C_V_NMCE_DERIVATIVES,
  [c.C_S_BFX_EXCHANGE_TEXT]: c.C_V_BFX_SPOT,
  [c.C_S_DGCX_EXCHANGE_TEXT]: c.C_V_DGCX_SPOT,
  [c.C_S_UCX_EXCHANGE_TEXT]: c.C_V_UCX_SPOT,
  [c.C_S_OTSTXT_EXCHANGE_TEXT]: c.C_V_OFS_IPO_BONDS,
}

/** The segment in which an exchange's indices are quoted; -1 for an unknown exchange. */
export const getMarketSegmentIdForIndex = (exchange: string) => indexSegments[exchange] ?? -1

const spotOf: [derivatives: number, spot: number][] = [
  [c.C_V_MAPPED_NSE_DERIVATIVES, c.C_V_MAPPED_NSE_CASH],
  [c.C_V_MAPPED_BSE_DERIVATIVES, c.C_V_MAPPED_BSE_CASH],
  [c.C_V_MAPPED_MCX_DERIVATIVES, c.C_V_MAPPED_MCX_SPOT],
  [c.C_V_MAPPED_NCDEX_DERIVATIVES, c.C_V_MAPPED_NCDEX_SPOT],
  [c.C_V_MAPPED_MSX_DERIVATIVES, c.C_V_MAPPED_MSX_SPOT],
]

/** Whoever may trade the contracts of a market may see the market beneath them. */
export const includeSpotMarket = (mask: number) =>
  spotOf.reduce((all, [derivatives, spot]) => (mask & derivatives ? all | spot : all), mask)
