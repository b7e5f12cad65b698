import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { goesByPrice, quantityForAmount } from '@/exchange/orders/amount'
import { disclosedError, stepDisclosed } from '@/exchange/orders/disclosed'
import { productOf } from '@/exchange/orders/draft'
import { marketPriceOf } from '@/exchange/orders/prices'
import {
  boxOf,
  countsLots,
  isShare,
  lotsOf,
  orderQuantityOf,
  quantityStep,
  type Direction,
  type QuantityUnit,
} from '@/exchange/orders/quantity'
import { tradedText } from '@/exchange/orders/wording'
import { readFavouriteUnit } from '../public/favourite-unit'
import type { PopupOrderEntry } from './ticket.page'

/** The size of the order: its unit, the quantity or amount as typed, and the part of it that is disclosed. */
export class TicketSize extends Model {
  orderPriceCaption: QuantityUnit = 'Quantity'
  /** The text of the quantity box, in the chosen unit. */
  selLot = ''
  selAmount = ''
  /** How far the amount has been turned into a quantity. */
  amountState: 'ready' | 'waiting' | 'failed' | 'needsNoMargin' = 'ready'
  enableDiscDiv = false
  /** The view focuses the quantity or amount box whenever this changes. */
  focusRequests = 0
  /** Why a step of the disclosed quantity was refused. */
  private stepObjection = ''
  private isTypingDisclosed = false
  private isTouched = false

  constructor(private readonly page: PopupOrderEntry) {
    super()
  }

  get ordersTypeArr(): QuantityUnit[] {
    return isShare(this.page.draft.scrip) ? ['Quantity', 'Amount'] : ['Quantity', 'Lot', 'Amount']
  }

  get hasFavourites() {
    return !this.page.mode.modifyFlag && !this.page.mode.isFromNetposition
  }

  private get usualUnit(): QuantityUnit {
    return isShare(this.page.draft.scrip) ? 'Quantity' : 'Lot'
  }

  start() {
    const { chosen, draft } = this.page
    this.orderPriceCaption = this.usualUnit
    this.setQuantity(chosen.quantity)
    this.enableDiscDiv = draft.disclosed !== ''
  }

  async applyFavoriteType() {
    if (!this.hasFavourites) return
    const { draft, mode, objOEDetail } = this.page
    const unit = await readFavouriteUnit(draft.scrip.ExchangeName, draft.scrip.InstrumentName)
    if (!unit || this.isTouched || !this.ordersTypeArr.includes(unit)) return
    const isHoldingSale = mode.isHolding && draft.side === c.C_S_ORDER_SELL_TEXT
    // An empty amount box would throw away the quantity of a holding, a cart line or a repeated order.
    const bringsQuantity = objOEDetail.orderQty > 1 || mode.isOrderCart || mode.reorderFlag || isHoldingSale
    if (unit !== 'Amount' || !bringsQuantity) this.selectFavoriteType(unit)
  }

  /** Sets the order quantity and derives the box from it. */
  setQuantity(quantity: number) {
    const { chosen, draft } = this.page
    if (this.orderPriceCaption === 'Amount') this.orderPriceCaption = this.usualUnit
    this.selAmount = this.stepObjection = ''
    Object.assign(chosen, { quantity, bought: undefined })
    this.selLot = boxOf(draft.scrip, this.orderPriceCaption, quantity)
  }

  /** The box keeps its text on another listing, whose orders may count lots where the last one's counted units. */
  onScripChange() {
    const { chosen, draft } = this.page
    if (this.orderPriceCaption !== 'Amount')
      this.setQuantity(orderQuantityOf(draft.scrip, this.orderPriceCaption, this.selLot))
    // A share counts the same on every exchange.
    else if (!isShare(draft.scrip)) chosen.quantity = 0
  }

  focus() {
    this.focusRequests++
  }

  qtyChange(text: string) {
    const { chosen, draft, flags } = this.page
    if (!flags.hasQty) return
    this.isTouched = true
    this.stepObjection = ''
    this.selLot = text.replace(/^0+(?=\d)/, '')
    chosen.quantity = orderQuantityOf(draft.scrip, this.orderPriceCaption, this.selLot)
  }

  /** Changes the unit. Between lots and units the order keeps its size. */
  selectFavoriteType(unit: QuantityUnit) {
    const { chosen, draft, flags } = this.page
    if (unit === this.orderPriceCaption || !flags.hasQty) return
    this.isTouched = true
    const least = this.orderPriceCaption === 'Amount' ? quantityStep(draft.scrip) : 0
    this.orderPriceCaption = unit
    if (unit === 'Amount') chosen.bought = 0
    else this.setQuantity(draft.quantity || chosen.quantity || least)
  }

  /** Replaces the note on the lot size while a partly traded order is modified. */
  get openNote() {
    const { draft } = this.page
    const traded = tradedText(draft)
    return traded ? `${draft.original!.quantity ? 'Open part. ' : ''}Already traded: ${traded}` : undefined
  }

  /** Changes whenever the amount would buy another quantity; "" in the other units. */
  get amountBasis() {
    if (this.orderPriceCaption !== 'Amount') return ''
    const { draft, prices } = this.page
    const { scrip, side, priceTab, price, trigger } = draft
    const isQuoted = marketPriceOf(side, prices) > 0
    const terms = [String(scrip.scripDet), side, productOf(draft), priceTab, Number(price), Number(trigger)]
    return [Number(this.selAmount), isQuoted, ...terms].join('|')
  }

  /** Withdraws the quantity of the previous amount or price, so that it cannot be sent. */
  forgetAmountQuantity() {
    const isAmount = this.orderPriceCaption === 'Amount'
    if (isAmount) this.page.chosen.bought = 0
    this.amountState = isAmount && Number(this.selAmount) > 0 ? 'waiting' : 'ready'
  }

  /** Works out what the amount buys, from the margin that one lot needs. */
  async amountOnLostFocus() {
    this.forgetAmountQuantity()
    if (this.amountState !== 'waiting') return
    const { page, amountBasis } = this
    const fundsPerLot = await page.fundsRequiredPerLot()
    if (amountBasis !== this.amountBasis || this.amountState !== 'waiting') return
    const last = marketPriceOf(page.draft.side, page.prices)
    page.chosen.bought = quantityForAmount(page.draft, Number(this.selAmount), fundsPerLot ?? 0, last)
    if (fundsPerLot || goesByPrice(page.draft)) this.amountState = 'ready'
    else this.amountState = fundsPerLot === 0 ? 'needsNoMargin' : 'failed'
  }

  get amountError() {
    if (this.amountState === 'needsNoMargin') return 'This order needs no margin. Enter a quantity.'
    return this.amountState === 'failed' ? 'Unable to work out the quantity.' : ''
  }

  /** "(Approx. Qty = 12)" */
  get amountSubtext() {
    const { scrip, quantity } = this.page.draft
    const approxQty = isShare(scrip) ? quantity : lotsOf(scrip, quantity)
    const lots = countsLots(scrip) || !quantity ? 'Approx. Lot' : approxQty > 1 ? 'Approx Lots' : 'Approx Lot'
    const caption = isShare(scrip) ? 'Approx. Qty' : lots
    return `(${caption} = ${this.amountState === 'waiting' ? '…' : approxQty})`
  }

  /** The disclosed quantity is judged once it has been typed, and again whenever the order's quantity changes. */
  get discQuantityError() {
    return this.stepObjection || (this.isTypingDisclosed ? '' : disclosedError(this.page.draft))
  }

  openDiscDiv() {
    this.enableDiscDiv = true
  }

  discQtyChange(text: string) {
    this.isTypingDisclosed = true
    this.stepObjection = ''
    this.page.chosen.disclosed = text
  }

  /** Judges the field as it is now: a refused step doesn't count any more. */
  discQuantityOnLostFocus() {
    this.isTypingDisclosed = false
    this.stepObjection = ''
  }

  plusminusDisclosedQty(direction: Direction) {
    const { disclosed, objection = '' } = stepDisclosed(this.page.draft, direction)
    this.page.chosen.disclosed = disclosed
    this.stepObjection = objection
    this.isTypingDisclosed = false
  }
}
