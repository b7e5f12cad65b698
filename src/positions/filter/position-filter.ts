import { clsConstants as c } from '@/core/constants'
import { savedFilters } from '@/core/saved-filters'
import { Model, safely } from '@/core/screen'
import { DynamicProductPipe } from '@/core/widgets'
import { isUpsideDown } from '@/core/widgets/amount-range'
import { amountText } from '@/market/figures/figure-texts'
import type { AppliedChip } from '@/ui/components'
import type { NetPositions } from '../public/net-positions'
import { directions, isCombinedSegment, sortNamed, states, type AmountRange, type Criteria } from './criteria'

type ChipText = [key: keyof Criteria, text: string | undefined]

const saved = savedFilters<Criteria & { filterCount?: number }>(c.LOCAL_STORAGE_PORTFOLIO_FILTER)

/** The "Sort & Filter" sheet and the criteria in force. The portfolio and the orders screen share the stored ones. */
export class PositionFilter extends Model {
  sortFilterPopupPosition = false
  /** The criteria in force. */
  positionFilterObject: Criteria = {}
  range: AmountRange = { min: 0, max: 0 }
  /** What the sheet edits. */
  tempPosition: Criteria = {}
  minDaysPandLPosition = ''
  maxDaysPandLPosition = ''
  /** The segment that the user chose, or "". It takes effect before "Apply". */
  segment = ''
  private isRestored = false

  constructor(private readonly positions: NetPositions) {
    super()
  }

  /** The orders screen keeps its segment only as long as it lives. */
  private get storesSegment() {
    return this.positions.isPortfolio
  }

  get canApply() {
    return !isUpsideDown({ min: this.minDaysPandLPosition, max: this.maxDaysPandLPosition })
  }

  get chips(): AppliedChip[] {
    const { sortalpha, productType, exchangeType, sortPosition } = this.positionFilterObject
    // Not the stored one: a segment narrows the lists as soon as it is chosen, without "Apply".
    const { segment } = this
    const sort = sortNamed(sortalpha)
    const exchange: ChipText = ['exchangeType', exchangeType && `Exchange : ${exchangeType}`]
    const state: ChipText = ['sortPosition', sortPosition && `Position : ${states[sortPosition]}`]
    const inSegment: ChipText = ['segment', segment && `Segment : ${segment}`]
    const texts: ChipText[] = [
      ['sortalpha', sort && `${sort.sort.heading} : ${sort.text}`],
      ['daysPandL', this.profitChip],
      ['productType', productType && `Product Type : ${DynamicProductPipe(productType)}`],
      ...(this.positions.isPortfolio ? [exchange, inSegment, state] : [state, exchange]),
    ]
    return texts.flatMap(([key, text]) =>
      text ? [{ text, clear: () => this.removePositionFilter(key) }] : [],
    )
  }

  private get profitChip() {
    const { min, max } = this.range
    const { daysPandL } = this.positionFilterObject
    const direction = daysPandL && directions[daysPandL.sort]
    const bounds = [min, max].filter(Boolean).map(amountText).join(' - ')
    const limit = min && max ? '' : min ? 'from ' : 'up to '
    const parts = [direction && `Day's P/L : ${direction}`, bounds && `Amount : ${limit}${bounds}`]
    return parts.filter(Boolean).join('\u00a0')
  }

  /** Reads the stored criteria, once. Unreadable storage must not keep the positions from loading. */
  async applySavedPositionFilter() {
    if (this.isRestored) return
    this.isRestored = true
    const criteria = { ...(await safely('PositionFilter', 'restore', undefined, () => saved.read())) }
    delete criteria.filterCount
    if (!this.storesSegment) delete criteria.segment
    this.positionFilterObject = criteria
    this.segment = criteria.segment ?? ''
  }

  /** Returns from a segment that was tried in the sheet and never applied. */
  dropUnsavedSegment() {
    if (this.storesSegment && !this.sortFilterPopupPosition)
      this.segment = this.positionFilterObject.segment ?? ''
  }

  showFilterForNetposition() {
    this.startDraft()
    this.sortFilterPopupPosition = true
  }

  setPositionFilter<Key extends keyof Criteria>(key: Key, value: Criteria[Key]) {
    this.tempPosition[key] = value
  }

  async onSegmentChange(segment: string) {
    this.segment = segment
    if (this.storesSegment) this.tempPosition.segment = segment
    if (!isCombinedSegment(segment)) return this.positions.createNetpositionData()
    // A combined row belongs to no exchange.
    delete this.tempPosition.exchangeType
    await this.savePositionfilter()
  }

  async removePositionFilter(key: keyof Criteria) {
    this.startDraft()
    const draft = this.tempPosition
    if (key === 'daysPandL') this.minDaysPandLPosition = this.maxDaysPandLPosition = ''
    if (key === 'segment' && !isCombinedSegment(draft.segment)) delete draft.exchangeType
    delete draft[key]
    await this.savePositionfilter()
  }

  async apply() {
    this.sortFilterPopupPosition = false
    await this.savePositionfilter()
  }

  async clearPositionFilter() {
    this.tempPosition = {}
    this.minDaysPandLPosition = this.maxDaysPandLPosition = this.segment = ''
    await this.savePositionfilter()
  }

  /** Puts the draft in force and stores it. */
  private async savePositionfilter() {
    const criteria = { ...this.tempPosition }
    this.positionFilterObject = criteria
    this.range = { min: Number(this.minDaysPandLPosition) || 0, max: Number(this.maxDaysPandLPosition) || 0 }
    if (this.storesSegment) this.segment = criteria.segment ?? ''
    this.positions.createNetpositionData()
    const filterCount = Object.keys(criteria).length
    await (filterCount ? saved.save({ ...criteria, filterCount }) : saved.clear())
  }

  private startDraft() {
    this.tempPosition = { ...this.positionFilterObject }
    if (this.storesSegment && this.segment) this.tempPosition.segment = this.segment
    this.minDaysPandLPosition = String(this.range.min || '')
    this.maxDaysPandLPosition = String(this.range.max || '')
  }
}
