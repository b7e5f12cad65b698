import { Screen } from '@/core/screen'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { back, root } from '@/ui/stack'
import { cartResult, type CartOutcome } from '../ordercart.routes'

const SUCCESS_TIME = 5000

/** What became of a cart's orders. */
export class OrderplacedOrdercartPage extends Screen {
  readonly outcome: CartOutcome = cartResult.take() ?? { state: 'unknown', entries: [] }

  onWillEnter() {
    // Anything but a plain success stays until the user has read it.
    if (this.outcome.state === 'accepted') this.lifespan.afterReading(SUCCESS_TIME, this.gotoTransaction)
  }

  /** One step back leads to the cart, which would offer a second time what has gone out, or may have. */
  onBack() {
    if (this.outcome.state === 'refused') return false
    this.goBack()
    return true
  }

  gotoTransaction() {
    ordersScreen.root({ mode: 'all' })
  }

  backToCart() {
    back()
  }

  goBack() {
    root('watchlist')
  }
}
