import { clsConstants as c } from '@/core/constants'

/** Sessions by segment id, as the gateway lists them. */
export interface MarketStatusReply {
  ResponseObject?: { objJSONData?: { Table1?: Record<string, string | number>[] } }
}

const segments = [
  c.C_V_NSE_CASH,
  c.C_V_NSE_DERIVATIVES,
  c.C_V_BSE_CASH,
  c.C_V_BSE_DERIVATIVES,
  c.C_V_MCX_DERIVATIVES,
  c.C_V_NCDEX_DERIVATIVES,
  c.C_V_NSEL_DERIVATIVES,
  c.C_V_MSX_DERIVATIVES,
  c.C_V_NSX_DERIVATIVES,
  c.C_V_MSX_CASH,
  c.C_V_MSX_FAO,
  c.C_V_MSX_FIM,
  c.C_V_DSE_CASH,
  c.C_V_NMCE_DERIVATIVES,
  c.C_V_BSE_SPOS,
  c.C_V_DGCX_DERIVATIVES,
  c.C_V_BFX_DERIVATIVES,
  c.C_V_DFM_CASH,
  c.C_V_ADX_CASH,
  c.C_V_GBOT_DERIVATIVES,
  91, // no segment of the app, but of the market status
  c.C_V_OFS_IPO_BONDS,
]

/** The gateway's table in the words of the broadcast server: "1=1|2=0|…". */
export function marketStatusText({ ResponseObject }: MarketStatusReply) {
  const table = ResponseObject?.objJSONData?.Table1?.[0] ?? {}
  return segments
    .map((segment) => `${segment}${c.C_S_NAMEVALUE_DELIMITER}${table[segment] ?? ''}`)
    .join(c.C_S_FIELD_DELIMITER)
}
