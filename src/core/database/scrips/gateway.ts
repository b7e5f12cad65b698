import { HttpService } from '@/core/http'
import type { ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import type { ScripMasterQuery, ScripRequest } from './queries'
import type { ExpiryBucket, OptionAggregation } from './rows'

interface SearchReply {
  status?: unknown
  result?: {
    hits?: { hits?: { _source: ScripMasterRow }[] }
    aggregations?: { optsym?: { buckets?: OptionAggregation[] } }
  }
}

interface ListReply {
  status?: unknown
  result?: ScripMasterRow[]
}

export type GatewayAnswer = ScripMasterRow[] | ExpiryBucket[] | { aggregations: OptionAggregation[] }

/**
 * Runs a query on the gateway. Rejects when the request fails or the reply has no result: a refusal does not mean
 * that there are no such instruments. The text in `urlpath` is encoded already.
 */
export async function askGateway(
  query: ScripMasterQuery,
  { urlpath, reqbody }: ScripRequest,
): Promise<GatewayAnswer> {
  if (query === 'getScripLookUpSeg' || !(urlpath || reqbody)) return []
  const path = `${g.Nontransactional}${g.LocalComId}${g.versionId}/${query}`
  if (!urlpath) {
    const { status, result } = await HttpService.postJson<ListReply>(g.VirtualDirectory, path, reqbody)
    if (!Array.isArray(result)) throw new Error(`The gateway has refused ${query}`)
    return status ? result : []
  }
  const { status, result } = await HttpService.getJson<SearchReply>(g.VirtualDirectory, `${path}/${urlpath}`)
  if (!result?.hits) throw new Error(`The gateway has refused ${query}`)
  if (!status) return []
  const aggregations = result.aggregations?.optsym?.buckets ?? []
  if (query === 'getDistinctExpiry') return aggregations.length ? { aggregations } : []
  if (query === 'getDistinctExpirybyToken') return expiriesOf(aggregations[0])
  return (result.hits.hits ?? []).map(({ _source }) => _source)
}

const expiriesOf = (underlying?: OptionAggregation): ExpiryBucket[] =>
  (underlying?.optexp.buckets ?? []).map((bucket, i) =>
    i ? bucket : { ...bucket, sSymbol: underlying!.key.symbol },
  )

/** Like `askGateway`, but a failure returns an empty list. */
export const getScripbyHttp = (query: ScripMasterQuery, request: ScripRequest): Promise<GatewayAnswer> =>
  askGateway(query, request).catch(() => [])
