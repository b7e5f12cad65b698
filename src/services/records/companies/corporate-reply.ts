import { id, maybe, record, text, token, type Read } from '@/core/kinds'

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
const scripRef = record({
  /** The token. */
  MAVOCode: token,
  /** The mapped segment id. */
  MarketSegmentId: id,
  Symbol: text,
})
export type CDSScripRef = Read<typeof scripRef>

/** Undefined where the company isn't listed. */
export const listings = { ScripData_NSE: maybe(scripRef), ScripData_BSE: maybe(scripRef) }
