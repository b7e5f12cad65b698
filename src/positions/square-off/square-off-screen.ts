import { keepFresh } from '@/account/changes'
import { openPositions } from '@/account/facts/open-positions'
import { isStillOpen, legNow, partOf, type Leg } from '@/account/legs'
import { scripKeyOf, type Position } from '@/account/position'
import { positions, type Book } from '@/account/read-positions'
import { send } from '@/account/send'
import { toastservice } from '@/core/dialogs'
import { safely, Screen } from '@/core/screen'
import type { QuoteHolder } from '@/feed'
import { ordersScreen, type OrdersPageParam } from '@/orderbook/orderbook.routes'
import { isSlicingOn } from '@/orderentry/public/slicing-switches'
import { TransactionService, type Outcome } from '@/services'
import { tell } from '@/ui/overlays'
import { back, settled } from '@/ui/stack'
import {
  createOrdersRequest,
  followPosition,
  orderNames,
  planOrder,
  type ClosingOrder,
  type PlannedOrder,
} from './closing-order'

export const submittedText = 'Square Off order has been submitted.'
export const failedText = 'Failed to submit Square-off orders request'

/**
 * What both square-off screens do with their ticked orders: plan, confirm, send and show the result. Once anything may
 * have been carried out the only way on is off the screen, because its quantities are then out of date.
 */
export abstract class SquareOffScreen extends Screen {
  abstract netPositionData: ClosingOrder[]
  abstract readonly quotes: QuoteHolder
  /** How the orders screen is opened from the result. */
  protected abstract readonly ordersView: OrdersPageParam

  stage: 'browsing' | 'planning' | 'confirming' | 'sending' | 'result' | 'done' = 'browsing'
  plan: PlannedOrder[] = []
  outcome?: Outcome<unknown> = undefined
  /** A stop-loss can fill, or another device trade, while the client looks at the orders. */
  private readonly refresh = keepFresh(
    this,
    () => ['positions'],
    async () => {
      const book = this.canFollow ? await positions.current() : undefined
      if (!book || !this.canFollow) return
      this.followPositions(book)
      if (!this.netPositionData.length)
        void tell('Your positions have changed. Please choose again.', 'Square Off')
    },
  )

  get checkedOrders() {
    return this.netPositionData.filter(({ isChecked }) => isChecked)
  }

  get showSquareOrdersPopup() {
    return ['confirming', 'sending', 'result'].includes(this.stage)
  }

  get isSquareOffOrderClick() {
    return this.stage === 'sending'
  }

  private get canFollow() {
    return this.netPositionData.length > 0 && !['sending', 'result', 'done'].includes(this.stage)
  }

  /** Leaving while the request is under way would lose its outcome. */
  onBack() {
    return this.isSquareOffOrderClick
  }

  /** A result that is no success stays above the next screen, until the user has read it. */
  onWillLeave() {
    if (this.stage !== 'result') this.closeSquareOffOrderPopup()
    else if (this.outcome?.state === 'accepted') this.stage = 'done'
  }

  /** The user may have gone to another screen from the result, or read it there, and has come back. */
  onDidEnter() {
    // The way back to this screen must have ended, or the next step back counts as its double tap.
    void settled().then(() => (this.stage === 'done' ? back() : this.refresh()))
  }

  tickOf(position: Position) {
    return this.quotes.tick(scripKeyOf(position))
  }

  checkUncheckOrder(order: ClosingOrder) {
    order.isChecked = !order.isChecked
  }

  /** Opens the confirmation, with a plan that is made anew from the orders as they stand then. */
  async confirm() {
    if (this.stage !== 'browsing') return
    this.stage = 'planning'
    const sliced = await this.slicedSegments()
    if (this.stage !== 'planning') return
    this.plan = this.checkedOrders.map((order) => planOrder(order, sliced.has(order.position.mktSegId)))
    this.outcome = undefined
    this.stage = this.plan.length ? 'confirming' : 'browsing'
    if (!this.plan.length) toastservice.showAtBottom('You need to select orders for square off')
  }

  /** Orders go unsliced when the switches cannot be read. */
  private async slicedSegments() {
    const sliced = new Set<number>()
    for (const segment of new Set(this.netPositionData.map(({ position }) => position.mktSegId)))
      if (await safely('SquareOffScreen', 'slicedSegments', false, () => isSlicingOn(segment)))
        sliced.add(segment)
    return sliced
  }

  async squareOffAllOrders() {
    if (this.stage !== 'confirming') return
    this.stage = 'sending'
    const legs = this.plan.map((order) => partOf(order.position, order.modifiedNetQuantity))
    const requests = () => createOrdersRequest(this.plan, (position) => this.tickOf(position).LTP)
    const elsewhere = { accepted: submittedText, what: 'Square-off order', lookIn: 'your orders' }
    const outcome = await send(
      { from: this, restsOn: [openPositions(legs)], elsewhere },
      () => TransactionService.bulkOrderEntry(requests()),
      orderNames(this.plan),
    )
    if (outcome.cause === 'session-expired' || this.lifespan.isAway) this.stage = 'done'
    else if (outcome.cause === 'changed') this.askAgain(outcome.reason, legs)
    else this.showOutcome(outcome)
  }

  /** Nothing was sent. The orders follow what is open now, and the client confirms them again. */
  private askAgain(reason: string, legs: readonly Leg[]) {
    const { data } = positions.loaded
    // When the positions could only not be read, the confirmation stays.
    this.stage = 'confirming'
    if (data && !legs.every((leg) => isStillOpen(leg, data))) {
      this.stage = 'browsing'
      this.followPositions(data)
    }
    void tell(reason, 'Square Off')
  }

  protected followPositions(book: Book) {
    this.netPositionData = this.netPositionData.filter((order) =>
      followPosition(order, legNow(order.position, book)),
    )
    if (!this.netPositionData.length) this.goBack()
  }

  protected showOutcome(outcome: Outcome<unknown>) {
    if (outcome.state === 'refused' && !outcome.reason) {
      toastservice.showAtBottom(failedText)
      this.onRefusalRead()
    } else {
      this.outcome = outcome
      this.stage = 'result'
    }
  }

  closeSquareOffOrderPopup() {
    if (this.stage === 'planning' || this.stage === 'confirming') this.stage = 'browsing'
    else if (this.stage !== 'result') return
    else if (this.outcome?.state === 'refused') this.onRefusalRead()
    else this.goBack()
  }

  /** Nothing was carried out, so the positions are as they were. */
  protected abstract onRefusalRead(): void

  /** A screen that is covered goes when the user comes back to it. */
  protected goBack() {
    this.stage = 'done'
    if (!this.lifespan.isAway) back()
  }

  gotoTransaction() {
    if (this.stage !== 'result') return
    this.stage = 'done'
    ordersScreen.root(this.ordersView)
  }
}
