import { openPositions } from '@/account/facts/open-positions'
import { remainingQuantity } from '@/account/facts/remaining-quantity'
import { legsOf, openPartOf, partOf } from '@/account/legs'
import { isSameProduct, mayConvert, productsOf, type TradingPair } from '@/account/position'
import { sendAll, type Fact } from '@/account/send'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { knows } from '@/core/kinds'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { DynamicProductPipe } from '@/core/widgets'
import { checkDepository } from '@/depository/public/depository-check'
import { hasExits } from '@/exchange/orders/products'
import { getQtyIncVal, getQtyLotCaption } from '@/exchange/quantities-and-prices'
import { clsTradingMethod } from '@/market'
import { pledgeForMarginFunding, pledgesFirst } from '@/orderentry/public/pledge'
import { TransactionService, type OrderBookRow, type Outcome } from '@/services'
import { tell } from '@/ui/overlays'
import type { NetPositions } from '../public/net-positions'
import { scripOf } from '../rows/scrip-of'
import { allot, type PositionLeg } from './conversion-legs'

export type BracketOrder = Pick<
  OrderBookRow,
  | 'order_id'
  | 'gateway_order_id'
  | 'leg_indicator_num'
  | 'exchange'
  | 'scrip_token'
  | 'symbol'
  | 'product_type'
  | 'main_leg_transaction_type'
  | 'remaining_quantity'
  | 'netposition_display_prod'
> & { displayScripDesc?: string }

/** One conversion as the user confirmed it. Nothing that is loaded afterwards changes it. */
interface Conversion {
  symbol: string
  description: string
  pair: Pick<TradingPair, 'exchange' | 'token'>
  side: 'BUY' | 'SELL'
  quantity: number
  from: string
  to: string
  legs: Pick<
    PositionLeg,
    'exchange' | 'scrip_token' | 'product_type' | 'modified_quantity' | 'display_exchange'
  >[]
  /** The position, or the bracket order, as the user saw it. */
  restsOn: Fact
  bracket?: BracketOrder
}

/** Converts a position to another product: the chooser, the quantity editor, the requests and their result. */
export class PositionConversion extends Model {
  showPositionConversition = false
  isPositionConversionQtyEdit = false
  bracketOrderPositionConversion = false
  productTypesByExchange: string[] = []
  selProductType = ''
  selectedQtyforPositionConversion = ''
  selectedOrder?: BracketOrder = undefined
  /** A conversion is under way. */
  isPositionConversionClick = false
  showConfirmDialog = false
  result?: { outcome: Outcome<unknown>; message: string } = undefined

  private onBracketDone?: (outcome: Outcome<unknown>) => unknown = undefined
  private cancelCloseTimer?: () => void = undefined

  constructor(private readonly positions: NetPositions) {
    super()
  }

  get position() {
    return this.positions.actions.selectedNetPosition
  }

  get netQuantity() {
    return this.position ? Math.abs(openPartOf(this.position, this.positions.book.data)) : 0
  }

  get quantityError() {
    const quantity = Number(this.selectedQtyforPositionConversion)
    const { netQuantity, position } = this
    const caption = position?.qtyCaption ?? 'Qty'
    if (quantity > netQuantity) return `${caption} should be less than Net ${caption}`
    if (!(quantity > 0)) return `${caption} should not be 0`
    // The exchange takes no part of a lot, so neither half of a split one could be closed again.
    const lot = position ? getQtyIncVal(position.trading.segment, position.market_lot ?? 1) : 1
    return quantity % lot && quantity !== netQuantity ? `Quantity should be multiple of lot size ${lot}` : ''
  }

  /** How the editor's quantity is spread over the exchanges of a combined position. */
  get selectedNetPositionCombinedData() {
    return this.position?.isCombined ? allot(this.legRows, Number(this.selectedQtyforPositionConversion)) : []
  }

  private get legRows() {
    const [position, book] = [this.position, this.positions.book.data]
    return position && book ? legsOf(position, book) : []
  }

  showPositionConverstionPopup() {
    const { position } = this
    if (!position) return
    this.productTypesByExchange = productsOf(position.trading).filter(
      (product) =>
        !hasExits(product) &&
        product !== c.C_S_PRODUCTTYPE_SIP_TXT &&
        !isSameProduct(position.product_type, product),
    )
    this.selProductType = this.productTypesByExchange[0] ?? ''
    this.showPositionConversition = true
  }

  showPositionConversionEditPopup() {
    this.selectedQtyforPositionConversion = String(this.netQuantity)
    this.isPositionConversionQtyEdit = true
    if (!this.legRows.length) toastservice.showAtBottom(noLegs)
  }

  /** Converts the quantity on show: the editor's while it is open, otherwise the whole position. */
  async convertPosition() {
    const { position } = this
    // A second tap, after the sheet has closed, must not convert what is left of the position.
    const isOpen = this.showPositionConversition || this.isPositionConversionQtyEdit
    if (!isOpen || !position || !mayConvert(position) || !this.selProductType) return
    if (this.isPositionConversionQtyEdit && this.quantityError) return
    const quantity = this.isPositionConversionQtyEdit
      ? Number(this.selectedQtyforPositionConversion)
      : this.netQuantity
    const rows = this.legRows
    if (!rows.length) return toastservice.showAtBottom(noLegs)
    const allotted = allot(rows, quantity)
    const legs = allotted.filter((leg) => leg.modified_quantity)
    if (!legs.length) return
    const parts = rows.map((row, at) => partOf(row, allotted[at]!.modified_quantity))
    await this.run({
      symbol: position.symbol,
      description: position.displayScripDesc,
      pair: position.trading,
      side: position.net_quantity > 0 ? 'BUY' : 'SELL',
      quantity,
      from: position.displayProductType || position.product_type,
      to: this.selProductType,
      legs,
      restsOn: openPositions(parts.filter(({ open_quantity }) => open_quantity)),
    })
  }

  askForBracketOrder(order: BracketOrder, onDone?: (outcome: Outcome<unknown>) => unknown) {
    if (this.isPositionConversionClick) return
    if (!(Number(order.remaining_quantity) > 0) || !isConvertible(order))
      return toastservice.showAtBottom('This order has no open position to convert.')
    this.selectedOrder = { ...order }
    this.onBracketDone = onDone
    this.bracketOrderPositionConversion = true
  }

  async confirmBracketOrder() {
    const order = this.selectedOrder
    if (!order || !isConvertible(order) || !this.bracketOrderPositionConversion) return
    const { exchange, scrip_token, product_type } = order
    const quantity = Number(order.remaining_quantity)
    const display_exchange = clsTradingMethod.getExchangeName(
      clsTradingMethod.getMktSegFromApiExchangeName(exchange),
    )
    const outcome = await this.run({
      symbol: order.symbol,
      description: order.displayScripDesc ?? '',
      pair: { exchange, token: scrip_token },
      side: order.main_leg_transaction_type,
      quantity,
      from: product_type,
      to: order.netposition_display_prod,
      legs: [{ exchange, scrip_token, product_type, display_exchange, modified_quantity: quantity }],
      restsOn: remainingQuantity(order),
      bracket: order,
    })
    if (outcome) this.onBracketDone?.(outcome)
  }

  /** Returns the outcome, or nothing when nothing was sent. */
  private async run(conversion: Conversion) {
    if (this.isPositionConversionClick) return undefined
    this.isPositionConversionClick = true
    try {
      const isPrepared = await this.prepare(conversion)
      if (this.positions.isScreenLeft) {
        this.closeDialogs()
        toastservice.showWithButton('The position was not converted.')
      }
      if (!isPrepared || this.positions.isScreenLeft) return undefined
      const outcome = await this.send(conversion)
      this.showResult(conversion, outcome)
      return outcome
    } finally {
      this.isPositionConversionClick = false
    }
  }

  /** Sends all legs at once and waits for every one of them. */
  private send(conversion: Conversion) {
    const { legs, side, to, bracket, restsOn } = conversion
    const elsewhere = { accepted: acceptedText(conversion), what: 'conversion', lookIn: 'your positions' }
    return sendAll(
      { from: this.positions.screen, restsOn: [restsOn], elsewhere },
      legs.map((leg) => ({
        name: `${leg.display_exchange} : ${leg.modified_quantity}`,
        request: () =>
          TransactionService.positionConversion(
            leg.exchange,
            leg.scrip_token,
            side,
            leg.modified_quantity,
            leg.product_type,
            to,
            bracket?.order_id ?? '',
            bracket?.leg_indicator_num,
            bracket?.gateway_order_id,
          ),
      })),
    )
  }

  /** A sale may need the depository's authorisation, and a funded purchase a pledge. Returns whether to go on. */
  private async prepare({ pair, side, to, quantity }: Conversion) {
    const needsPledge = this.positions.isPortfolio && to === c.C_S_PRODUCTTYPE_MTF_TEXT && pledgesFirst()
    if (side === 'BUY' && !needsPledge) return true
    const scrip = await scripOf(pair)
    if (!scrip || this.positions.isScreenLeft) return false
    if (side === 'BUY') return pledgeForMarginFunding(scrip, quantity)
    const { goOn } = await checkDepository({ side, productType: to, scrip, quantity })
    if (!goOn) this.closeDialogs()
    return goOn
  }

  private closeDialogs() {
    this.isPositionConversionQtyEdit =
      this.showPositionConversition =
      this.bracketOrderPositionConversion =
        false
    this.positions.actions.showPositionDetails = false
  }

  /** A user who is on another screen has got a toast. */
  private showResult(conversion: Conversion, outcome: Outcome<unknown>) {
    if (outcome.cause === 'changed' && this.isOpenOn(conversion)) return this.askAgain(outcome.reason)
    this.closeDialogs()
    this.positions.closeSheets()
    if (this.positions.isScreenLeft || outcome.cause === 'session-expired') return
    this.result = { outcome, message: acceptedText(conversion) }
    this.showConfirmDialog = true
    if (outcome.state === 'accepted')
      this.cancelCloseTimer = this.positions.screen.lifespan.afterReading(5000, this.closeConfirmDialogPopup)
  }

  /** Some of the position is left on its side, and the dialog that converts it is still on show. */
  private isOpenOn({ side, bracket }: Conversion) {
    const isLong = Number(this.position?.net_quantity) > 0
    return !bracket && !this.positions.isScreenLeft && this.netQuantity > 0 && isLong === (side === 'BUY')
  }

  /** Nothing was sent. The dialog shows what is open now, and the user confirms again. */
  private askAgain(reason: string) {
    const quantity = Number(this.selectedQtyforPositionConversion)
    if (quantity > this.netQuantity) this.selectedQtyforPositionConversion = String(this.netQuantity)
    void tell(reason, 'Convert Position')
  }

  closeConfirmDialogPopup() {
    if (!this.showConfirmDialog) return
    this.showConfirmDialog = false
    this.cancelCloseTimer?.()
    if (this.result?.outcome.state === 'refused') return
    // With the message socket up, the conversion's own event reloads the portfolio.
    if (!this.positions.isPortfolio) this.positions.reloadAfterConversion(2000)
    else if (!g.isSocketIOConnected || !g.isRedisConnected) this.positions.reloadAfterConversion(1500)
  }
}

const isConvertible = (order: BracketOrder) =>
  knows(
    order,
    'order_id',
    'exchange',
    'scrip_token',
    'main_leg_transaction_type',
    'remaining_quantity',
    'netposition_display_prod',
  )

const noLegs = 'No combined token records found'

function acceptedText({ symbol, description, pair, quantity, from, to }: Conversion) {
  const segment = clsTradingMethod.getMktSegFromApiExchangeName(pair.exchange)
  const unit = getQtyLotCaption(segment) === 'Lot' ? 'Lot' : 'Shares'
  return (
    `Your Position conversion request of ${DynamicProductPipe(from)}  Order for ${symbol} ${description}` +
    `(${quantity} ${unit})  to ${DynamicProductPipe(to)} Order has been submitted.`
  )
}
