import { toastservice } from '@/core/dialogs'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { clsTradingMethod } from '@/market'
import { toDecimals, toNumber } from '@/market/figures/numbers'
import { pivotsOf } from '@/market/pivot-point'
import { fetchScripInformation } from '@/services/scrips/information'

export interface PivotLevel {
  point: string
  value: string
}

/** The value that an alert waits for: typed, or taken from the scrip's pivot levels. */
export class AmountEntry extends Model {
  /** "Volume" when the alert watches a quantity. */
  label: 'Amount' | 'Volume' = 'Amount'
  selectedPrice = ''
  /** The decimals of the scrip's prices. */
  priceFormat = 2
  pivotPoints: PivotLevel[] = []
  /** The name of the level that was taken; "" for none. */
  selectedPivotPoint = ''
  showPivotpopup = false
  /** Counts the scrips, so that a late reply gives none the levels of another. */
  private turn = 0

  get decimalExist() {
    return this.label === 'Amount'
  }

  /** Begins with a value and loads the scrip's levels. Without them a price can still be typed. */
  async begin(scrip: clsScripDetail, value = '') {
    this.beginWithoutLevels(value)
    const { turn } = this
    const { MktSegId } = scrip.scripDet
    this.priceFormat = clsTradingMethod.quoteDecimals(String(scrip.DecimalLocator), MktSegId)
    const day = await fetchScripInformation(scrip)
    const pivots = day && pivotsOf(day, this.priceFormat)
    if (!pivots || turn !== this.turn) return
    this.pivotPoints = [
      { point: 'S1', value: pivots.support1 },
      { point: 'S2', value: pivots.support2 },
      { point: 'S3', value: pivots.support3 },
      { point: 'Pivot', value: pivots.pivotPoint },
      { point: 'R1', value: pivots.resistance1 },
      { point: 'R2', value: pivots.resistance2 },
      { point: 'R3', value: pivots.resistance3 },
    ]
  }

  beginWithoutLevels(value: string) {
    this.turn++
    this.clear()
    this.selectedPrice = value
    this.pivotPoints = []
  }

  clear() {
    this.selectedPrice = ''
    this.selectedPivotPoint = ''
  }

  /** A typed price is no longer that of the level. */
  type(text: string) {
    this.selectedPivotPoint = ''
    this.selectedPrice = text.trim().replace(/^0+/, '')
  }

  /** ".5" → "0.50" */
  tidy() {
    if (!this.decimalExist || !this.selectedPrice) return
    const amount = toNumber(this.selectedPrice)
    this.selectedPrice = Number.isNaN(amount) ? '' : toDecimals(amount, this.priceFormat)
  }

  togglePivots(isOpen: boolean) {
    this.showPivotpopup = isOpen
  }

  priceAt(point: string) {
    return this.pivotPoints.find((level) => level.point === point)?.value ?? ''
  }

  pick(point: string) {
    this.selectedPivotPoint = point
    this.selectedPrice = this.priceAt(point)
  }

  /** Refuses what is not a number above 0: an alert "above 0" would fire at once. */
  isGiven() {
    if (Number(this.selectedPrice) > 0) return true
    toastservice.showAtBottom(`${this.label} cannot be zero`)
    return false
  }
}
