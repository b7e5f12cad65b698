import { clsConstants } from '@/core/constants'

/** Segment ids of the app and the ids under which the back end knows the same segments. */
const mappedIds = new Map<number, number>([
  [clsConstants.C_V_NSE_CASH, clsConstants.C_V_MAPPED_NSE_CASH],
  [clsConstants.C_V_NSE_DERIVATIVES, clsConstants.C_V_MAPPED_NSE_DERIVATIVES],
  [clsConstants.C_V_BSE_CASH, clsConstants.C_V_MAPPED_BSE_CASH],
  [clsConstants.C_V_BSE_DERIVATIVES, clsConstants.C_V_MAPPED_BSE_DERIVATIVES],
  [clsConstants.C_V_MCX_DERIVATIVES, clsConstants.C_V_MAPPED_MCX_DERIVATIVES],
  [clsConstants.C_V_MCX_SPOT, clsConstants.C_V_MAPPED_MCX_SPOT],
  [clsConstants.C_V_NCDEX_DERIVATIVES, clsConstants.C_V_MAPPED_NCDEX_DERIVATIVES],
  [clsConstants.C_V_NCDEX_SPOT, clsConstants.C_V_MAPPED_NCDEX_SPOT],
  [clsConstants.C_V_NSEL_DERIVATIVES, clsConstants.C_V_MAPPED_NSEL_DERIVATIVES],
  [clsConstants.C_V_NSEL_SPOT, clsConstants.C_V_MAPPED_NSEL_SPOT],
  [clsConstants.C_V_MSX_DERIVATIVES, clsConstants.C_V_MAPPED_MSX_DERIVATIVES],
  [clsConstants.C_V_MSX_SPOT, clsConstants.C_V_MAPPED_MSX_SPOT],
  [clsConstants.C_V_MSX_CASH, clsConstants.C_V_MAPPED_MSX_CASH],
  [clsConstants.C_V_MSX_FAO, clsConstants.C_V_MAPPED_MSX_FAO],
  [clsConstants.C_V_NSX_DERIVATIVES, clsConstants.C_V_MAPPED_NSX_DERIVATIVES],
  [clsConstants.C_V_NSX_SPOT, clsConstants.C_V_MAPPED_NSX_SPOT],
  [clsConstants.C_V_BSECDX_DERIVATIVES, clsConstants.C_V_MAPPED_BSECDX_DERIVATIVES],
  [clsConstants.C_V_BSECDX_SPOT, clsConstants.C_V_MAPPED_BSECDX_SPOT],
  [clsConstants.C_V_NSECOMM_DERIVATIVES, clsConstants.C_V_MAPPED_NSECOMM_DERIVATIVES],
  [clsConstants.C_V_BSECOMM_DERIVATIVES, clsConstants.C_V_MAPPED_BSECOMM_DERIVATIVES],
  [clsConstants.C_V_NMCE_DERIVATIVES, clsConstants.C_V_MAPPED_NMCE_DERIVATIVES],
  [clsConstants.C_V_DSE_CASH, clsConstants.C_V_MAPPED_DSE_CASH],
  [clsConstants.C_V_UCX_DERIVATIVES, clsConstants.C_V_MAPPED_UCX_DERIVATIVES],
  [clsConstants.C_V_UCX_SPOT, clsConstants.C_V_MAPPED_UCX_SPOT],
  [clsConstants.C_V_DGCX_DERIVATIVES, clsConstants.C_V_MAPPED_DGCX_DERIVATIVES],
  [clsConstants.C_V_DGCX_SPOT, clsConstants.C_V_MAPPED_DGCX_SPOT],
  [clsConstants.C_V_BFX_DERIVATIVES, clsConstants.C_V_MAPPED_BFX_DERIVATIVES],
  [clsConstants.C_V_BFX_SPOT, clsConstants.C_V_MAPPED_BFX_SPOT],
  [clsConstants.C_V_OFS_IPO_BONDS, clsConstants.C_V_MAPPED_OFS_IPO_BONDS],
])

/**
 * The identity of an instrument: its market segment and its token there. The two ids are plain properties,
 * because keys are stored as JSON (order carts, for one) and come back through `Object.assign`.
 */
export class clsScripKey {
  /** True, 1 or "Y" for an index; index lists copy their own flag. */
  isIndex: boolean | number | string = false
  sIndexDesc = ''
  isGlobal = '0'
  token: string | number = ''
  nToken = ''
  declare _MktSegId?: number
  declare _MapMktSegId?: number

  constructor(segment?: number | string, token: string | number = '') {
    this.token = token
    if (segment !== undefined) this.MktSegId = segment
  }

  /** The app's own segment id; 0 while none has been given. */
  get MktSegId(): number {
    return this._MktSegId ?? 0
  }

  set MktSegId(segment: number | string) {
    this._MktSegId = wholeNumber(segment)
    this._MapMktSegId = this.getMappedMarketSegmentId(segment)
  }

  /** The back end's id of the same segment, -1 when it has none. */
  get MapMktSegId(): number {
    return this._MapMktSegId ?? -1
  }

  getMappedMarketSegmentId(segment: number | string) {
    return mappedIds.get(wholeNumber(segment)) ?? -1
  }

  /** "1-1-2885": the name under which the feed counts and keeps an instrument. */
  toString() {
    return [this._MktSegId, this._MapMktSegId, this.token]
      .map(String)
      .filter((part) => part.trim() && part !== 'undefined')
      .join('-')
  }
}

function wholeNumber(value: number | string) {
  const text = String(value).trim()
  return /^-?\d+$/.test(text) ? Number(text) : -1
}
