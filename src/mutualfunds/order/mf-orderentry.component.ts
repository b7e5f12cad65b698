import { keepFresh } from '@/account/changes'
import { CommonMethods } from '@/core/common'
import { clsConstants as c, type SideText } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { knows } from '@/core/kinds'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { DetailsSheet } from '@/core/widgets/details-sheet'
import { noFigure } from '@/market/figures/figure-texts'
import { toPaise } from '@/market/figures/money'
import { TransactionService, type EUINMaster } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { noScheme, type FundOrderType, type SchemeOrder } from '../public/scheme-order'
import { confirmationOf, isInRupees, isPurchase } from './confirmation'
import { toUnitParts, unitsText, worthOf } from './counts'
import { cutOffMessage, validateCutOffTime } from './cut-off'
import { Destinations } from './destinations'
import { HeldUnits } from './held-units'
import { limitObjection, limitsOf } from './limits'
import { MandateChoice } from './mandate-choice'
import { noTerms, PlanForm } from './plan-form'
import type { FundOrderDraft } from './request'
import { FundOrderSending } from './sending'

export interface MfOrderentryProps {
  scripdata: SchemeOrder
}
export interface MfOrderentryEvents {
  messageEvent: []
}

export type OrderChooser = 'mode' | 'folio' | 'euin' | 'frequency' | 'date' | 'calendar' | 'mandate'

const notInDemat = 'Demat Transaction Mode not allowed in STP orders'
const noMode = 'Transaction mode not allowed either at User or Scheme level'

/** The fund order entry: one scheme, bought or sold once or by a plan, or switched, or an open order changed. */
export class MfOrderentryComponent extends DetailsSheet<MfOrderentryProps, MfOrderentryEvents> {
  readonly schemeData = this.props.scripdata
  readonly nfoPage = this.schemeData.page_name === 'nfo'
  readonly isModifyOE = this.schemeData.transactionType === c.C_S_OE_TRANSACTION_TYPE_MOD_TEXT
  readonly placeOrModify = this.isModifyOE ? 'modified' : 'placed'

  selOrderType: FundOrderType = this.schemeData.orderType
  /** As typed. */
  Amount = ''
  Unit = ''
  redeemAllUnits = false

  euinMaster: Loaded<EUINMaster> = loading()
  selEUIN = ''
  chooser: OrderChooser | '' = ''

  readonly held = new HeldUnits(this)
  readonly plan = new PlanForm(this)
  readonly mandate = new MandateChoice()
  readonly destinations = new Destinations(this)
  readonly sending = new FundOrderSending(this)

  /** Passes the back key on to the host; the view sets it. */
  askHost: () => boolean = () => false
  private isClosedByBackKey = false
  private readonly client = g.User

  onCreate() {
    // Another order type says its obstacle again, also when it is the same.
    this.observe(() => `${this.selOrderType} ${this.obstacle}`, this.showObstacle)
    this.showObstacle()
    void keepFresh(this, () => ['funds'], this.held.load)()
    keepFresh(this, () => ['day'], this.plan.renew)
    void this.held.loadFolios()
    if (settings.showsFundAdviser) void this.loadEUIN()
    this.every(15_000, this.mandate.lookForNew)
    this.begin()
    const { app_amount, app_units, term_all_units } = this.schemeData.orderFields ?? {}
    // A size that the order doesn't tell is entered anew.
    if (this.buySideOEMode) this.Amount = String(app_amount || '')
    else if (term_all_units === 1) this.redeemAllUnits = true
    else if (term_all_units !== undefined) this.Unit = String(app_units || '')
  }

  override onWillLeave() {
    super.onWillLeave()
    this.chooser = ''
    this.destinations.closeToSchemePopup()
    this.sending.closeConfirmPopup()
  }

  get buySideOEMode() {
    return isPurchase(this.selOrderType)
  }

  get OEMode(): SideText {
    return this.buySideOEMode ? c.C_S_ORDER_BUY_TEXT : c.C_S_ORDER_SELL_TEXT
  }

  get redeemOEModified() {
    return this.isModifyOE && this.selOrderType === 'redeem'
  }

  /** An order that is changed keeps its type, and a new fund can only be bought. */
  get isSideFixed() {
    return this.isModifyOE || this.nfoPage
  }

  onOEModeChanged(side: SideText) {
    if (side !== this.OEMode) this.segmentChanged(side === c.C_S_ORDER_BUY_TEXT ? 'lumpsum' : 'redeem')
  }

  segmentChanged(orderType: FundOrderType) {
    if (orderType === this.selOrderType || this.isModifyOE) return
    this.selOrderType = orderType
    this.Amount = ''
    this.clearUnits()
    this.selEUIN = ''
    this.chooser = ''
    this.begin()
  }

  /** Loads what the order type needs, unless it has been loaded. */
  private begin() {
    if (this.isPlan) this.plan.start()
    if (this.needsDestination) this.destinations.start()
    if (this.selOrderType === 'sip') void this.mandate.fetchMandateReport()
  }

  get isPlan() {
    return ['sip', 'swp', 'stp'].includes(this.selOrderType)
  }

  get needsDestination() {
    return this.selOrderType === 'switch' || this.selOrderType === 'stp'
  }

  /** A plan may have a mode of its own. */
  get schemeTranMode() {
    const { purchase_transaction_mode, redemption_transaction_mode } = this.schemeData
    const ofPlan = this.isPlan ? this.plan.terms?.transaction_mode?.trim() : ''
    return ofPlan || (this.buySideOEMode ? purchase_transaction_mode : redemption_transaction_mode)
  }

  /** Why the scheme does not take the order type, or "". */
  get schemeAllowedMsg() {
    const type = this.selOrderType
    const { purchase_allowed, redemption_allowed, sip_flag, swp_flag, stp_flag, switch_flag } =
      this.schemeData
    const purchase = `Purchase not allowed for ${type} scheme.`
    const redeem = `Redeem not allowed for ${type} scheme.`
    const rules: Record<FundOrderType, [isAllowed: boolean, otherwise: string]> = {
      lumpsum: [purchase_allowed, purchase],
      redeem: [redemption_allowed, 'Redeem not allowed for lumpsum scheme.'],
      switch: [switch_flag === c.C_S_YES, redeem],
      sip: [sip_flag === c.C_S_YES, purchase],
      swp: [swp_flag === c.C_S_YES, redeem],
      stp: [stp_flag === c.C_S_YES, `Transfer not allowed for ${type} scheme.`],
    }
    const [isAllowed, otherwise] = rules[type]
    return isAllowed ? '' : otherwise
  }

  /** Why this order type cannot be placed at all, or "". Worked out anew for each type. */
  get obstacle() {
    if (!knows(this.schemeData, 'scheme_code', 'scheme_type', 'amc_code')) return noScheme
    if (this.schemeAllowedMsg) return this.schemeAllowedMsg
    if (this.selOrderType === 'stp') return notInDemat
    if (this.isPlan && this.plan.obstacle) return this.plan.obstacle
    // The plan's terms and the holdings decide the mode too.
    if (this.isPlan && this.plan.sipSchemeInfoData.state !== 'ready') return ''
    if (!this.buySideOEMode && this.held.holdings.state !== 'ready') return ''
    return this.held.arrTranMode.length ? '' : noMode
  }

  private showObstacle() {
    passes(undefined)
    // Once the session has ended, what the client may do is no longer known.
    if (g.User !== this.client) return
    if (this.obstacle) this.refuse(this.obstacle, this.obstacle === noTerms ? 3000 : undefined)
  }

  /** Shown until the client corrects the order. */
  refuse(reason: string, milliseconds = 5000) {
    passes(reason, (text) => toastservice.showWithButton(text, undefined, undefined, milliseconds))
  }

  /** What has to be loaded before the order can be placed. */
  private get needed() {
    return [
      !this.buySideOEMode && { value: this.held.holdings, load: this.held.load },
      this.isPlan && { value: this.plan.sipSchemeInfoData, load: this.plan.getSIPSchemeInfo },
      this.needsDestination && {
        value: this.destinations.destSchemeList,
        load: this.destinations.getSchemeDropDownData,
      },
      // A SIP may go without a mandate, but not before it is known whether there is one.
      this.selOrderType === 'sip' && {
        value: this.mandate.mandateReportArray,
        load: this.mandate.fetchMandateReport,
      },
    ].filter((one) => one !== false)
  }

  get loadFailure() {
    for (const { value, load } of this.needed)
      if (value.state === 'failed') return { reason: value.reason, load }
    return undefined
  }

  get placeOrderAllow() {
    return !this.obstacle && this.needed.every(({ value }) => value.state === 'ready')
  }

  get buttonText() {
    if (this.selOrderType === 'redeem') return 'Redeem'
    const texts = { swp: 'Start SWP', stp: 'Start STP', switch: 'Switch Funds' }
    if (this.selOrderType in texts) return texts[this.selOrderType as keyof typeof texts]
    return this.isModifyOE ? 'Modify Order' : 'Place Order'
  }

  private get cutOff() {
    const { purchase_cut_off_time, redeem_cut_off_time } = this.schemeData
    return this.buySideOEMode ? purchase_cut_off_time : redeem_cut_off_time
  }

  /** "" until today's cut-off has passed. */
  get cutOffMessage() {
    return validateCutOffTime(this.cutOff) ? cutOffMessage(this.cutOff) : ''
  }

  get navDate() {
    return CommonMethods.mfDateFormat(this.schemeData.nav_date) || this.schemeData.nav_date
  }

  get holdingLine() {
    if (!this.held.schemePortfolioData) return undefined
    const units = this.held.freeUnits
    const worth = worthOf(units, this.schemeData.nav)?.toFixed(4)
    return { units: units === undefined ? noFigure : unitsText(units), worth: worth ?? noFigure }
  }

  async loadEUIN() {
    this.euinMaster = loading()
    this.euinMaster = await TransactionService.getEUINMaster().then(
      ready,
      failed<EUINMaster>('The advisers could not be loaded.'),
    )
  }

  /** With the broker's option "1" the client cannot name an adviser. */
  get arrEUIN() {
    const { euin_broker_detail, euin_client_detail = [] } = this.euinMaster.data ?? {}
    const isOffered = ['2', '3'].includes(euin_broker_detail?.[0]?.sParamValue ?? '')
    const own = euin_client_detail.filter(
      ({ sAMCCode, sEUINCode }) => isOffered && sEUINCode && sAMCCode === this.schemeData.amc_code,
    )
    return [{ value: '', text: 'Select' }, ...own.map(({ sEUINCode: value }) => ({ value, text: value }))]
  }

  onEUINChange(code: string) {
    this.selEUIN = code
  }

  /** A list reports its closing after the next has opened, so only the open one is closed. */
  setChooser(chooser: OrderChooser, isOpen: boolean) {
    if (isOpen) this.chooser = chooser
    else if (this.chooser === chooser) this.chooser = ''
  }

  qtyChange(text: string) {
    passes(undefined)
    this.Unit = text
  }

  amountChange(text: string) {
    passes(undefined)
    this.Amount = text
  }

  clearUnits() {
    this.qtyChange('')
    this.redeemAllUnits = false
  }

  onRedeemAllUnits(isOn = false) {
    if (isOn && this.noHolding) return this.refuse(this.noHolding)
    this.redeemAllUnits = isOn
    this.Unit = ''
  }

  /** Why there are no units to sell, or "". */
  private get noHolding() {
    const { holdings, isPhysical, folio, heldFolios, schemePortfolioData } = this.held
    if (isPhysical && !folio && heldFolios.length) return 'Kindly select a folio.'
    if (schemePortfolioData) return ''
    return holdings.state === 'ready'
      ? 'You hold no units of this scheme.'
      : 'Your holdings have not been loaded yet.'
  }

  get isInRupees() {
    return isInRupees(this.selOrderType)
  }

  get unitParts() {
    return this.redeemAllUnits ? this.held.freeUnits : toUnitParts(this.Unit)
  }

  get limits() {
    return limitsOf(this.selOrderType, this.schemeData, this.plan.terms, this.destinations.selectedAMC)
  }

  private get draft(): FundOrderDraft {
    const { schemeData, held, selOrderType } = this
    return {
      orderType: selOrderType,
      scheme: schemeData,
      mode: held.mode,
      folio: held.folio,
      amount: this.isInRupees ? toPaise(this.Amount) : 0,
      units: this.isInRupees ? 0 : this.unitParts,
      allUnits: this.redeemAllUnits,
      euin: this.selEUIN,
      ...(this.isModifyOE && { changes: schemeData.orderFields?.transaction_number ?? '' }),
      ...(this.needsDestination && { toScheme: this.destinations.selectedAMC?.scheme_code }),
      ...(this.isPlan && {
        plan: {
          ...this.plan.draft,
          ...(selOrderType === 'sip' && { mandate: this.mandate.selectedMandate }),
        },
      }),
    }
  }

  /** The first thing that is wrong with the order, or "". */
  private validateOrder({ amount, units, allUnits }: FundOrderDraft) {
    if (this.isInRupees && amount <= 0) return 'Please enter the amount.'
    if (!this.isInRupees) {
      const { freeUnits: free = Infinity } = this.held
      if (this.noHolding) return this.noHolding
      if (free <= 0) return 'All your units are blocked by other orders.'
      if (!allUnits && !units) return 'Please enter the units.'
      if (units !== undefined && units > free) return `Only ${unitsText(free)} units can be sold.`
    }
    if (this.needsDestination && !this.destinations.selectedAMC) return 'Kindly select to scheme!'
    const objection = allUnits ? '' : limitObjection(this.isInRupees ? amount : (units ?? 0), this.limits)
    return objection || (this.isPlan ? this.plan.objection : '')
  }

  submitOrder() {
    if (!this.placeOrderAllow) return
    const { draft } = this
    const objection = this.validateOrder(draft)
    if (objection) return this.refuse(objection)
    passes(undefined)
    this.sending.confirm(
      confirmationOf(draft, {
        nav: this.schemeData.nav,
        toName: this.needsDestination ? this.destinations.selectedAMC?.scheme_name : undefined,
      }),
    )
  }

  /** While an order is on its way the sheet stays, or the client would never see the result. */
  canClose() {
    return this.sending.stage !== 'sending'
  }

  closeOE() {
    if (this.canClose()) this.closePopUp()
  }

  onClosed(role?: string) {
    this.isClosedByBackKey = role === 'back'
    this.onDismissed()
  }

  /** A new fund offer takes the back key itself: it only removes the order entry, and its own sheet stays. */
  protected report() {
    const isLeftToHost = this.nfoPage && this.isClosedByBackKey && this.sending.stage !== 'result'
    if (!isLeftToHost || !this.askHost()) this.emit('messageEvent')
  }
}
