import type { clsScripDetail, HoldingSummary } from '@/core/records'
import type { MarketEvent } from '@/core/state'
import { clsCommunicatorProvider, type Tick } from '@/feed'

/** A scrip of the shown list. Its live texts are those of its tick, which changes by itself. */
export class WatchlistRow {
  /** The scrip's events, the first is shown. */
  hots: readonly MarketEvent[] = []
  /** What the client holds of the share. */
  holding?: HoldingSummary

  constructor(
    readonly scripDetail: clsScripDetail,
    readonly tick: Tick,
  ) {}

  get key() {
    return `${this.scripDetail.scripDet.MktSegId}_${this.scripDetail.scripDet.token}`
  }
  /** The last quote whole, as the feed keeps it: to read, not to hold. */
  get quote() {
    return clsCommunicatorProvider.getCachedTouchLineResponse(this.scripDetail.scripDet.toString())
  }
  get LTP() {
    return this.tick.LTP
  }
}
