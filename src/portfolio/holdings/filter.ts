import { clsConstants as c } from '@/core/constants'
import { savedFilters } from '@/core/saved-filters'
import { Model } from '@/core/screen'
import { isUpsideDown } from '@/core/widgets/amount-range'
import type { AppliedChip } from '@/ui/components'
import {
  arranged,
  chipText,
  criterionKeys,
  fromSaved,
  isSet,
  toSaved,
  type Criteria,
  type Criterion,
  type CriterionKey,
  type Order,
  type SavedCriteria,
} from './criteria'
import type { Holding } from './holding'

const saved = savedFilters<SavedCriteria>(c.LOCAL_STORAGE_HOLDINGS_FILTER)

/** The order and the ranges of the holdings list. The orders are kept on the device for each user. */
export class HoldingsFilter extends Model {
  /** The criteria in force. */
  holdingsFilterObject: Criteria = {}
  /** What the open sheet edits. */
  tempHolding: Criteria = {}
  sortFilterPopupHolding = false

  constructor(private readonly onChange: () => void) {
    super()
  }

  get chips(): AppliedChip[] {
    return criterionKeys.flatMap((key) => {
      const criterion = this.holdingsFilterObject[key]
      if (!criterion || !isSet(criterion)) return []
      return [{ text: chipText(key, criterion), clear: () => this.removeHoldingsFilter(key) }]
    })
  }

  get canApply() {
    return !Object.values(this.tempHolding).some(isUpsideDown)
  }

  applyHoldingsSortFilter(rows: readonly Holding[]) {
    return arranged(rows, this.holdingsFilterObject)
  }

  async applySavedHoldingstoFilter() {
    this.holdingsFilterObject = fromSaved(await saved.read())
    this.onChange()
  }

  showFilterForHolding() {
    this.tempHolding = { ...this.holdingsFilterObject }
    this.sortFilterPopupHolding = true
  }

  /** A second tap on the chosen order takes it back. */
  setHoldingsFilter(key: CriterionKey, order: Order) {
    this.edit(key, { sort: this.tempHolding[key]?.sort === order ? undefined : order })
  }

  edit(key: CriterionKey, change: Criterion) {
    this.tempHolding[key] = { ...this.tempHolding[key], ...change }
  }

  /** The sheet's "Apply". */
  saveTocache() {
    this.sortFilterPopupHolding = false
    return this.saveFilter({ ...this.tempHolding })
  }

  removeHoldingsFilter(key: CriterionKey) {
    return this.saveFilter({ ...this.holdingsFilterObject, [key]: undefined })
  }

  /** Takes effect at once; the sheet stays open. */
  clearHoldingFilter() {
    this.tempHolding = {}
    return this.saveFilter({})
  }

  private saveFilter(criteria: Criteria) {
    this.holdingsFilterObject = criteria
    this.onChange()
    return saved.save(toSaved(criteria))
  }
}
