import { whenClientLeaves } from '@/core/sync'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { path, query } from '../gateway'
import type { EUINMaster, Folio, MFSchemeRow, MFSIPSchemeRow, SchemeFilter } from '../records'
import { get } from './calls'

/** Schemes, page by page. */
export const getSchemeMaster = (filter: SchemeFilter) => {
  const { amcCode, schemeType, schemeCode, optCode, lstUpdtTime, schemeName, txtSchemeCode } = filter
  const { pageNo, pageSize } = filter
  return get<MFSchemeRow[], { total_count: number }>(
    'getSchemeMaster',
    `v1/mutualfund/master/scheme${query({
      amcCode,
      schemeType,
      schemeCode,
      optCode,
      lstUpdtTime,
      schemeName,
      txtSchemeCode,
      pageNo,
      pageSize,
    })}`,
  )
}

/** The systematic plans that a scheme offers. */
export const getSIPSchemeInfo = (
  schemecode: Numeric = '',
  amccode: Numeric = '',
  schemetoken: Numeric = '',
  lastupdatetime = '',
) =>
  get<MFSIPSchemeRow[]>(
    'getSIPSchemeInfo',
    path`${g.versionId}/mutualfund/master/sip-scheme` +
      query({ schemecode, amccode, schemetoken, lastupdatetime }),
  )

/** Asked for once in a session: what is there stays until the client leaves. */
function master<Data extends object>(method: string, address: () => string, none: () => Data) {
  let kept = none()
  whenClientLeaves(() => (kept = none()))
  return async () => {
    if (Object.keys(kept).length) return kept
    const user = g.User
    const reply = await get<Data>(method, address())
    if (reply.status !== 'success') return none()
    const data = reply.data ?? none()
    // A late reply is the former client's.
    if (user === g.User) kept = data
    return data
  }
}

export const getEUINMaster = master<EUINMaster>(
  'getEUINMaster',
  () => path`${g.versionId}/mutualfund/euincode`,
  () => ({}),
)

export const getFOLIOMaster = master<Folio[]>(
  'getFOLIOMaster',
  () => path`${g.versionId}/mutualfund/master/folio` + query({ AMCCode: '' }),
  () => [],
)
