import { markRaw } from 'vue'
import { following } from '@/account/account-data'
import { keepFresh } from '@/account/changes'
import { tradesOnBothExchanges } from '@/account/interoperability'
import type { Lists, Mode, Position } from '@/account/position'
import { positions, type Book } from '@/account/read-positions'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Model, type Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { quotesOf, type OrderMessage } from '@/feed'
import type { Outcome } from '@/services'
import { distinct } from '@/ui/components/filters/distinct'
import { loading, ready, type Loaded } from '@/ui/components/states/loaded'
import { PositionActions } from '../actions/position-actions'
import { PositionConversion, type BracketOrder } from '../conversion/position-conversion'
import {
  ALL,
  ALL_COMBINED,
  applyCriteria,
  isCombinedSegment,
  rowsOfSegment,
  segmentsOf,
} from '../filter/criteria'
import { PositionFilter } from '../filter/position-filter'
import { LiveValuations } from '../rows/live-valuations'
import { isCarried } from '../rows/valuation'
import { PositionsSummary } from '../summary/positions-summary'

export interface PositionsHost {
  host: 'portfolio' | 'orders'
  /** The user tapped the Today's / Overall switch of the list. */
  onModeChange?(): unknown
  /** A conversion may have changed the holdings. */
  onConverted?(): unknown
}

const noRows: Lists = markRaw({ daily: [], expiry: [] })

/** The user's net positions with live profit and loss: the portfolio's tab and the orders screen's pane show this. */
export class NetPositions extends Model {
  netpositionSelection: Mode = 'daily'
  book: Loaded<Book> = loading()
  /** The rows of the chosen segment. The sums of profit and loss cover these. */
  segmentRows = noRows
  /** What the sort and filter make of them. The buy and sell totals cover these. */
  shownRows = noRows
  /** The orders screen's pane. */
  showNetPostion = false
  showSearchPosition = false

  readonly live: LiveValuations
  readonly filter: PositionFilter = new PositionFilter(this)
  readonly summary: PositionsSummary = new PositionsSummary(this)
  readonly actions: PositionActions = new PositionActions(this)
  readonly conversion: PositionConversion = new PositionConversion(this)

  /** Reads the positions again. It also runs by itself when they have changed. */
  private readonly refresh: () => Promise<void>
  private isSortDue = false
  private readonly follow: () => void

  constructor(
    readonly screen: Screen,
    readonly options: PositionsHost,
  ) {
    super()
    this.live = new LiveValuations(quotesOf(screen))
    this.follow = following(screen, positions, (loaded) => this.show(this.viewOf(loaded)))
    this.refresh = keepFresh(screen, () => ['positions'], this.load)
    screen.lifespan.begin(() => {
      g.pubsub.subscribe('ONLINE_TRANS_MESSAGE', this.getOrderMeessage)
      return () => g.pubsub.unsubscribe('ONLINE_TRANS_MESSAGE', this.getOrderMeessage)
    })
  }

  get isPortfolio() {
    return this.options.host === 'portfolio'
  }

  get isScreenLeft() {
    return ['left', 'gone'].includes(this.screen.lifespan.phase)
  }

  get isLoaded() {
    return !!this.book.data
  }

  get showsPercent() {
    return !this.isPortfolio || !settings.hidesPositionPercent
  }

  /** The chosen list, with the state of its load. */
  get list(): Loaded<Position[]> {
    return { ...this.book, data: this.book.data && this.shownRows[this.netpositionSelection] } as Loaded<
      Position[]
    >
  }

  get ConstNetPosition() {
    return this.shownRows.expiry
  }

  get showActualGL() {
    return !!this.book.data?.ordinary.expiry.some(isCarried)
  }

  /** A stored combined segment has no rows once interoperability is off, and would hide every position. */
  get selectedSegment() {
    const { segment } = this.filter
    if (this.book.data?.interop) return segment || ALL_COMBINED
    return segment && !isCombinedSegment(segment) ? segment : ALL
  }

  get segmentList() {
    return this.book.data ? segmentsOf(this.book.data) : []
  }

  get allExchangeList() {
    return distinct(this.segmentRows.expiry.map((row) => row.displayExchange))
  }

  get allProductType() {
    const book = this.book.data
    return distinct((book?.interop ?? book?.ordinary)?.expiry.map(this.productOf) ?? [])
  }

  productOf(row: Position) {
    return row.displayProductType || (this.isPortfolio ? '' : row.product_type)
  }

  /** The segment's profit and loss; nothing until the positions and a price are known. */
  profitOf(mode: Mode) {
    return this.isLoaded ? this.live.profitOf(this.segmentRows[mode]) : undefined
  }

  /** Shows what is known at once and then what the gateway has now. A failure is shown by the list. */
  async getNetPositionData() {
    this.filter.dropUnsavedSegment()
    await this.refresh()
  }

  private async load() {
    if (g.User.isGuestUser) return this.show(ready(markRaw({ ordinary: noRows })))
    await this.filter.applySavedPositionFilter()
    this.follow()
    await positions.read()
  }

  /** Returns what the gateway has now, or nothing when it could not be read. */
  async read() {
    this.follow()
    const book = await positions.read()
    return book && this.netted(book)
  }

  /** The portfolio nets the exchanges only for a user who may trade on both. */
  private netted(book: Book): Book {
    const mayNet = !this.isPortfolio || tradesOnBothExchanges()
    return mayNet ? book : markRaw({ ordinary: book.ordinary })
  }

  private viewOf(loaded: Loaded<Book>): Loaded<Book> {
    if (!loaded.data) return loaded
    const view = { ...loaded, data: this.netted(loaded.data) }
    const reason = 'Positions could not be refreshed and may be out of date.'
    return view.state === 'failed' ? { ...view, reason } : view
  }

  private show(book: Loaded<Book>) {
    this.book = book
    this.createNetpositionData()
  }

  /** Picks the rows of the chosen segment, subscribes to their prices, and sorts and filters them. */
  createNetpositionData() {
    const book = this.book.data
    const rows = book ? markRaw(rowsOfSegment(book, this.selectedSegment)) : noRows
    this.segmentRows = rows
    this.live.follow([...rows.daily, ...rows.expiry], this.sortSoon)
    this.applyPositionSortFilter()
  }

  private applyPositionSortFilter() {
    this.isSortDue = false
    const { positionFilterObject, range } = this.filter
    const apply = (rows: Position[]) =>
      applyCriteria(rows, positionFilterObject, range, this.live.valuationOf, this.productOf)
    this.shownRows = markRaw({ daily: apply(this.segmentRows.daily), expiry: apply(this.segmentRows.expiry) })
  }

  /** A first price moves a row to its place. Later ones don't, so that no row slips away under a finger. */
  private sortSoon() {
    if (this.isSortDue || !this.filter.chips.length) return
    this.isSortDue = true
    queueMicrotask(this.applyPositionSortFilter)
  }

  chooseMode(mode: Mode) {
    if (mode === this.netpositionSelection) return
    this.netpositionSelection = mode
    this.options.onModeChange?.()
  }

  showNetpositonPopUp() {
    this.showNetPostion = true
  }

  showSearchPopupPosition() {
    this.logActivity('SEARCH')
    this.showSearchPosition = true
  }

  /** Asks, then converts the open position of a bracket order and cancels its exits. */
  convertBracketOrderPosition(order: BracketOrder, onDone?: (outcome: Outcome<unknown>) => unknown) {
    this.conversion.askForBracketOrder(order, onDone)
  }

  /** Sheets would otherwise stay above the next screen. */
  closeSheets() {
    this.showNetPostion = this.showSearchPosition = this.actions.showPositionDetails = false
    this.filter.sortFilterPopupPosition = this.summary.showPositionSummary = false
  }

  logActivity(name: 'SEARCH' | 'SQUAREOFF') {
    if (!this.isPortfolio) return
    const details = { type: this.netpositionSelection, userID: g.User.userId, tab: 'Positions' }
    void AnalyticsService.logActivities(`POSITIONS_${name}_PORTFOLIO`, details)
  }

  /** Runs `work` later, unless the screen is left first. Returns a function that cancels it. */
  after(milliseconds: number, work: () => unknown) {
    return this.screen.lifespan.after(milliseconds, work)
  }

  /** For an outcome that the message socket may not tell. */
  reloadAfterConversion(milliseconds: number) {
    this.after(milliseconds, () => {
      void this.refresh()
      this.options.onConverted?.()
    })
  }

  /** A failure is told on any screen, by the live notices. */
  private getOrderMeessage({ MessageType, Symbol, Reason }: OrderMessage) {
    if (this.isScreenLeft || Reason) return
    if (MessageType !== c.VEDI_MESSAGETYPE_POS_CONV) return
    toastservice.showWithButton(`Position conversion for ${Symbol} is successful.`, undefined, 'Ok', 3000)
  }
}
