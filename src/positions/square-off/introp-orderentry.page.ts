import { scripKeyOf, type Position } from '@/account/position'
import type { Book } from '@/account/read-positions'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { isFilledIn } from '@/exchange/orders/checks'
import type { MarketPrices } from '@/exchange/orders/draft'
import { checkPriceBand, dayBandOf } from '@/exchange/orders/prices'
import { quotesOf } from '@/feed'
import { bandHeadingOf, confirmPriceBand, loadPriceBands } from '@/orderentry/public/price-band-question'
import { squareOffTicket } from '../positions.routes'
import { scripOf } from '../rows/scrip-of'
import { closingOrderOf, type ClosingOrder } from './closing-order'
import { OrderEdit, validitiesOf } from './order-edit'
import { SquareOffScreen } from './square-off-screen'

/** The keyboard has closed by then, so the dialog does not move under the finger. In milliseconds. */
const bandQuestionDelay = 1000

/** Closes one position with an order for each of its exchanges. The user can edit each order first. */
export class IntropOrderentryPage extends SquareOffScreen {
  netPositionData = (squareOffTicket.take() ?? []).map((position) =>
    closingOrderOf(position, true, validitiesOf(position)[0] ?? c.C_S_VALUE_DAY),
  )
  readonly quotes = quotesOf(this, { fullLtp: true })
  protected readonly ordersView = { mode: 'open' } as const
  /** The open edit panel. */
  edit?: OrderEdit = undefined
  /** The order whose panel waits for its scrip. */
  opening?: ClosingOrder = undefined
  /** By scrip key: each exchange has its own close and range. */
  private readonly prices: Record<string, MarketPrices> = {}
  private readonly scrips = new Map<string, Promise<clsScripDetail | undefined>>()

  onCreate() {
    AnalyticsService.setVisitedScreen('INTROP ORDER ENTRY', 'INTROP_ORDER_ENTRY')
    const positions = this.netPositionData.map(({ position }) => position)
    this.quotes.want('touchline', positions.map(scripKeyOf), ({ Scrip, LTP, ClosePrice, DPR }) => {
      const prices = (this.prices[String(Scrip)] ??= {})
      Object.assign(prices, { last: LTP, close: ClosePrice }, DPR ? dayBandOf(DPR) : {})
    })
    for (const position of positions) void this.scripOf(position)
    void loadPriceBands()
  }

  override onWillLeave() {
    super.onWillLeave()
    this.opening = undefined
    if (this.edit?.isAsking) this.edit = undefined
  }

  pricesOf(position: Position): MarketPrices {
    return this.prices[String(scripKeyOf(position))] ?? {}
  }

  /** A failed lookup is forgotten, so that the edit button tries again. */
  private async scripOf({ id, trading }: Position) {
    if (!this.scrips.has(id)) this.scrips.set(id, scripOf(trading))
    const scrip = await this.scrips.get(id)
    if (!scrip) this.scrips.delete(id)
    return scrip
  }

  isEditing({ position }: ClosingOrder) {
    return this.edit?.order.position.id === position.id
  }

  /** Opens the order's panel, or closes it and drops what was typed. */
  async accordiontoggle(order: ClosingOrder) {
    const wasOpen = this.isEditing(order)
    this.edit = undefined
    if (wasOpen) return
    this.opening = order
    const scrip = await this.scripOf(order.position)
    const edit = scrip && new OrderEdit(order, scrip)
    await edit?.applyFavoriteType()
    if (this.opening?.position.id !== order.position.id) return
    this.opening = undefined
    if (this.stage === 'browsing') this.edit = edit
  }

  /** Applies the panel to its order, if it passes the price band and the checks. Otherwise the order is unchanged. */
  async modifyOrderData() {
    const { edit } = this
    if (!edit || edit.isAsking) return
    const { draft } = edit
    const check = checkPriceBand(draft, this.pricesOf(edit.order.position))
    if (isFilledIn(draft) && !check.valid) {
      edit.isAsking = true
      await new Promise<void>((resolve) => this.after(bandQuestionDelay, resolve))
      const goesOn =
        this.edit === edit && (await confirmPriceBand([{ heading: bandHeadingOf(draft), check }]))
      edit.isAsking = false
      if (!goesOn || this.edit !== edit) return
    }

    const objection = edit.checkOrderData()
    if (objection?.endsWith('must be provided')) return void toastservice.showWithButton(objection)
    if (objection) return toastservice.showAtBottom(objection)
    edit.apply()
    this.edit = undefined
  }

  /** Without its order an open panel would keep the others from being sent. */
  protected override followPositions(book: Book) {
    super.followPositions(book)
    if (!this.netPositionData.some(this.isEditing)) this.edit = undefined
  }

  /** An open panel shows an order other than the one that would be sent. */
  override async confirm() {
    if (!this.edit) await super.confirm()
  }

  /** The user can correct the orders and send them again. */
  protected onRefusalRead() {
    this.stage = 'browsing'
  }
}
