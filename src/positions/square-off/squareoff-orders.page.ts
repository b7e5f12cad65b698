import { AnalyticsService } from '@/core/log'
import { quotesOf } from '@/feed'
import type { Outcome } from '@/services'
import { squareOffOrders } from '../positions.routes'
import { LiveValuations } from '../rows/live-valuations'
import { closingOrderOf } from './closing-order'
import { SquareOffScreen } from './square-off-screen'

/** How long the result stays when every order was accepted, in milliseconds. */
const resultTime = 5000

/** Closes the ticked positions at the market price. */
export class SquareoffOrdersPage extends SquareOffScreen {
  netPositionData = (squareOffOrders.take() ?? []).map((position, _, all) =>
    closingOrderOf(position, all.length === 1),
  )
  readonly quotes = quotesOf(this)
  readonly live = new LiveValuations(this.quotes)
  protected readonly ordersView = { mode: 'all', type: 'squareOffAll' } as const

  get sqaureOffOrderCheckCount() {
    return this.checkedOrders.length
  }

  get selectAll() {
    return this.sqaureOffOrderCheckCount > 0 && this.sqaureOffOrderCheckCount === this.netPositionData.length
  }

  get isIndeterminate() {
    return this.sqaureOffOrderCheckCount > 0 && !this.selectAll
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('SQUARE OFF ORDERS', 'SQUARE_OFF_ORDERS')
    this.live.follow(this.netPositionData.map(({ position }) => position))
  }

  selectAllOrders(isOn: boolean) {
    for (const order of this.netPositionData) order.isChecked = isOn
  }

  protected override showOutcome(outcome: Outcome<unknown>) {
    super.showOutcome(outcome)
    if (outcome.state === 'accepted') this.lifespan.afterReading(resultTime, this.closeSquareOffOrderPopup)
  }

  protected onRefusalRead() {
    this.goBack()
  }
}
