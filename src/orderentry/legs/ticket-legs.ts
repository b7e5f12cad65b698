import { watch } from 'vue'
import { atMost } from '@/core/at-most'
import { clsConstants as c, type SideText } from '@/core/constants'
import { passes } from '@/core/dialogs/objection'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { completePrice, formatPrice } from '@/exchange/orders/prices'
import { hasLot, lotSizeOf } from '@/exchange/orders/quantity'
import { otherSide } from '@/exchange/orders/side'
import { legOfRow, legOfScrip, scripOfLeg, type SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { quotesOf, type clsTouchlineResponse, type QuoteHolder } from '@/feed'
import { given } from '@/market/scrips/contract-parts'
import { openConfirmation } from '@/multileg/public/open-confirmation'
import { openLookup } from '@/multileg/public/open-lookup'
import { isRefused, TransactionService } from '@/services'
import { isOrderable } from '@/services/records/order-limits'
import { keyOfScrip, lookUpScrips } from '@/services/scrips'
import { settled } from '@/ui/stack'
import { feedKeyOfLeg, fewestLegs, isLimitLeg, keyOfLeg, mostLegs, rowOfLeg } from '../public/legs/leg-facts'
import { LegsMargin } from '../public/legs/legs-margin'
import { checkMayTrade } from '../public/open-order'
import { confirmPriceBand, loadPriceBands } from '../public/price-band-question'
import { MULTILEG } from '../ticket/products'
import type { PopupOrderEntry } from '../ticket/ticket.page'
import { bandOf, objectionTo, reprice, secondLegRequest } from './leg-rules'

export const mixedExchanges = 'All legs of a multileg order must be on the same exchange.'

/** The multileg tab of the ticket: two or three contracts that are filled together or not at all. */
export class TicketLegs extends Model {
  /** Empty until the tab is first shown. */
  MultilegsDetails: SpreadLegDetail[] = []
  secondLeg: 'loading' | 'failed' | '' = ''
  /** The order is being checked or confirmed. */
  isPlacing = false
  readonly margin: LegsMargin
  private readonly refreshFunds: () => Promise<void>
  /** The order is live, or may be. */
  isSent = false
  private chosenValidity = ''
  private priceBands: Promise<unknown> = Promise.resolve()
  /** The contracts and price types for which the margin was last fetched without being asked. */
  private fetchedKind = ''
  /** A holder of its own, because the page's lists belong to the single order. */
  private readonly quotes: QuoteHolder

  constructor(private readonly page: PopupOrderEntry) {
    super()
    this.quotes = quotesOf(page)
    this.margin = new LegsMargin({
      scrip: page.draft.scrip,
      basis: this.marginBasis,
      legs: () => this.MultilegsDetails,
    })
    this.refreshFunds = this.margin.followFunds(page)
  }

  /** Follows the ticket's tab from now on. Call it while the screen is being created. */
  start() {
    const { draft, lifespan } = this.page
    lifespan.begin(() => watch(() => this.isShown, this.onTabChange, { immediate: true }))
    lifespan.begin(() => watch(() => keyOfScrip(draft.scrip), this.onScripChange))
    lifespan.begin(() => watch(() => g.dbBuildVersion, this.renewLots))
  }

  onWillEnter() {
    // A trade message can open another screen while the result is on show, so that the ticket could not close.
    if (this.isSent) void settled().then(this.page.closePopUp)
    else void this.refreshFunds()
  }

  /** Whether the ticket has the tab. NCDEX takes no multileg orders. */
  get isOffered() {
    const { draft, mode } = this.page
    const { ExpiryDate, scripDet } = draft.scrip
    const isContract = given(ExpiryDate) !== '' && scripDet.MktSegId !== c.C_V_NCDEX_DERIVATIVES
    return settings.offersMultilegOrders && isContract && !mode.isModifyLike && !mode.isOrderCart
  }

  get isShown() {
    return this.page.draft.product === MULTILEG
  }

  /** The ticket's own contract is no longer among the legs, so the header must not name or price it. */
  get disableMain() {
    const own = keyOfScrip(this.page.draft.scrip)
    const legs = this.MultilegsDetails
    return this.isShown && legs.length > 0 && legs.every((leg) => keyOfLeg(leg) !== own)
  }

  get hasEnoughLegs() {
    return this.MultilegsDetails.length >= fewestLegs
  }

  get isFull() {
    return this.MultilegsDetails.length >= mostLegs
  }

  /** The lookup lists NSE and BSE, but an order goes to one exchange. */
  get isMixed() {
    return new Set(this.MultilegsDetails.map((leg) => leg.legmktsegid)).size > 1
  }

  get validityarray(): string[] {
    const segment = this.MultilegsDetails[0]?.legmapmktsegid ?? this.page.draft.scrip.scripDet.MapMktSegId
    return g.ExchManager.populateValidityForSpread(segment, 0)
  }

  get legvalidity() {
    return this.validityarray.includes(this.chosenValidity)
      ? this.chosenValidity
      : (this.validityarray[0] ?? '')
  }

  setMultilegValidity(validity: string) {
    this.chosenValidity = validity
    this.page.setSheet('legValidity', false)
  }

  private onTabChange() {
    if (this.isShown && !this.MultilegsDetails.length) this.setUp()
    else this.sendLegTouchLine()
  }

  /** The ticket has moved to another exchange, where the legs so far are not traded. */
  private onScripChange() {
    this.MultilegsDetails = []
    this.onTabChange()
  }

  private setUp() {
    const { draft, objOEDetail } = this.page
    this.priceBands = loadPriceBands()
    const handed = (objOEDetail.spread ?? []) as SpreadLegDetail[]
    if (handed.length && keyOfScrip(draft.scrip) === keyOfScrip(objOEDetail.scripDetl!)) {
      this.setLegs(handed.slice(0, mostLegs).map((leg) => ({ ...leg, legopenclose: false })))
      void this.renewLots()
    } else {
      this.setLegs([legOfScrip(draft.scrip, { legbuysell: draft.side })])
      void this.getScripForSecondLeg()
    }
  }

  /**
   * Takes the lots from the scrip master: the legs may have been picked before the latest one came. Those of an earlier
   * order keep the lot by which it was counted.
   */
  private async renewLots() {
    if (this.page.mode.multilegReorder) return
    const listed = await lookUpScrips(this.MultilegsDetails.map(rowOfLeg)).catch(() => [])
    const lots = new Map(listed.filter(hasLot).map((scrip) => [keyOfScrip(scrip), lotSizeOf(scrip)]))
    for (const leg of this.MultilegsDetails)
      leg.originallegLot = lots.get(keyOfLeg(leg)) ?? leg.originallegLot
  }

  async getScripForSecondLeg() {
    const first = this.MultilegsDetails[0]!
    const scrip = scripOfLeg(first)
    this.secondLeg = 'loading'
    const reply = await TransactionService.getScripForSecondLeg(secondLegRequest(scrip)).catch(
      () => undefined,
    )
    const legs = this.MultilegsDetails
    // Meanwhile the user may have added a leg, or replaced the one for which this was proposed.
    if (legs.map(keyOfLeg).join() !== keyOfLeg(first)) return
    const row = isRefused(reply) ? undefined : reply?.data
    if (!row || !isOrderable(row)) return void (this.secondLeg = 'failed')
    this.setLegs([...legs, legOfRow(row, { legbuysell: otherSide(legs[0]!.legbuysell) }, scrip)])
  }

  private setLegs(legs: SpreadLegDetail[]) {
    this.MultilegsDetails = legs
    this.secondLeg = ''
    this.MultilegsDetails.forEach(reprice)
    this.sendLegTouchLine()
    // A contract that stays subscribed sends nothing until it changes.
    for (const leg of legs) {
      const quote = this.quotes.last(feedKeyOfLeg(leg))
      if (quote) this.receiveTouchlineResponse(quote)
    }
    this.getMarginUtilization()
  }

  private sendLegTouchLine() {
    const keys = this.isShown ? this.MultilegsDetails.map(feedKeyOfLeg) : []
    this.quotes.want('touchline', keys, this.receiveTouchlineResponse)
  }

  receiveTouchlineResponse({
    Scrip,
    LTP,
    ClosePrice,
    SellPrice,
    BuyPrice,
    PriceFormat,
  }: clsTouchlineResponse) {
    const leg = this.MultilegsDetails.find((one) => String(feedKeyOfLeg(one)) === String(Scrip))
    if (!leg) return
    const hadPrice = Number(leg.legprice) !== 0 || isLimitLeg(leg)
    leg.TOUCHLINE = {
      Token: leg.legToken,
      MarketSegmentId: leg.legmktsegid,
      LTP: String(LTP),
      ClosePrice: String(ClosePrice),
      SellPrice: String(SellPrice),
      BuyPrice: String(BuyPrice),
      PriceFormat,
    }
    reprice(leg)
    if (!hadPrice) this.getMarginUtilization()
  }

  /** The ticket's header has the side and the colour of the first leg. */
  get firstSide() {
    return this.MultilegsDetails[0]?.legbuysell
  }

  /** The header's switch starts over with two legs on opposite sides. */
  startOver(side: SideText) {
    this.MultilegsDetails.splice(fewestLegs)
    this.MultilegsDetails.forEach((leg, at) => {
      leg.legbuysell = at ? otherSide(side) : side
      leg.legopenclose = false
      reprice(leg)
    })
    this.sendLegTouchLine()
  }

  private get openLeg() {
    return this.MultilegsDetails.find((leg) => leg.legopenclose)
  }

  /** Closes the expanded card, unless something in it has to be corrected first. */
  private closeOpenLeg(checksTick = true) {
    const leg = this.openLeg
    if (!leg) return true
    if (!passes(objectionTo(leg, checksTick))) return false
    leg.legopenclose = false
    return true
  }

  openCloseLeg(leg: SpreadLegDetail) {
    const wasOpen = leg.legopenclose
    if (this.closeOpenLeg()) leg.legopenclose = !wasOpen
  }

  legBuySellChange(side: SideText, leg: SpreadLegDetail) {
    leg.legbuysell = side
    reprice(leg)
  }

  setLots(lots: string, leg: SpreadLegDetail) {
    leg.totallegLot = lots
  }

  legPriceChange(toggle: SpreadLegDetail['legpricetoggle'], leg: SpreadLegDetail) {
    leg.legpricetoggle = toggle
    reprice(leg)
    this.getMarginUtilization()
  }

  /** Every key counts at once, because a tap on a button need not take the focus from the field. */
  setLimit(text: string, leg: SpreadLegDetail) {
    leg.sellimitlegPrice = text
    reprice(leg)
  }

  leglimitpriceLostFocus(leg: SpreadLegDetail) {
    if (!isLimitLeg(leg)) return
    const scrip = scripOfLeg(leg)
    this.setLimit(completePrice(scrip, leg.sellimitlegPrice) || formatPrice(scrip, 0), leg)
    this.getMarginUtilization()
  }

  async addLeg() {
    if (!this.isFull) await this.legopenlookup(this.MultilegsDetails.length)
  }

  /** Opens the lookup. It returns all legs anew, or one contract, which then takes the place `index`. */
  async legopenlookup(index: number) {
    const { legsymbol: symbol, legexchangename: exchange } = this.MultilegsDetails[0]!
    const result = await openLookup({ legdetails: this.MultilegsDetails, symbol, exchange })
    if (!result) return
    if (Array.isArray(result)) return this.setLegs(result)
    const legs = [...this.MultilegsDetails]
    const leg = legOfRow(result._source)
    if (legs.some((one) => keyOfLeg(one) === keyOfLeg(leg))) return
    const replaced = legs[index]
    legs[index] = replaced
      ? { ...leg, legbuysell: replaced.legbuysell, legopenclose: replaced.legopenclose }
      : leg
    this.setLegs(legs)
  }

  removeLeg() {
    if (!this.isFull || !this.closeOpenLeg(false)) return
    this.selectLeg(-1)
    this.page.setSheet('removeLeg', true)
  }

  selectLeg(index: number) {
    this.MultilegsDetails.forEach((leg, at) => (leg.removeLeg = at === index))
  }

  deleteLeg() {
    if (this.isFull) this.setLegs(this.MultilegsDetails.filter((leg) => !leg.removeLeg))
    this.page.setSheet('removeLeg', false)
  }

  private marginBasis() {
    const legs = this.MultilegsDetails
    const isComplete = legs.every((leg) => Number(leg.legprice) && Number(leg.totallegLot) > 0)
    if (!this.hasEnoughLegs || this.isMixed || !isComplete) return ''
    const termsOf = (leg: SpreadLegDetail) => [
      keyOfLeg(leg),
      leg.legbuysell,
      Number(leg.totallegLot),
      leg.originallegLot,
      isLimitLeg(leg) && Number(leg.legprice),
    ]
    return legs.map(termsOf).join('|')
  }

  /** Other contracts or price types fetch the margin; other edits leave that to the user. */
  private getMarginUtilization() {
    const kind = this.MultilegsDetails.map((leg) => keyOfLeg(leg) + leg.legpricetoggle).join()
    if (!this.margin.canFetch || kind === this.fetchedKind) return
    this.fetchedKind = kind
    void this.margin.refreshMargin()
  }

  /** The order button: runs the checks, then opens the confirmation. */
  async openMultilegConfirm() {
    if (this.isPlacing || this.isSent) return
    this.isPlacing = true
    try {
      // While the bands are still loading, every price would pass.
      await atMost(3000, this.priceBands)
      if (this.isShown && this.checkLegs()) await this.confirm()
    } finally {
      this.isPlacing = false
    }
  }

  /** Returns whether the legs may go out, and tells the user if not. */
  private checkLegs() {
    if (!this.hasEnoughLegs || !this.MultilegsDetails.every((leg) => checkMayTrade(scripOfLeg(leg))))
      return false
    if (!passes(this.isMixed ? mixedExchanges : undefined) || !this.closeOpenLeg()) return false
    // The header's switch closes a card without checking it.
    const faulty = this.MultilegsDetails.find((leg) => objectionTo(leg, isLimitLeg(leg)))
    if (faulty) faulty.legopenclose = true
    return passes(faulty && objectionTo(faulty))
  }

  private async confirm() {
    const legdetails = this.MultilegsDetails.map((leg) => ({
      ...leg,
      totallegLot: Number(leg.totallegLot),
      legprice: formatPrice(scripOfLeg(leg), leg.legprice),
    }))
    if (!(await confirmPriceBand(legdetails.map(bandOf))) || this.page.lifespan.phase !== 'shown') return
    const { margin, legvalidity: validity } = this
    this.isSent = Boolean(await openConfirmation({ isSpread: false, legdetails, margin, validity }))
    if (this.isSent) this.page.closePopUp()
  }
}
