import type { Numeric } from '@/market/numbers'

/** The corporate-data server's envelope. */
export type CDSResponse<Result = Record<string, unknown>[]> = {
  ResponseObject: {
    /** "success" when there is data. */
    type: string
    recordcount: number
    resultset: Result
  }
}

/** A reply together with the request that it answers. */
export type CDSRequestPair<Request, Result> = { req: Request; resp: CDSResponse<Result> }

/** A company's instrument on one exchange. */
export type CDSScripRef = {
  /** The token. */
  MAVOCode: Numeric
  /** The mapped segment id. */
  MarketSegmentId: number
  Symbol: string
}

/** "-" or null where the company isn't listed. */
export type CDSListings = Record<'ScripData_NSE' | 'ScripData_BSE', CDSScripRef | '-' | null>
