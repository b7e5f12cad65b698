import { markRaw } from 'vue'
import {
  adjustedQuantity,
  closedNotice,
  quantityNotice,
  readSpread,
  sameOrder,
  termsNotice,
  type OpenOrder,
} from '@/account/facts/same-order'
import { atMost } from '@/core/at-most'
import { clsConstants as c, type SideText } from '@/core/constants'
import { passes } from '@/core/dialogs/objection'
import { AnalyticsService } from '@/core/log'
import { clsOrderEntryFormDetl, clsScripDetail } from '@/core/records'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { checkTick } from '@/exchange/orders/checks'
import { checkBand, completePrice, formatPrice, scaled } from '@/exchange/orders/prices'
import { lotSizeOf } from '@/exchange/orders/quantity'
import { otherSide } from '@/exchange/orders/side'
import { legOfRow, multilegMarginLegs, scripOfLeg, type SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { quotesOf, type clsBestFiveResponse, type clsTouchlineResponse } from '@/feed'
import { clsTradingMethod } from '@/market'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { bandTermsOf, entryObjection } from '@/orderentry/public/legs/leg-checks'
import { feedKeyOfLeg } from '@/orderentry/public/legs/leg-facts'
import { LegsMargin } from '@/orderentry/public/legs/legs-margin'
import { checkMayTrade } from '@/orderentry/public/open-order'
import { confirmPriceBand, loadPriceBands } from '@/orderentry/public/price-band-question'
import { keyboard } from '@/platform/display/keyboard'
import { expiryText } from '@/scrips/public/scrip-names'
import { isRefused, TransactionService, type MarginLeg, type MultilegRowLeg } from '@/services'
import { isOrderable } from '@/services/records/order-limits'
import { back, settled } from '@/ui/stack'
import { spreadTicket } from '../multileg.routes'
import { openConfirmation, type SpreadConfirmInput } from '../public/open-confirmation'
import { spreadContract } from './spread-name'

/** A leg's last price or, before its first trade, its close; 0 until it has a quote. */
const marketPriceOf = (leg: SpreadLegDetail) => Number(leg.legprice) || Number(leg.closeprice) || 0

/**
 * The ticket for an exchange spread: one number of lots and one price, which is the far leg's price less the near
 * leg's. Buying the spread buys the far leg and sells the near one.
 */
export class SpreadOrderentryPage extends Screen {
  readonly Spreadorder = spreadTicket.take() ?? new clsOrderEntryFormDetl()
  /** False when the screen was opened by name, without a record. */
  readonly hasScrip = Boolean(this.Spreadorder.scripDetl)
  readonly scrip = this.Spreadorder.scripDetl ?? new clsScripDetail()
  private readonly isExisting = Boolean(this.Spreadorder.gwOrderNo)
  readonly modifyFlag = this.isExisting && !this.Spreadorder.reorderFlag
  readonly validityarray: string[] = g.ExchManager.populateValidityForSpread(
    this.scrip.scripDet.MapMktSegId,
    1,
  )
  readonly showMultilegorders = settings.offersMultilegOrders

  /** The near leg and the far one; empty until both are known. */
  legs: SpreadLegDetail[] = []
  legsFailed = false
  totalLot = '1'
  segmenttoggle: 'MARKET' | 'LIMIT' = 'MARKET'
  limitprice = ''
  spreadValidity = this.validityarray[0] ?? ''
  sheet: 'depth' | 'validity' | '' = ''
  /** The order is being checked or confirmed. */
  openSpread = false
  depth: clsBestFiveResponse | undefined
  private priceBands: Promise<unknown> = Promise.resolve()
  /** The order is live, or may be. */
  private isSent = false
  private prevLots = 0
  private prevSelPrice = ''

  readonly quotes = quotesOf(this)
  readonly quote = this.quotes.tick(this.scrip.scripDet)
  readonly margin: LegsMargin = new LegsMargin({
    scrip: this.scrip,
    basis: this.marginBasis,
    legs: this.pricedLegs,
    amend: this.amendMarginLeg,
  })
  private readonly refreshFunds = this.margin.followFunds(this)

  onCreate() {
    if (!this.hasScrip) return
    void AnalyticsService.setVisitedScreen('SPREAD ORDER ENTRY', 'SPREAD_ORDER_ENTRY')
    this.priceBands = loadPriceBands()
    this.quotes.want('depth', [this.scrip.scripDet], this.receiveBestFiveResponse)
    // Only the first figures come by themselves; after that an edit marks them as stale.
    this.observe(
      () => this.margin.canFetch,
      () => this.margin.state === 'none' && this.margin.refreshMargin(),
    )
    if (this.isExisting) this.takeExistingOrder()
    else void this.getSpreadSymbol()
  }

  onWillEnter() {
    if (!this.hasScrip) back()
    // A trade message can open another screen while the result is on show, so that this one could not close.
    else if (this.isSent) void settled().then(this.closePopUp)
    else void this.refreshFunds()
  }

  onWillLeave() {
    void keyboard.hide()
    this.sheet = ''
  }

  onBack() {
    if (this.sheet) this.sheet = ''
    else this.closePopUp()
    return true
  }

  private takeExistingOrder() {
    const { spreadDetails, spreadQty, spreadPriceDiff, validity } = this.Spreadorder
    this.prevLots = this.lotsOf(spreadQty)
    this.totalLot = String(this.prevLots || '')
    this.showPrice(formatPrice(this.scrip, spreadPriceDiff))
    this.spreadValidity = validity || this.spreadValidity
    // The handed price of a leg is the order's price difference, not a price of its contract.
    const legs = (spreadDetails as SpreadLegDetail[]).map((leg) => ({ ...leg, legprice: '0.00' }))
    this.setLegs(legs, legs[0]?.legbuysell.toUpperCase() === c.C_S_ORDER_BUY_TEXT)
    void this.margin.lookUpMultipliers()
  }

  /** An order at the market has the price 0. One whose price is not known stays a limit order, without its limit. */
  private showPrice(price: string) {
    const isLimit = price === '' || Number(price) !== 0
    this.segmenttoggle = isLimit ? 'LIMIT' : 'MARKET'
    this.limitprice = isLimit ? price : ''
    this.prevSelPrice = price
  }

  async getSpreadSymbol() {
    const { scrip } = this
    const request = {
      mktSegid: scrip.scripDet.MapMktSegId,
      symbol: scrip.symbol,
      token: scrip.scripDet.token,
    }
    this.legsFailed = false
    const reply = await TransactionService.getScripFromSpreadSymbol(request).catch(() => undefined)
    const rows = isRefused(reply) ? [] : (reply?.data ?? [])
    const legs = rows.filter(isOrderable).map((row) => legOfRow(row, {}, scrip))
    this.setLegs(legs, Number(this.Spreadorder.buySell) === c.C_V_ORDER_BUY)
  }

  private setLegs(legs: SpreadLegDetail[], buysNearLeg: boolean) {
    this.legsFailed = legs.length !== 2
    if (this.legsFailed) return
    this.legs = legs.map((leg, index) => ({
      ...leg,
      legbuysell: buysNearLeg === (index === 0) ? c.C_S_ORDER_BUY_TEXT : c.C_S_ORDER_SELL_TEXT,
    }))
    this.quotes.want('touchline', legs.map(feedKeyOfLeg), this.receiveTouchlineResponse)
  }

  receiveBestFiveResponse(depth: clsBestFiveResponse) {
    this.depth = markRaw(depth)
  }

  receiveTouchlineResponse({ Scrip, LTP, ClosePrice }: clsTouchlineResponse) {
    const leg = this.legs.find((one) => String(feedKeyOfLeg(one)) === String(Scrip))
    if (leg) Object.assign(leg, { legprice: String(LTP), closeprice: ClosePrice })
  }

  /** The side of the spread, which is that of its far leg. */
  get side(): SideText {
    const buysNearLeg = Number(this.Spreadorder.buySell) === c.C_V_ORDER_BUY
    return this.legs[1]?.legbuysell ?? (buysNearLeg ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT)
  }

  get isLimit() {
    return this.segmenttoggle === 'LIMIT'
  }

  /** The market price of the spread: the best offer for a buyer, the best bid for a seller; "" when there is none. */
  get legLTP() {
    const best = this.depth?.BestFiveData[0]
    return formatPrice(this.scrip, this.side === c.C_S_ORDER_BUY_TEXT ? best?.sAsk : best?.sBid)
  }

  private get spreadprice() {
    return this.isLimit ? formatPrice(this.scrip, this.limitprice) : this.legLTP
  }

  get canChooseValidity() {
    return this.validityarray.length > 1 && !this.modifyFlag
  }

  get canConvert() {
    return (
      this.legs.length > 0 && !this.modifyFlag && this.scrip.scripDet.MktSegId !== c.C_V_NCDEX_DERIVATIVES
    )
  }

  buysellchange() {
    if (this.modifyFlag) return
    for (const leg of this.legs) leg.legbuysell = otherSide(leg.legbuysell)
  }

  leglimitpriceLostFocus() {
    this.limitprice = completePrice(this.scrip, this.limitprice) || formatPrice(this.scrip, 0)
  }

  /** `shown` is a price of the depth, with its grouping commas. */
  priceSelected(shown: string) {
    this.sheet = ''
    const price = Number(shown.replaceAll(',', ''))
    if (price && this.isLimit) this.limitprice = formatPrice(this.scrip, price)
  }

  /** A sheet reports its closing late, when the other one may be open already. */
  closeSheet(sheet: 'depth' | 'validity') {
    if (this.sheet === sheet) this.sheet = ''
  }

  setValidity(validity: string) {
    if (this.canChooseValidity) this.spreadValidity = validity
    this.sheet = ''
  }

  private marginBasis() {
    const isComplete = this.legs.length > 0 && this.legs.every(marketPriceOf) && Number(this.totalLot) > 0
    const price = this.isLimit ? Number(this.limitprice) || 0 : 'market'
    return isComplete ? [this.side, Number(this.totalLot), price].join('|') : ''
  }

  /** The near leg at its market price, and the far leg at that plus the spread's price. */
  private pricedLegs() {
    const near = marketPriceOf(this.legs[0]!)
    return this.legs.map((leg, index) => ({
      ...leg,
      totallegLot: this.totalLot,
      legprice: formatPrice(this.scrip, index ? near + Number(this.spreadprice) : near),
    }))
  }

  /** Only a modification replaces an order whose margin is blocked already. A re-order needs the whole margin. */
  private amendMarginLeg(leg: MarginLeg, index: number): MarginLeg {
    const ProductType = clsTradingMethod.getProductTypeValue(this.Spreadorder.productType) || leg.ProductType
    const amended: MarginLeg = { ...leg, MktFlag: 1, ProductType }
    if (!this.modifyFlag) return amended
    const pending = multilegMarginLegs(this.legs.map((one) => ({ ...one, totallegLot: this.prevLots })))
    return {
      ...amended,
      OldPrice: scaled(this.scrip, this.prevSelPrice),
      OldQuantity: pending[index]!.Quantity,
    }
  }

  /** A spread ends with its near leg; one that comes from an order has no expiry of its own. */
  private mayTrade() {
    return checkMayTrade(this.scrip) && checkMayTrade(scripOfLeg(this.legs[0]!))
  }

  /** The order button: runs the checks, then opens the confirmation. */
  async openSpreadConfirm() {
    if (this.openSpread || this.isSent || !this.legs.length || !this.mayTrade()) return
    this.openSpread = true
    try {
      // While the bands are still loading, every price would pass.
      await atMost(3000, this.priceBands)
      await this.checkAndConfirm()
    } finally {
      this.openSpread = false
    }
  }

  private async checkAndConfirm() {
    const objection =
      entryObjection(this.isLimit ? this.limitprice : undefined, this.totalLot) ??
      checkTick(this.scrip, this.isLimit ? this.limitprice : this.quote.LTP, 'price')?.message
    if (!passes(objection)) return
    const order = this.confirmInput()
    if (!(await this.askPriceBand()) || this.lifespan.phase !== 'shown') return
    const result = await openConfirmation(order)
    if (result === 'Outdated') return this.takeOver(order.modify!.sameOrder)
    this.isSent = Boolean(result)
    if (this.isSent) this.closePopUp()
  }

  /** More of the order that is being changed has traded, or it has been cancelled. The client has been told. */
  private takeOver({ changed }: OpenOrder<MultilegRowLeg>) {
    const open = this.lotsOf(changed!.open)
    if (!open) return this.closePopUp()
    // The client has been told of another quantity first, and is told of another price when confirming anew.
    if (open === this.prevLots) return this.takePrice(changed!.row!)
    this.totalLot = String(adjustedQuantity(Number(this.totalLot), this.prevLots, open))
    this.prevLots = open
    this.Spreadorder.spreadQty = changed!.open
    this.Spreadorder.tradedQty = Number(changed!.row?.traded_quantity) || 0
  }

  /** The lots of a changed order are those still open; these come on top. */
  get tradedLots() {
    return this.modifyFlag ? this.lotsOf(this.Spreadorder.tradedQty) : 0
  }

  private takePrice({ order_price }: MultilegRowLeg) {
    const price = formatPrice(this.scrip, order_price)
    const asked = this.isLimit ? Number(this.limitprice) : 0
    if (asked === Number(this.prevSelPrice)) this.showPrice(price)
    else this.prevSelPrice = price
  }

  private priceNoticeOf({ order_price }: MultilegRowLeg) {
    const [before, now] = [this.prevSelPrice, formatPrice(this.scrip, order_price)]
    if (!before || !now || Number(before) === Number(now)) return ''
    const shown = (price: string) => (Number(price) ? price : 'Market')
    return termsNotice(`its price is now ${shown(now)}, not ${shown(before)}`)
  }

  /** The order's quantity counts lots or units, as its segment does. */
  private lotsOf(quantity: number | string) {
    const isInLots = this.Spreadorder.qtyOrlot.toUpperCase() === 'LOT'
    return Number(quantity) / (isInLots ? 1 : lotSizeOf(this.scrip)) || 0
  }

  private noticeOf(open: number) {
    return open ? quantityNotice(`${this.lotsOf(open)} Lot`, `${this.prevLots} Lot`) : closedNotice
  }

  private askPriceBand() {
    const { scrip, side, isLimit, spreadprice: price, prevSelPrice: close } = this
    const contract = spreadContract(this.legs, scrip.InstrumentName, expiryText)
    const heading = `${scrip.symbol} : ${contract} ${this.legs[0]!.legexchangename} ${side}`
    const order = { ...bandTermsOf(isLimit, price), scrip, side, isSpread: true }
    const check = checkBand(order, { last: this.quote.LTP, close })
    return confirmPriceBand([{ heading, check }])
  }

  private confirmInput(): SpreadConfirmInput {
    const { scrip, quote } = this
    const { gwOrderNo, orderTime, spreadQty } = this.Spreadorder
    const size = { totallegLot: Number(this.totalLot), originallegLot: lotSizeOf(scrip) }
    return {
      margin: this.margin,
      isSpread: true,
      validity: this.spreadValidity,
      modify: this.modifyFlag
        ? {
            gatewayNo: gwOrderNo,
            ordertime: String(orderTime || 0),
            sameOrder: sameOrder(Number(spreadQty), () => readSpread(gwOrderNo), {
              quantity: this.noticeOf,
              terms: this.priceNoticeOf,
            }),
          }
        : undefined,
      legdetails: {
        mainlegsymbol: scrip.symbol,
        mainleginstrumentname: scrip.InstrumentName,
        legs: this.legs.map((leg) => ({ ...leg, ...size })),
        isLimit: this.isLimit,
        spreadprice: this.spreadprice,
        tradedLots: this.tradedLots,
        LTP: quote.hasQuote ? quote.LTP : '',
        NetChangeInRs: quote.NetChangeInRs,
        PercNetChange: quote.PercNetChange,
        LTPTrend: quote.LTPTrend,
      },
    }
  }

  /** Opens copies of the legs in the multileg form. This screen stays below it, unchanged, until they are sent. */
  openMultiLeg() {
    if (!this.canConvert) return
    const order = new clsOrderEntryFormDetl()
    order.scripDetl = scripOfLeg(this.legs[0]!)
    if (!checkMayTrade(order.scripDetl, 'order')) return
    order.pageSource = c.C_V_MARKETWATCH_PAGENO
    order.productType = 'MULTILEGORDER'
    order.spread = this.legs.map((leg) => ({ ...leg }))
    order.hasLegsFromBelow = true
    orderTicket.go(order)
  }

  closePopUp() {
    if (this.lifespan.phase !== 'shown') return
    if (this.isExisting) ordersScreen.put('stop')
    back()
  }
}
