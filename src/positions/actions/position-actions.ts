import { legsOf, openPartOf } from '@/account/legs'
import { mayConvert, maySquareOff, nameOf, obstacleToSquareOff, type Position } from '@/account/position'
import { findIn, type Book } from '@/account/read-positions'
import { asLongAs } from '@/core/as-long-as'
import { CommonMethods } from '@/core/common'
import { AlertService, toastservice } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { openOrder } from '@/orderentry/public/open-order'
import { tell } from '@/ui/overlays'
import { squareOffOrders, squareOffTicket } from '../positions.routes'
import type { NetPositions } from '../public/net-positions'
import { scripOf } from '../rows/scrip-of'

const notRefreshedText = 'Positions could not be refreshed, so nothing was squared off.'

/** The position sheet, and the actions that lead from positions to an order. */
export class PositionActions extends Model {
  showPositionDetails = false
  /** The action that is waiting for the gateway. Only one runs at a time. */
  running?: 'addMore' | 'squareOff' | 'squareOffAll' = undefined
  private tapped?: Position = undefined

  constructor(private readonly positions: NetPositions) {
    super()
  }

  /** The sheet's position, which follows every reload. Nothing once the gateway no longer lists it. */
  get selectedNetPosition() {
    return this.tapped && findIn(this.positions.book.data, this.tapped)
  }

  get offersConversion() {
    const position = this.selectedNetPosition
    const isGranted =
      !this.positions.isPortfolio || Number(g.User.ClientFacilityTemplate.getItem('POSCONV')) === 1
    return isGranted && !!position && mayConvert(position) && this.isOpen(position)
  }

  get offersSquareOff() {
    const position = this.selectedNetPosition
    return !!position && maySquareOff(position) && this.isOpen(position)
  }

  /** Why "Square Off" is missing; "" when it is there, and for a closed position. */
  get obstacle() {
    const position = this.selectedNetPosition
    if (!position || position.net_quantity === 0 || this.offersSquareOff) return ''
    const closedElsewhere =
      position.daily_or_expiry === 'EXPIRY'
        ? 'Trades on the other exchange have closed this position.'
        : 'Only what is open under Overall can be squared off.'
    return obstacleToSquareOff(position) || closedElsewhere
  }

  private isOpen(position: Position) {
    return openPartOf(position, this.positions.book.data) !== 0
  }

  showPositionDetailsPopup(position: Position) {
    this.tapped = position
    this.showPositionDetails = true
  }

  async addMorePosition(position: Position) {
    const { net_quantity } = position
    // More of which side?
    if (net_quantity === undefined) return
    if (!CommonMethods.isLoginAllowed(position.trading.segment))
      return clsTradingMethod.showTradingNotAllowedAlert(AlertService)
    await this.run('addMore', async () => {
      const scrip = await scripOf(position.trading, () => this.isOnShow(position))
      if (!scrip) return
      this.positions.closeSheets()
      const fields = { productType: this.positions.productOf(position) }
      openOrder(net_quantity > 0 ? 'B' : 'S', scrip, { fields })
    })
  }

  async squareOffPosition() {
    const position = this.selectedNetPosition
    if (!position) return
    await this.run('squareOff', async () => {
      const book = await this.readAfresh(() => this.isOnShow(position))
      if (!book) return
      const now = findIn(book, position)
      await this.handOver(now ? [now] : [], book, squareOffTicket)
    })
  }

  /** Takes the whole Today's or Overall list, whatever the segment and the filter. */
  async squareOffAllOrders() {
    if (checkGuestMode()) return
    const { positions } = this
    const [mode, wasInPane] = [positions.netpositionSelection, positions.showNetPostion]
    const isAwaited = () =>
      !positions.isScreenLeft &&
      positions.netpositionSelection === mode &&
      positions.showNetPostion === wasInPane
    await this.run('squareOffAll', async () => {
      positions.logActivity('SQUAREOFF')
      const book = await this.readAfresh(isAwaited)
      if (!book) return
      await this.handOver((book.interop ?? book.ordinary)[mode], book, squareOffOrders)
    })
  }

  /** Closing a position that has been closed meanwhile would open the opposite one, so old rows are never used. */
  private async readAfresh(isAwaited: () => boolean) {
    const book = await asLongAs(isAwaited, this.positions.read())
    if (!book && isAwaited()) toastservice.showAtBottom(notRefreshedText)
    return book
  }

  private async handOver(rows: Position[], book: Book, screen: typeof squareOffOrders) {
    const open = rows
      .filter((row) => maySquareOff(row) && openPartOf(row, book))
      .map((row) => {
        const legs = legsOf(row, book)
        return { row, legs: legs.every((leg) => maySquareOff(leg)) ? legs : [] }
      })
    const unmatched = open.filter(({ legs }) => !legs.length).map(({ row }) => nameOf(row))
    const legs = open.flatMap((position) => position.legs)
    if (unmatched.length) {
      const reason =
        'The positions on the exchanges are incomplete, or do not add up to the combined quantity.'
      await tell(`${unmatched.join(', ')} cannot be squared off here. ${reason}`, 'Square Off')
      if (!legs.length || this.positions.isScreenLeft) return
    }
    if (!legs.length) return toastservice.showAtBottom('No positions available for square off')
    this.positions.closeSheets()
    screen.go(legs)
  }

  private isOnShow(position: Position) {
    return !this.positions.isScreenLeft && this.showPositionDetails && this.tapped?.id === position.id
  }

  private async run(action: typeof this.running, work: () => Promise<void>) {
    if (this.running) return
    this.running = action
    try {
      await work()
    } finally {
      this.running = undefined
    }
  }
}
