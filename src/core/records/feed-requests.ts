import { ADD } from '@/core/constants'
import { clsScripDetail } from './scrip-detail'
import type { clsScripKey } from './scrip-key'

/** Asks the feed for the last price, best bid and offer, and the day's range of a list of instruments. */
export class clsTouchlineRequest {
  /** `ADD` or `REMOVE`. */
  OperationType = 0
  ScripList: clsScripKey[] = []
  /** True sends the list as it is, without counting subscribers. */
  BypassRequestStore = false
  /** True leaves the cumulative open interest out. */
  FullLtpReq = false
}

/** Asks the feed for the market depth of one instrument. */
export class clsBestFiveRequest {
  Scrip = new clsScripDetail()
  OperationType = ADD
  ByPassRequestStore = true
}
