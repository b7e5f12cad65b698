import { rows, type Kind } from '@/core/kinds'
import { g } from '@/core/state'
import { whenClientLeaves } from '@/core/sync'
import type { Numeric } from '@/market/figures/numbers'
import { path, query } from '../gateway'
import type { SchemeFilter } from '../records'
import { euinMaster, folio, fundScheme, planTerms, schemeCount } from '../records/mutual-funds/fund-schemes'
import { get } from './calls'

/** Schemes, page by page. */
export const getSchemeMaster = (filter: SchemeFilter) => {
  const { amcCode, schemeType, schemeCode, optCode, lstUpdtTime, schemeName, txtSchemeCode } = filter
  const { pageNo, pageSize } = filter
  return get(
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
    { data: rows(fundScheme), metadata: schemeCount },
  )
}

/** The systematic plans that a scheme offers. */
export const getSIPSchemeInfo = (
  schemecode: Numeric = '',
  amccode: Numeric = '',
  schemetoken: Numeric = '',
  lastupdatetime = '',
) =>
  get(
    'getSIPSchemeInfo',
    path`${g.versionId}/mutualfund/master/sip-scheme` +
      query({ schemecode, amccode, schemetoken, lastupdatetime }),
    { data: rows(planTerms) },
  )

/** Asked for once in a session: what is there stays until the client leaves. A refusal and no data read as `none`. */
function master<Data extends object>(method: string, address: () => string, data: Kind<Data>) {
  const none = () => data(undefined)
  let kept: Data | undefined
  whenClientLeaves(() => (kept = undefined))
  return async () => {
    if (kept) return kept
    const user = g.User
    const reply = await get(method, address(), { data })
    if (reply.status !== 'success' || !reply.data) return none()
    const isEmpty = Array.isArray(reply.data) && !reply.data.length
    // A late reply is the former client's.
    if (!isEmpty && user === g.User) kept = reply.data
    return reply.data
  }
}

export const getEUINMaster = master(
  'getEUINMaster',
  () => path`${g.versionId}/mutualfund/euincode`,
  euinMaster,
)

export const getFOLIOMaster = master(
  'getFOLIOMaster',
  () => path`${g.versionId}/mutualfund/master/folio` + query({ AMCCode: '' }),
  rows(folio),
)
