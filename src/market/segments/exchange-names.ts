import { clsConstants as c } from '@/core/constants'
import { toWhole, type Numeric } from '../figures/numbers'
import { segmentOfId, segments } from './segments'

/**
 * The text beside a scrip: "NSE"; "" for a segment without one. Takes segment ids as numbers only, like its two
 * neighbours. `getExchangeName` of `CommonMethods` gives the gateway's name instead.
 */
export const getExchangeName = (segment: Numeric) => known(segment)?.exchange ?? ''
export const getExchangeColor = (segment: Numeric) => known(segment)?.colour ?? 'nse'
export const getExchangeNameDesc = (segment: Numeric) => known(segment)?.description ?? ''

const known = (segment: Numeric) => (typeof segment === 'number' ? segmentOfId(segment) : undefined)

/** How the gateway and the corporate-data server name a segment: "NSE_EQ"; "" when they don't know it. */
export const getApiExchangeName = (segment: Numeric) => segmentOfId(toWhole(segment))?.gatewayName ?? ''

const idsByName = new Map<string, number>([
  ...segments
    .filter(({ gatewayName }) => gatewayName)
    .map(({ gatewayName, id }) => [gatewayName, id] as const),
  // Names that come in but never go out.
  [c.C_S_COMBINED_CASH, c.C_V_COMBINED_CASH],
  [c.C_S_COMBINED_FNO, c.C_V_COMBINED_FNO],
  [c.C_S_COMBINED_CDS, c.C_V_COMBINED_CDS],
  [c.C_S_MUTUAL_FUND, c.C_V_MUTUAL_FUND],
  // Older replies carry the descriptions of these segments.
  [c.C_S_NSEL_SPTCOM_DESC, c.C_V_NSEL_DERIVATIVES],
  [c.C_S_MCXSX_FUTURES_DESC, c.C_V_MSX_DERIVATIVES],
  [c.C_S_MCXSX_EQUITIES_DESC, c.C_V_MSX_CASH],
  [c.C_S_MCXSX_FAO_DESC, c.C_V_MSX_FAO],
  [c.C_S_DSE_EQUITIES_DESC, c.C_V_DSE_CASH],
  [c.C_S_NSX_FUTURES_DESC, c.C_V_NSX_DERIVATIVES],
  [c.C_S_BSECDX_FUTURES_DESC, c.C_V_BSECDX_DERIVATIVES],
])

/** The segment that a reply names: "NSE_EQ" → NSE cash; -1 for an unknown name. */
export const getMktSegFromApiExchangeName = (name: string) => idsByName.get(name) ?? -1
