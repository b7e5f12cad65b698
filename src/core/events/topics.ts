import type { clsBestFiveRequest, clsTouchlineRequest } from '@/core/records'

/** What each topic carries. Any other text is a topic too, with whatever its two ends agree on. */
export interface Topics {
  MTLREQ: clsTouchlineRequest
  LTLREQ: clsTouchlineRequest
  B5REQ: clsBestFiveRequest
}

export type Topic = keyof Topics | (string & {})
export type Payload<T extends string> = T extends keyof Topics
  ? Topics[T] extends void
    ? []
    : [payload: Topics[T]]
  : [payload?: unknown]
