import type { ScripMasterRow } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { answersFromPhone } from './download'
import { askGateway, getScripbyHttp, type GatewayAnswer } from './gateway'
import { onPhone } from './phone'
import { getSortedScrips } from './ranking'
import {
  finished,
  type ExpiryBucket,
  type OptionAggregation,
  type OptionExpiryRow,
  type ScripRow,
} from './rows'

type Numeric = number | string

/** The parameters of a query: values for the scrip master on the phone, and the same request for the gateway. */
export interface ScripRequest {
  /** In capitals; a screen may put one scope behind it: "RELI EQUITIES". */
  sSearchText?: string
  /** Further filters: "OPT*", or an exchange and a scope, "MCX FUT". */
  otherParam?: string
  /** How many hits to skip. */
  pageNo?: number
  /** How many are wanted. */
  recordTo?: number
  /** The sum of the mapped ids of the segments that hits may come from; -1 for all. */
  viewAllowed?: Numeric
  /** Leaves indices out. */
  removeIndex?: boolean
  sSymbol?: string
  /** An instrument, or how its name begins: "FUT". */
  sInstrumentName?: string
  nExpiryDate1?: string
  nAssetToken?: Numeric
  sISINCode?: string
  /** `mkt` is the gateway's name of the segment. */
  scrips?: readonly { mkt: string; token: Numeric }[]
  /** The end of the gateway's address, its texts percent-encoded. */
  urlpath?: string
  /** For the queries that send a body instead. */
  reqbody?: object
}

interface Answers {
  getScripLookUp: ScripMasterRow[]
  getScripLookUpSeg: ScripMasterRow[]
  getDistinctExpiry: OptionExpiryRow[]
  getDistinctExpirybyToken: ExpiryBucket[]
  getScripFromInstrumentAndExchange: ScripMasterRow[]
  getScripFromInstandExchange: ScripMasterRow[]
  getScripbyISIN: ScripMasterRow[]
  getScripbyAssetToken: ScripMasterRow[]
  getScripbytokenandMktSegId: ScripMasterRow[]
}
export type ScripMasterQuery = keyof Answers
export type ScripQueries = { [Q in ScripMasterQuery]: (request: ScripRequest) => Promise<Answers[Q]> }

type RowQuery = Exclude<ScripMasterQuery, 'getDistinctExpiry' | 'getDistinctExpirybyToken'>

/**
 * Runs one of the instrument queries: on the phone while it has the whole scrip master, else on the gateway. Rejects when
 * that fails: the user would read an empty result as "there is no such instrument".
 */
export async function getScrips(
  query: 'getDistinctExpiry',
  request: ScripRequest,
): Promise<OptionExpiryRow[] | { aggregations: OptionAggregation[] }>
export async function getScrips(
  query: 'getDistinctExpirybyToken',
  request: ScripRequest,
): Promise<ExpiryBucket[]>
export async function getScrips(query: RowQuery, request: ScripRequest): Promise<ScripRow[]>
export async function getScrips(query: ScripMasterQuery, request: ScripRequest) {
  const answer = await ask(query, request)
  return isExpiries(query) ? answer : inOrder(query, request, (answer as ScripMasterRow[]).map(finished))
}

const isExpiries = (query: ScripMasterQuery) =>
  query === 'getDistinctExpiry' || query === 'getDistinctExpirybyToken'

async function ask(
  query: ScripMasterQuery,
  request: ScripRequest,
): Promise<GatewayAnswer | OptionExpiryRow[]> {
  if (answersFromPhone()) {
    try {
      const found = await onPhone[query](request)
      const isMissing = request.scrips?.length === 1 && !asNamed(request, found as ScripRow[]).length
      // It may have been listed after this master was made. Longer lists would only wait for expired contracts.
      return isMissing ? await getScripbyHttp(query, request) : found
    } catch (error) {
      // A new master may be taking the place of this one just now.
      console.error(`${query} is left to the gateway:`, error)
    }
  }
  return askGateway(query, request)
}

/** Callers take the first row or pair rows up, so the order must not depend on the source. */
function inOrder(query: ScripMasterQuery, request: ScripRequest, rows: ScripRow[]) {
  if (query === 'getScripLookUp') return rows
  if (query === 'getScripbytokenandMktSegId') return asNamed(request, rows)
  return getSortedScrips(rows, request.sSymbol ?? '')
}

/** One row for each scrip, in the order of the request. */
function asNamed({ scrips = [] }: ScripRequest, rows: ScripRow[]) {
  const found = new Map(rows.map((row) => [`${row.nMarketSegmentId}_${row.nToken}`, row]))
  const keys = scrips.map(({ mkt, token }) => {
    const segment = clsTradingMethod.getMktSegFromApiExchangeName(mkt)
    return `${clsTradingMethod.getMappedMarketSegmentId(segment)}_${token}`
  })
  return [...new Set(keys)].flatMap((key) => found.get(key) ?? [])
}
