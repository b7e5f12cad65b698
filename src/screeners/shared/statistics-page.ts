import { markRaw } from 'vue'
import { Screen } from '@/core/screen'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { replace } from '@/ui/stack'
import type { ScreenerParam } from '../screeners.routes'

/** A list of market statistics, which can be searched. `StatisticsFrame` is the frame of its view. */
export abstract class StatisticsPage<Row> extends Screen {
  rows: Loaded<Row[]> = loading()
  showSearch = false
  /** The title has moved from below the toolbar into it. */
  showExpandHeader = false
  private turn = 0

  protected abstract readonly param: ScreenerParam | undefined
  protected abstract readonly failure: string
  protected abstract read(): Promise<Row[]>

  get group() {
    return this.param?.scannerItem
  }

  /** A link may open the screen without a group; the user can then choose one. */
  onCreate(): unknown {
    return this.group ? this.load() : replace('screener-main')
  }

  /** Starts again for the current choices. The old rows go at once, as they answer another question. */
  async load() {
    const turn = ++this.turn
    this.rows = loading()
    const rows = await this.read().then((found) => ready(markRaw(found)), failed<Row[]>(this.failure))
    if (turn === this.turn) this.rows = rows
  }

  showSearchPopup(isOpen = true) {
    this.showSearch = isOpen
  }

  scrollContent(top: number) {
    if (top > 130) this.showExpandHeader = true
    else if (top < 50) this.showExpandHeader = false
  }
}
