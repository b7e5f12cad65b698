import { markRaw } from 'vue'
import type { clsScripDetail, HoldingSummary } from '@/core/records'
import type { MarketEvent } from '@/core/state'
import type { clsTouchlineResponse, Tick } from '@/feed'

/** A scrip of the shown list. Its live texts are those of its tick, which changes by itself. */
export class WatchlistRow {
  /** The scrip's events, the first is shown. */
  hots: readonly MarketEvent[] = []
  /** What the client holds of the share. */
  holding?: HoldingSummary
  /** The last quote whole, for those who need more than the row shows. It is no reactive record. */
  quote?: clsTouchlineResponse
  readonly tick: Tick

  constructor(
    readonly scripDetail: clsScripDetail,
    tick: Tick,
  ) {
    this.tick = markRaw(tick)
  }

  get key() {
    return `${this.scripDetail.scripDet.MktSegId}_${this.scripDetail.scripDet.token}`
  }
  get LTP() {
    return this.tick.LTP
  }
  get NetChangeInRs() {
    return this.tick.NetChangeInRs
  }
  get PercNetChange() {
    return this.tick.PercNetChange
  }
  get LTPTrend() {
    return this.tick.LTPTrend
  }
}
