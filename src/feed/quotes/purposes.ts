import type { LiveDataOperation } from '@/core/constants/live-data-operations'
import { clsBestFiveRequest, clsScripDetail, clsScripKey, clsTouchlineRequest } from '@/core/records'
import { g } from '@/core/state'
import type { clsBestFiveResponse, clsTouchlineResponse } from '../records'

/** What each purpose brings. */
export interface Quotes {
  /** Last price, best bid and offer, the day's range, volume. */
  touchline: clsTouchlineResponse
  /** The same of an index. */
  index: clsTouchlineResponse
  /** The best five bids and offers. Guests get none. */
  depth: clsBestFiveResponse
}
export type Purpose = keyof Quotes
export type Quote = Quotes[Purpose]

interface Road {
  /** Asks the feed for scrips, or gives them back. */
  ask(what: LiveDataOperation, scrips: clsScripKey[], fullLtp: boolean): void
  /** Where the answers are published. */
  answers: 'MTLRES' | 'B5RES'
}

function askForTouchlines(OperationType: LiveDataOperation, ScripList: clsScripKey[], FullLtpReq: boolean) {
  const request = Object.assign(new clsTouchlineRequest(), { OperationType, ScripList, FullLtpReq })
  g.pubsub.publish('MTLREQ', request)
}

function askForDepth(OperationType: LiveDataOperation, scrips: clsScripKey[]) {
  for (const scripDet of scrips) {
    const Scrip = Object.assign(new clsScripDetail(), { scripDet })
    const request = Object.assign(new clsBestFiveRequest(), { Scrip, OperationType })
    request.ByPassRequestStore = false
    g.pubsub.publish('B5REQ', request)
  }
}

export const roads: Record<Purpose, Road> = {
  touchline: { ask: askForTouchlines, answers: 'MTLRES' },
  index: { ask: askForTouchlines, answers: 'MTLRES' },
  depth: { ask: askForDepth, answers: 'B5RES' },
}

/** Guests get an index from another service than a share, so its key has to say what it is. */
export const indexKey = (key: clsScripKey) =>
  Object.assign(new clsScripKey(key.MktSegId, key.token), { isIndex: true, sIndexDesc: key.sIndexDesc })
