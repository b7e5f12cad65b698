import type { Position } from '@/account/position'
import { clsConstants as c, clsAppConfigConstants, type PriceTab } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { DynamicProductPipe } from '@/core/widgets'
import { checkPrices, checkQuantity, checkTick } from '@/exchange/orders/checks'
import { newDraft, type OrderDraft } from '@/exchange/orders/draft'
import { completePrice } from '@/exchange/orders/prices'
import {
  boxOf,
  hasLot,
  isShare,
  lotsOf,
  orderQuantityOf,
  quantityOfLots,
  quantityStep,
  type QuantityUnit,
} from '@/exchange/orders/quantity'
import { readFavouriteUnit } from '@/orderentry/public/favourite-unit'
import { closingSideOf, openQuantityOf, type ClosingOrder } from './closing-order'

const tooMuchText = 'Quantity/Lot should not be greater than original Quantity/Lot'

/** A square-off has no field for the last day of a good-till-date order. */
export const validitiesOf = ({ exchange, mktSegId }: Position): string[] =>
  g.ExchManager.populateValidity(exchange, mktSegId).filter((validity) => validity !== c.C_S_VALUE_GTD)

/** The fields of one order's edit panel. The order itself changes only in `apply`. */
export class OrderEdit extends Model {
  qtyCaptionDisplay: QuantityUnit
  /** The text of the quantity box. The order quantity always follows from it, so that what is shown is applied. */
  selLot = ''
  priceTab: PriceTab
  selPrice: string
  selTriggerPrice: string
  selValidity: string
  showQtyDiv = false
  showChooseValidity = false
  /** The price band question is on its way, or open. */
  isAsking = false

  constructor(
    readonly order: ClosingOrder,
    readonly scrip: clsScripDetail,
  ) {
    super()
    this.qtyCaptionDisplay = isShare(scrip) ? 'Quantity' : 'Lot'
    this.priceTab = order.priceTab
    this.selPrice = order.price
    this.selTriggerPrice = order.trigger
    this.selValidity = order.selValidity
    this.setQuantity(order.modifiedNetQuantity)
  }

  get selQty() {
    return orderQuantityOf(this.scrip, this.qtyCaptionDisplay, this.selLot)
  }

  get ordersTypeArr(): QuantityUnit[] {
    return isShare(this.scrip) ? ['Quantity'] : ['Quantity', 'Lot']
  }

  get arrValidity() {
    return validitiesOf(this.order.position)
  }

  get selBuySell() {
    return closingSideOf(this.order.position)
  }

  /** A price of 0 counts as none, also on a commodity: such a limit would be taken for a market order. */
  get draft(): OrderDraft {
    const priceOf = (typed: string) => {
      const price = completePrice(this.scrip, typed)
      return Number(price) ? price : ''
    }
    return newDraft(this.scrip, {
      side: this.selBuySell,
      product: this.order.position.displayProductType,
      priceTab: this.priceTab,
      quantity: this.selQty,
      price: priceOf(this.selPrice),
      trigger: priceOf(this.selTriggerPrice),
      validity: this.selValidity,
    })
  }

  /** After the exchange has changed its lot size, a position may not be a whole number of lots. */
  private setQuantity(quantity: number) {
    if (!hasLot(this.scrip) || quantity % quantityStep(this.scrip)) this.qtyCaptionDisplay = 'Quantity'
    this.selLot = boxOf(this.scrip, this.qtyCaptionDisplay, quantity)
  }

  async applyFavoriteType() {
    const unit = await readFavouriteUnit(this.scrip.ExchangeName, this.scrip.InstrumentName)
    if (unit && this.ordersTypeArr.includes(unit)) this.selectFavoriteType(unit)
  }

  /** Changes the unit. The order keeps its size, but a part of a lot becomes a whole one. */
  selectFavoriteType(unit: QuantityUnit) {
    if (unit === this.qtyCaptionDisplay) return
    const { scrip, selQty } = this
    this.qtyCaptionDisplay = unit
    this.setQuantity(unit === 'Lot' ? quantityOfLots(scrip, Math.ceil(lotsOf(scrip, selQty))) : selQty)
  }

  qtyChange(text: string) {
    this.selLot = text.replace(/^0+(?=\d)/, '')
  }

  /** The price band question takes the focus too. A correction then would be applied unseen by its "Confirm". */
  qtyOnLostFocus() {
    if (this.isAsking) return
    const open = openQuantityOf(this.order.position)
    const objection = this.selQty > open ? tooMuchText : this.correctToLots(open)
    if (this.selQty > open) this.setQuantity(open)
    if (objection) toastservice.showAtBottom(objection)
  }

  /** Replaces less than a lot by one lot, and any other broken lot by `whole`. Returns the reason, if it did. */
  private correctToLots(whole: number) {
    const { scrip, selQty } = this
    const step = quantityStep(scrip)
    const objection = checkQuantity(scrip, selQty)?.message
    if (objection) this.setQuantity(selQty < step ? step : whole)
    return objection && !selQty ? `${objection} ${step}` : objection
  }

  segmentChanged(tab: PriceTab) {
    if (tab === this.priceTab) return
    this.priceTab = tab
    this.selPrice = this.selTriggerPrice = ''
  }

  /** Returns the first objection to the fields, or undefined when they may be applied. */
  checkOrderData() {
    const { order, draft, scrip } = this
    if (draft.priceTab === c.C_S_ORDER_LIMIT_TEXT && !draft.price) return 'Price is Required'
    const offTick = checkTick(scrip, draft.price, 'price') ?? checkTick(scrip, draft.trigger, 'trigger')
    if (offTick) return offTick.message
    if (!draft.quantity) return checkQuantity(scrip, 0)?.message
    if (draft.quantity > openQuantityOf(order.position)) return this.shortSellMsg
    return checkPrices(draft)?.message ?? this.correctToLots(order.modifiedNetQuantity)
  }

  private get shortSellMsg() {
    const { displayProductType, product_type } = this.order.position
    const text = g.dMsgMaster.getItem(clsAppConfigConstants.APP_SHORT_SELL_MESSAGE)
    return text
      ? `${text} ${DynamicProductPipe(displayProductType || product_type).toUpperCase()}.`
      : tooMuchText
  }

  apply() {
    const { quantity, priceTab, price, trigger, validity } = this.draft
    const { order } = this
    order.modifiedNetQuantity = quantity
    order.priceTab = priceTab
    order.price = price
    order.trigger = trigger
    order.selValidity = validity
  }
}
