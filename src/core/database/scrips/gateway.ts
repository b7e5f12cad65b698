import { HttpService } from '@/core/http'
import { record, rows, text, token, typed, type Kind } from '@/core/kinds'
import type { ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import type { ScripMasterQuery, ScripRequest } from './queries'
import type { ExpiryBucket, OptionAggregation } from './rows'

/** A number that is missing becomes "", which is how masters write that there is none. */
const scripRow: Kind<ScripMasterRow> = record({
  nMarketSegmentId: token,
  nToken: token,
  sSymbol: text,
  sSeries: typed,
  sInstrumentName: text,
  nExpiryDate: token,
  sOptionType: text,
  nRegularLot: token,
  nPriceTick: token,
  nPriceBdAttribute: token,
  sSecurityDesc: text,
  sISINCode: text,
})

const expiries: Kind<ExpiryBucket[]> = (value) => rows(record({ key: text }))(value).filter(({ key }) => key)
const underlying: Kind<OptionAggregation> = record({
  key: record({ symbol: text, exchange: text, desc: text }),
  optexp: record({ buckets: expiries }),
})

interface SearchReply {
  status?: unknown
  result?: {
    hits?: { hits?: ({ _source?: unknown } | null)[] | null }
    aggregations?: { optsym?: { buckets?: unknown } | null } | null
  }
}

interface ListReply {
  status?: unknown
  result?: unknown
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
    return status ? rows(scripRow)(result) : []
  }
  const { status, result } = await HttpService.getJson<SearchReply>(g.VirtualDirectory, `${path}/${urlpath}`)
  if (!result?.hits) throw new Error(`The gateway has refused ${query}`)
  if (!status) return []
  const aggregations = rows(underlying)(result.aggregations?.optsym?.buckets)
  if (query === 'getDistinctExpiry') return aggregations.length ? { aggregations } : []
  if (query === 'getDistinctExpirybyToken') return expiriesOf(aggregations[0])
  return rows(scripRow)(result.hits.hits?.map((hit) => hit?._source))
}

const expiriesOf = (options?: OptionAggregation): ExpiryBucket[] =>
  (options?.optexp.buckets ?? []).map((bucket, i) =>
    i ? bucket : { ...bucket, sSymbol: options!.key.symbol },
  )

/** Like `askGateway`, but a failure returns an empty list. */
export const getScripbyHttp = (query: ScripMasterQuery, request: ScripRequest): Promise<GatewayAnswer> =>
  askGateway(query, request).catch(() => [])
