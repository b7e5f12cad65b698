import { clsConstants as c } from '@/core/constants'
import { segmentOfId } from '@/market/segments/segments'

/** These have a mapped id, but their scrips go without it. */
const unmapped = new Set<number>([c.C_V_ADX_CASH, c.C_V_DFM_CASH, c.C_V_ICEX_DERIVATIVES, c.C_V_MUTUAL_FUND])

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
    const id = wholeNumber(segment)
    return unmapped.has(id) ? -1 : (segmentOfId(id)?.mappedId ?? -1)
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
