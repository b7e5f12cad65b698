import type { LiveDataOperation } from '@/core/constants/feed/live-data-operations'
import { clsBestFiveRequest, clsScripDetail, clsScripKey, clsTouchlineRequest } from '@/core/records'
import { g } from '@/core/state'
import type { clsBestFiveResponse, clsTouchlineResponse } from '../records'

/** The record that each purpose delivers. */
export interface Quotes {
  /** Last price, best bid and offer, the day's range, volume. */
  touchline: clsTouchlineResponse
  /** The touchline of an index. */
  index: clsTouchlineResponse
  /** The best five bids and offers. Guests get none. */
  depth: clsBestFiveResponse
}
export type Purpose = keyof Quotes
export type Quote = Quotes[Purpose]

interface Subscription {
  /** Subscribes to scrips, or unsubscribes from them. */
  request(operation: LiveDataOperation, scrips: clsScripKey[], fullLtp: boolean): void
  /** The topic on which the quotes are published. */
  topic: 'MTLRES' | 'B5RES'
}

function requestTouchlines(OperationType: LiveDataOperation, ScripList: clsScripKey[], FullLtpReq: boolean) {
  const request = Object.assign(new clsTouchlineRequest(), { OperationType, ScripList, FullLtpReq })
  g.pubsub.publish('MTLREQ', request)
}

function requestDepth(OperationType: LiveDataOperation, scrips: clsScripKey[]) {
  for (const scripDet of scrips) {
    const Scrip = Object.assign(new clsScripDetail(), { scripDet })
    const request = Object.assign(new clsBestFiveRequest(), { Scrip, OperationType })
    request.ByPassRequestStore = false
    g.pubsub.publish('B5REQ', request)
  }
}

export const subscriptions: Record<Purpose, Subscription> = {
  touchline: { request: requestTouchlines, topic: 'MTLRES' },
  index: { request: requestTouchlines, topic: 'MTLRES' },
  depth: { request: requestDepth, topic: 'B5RES' },
}

/** Marks a key as an index: for guests, indices and shares come from different services. */
export const indexKey = (key: clsScripKey) =>
  Object.assign(new clsScripKey(key.MktSegId, key.token), { isIndex: true, sIndexDesc: key.sIndexDesc })
