import { markRaw, shallowReactive, watch } from 'vue'
import { clsConstants as c, type PriceTab, type Product, type SideText } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { clsOrderEntryFormDetl, clsScripDetail } from '@/core/records'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { isFilledIn } from '@/exchange/orders/checks'
import type { MarketPrices, OrderDraft } from '@/exchange/orders/draft'
import { takesTrigger } from '@/exchange/orders/order-types'
import { dayBandOf } from '@/exchange/orders/prices'
import { productIs, productWith } from '@/exchange/orders/products'
import { isShare } from '@/exchange/orders/quantity'
import { sideWord } from '@/exchange/orders/side'
import { quotesOf, type clsBestFiveResponse } from '@/feed'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { keyboard } from '@/platform/display/keyboard'
import { lookUpScrips, rowOfKey } from '@/services/scrips'
import { back, settled } from '@/ui/stack'
import { TicketExits } from '../exits/ticket-exits'
import { TicketLegs } from '../legs/ticket-legs'
import { TicketMarket } from '../market/ticket-market'
import { orderTicket } from '../orderentry.routes'
import { OrderSending } from '../sending/order-sending'
import { showSipOrders } from '../sip/sip-entry'
import { TicketSip } from '../sip/ticket-sip'
import { allowed, type TicketDraft } from './chosen'
import { fieldFlagsOf } from './field-rules'
import { modeOf } from './mode'
import { TicketPricing } from './pricing'
import { MULTILEG, TicketProducts } from './products'
import { TicketSize } from './size'
import { chosenBy, draftOf, ownProtection } from './start'
import { TicketValidity } from './validity'

/** The sheets of the form, of which one is open at a time. */
export type TicketSheet =
  'unit' | 'validity' | 'date' | 'depth' | 'exits' | 'exchange' | 'legValidity' | 'removeLeg'

/** The pause after the last key before the margin for an amount is requested. */
const typingMilliseconds = 300

/** What a contract is counted, sliced and valued by. */
const sizes = [
  'MarketLot',
  'maxSingleTransactionQty',
  'priceNumerator',
  'priceDenominator',
  'genNumerator',
  'genDenominator',
] as const

const keyOf = ({ MktSegId, token }: clsScripDetail['scripDet']) => `${MktSegId}_${token}`

/** The order ticket. It owns the draft, the mode and the open sheet; each concern of the form has its own model. */
export class PopupOrderEntry extends Screen {
  readonly objOEDetail = orderTicket.take() ?? new clsOrderEntryFormDetl()
  readonly mode = markRaw(modeOf(this.objOEDetail))
  /** False when the screen was opened by name, without a record. */
  readonly hasScrip = Boolean(this.objOEDetail.scripDetl)
  /** The order as it is shown, confirmed and sent. It has what is allowed of `chosen`. */
  readonly draft: TicketDraft = draftOf(
    this.objOEDetail,
    this.objOEDetail.scripDetl ?? new clsScripDetail(),
    this.mode,
  )
  readonly flags = fieldFlagsOf(this.draft, this.mode)
  readonly chosen = chosenBy(this.objOEDetail, this.mode, this.draft)
  sheet: TicketSheet | '' = ''
  /** The ticket has slid in. The sheets are created only then, which keeps them out of its first frame. */
  isInitdone = false

  readonly quotes = quotesOf(this)
  /** The prices of the draft's scrip. Changed field by field, so that a tick redraws only what shows it. */
  readonly prices: MarketPrices = { low: '-', high: '-' }
  private readonly nseBseData = shallowReactive(new Map<string, clsBestFiveResponse>())
  private listings: clsScripDetail[] = []

  readonly products: TicketProducts = new TicketProducts(this)
  readonly pricing: TicketPricing = new TicketPricing(this)
  readonly size: TicketSize = new TicketSize(this)
  readonly validity: TicketValidity = new TicketValidity(this)
  readonly exits: TicketExits = new TicketExits(this)
  readonly market: TicketMarket = new TicketMarket(this)
  readonly sending: OrderSending = new OrderSending(this)
  readonly legs: TicketLegs = new TicketLegs(this)
  readonly sip: TicketSip = new TicketSip(this)

  private cancelAmountTimer = () => {}

  onCreate() {
    if (!this.hasScrip) return
    this.products.fill()
    // At once, so that whatever follows a choice finds the order as the choice has left it.
    const options = { flush: 'sync', immediate: true } as const
    this.lifespan.begin(() => watch(this.whatIsAllowed, this.takeAllowed, options))
    this.size.start()
    this.pricing.prefill()
    this.wantDepth()
    this.observe(() => this.size.amountBasis, this.onAmountBasisChange)
    this.after(1000, this.products.showNoProductTypePopup)
    void this.size.applyFavoriteType()
    void this.completeContract()
    this.observe(() => g.dbBuildVersion, this.completeContract)
    this.sending.start()
    void this.market.start()
    void this.exits.start()
    this.observe(() => this.isInitdone && this.draft.scrip, this.market.statistics.getSecurityContractInfo)
    this.legs.start()
    this.sip.start()
  }

  /**
   * Takes the contract's sizes from the scrip master. A screen that was open before the latest master came hands over the
   * lot of that time, and a scrip that was made from a leg has neither multipliers nor freeze quantity.
   */
  private async completeContract() {
    const { mode, draft, size } = this
    const { scrip } = draft
    if (isShare(scrip) || mode.isModifyLike || mode.isOrderCart) return
    const [listed] = await lookUpScrips([rowOfKey(scrip.scripDet)]).catch(() => [])
    if (!listed?.MarketLot || this.sending.busy) return
    const hasNewLot = listed.MarketLot !== scrip.MarketLot
    for (const name of sizes) scrip[name] = listed[name]
    if (hasNewLot) size.onScripChange()
  }

  onWillEnter() {
    this.sending.onWillEnter()
    this.legs.onWillEnter()
    // Another screen covered the ticket when its result closed.
    if (this.sending.stage === 'done' || this.sip.entry.stage === 'done') void settled().then(this.closePopUp)
    // Leaving for another screen has ended the timer.
    if (this.size.amountState === 'waiting') void this.size.amountOnLostFocus()
  }

  onDidEnter() {
    // Not in this frame, which is the first one that takes touches.
    this.after(100, () => (this.isInitdone = true))
  }

  onWillLeave() {
    void keyboard.hide()
    this.sip.entry.onWillLeave()
    this.closeAllPopup()
  }

  onBack() {
    if (this.sheet) this.closeAllPopup()
    else this.closePopUp()
    return true
  }

  /** Whether the form is that of a single order, not of an equity SIP or a multileg order. */
  get isSingleOrder() {
    return !productIs(this.draft.product, 'ownForm')
  }

  /** The side that the header names. A SIP and a multileg order have their own. */
  get shownSide() {
    const { draft, legs, sip } = this
    if (sip.isShown) return sip.selBuySellEQSIP
    return (legs.isShown && legs.firstSide) || draft.side
  }

  /** The products with a form of their own that are offered for the draft's scrip. */
  ownFormProducts(): Product[] {
    if (this.sip.isOffered) return [c.C_S_PRODUCTTYPE_SIP_TXT]
    return this.legs.isOffered ? [MULTILEG] : []
  }

  get canSubmit() {
    const { draft, size } = this
    return (
      isFilledIn(draft) && draft.product !== '' && (size.orderPriceCaption !== 'Amount' || draft.quantity > 0)
    )
  }

  get actionCaption() {
    const { mode, draft } = this
    if (mode.isOrderCart) return 'Update Order Cart'
    if (mode.modifyFlag) return 'Modify Order'
    if (mode.isFromNetposition) return 'Square Off'
    return sideWord(draft.side)
  }

  private whatIsAllowed() {
    const { chosen, draft, mode, objOEDetail, pricing, products } = this
    return allowed(chosen, {
      order: draft,
      mode,
      products: products.arrProductTypes,
      proposedLimit: pricing.proposedLimit,
      protection: ownProtection(objOEDetail, draft.scrip, mode),
    })
  }

  /** Nothing else writes these terms of the draft. */
  private takeAllowed({ terms, flags }: ReturnType<typeof allowed>) {
    Object.assign(this.draft, terms)
    Object.assign(this.flags, flags)
  }

  /** Lets the client choose anew. A pending order keeps its terms, and has them wherever it can. */
  reset(...terms: ('validity' | 'disclosed' | 'stopPrice' | 'trigger')[]) {
    if (!this.mode.modifyFlag) for (const term of terms) this.chosen[term] = ''
  }

  /** The header's switch. A multileg order has a side of its own. */
  segmentChanged(side: SideText) {
    if (side === this.shownSide || !this.flags.hasBuySell) return
    void AnalyticsService.logActivities(`OE_${side}`, { type: side })
    if (this.legs.isShown) return this.legs.startOver(side)
    // The limit of a cover order does not follow the market.
    const { product, price } = this.draft
    const limit = product === productWith.cover ? price || this.pricing.proposedLimit : ''
    // A stop-loss has made the order one for the day. It stays that on its other side.
    if (this.draft.exits ?? this.exits.unchecked) this.reset('validity')
    this.draft.side = side
    // The market has passed the other side's trigger already, so that the order would trade at once.
    this.reset('trigger')
    // An immediate order has no stop-loss, not even one that was entered before.
    if (this.draft.validity === c.C_S_VALUE_IOC) this.exits.cancelCoverBracket()
    else this.exits.uncheck()
    this.pricing.propose(limit)
  }

  /**
   * Moves the order to another listing of its security. `priceTab` is the tab to show afterwards, unless the order waits
   * for its trigger: on another tab it would trade at once.
   */
  setScrip(scrip: clsScripDetail, priceTab?: PriceTab) {
    if (this.mode.modifyFlag) return
    this.draft.scrip = scrip
    this.exits.uncheck()
    this.wantDepth()
    this.takePrices()
    this.products.fill()
    this.reset('validity')
    if (priceTab && !takesTrigger(this.chosen.priceTab)) this.pricing.showTab(priceTab)
    this.pricing.propose()
    this.size.onScripChange()
  }

  takeTerms(order: OrderDraft) {
    this.pricing.take(order)
    if (order.exits) this.exits.keep(order.exits, true)
  }

  /** The client's own choice, which no longer follows the market. */
  setAmo(isAmo: boolean) {
    Object.assign(this.draft, { isAmo, hasOwnAmo: true })
  }

  setQuantity(orderQuantity: number) {
    this.size.setQuantity(orderQuantity)
  }

  /** The margin for one lot of the draft as it is; undefined when it cannot be fetched. */
  fundsRequiredPerLot() {
    return this.sending.margin.fundsPerLot()
  }

  private onAmountBasisChange() {
    this.size.forgetAmountQuantity()
    this.cancelAmountTimer()
    this.cancelAmountTimer = this.after(typingMilliseconds, this.size.amountOnLostFocus)
  }

  /** Subscribes to the depth of the draft's scrip, and of these other listings. */
  wantDepth(listings = this.listings) {
    this.listings = listings
    const keys = [this.draft.scrip, ...listings].map(({ scripDet }) => scripDet)
    // A tick is filled only from its creation on, and a move must show the last price before the next trade.
    for (const key of keys) this.quotes.tick(key)
    this.quotes.want('depth', keys, this.receiveBestFiveResponse)
  }

  /** The latest depth of a listing, by default of the draft's. */
  depthOf(scrip = this.draft.scrip) {
    return this.nseBseData.get(keyOf(scrip.scripDet))
  }

  receiveBestFiveResponse(depth: clsBestFiveResponse) {
    const key = keyOf(depth.Scrip!)
    this.nseBseData.set(key, markRaw(depth))
    if (key !== keyOf(this.draft.scrip.scripDet)) return
    this.takePrices()
    this.pricing.prefill()
  }

  private takePrices() {
    const depth = this.depthOf()
    const best = depth?.BestFiveData[0]
    const quoted = { last: depth?.LTP, close: depth?.ClosePrc, bid: best?.sBid, offer: best?.sAsk }
    Object.assign(this.prices, quoted, dayBandOf(depth?.DPR ?? ''))
  }

  /** Opens a sheet, or closes it if it is still the open one: a sheet reports its closing after the next has opened. */
  setSheet(sheet: TicketSheet, isOpen: boolean) {
    if (isOpen) this.sheet = sheet
    else if (this.sheet === sheet) this.sheet = ''
  }

  closeAllPopup() {
    this.sheet = ''
  }

  /** Leaves the ticket. */
  closePopUp() {
    const { mode, objOEDetail } = this
    if (this.lifespan.isAway) return
    // The result of an order that is on its way must still be shown.
    if (this.sending.stage === 'sending' || this.sip.entry.stage === 'sending') return
    if (objOEDetail.productType === c.C_S_PRODUCTTYPE_SIP_TXT) return showSipOrders()
    const isFromOrders = mode.modifyFlag || mode.reorderFlag || mode.multilegReorder || mode.isFromNetposition
    if (isFromOrders && !this.sending.outcome) ordersScreen.put('stop')
    back(objOEDetail.hasLegsFromBelow && this.legs.isSent ? 2 : 1)
  }
}
