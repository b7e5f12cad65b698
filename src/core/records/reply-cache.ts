/** How long the replies of some addresses may be used again. */
export interface CacheRoute {
  id: string
  /** Applies to every address that contains this text. */
  url: string
  ttl: number
  unit: 's' | 'm' | 'h' | 'd'
  /** A reply kept under another version of the route is dropped. */
  flushId: string
  /** "db" keeps the replies on the phone too. */
  type: string
  reqDiff?: unknown
}

export interface CachedReply {
  status: number
  statusText: string
  url: string
  headers?: Record<string, string>
  body: unknown
}

/** One kept reply, under the caller's full address without the reset marker. */
export interface CacheEntry extends Omit<CacheRoute, 'id'> {
  response: CachedReply
  cachedTime: Date
}
