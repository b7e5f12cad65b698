import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { Model, safely } from '@/core/screen'
import { g } from '@/core/state'
import { missingExit } from '@/exchange/orders/checks'
import type { Exits } from '@/exchange/orders/draft'
import { takesTrigger } from '@/exchange/orders/order-types'
import { completePrice } from '@/exchange/orders/prices'
import { hasExits, productIs, productWith } from '@/exchange/orders/products'
import { allowsTrail } from '@/exchange/permissions'
import { clsTradingMethod } from '@/market'
import { isOnShow } from '../sending/host'
import { ownerOf } from '../ticket/chosen'
import { grantedProducts } from '../ticket/products'
import { handedExits } from '../ticket/start'
import type { PopupOrderEntry } from '../ticket/ticket.page'
import { ExitLimits } from './exit-limits'
import {
  checkAsOrders,
  checkTrail,
  noLastPrice,
  stopTabOf,
  validatePriceForMPBracket,
  validatePriceForRange,
  type ExitField,
  type LegObjection,
} from './leg-checks'

type Kind = Exits['kind']

const noRange = 'BRACKET ORDER not allowed for this Price'

export const noEntries = { stopTrigger: '', stopPrice: '', target: '', stopJump: '', ltpJump: '' }

/** One of the broker's texts. A refusal must not stay silent when those have not loaded. */
const brokersText = (kind: Kind, text: (product: string) => string) =>
  safely('TicketExits', 'brokersText', `${productWith[kind]} order not allowed.`, () =>
    text(productWith[kind]),
  )

/**
 * The stop-loss and the target of a cover or bracket order. The sheet edits a copy; the draft gets the legs only when
 * they have passed their checks.
 */
export class TicketExits extends Model {
  readonly limits: ExitLimits
  /** What the sheet shows. Its `kind` is the sheet's tab. */
  entries: Exits = { kind: 'cover', ...noEntries }
  objection: LegObjection | undefined
  isLoading = false
  private checks = 0

  constructor(private readonly page: PopupOrderEntry) {
    super()
    this.limits = new ExitLimits(page)
  }

  /**
   * Legs that the order is meant to have, but that are not checked yet or no longer fit its price. They hold the order
   * back until they are corrected or removed, so that it never goes out unprotected.
   */
  get unchecked() {
    const kept = this.page.chosen.exits[ownerOf(this.page.draft)]
    return kept && !kept.isChecked ? kept.exits : null
  }

  keep(exits: Exits, isChecked: boolean) {
    const { chosen, draft } = this.page
    chosen.exits[ownerOf(draft)] = { exits: { ...exits }, isChecked }
  }

  /** Checks the legs of a recommendation or of a repeated order, and takes them over. */
  async start() {
    const { draft, mode, objOEDetail } = this.page
    if (!mode.isRecommendation && !mode.reorderFlag) return
    const handed = handedExits(objOEDetail, draft.scrip, draft.product)
    if (!handed || !Number(handed.stopTrigger)) return
    this.entries = handed
    this.keep(handed, false)
    if (!(await this.fnCheckForMarginPlus()) || !this.unchecked) return
    const objection = this.objectionTo(handed)
    if (objection) toastservice.showAtBottom(objection.message)
    else this.complete(handed)
  }

  /** Whether the user may order this kind at all. A pending order keeps its own. */
  private isGranted(kind: Kind) {
    const { draft, mode } = this.page
    if (mode.modifyFlag) return draft.exits?.kind === kind
    const isFixed = mode.reorderFlag && hasExits(draft.product)
    return isFixed
      ? draft.product === productWith[kind]
      : grantedProducts(draft.scrip).includes(productWith[kind])
  }

  get isCoverAllowed() {
    return this.isGranted('cover')
  }

  get isBracketAllowed() {
    const { mode, objOEDetail } = this.page
    const isCoverOrderFromReco = mode.isRecommendation && objOEDetail.productType === productWith.cover
    return this.isGranted('bracket') && !isCoverOrderFromReco && this.limits.reply?.hasBracket !== false
  }

  /** Exits make an order an intraday one, so they are not offered for what is meant to be held. */
  get isOffered() {
    const { draft, mode } = this.page
    if (mode.modifyFlag) return draft.exits !== null
    if (mode.isOrderCart || mode.isFromNetposition) return false
    if (hasExits(draft.product)) return true
    const isPlain = productIs(draft.product, 'intraday') && !takesTrigger(draft.priceTab) && !mode.reorderFlag
    return isPlain && (this.isCoverAllowed || this.isBracketAllowed)
  }

  get TSLAllowed() {
    return allowsTrail(this.page.draft.scrip.scripDet.MapMktSegId)
  }

  /** False for a bracket order whose stop-loss leg has been cancelled. */
  get hasStopLoss() {
    const { mode, objOEDetail, draft } = this.page
    return !(mode.modifyFlag && draft.exits?.kind === 'bracket' && objOEDetail.disable_bracket_sl_price)
  }

  get MPDisclaimer() {
    const text = g.dMsgMaster.getItem(this.limits.mainLeg.isBuy ? 'OE103' : 'OE104') ?? ''
    return text.replace('Margin Plus', productWith.cover)
  }

  /** The ranges for the sheet's entries at the current prices. */
  get ranges() {
    return this.limits.rangesFor(this.entries)
  }

  /** Opens the sheet. Every opening checks afresh, so a refusal at one price says nothing about the next. */
  async clickAddstoploss() {
    const { page } = this
    const isBracket = page.draft.product === productWith.bracket || !this.isCoverAllowed
    this.entries = {
      ...(page.draft.exits ?? this.unchecked ?? { kind: isBracket ? 'bracket' : 'cover', ...noEntries }),
    }
    this.objection = undefined
    page.setSheet('exits', true)
    // Legs that exist can be changed without their ranges. A stop-loss must still be able to follow the market when the
    // broker takes no more such orders, or none at this price.
    if (page.mode.modifyFlag) await this.limits.load(this.isBracketAllowed).catch(() => {})
    else await this.fnCheckForMarginPlus(() => page.sheet === 'exits')
  }

  /** Loads the parameters and tells the user if the order can have no exits. Returns whether it can. */
  private async fnCheckForMarginPlus(isAwaited = () => true) {
    const { limits, page } = this
    const turn = ++this.checks
    const isGranted = this.isCoverAllowed || this.isGranted('bracket')
    if (!isGranted) return this.refuse('BRACKET and COVER order not allowed.')
    this.isLoading = true
    const failure = await limits.load(this.isBracketAllowed).then(
      () => false,
      () => true,
    )
    if (turn !== this.checks) return false
    this.isLoading = false
    if (!isOnShow(page) || !isAwaited()) return false
    if (failure) return this.refuse('Unable to fetch Bracket/Cover order price range.')

    const { kind } = this.entries
    if (!limits.reply) return this.refuse(brokersText(kind, clsTradingMethod.MPNotAllowedForUnderlyingLTPMsg))
    const { params } = limits.reply
    const isOtherProduct =
      hasExits(page.draft.product) &&
      params?.MPProdTypeIndicator !== String(c.C_V_CRP_PRODTYPE_MASKBRACKETORDER)
    const lacksBracket = kind === 'bracket' && !this.isBracketAllowed
    if (!params || isOtherProduct || lacksBracket) {
      const message = brokersText(kind, clsTradingMethod.MPNotAllowedMsg)
      if (page.mode.isRecommendation) toastservice.showAtBottom(message)
      else void AlertService.showAlert(message)
      if (params && !isOtherProduct && this.isCoverAllowed) this.choose('cover')
      else page.setSheet('exits', false)
      this.cancelCoverBracket()
      return false
    }
    if (!limits.hasPrices) return this.refuse(noLastPrice)
    if (this.ranges) return true
    this.uncheck()
    return this.refuse(noRange)
  }

  private refuse(message: string) {
    this.page.setSheet('exits', false)
    return passes(message, toastservice.showAtBottom)
  }

  choose(kind: Kind) {
    this.entries.kind = kind
    this.objection = undefined
  }

  setEntry(field: ExitField, text: string) {
    if (text === this.entries[field]) return
    this.entries[field] = text
    this.objection = undefined
  }

  private objectionTo(exits: Exits): LegObjection | undefined {
    const { draft, mode } = this.page
    const { mainLeg } = this.limits
    const measured = this.hasStopLoss ? exits : { ...exits, stopTrigger: '' }
    // Without a live price only the exchange can tell on which side of the market the legs of an open position lie.
    const isMeasurable = !mode.isMainLegLocked || mainLeg.last > 0
    return (
      missingExit(exits, this.hasStopLoss) ??
      (isMeasurable ? validatePriceForMPBracket(measured, mainLeg) : undefined) ??
      // The legs of a pending order may have been placed, or have trailed, outside today's ranges.
      (mode.modifyFlag ? undefined : this.fnValidateMPRange(exits)) ??
      checkAsOrders(draft.scrip, exits, mainLeg) ??
      (this.TSLAllowed && this.hasStopLoss ? checkTrail(exits) : undefined)
    )
  }

  private fnValidateMPRange(exits: Exits): LegObjection | undefined {
    const { limits } = this
    const ranges = limits.rangesFor(exits) && limits.rangesFor(exits, exits.kind === 'bracket')
    if (ranges) return validatePriceForRange(this.page.draft.scrip, exits, ranges)
    const { price, last } = limits.mainLeg
    const text = (product: string) => clsTradingMethod.MPNotAllowedForLTPMsg(product, price)
    return { field: 'stopTrigger', message: price || last ? brokersText(exits.kind, text) : noLastPrice }
  }

  /** The sheet's entries as they would go out: a cover order has neither target nor trail. */
  private get typed(): Exits {
    const { entries } = this
    const price = (field: ExitField) =>
      Number(entries[field]) ? completePrice(this.page.draft.scrip, entries[field]) : ''
    const stop = {
      ...noEntries,
      kind: entries.kind,
      stopTrigger: price('stopTrigger'),
      stopPrice: price('stopPrice'),
    }
    if (entries.kind === 'cover') return stop
    return { ...stop, target: price('target'), stopJump: price('stopJump'), ltpJump: price('ltpJump') }
  }

  /** The sheet's button. */
  save() {
    if (this.isLoading || this.page.sheet !== 'exits') return
    this.objection = this.objectionTo(this.typed)
    if (this.objection) return
    this.complete(this.typed)
    this.page.setSheet('exits', false)
  }

  /** Gives the order legs that have passed their checks. */
  complete(exits: Exits) {
    const { chosen, draft, mode, pricing } = this.page
    const hasTrail = this.TSLAllowed || mode.modifyFlag
    if (hasExits(draft.product)) chosen.product = productWith[exits.kind]
    this.keep(hasTrail ? exits : { ...exits, stopJump: '', ltpJump: '' }, true)
    if (mode.isStopLeg)
      pricing.take({ priceTab: stopTabOf(exits), price: exits.stopPrice, trigger: exits.stopTrigger })
  }

  /** The order has changed, so that its legs must be checked again. A check that is under way was for the one before. */
  uncheck() {
    const { chosen, mode } = this.page
    if (mode.modifyFlag) return
    for (const kept of Object.values(chosen.exits)) kept.isChecked = false
    this.checks++
    this.isLoading = false
  }

  /** Removes the legs. A pending order keeps its own. */
  cancelCoverBracket() {
    const { chosen, draft, mode } = this.page
    this.uncheck()
    if (!mode.modifyFlag) delete chosen.exits[ownerOf(draft)]
  }

  /** After the entry's limit has been changed. */
  validateProfitOrderPrice() {
    const { exits } = this.page.draft
    if (exits?.kind !== 'bracket' || !this.limits.hasPrices || this.limits.rangesFor(exits)) return
    this.uncheck()
    passes(noRange, toastservice.showAtBottom)
  }

  /** Before the confirmation: returns whether the legs fit the order as it is now, and asks for them otherwise. */
  approve() {
    const { draft } = this.page
    const objection = draft.exits ? this.objectionTo(draft.exits) : undefined
    const isMissing = !draft.exits && this.isOffered && (this.unchecked !== null || hasExits(draft.product))
    if (!objection && !isMissing) return true
    this.uncheck()
    void this.clickAddstoploss()
    this.objection = objection
    return false
  }
}
