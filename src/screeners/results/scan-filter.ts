import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { LocalStorageService } from '@/core/storage'
import type { Option } from '@/ui/components'
import { loadIndexSectors, type IndexSectorEntry } from '../public/index-sectors'
import type { ScreenerParam } from '../screeners.routes'
import {
  choiceOf,
  entriesOf,
  expiries,
  firstIndex,
  instruments,
  offeredExchanges,
  textsOf,
  type ScanChoice,
  type ScreenerFilterSet,
} from './scan-choice'
import { nameOfSegment, numberOfSegment, offeredSegments, type SegmentName } from './segments'

export type Field = 'segment' | 'exchange' | 'index' | 'expiry' | 'instrument'

/** Storage that can't be read, or holds something else, counts as an empty set. */
async function readFilterSet(): Promise<ScreenerFilterSet> {
  const stored = await LocalStorageService.getItem(c.LOCAL_STORAGE_SCREENERS_FILTER).catch(() => null)
  return stored && typeof stored === 'object' ? stored : {}
}

/** The choices of the "Sort & Filter" sheet. Only "Apply" changes what the screen asks for. */
export class ScanFilter extends Model {
  /** The choices have been read. */
  isReady = false
  /** Undefined when the client may see none of the group's markets. */
  applied?: ScanChoice
  /** The choices in the open sheet. */
  draft?: ScanChoice
  isOpen = false
  /** Whose options are open, above the sheet. */
  picking?: Field
  private filtersObject: ScreenerFilterSet = {}
  private indexListObject: readonly IndexSectorEntry[] = []
  private isSegmentPicked = false

  constructor(private readonly param: ScreenerParam) {
    super()
  }

  /** Without the list of indices the scans still run, on whole exchanges. */
  async initLoad() {
    const [stored, entries] = await Promise.all([readFilterSet(), loadIndexSectors().catch(() => [])])
    this.filtersObject = stored
    this.indexListObject = entries
    const wanted = stored.selectedSegmentName || nameOfSegment(this.param.segSelcted)
    const segment = this.segments.includes(wanted) ? wanted : this.segments[0]
    this.applied = segment && this.choiceIn(segment)
    this.isReady = true
  }

  private choiceIn(segment: SegmentName) {
    return choiceOf(segment, this.filtersObject[segment], this.indexListObject)
  }

  get segments() {
    return offeredSegments(this.param)
  }

  get exchanges() {
    return this.draft ? offeredExchanges(this.draft.segment, this.indexListObject) : []
  }

  get indices() {
    return this.draft ? entriesOf(this.draft.exchange, this.indexListObject) : []
  }

  /** The rows of the sheet whose options are a short list. */
  get rows(): { field: Field; text: string; value: string; options: Option<string>[] }[] {
    const { draft } = this
    if (!draft) return []
    const same = (names: readonly string[]) => names.map((value) => ({ value, text: value }))
    const rows: ScanFilter['rows'] = [
      { field: 'segment', text: 'Segment', value: draft.segment, options: same(this.segments) },
      {
        field: 'exchange',
        text: 'Exchange',
        value: draft.exchange.Name,
        options: same(this.exchanges.map(({ Name }) => Name)),
      },
    ]
    if (draft.segment === 'Equity') return rows
    return [
      ...rows,
      {
        field: 'expiry',
        text: 'Expiry',
        value: draft.expiry,
        options: Object.entries(expiries).map(([value, text]) => ({ value, text })),
      },
      {
        field: 'instrument',
        text: 'Instrument',
        value: draft.instrument,
        options: same(Object.keys(instruments)),
      },
    ]
  }

  showfilter() {
    if (!this.applied) return
    this.draft = { ...this.applied }
    this.isSegmentPicked = false
    this.isOpen = true
  }

  /** Also closes the options that are open above the sheet. */
  close() {
    this.picking = undefined
    this.isOpen = false
    return true
  }

  /** Without a field the options close. */
  showOptions(field?: Field) {
    this.picking = field
  }

  pick(field: Field, value: string) {
    const { draft } = this
    if (!draft) return
    if (field === 'segment') {
      this.draft = this.choiceIn(value as SegmentName) ?? draft
      this.isSegmentPicked = true
    } else if (field === 'exchange') {
      const exchange = this.exchanges.find(({ Name }) => Name === value) ?? draft.exchange
      const index = firstIndex(exchange, this.indexListObject, this.filtersObject[draft.segment])
      this.draft = { ...draft, exchange, index }
    } else this.draft = { ...draft, [field]: value }
  }

  async apply() {
    const { draft } = this
    this.close()
    if (!draft) return
    this.applied = draft
    this.filtersObject = {
      ...this.filtersObject,
      [draft.segment]: textsOf(draft),
      ...(this.isSegmentPicked && {
        selectedSegmentName: draft.segment,
        segmentSelected: numberOfSegment(draft.segment),
      }),
    }
    await LocalStorageService.setItem(c.LOCAL_STORAGE_SCREENERS_FILTER, this.filtersObject)
  }
}
