import { keepFresh } from '@/account/changes'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import type { Tick } from '@/feed'
import { nonTransactionService } from '@/services'

export interface DayLineProps {
  scrip: clsScripDetail
  tick: Tick
  /** The previous close, as text. */
  close?: string
}

/** Today's prices as a line that ends at the live price. Without any, only the previous close is drawn. */
export class DayLine extends Widget<DayLineProps> {
  private past: readonly number[] = []
  /** A return to the app leaves a gap in the line, and after a night it is yesterday's. */
  private readonly refresh = keepFresh(this, () => ['markets'], this.load)

  /** The price and the market depth come first. */
  onDidEnter() {
    this.every(settings.chartMinutes * 60_000, this.addPoint)
    return this.refresh()
  }

  private async load() {
    const { scripDet, DecimalLocator } = this.props.scrip
    const points = await nonTransactionService
      .getChartData(scripDet, { locator: DecimalLocator })
      .catch(() => undefined)
    if (points) this.past = points.map(({ close }) => close)
  }

  private addPoint() {
    if (this.past.length && this.last) this.past = [...this.past, this.last]
  }

  private get last() {
    return Number(this.props.tick.LTP) || undefined
  }

  get points() {
    return this.past.length && this.last ? [...this.past, this.last] : this.past
  }

  get baseline() {
    return Number(this.props.close) || undefined
  }
}
