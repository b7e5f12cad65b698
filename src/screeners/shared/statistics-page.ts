import { markRaw } from 'vue'
import { keepToday } from '@/account/changes'
import { Screen } from '@/core/screen'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { replace } from '@/ui/stack'
import type { ScreenerParam } from '../screeners.routes'

/** A list of market statistics, which can be searched. `StatisticsFrame` is the frame of its view. */
export abstract class StatisticsScreen<Row> extends Screen {
  showSearch = false
  /** The title has moved from below the toolbar into it. */
  showExpandHeader = false
  private readonly renewDay = keepToday(this, this.beginDay)

  protected abstract readonly param: ScreenerParam | undefined
  /** What has been loaded so far, for the search. */
  abstract readonly found: readonly Row[]
  /** Starts again for the current choices. The old rows go at once, as they answer another question. */
  abstract load(): Promise<void>

  get group() {
    return this.param?.scannerItem
  }

  /** A link may open the screen without a group; the user can then choose one. */
  onCreate(): unknown {
    return this.group ? this.load() : replace('screener-main')
  }

  onWillEnter() {
    return this.renewDay()
  }

  /** A night has passed: there may be new rows, and what was of today is of yesterday. */
  protected beginDay() {
    return this.load()
  }

  showSearchPopup(isOpen = true) {
    this.showSearch = isOpen
  }

  scrollContent(top: number) {
    if (top > 130) this.showExpandHeader = true
    else if (top < 50) this.showExpandHeader = false
  }
}

/** Statistics whose rows come all at once. */
export abstract class StatisticsPage<Row> extends StatisticsScreen<Row> {
  rows: Loaded<Row[]> = loading()
  private turn = 0

  protected abstract readonly failure: string
  protected abstract read(): Promise<Row[]>

  get found() {
    return this.rows.data ?? []
  }

  async load() {
    const turn = ++this.turn
    this.rows = loading()
    const rows = await this.read().then((found) => ready(markRaw(found)), failed<Row[]>(this.failure))
    if (turn === this.turn) this.rows = rows
  }
}
