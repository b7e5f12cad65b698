import { watch } from 'vue'
import { equitySipScrips, equitySipSettings } from '@/account/loaded-once'
import { clsConstants as c, type SideText } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { checkSipFacility } from '../public/sip-facility'
import type { PopupOrderEntry } from '../ticket/ticket.page'
import { SipEntry } from './sip-entry'

/** The broker lists either whole series or single shares; the series hold when both are listed. */
export function isEQSIPOrderAllowed(symbol: string, exchange: string, series: string) {
  const { allowed_series, allowed_scripts } = g.User.eqsipScripMaster ?? {}
  const isOfSeries = (entry: { exchange: string; series: string }) =>
    entry.exchange === exchange && entry.series === series
  if (allowed_series?.length) return allowed_series.some(isOfSeries)
  return allowed_scripts?.some((entry) => isOfSeries(entry) && entry.symbol === symbol) ?? false
}

/** The ticket's SIP tab. */
export class TicketSip extends Model {
  readonly entry: SipEntry
  private pickedSide?: SideText = undefined
  hasBuySellEQSIP = false
  hasSIPTransactionAllowed = false

  constructor(private readonly page: PopupOrderEntry) {
    super()
    this.entry = new SipEntry(page)
  }

  /** Call it while the screen is being created. */
  start() {
    const { lifespan, objOEDetail, products } = this.page
    const { plan } = this.entry
    const repeated = objOEDetail.sipReOrderDetail
    if (repeated) plan.fill(repeated)
    if (settings.offersEquitySip) void equitySipScrips()
    // What the login could not load comes while the ticket is open.
    const onScrips = () => this.isOffered && products.fill()
    lifespan.begin(() => watch(() => g.User.eqsipScripMaster, onScrips))
    const onSettings = () => repeated && plan.fillSchedule(repeated)
    lifespan.begin(() => watch(() => g.User.eqsipSettingDetails, onSettings))
    const onTabChange = (isShown: boolean) => isShown && this.setTransactionAllowedForEQSIP()
    lifespan.begin(() => watch(() => this.isShown, onTabChange, { immediate: true }))
    lifespan.begin(() => watch(() => plan.selQuantityEQ, this.shareQuantity))
  }

  get isOffered() {
    const { draft, mode } = this.page
    if (!settings.offersEquitySip || mode.modifyFlag || mode.isFromNetposition || mode.isOrderCart)
      return false
    const { symbol, Series, scripDet, ExchangeName } = draft.scrip
    // The broker's list may name the segment ("NSE_EQ") or the exchange ("NSE").
    const names = [clsTradingMethod.getApiExchangeName(scripDet.MktSegId), ExchangeName]
    return names.some((name) => isEQSIPOrderAllowed(symbol, name, Series))
  }

  get isShown() {
    return this.page.draft.product === c.C_S_PRODUCTTYPE_SIP_TXT
  }

  private get sides() {
    const allowed = g.User.eqsipSettingDetails?.allowed_transaction_type ?? []
    return ([c.C_S_ORDER_BUY_TEXT, c.C_S_ORDER_SELL_TEXT] as const).filter((side) => allowed.includes(side))
  }

  /** The side that the client has chosen here, else the ticket's, if SIPs may have it. The other tabs keep theirs. */
  get selBuySellEQSIP(): SideText {
    const wanted = this.pickedSide ?? this.page.draft.side
    return this.sides.includes(wanted) ? wanted : (this.sides[0] ?? wanted)
  }

  async setTransactionAllowedForEQSIP() {
    const { lifespan, mode, objOEDetail } = this.page
    this.hasBuySellEQSIP = this.hasSIPTransactionAllowed = false
    if (!checkSipFacility()) return
    const { eqsipScripMaster, eqsipSettingDetails } = g.User
    if (!eqsipScripMaster || !eqsipSettingDetails) await Promise.all([equitySipScrips(), equitySipSettings()])
    if (!this.isShown || lifespan.phase === 'gone') return
    if (!this.sides.length) return toastservice.showAtBottom('SIP Order Entry Not Allowed')
    this.hasBuySellEQSIP = this.sides.length > 1 && !mode.isHolding && !objOEDetail.isHoldingScrip
    this.hasSIPTransactionAllowed = true
  }

  segmentChangedEQSIP(side: SideText) {
    if (this.hasBuySellEQSIP) this.pickedSide = side
  }

  openEQSSIPConfirm() {
    if (!this.hasSIPTransactionAllowed) return
    // A repeated plan keeps its tab when the ticket moves to an exchange that has no SIPs for the share.
    if (!passes(this.isOffered ? '' : 'SIP Order Entry Not Allowed', toastservice.showAtBottom)) return
    this.entry.openEQSSIPConfirm(this.page.draft.scrip, this.selBuySellEQSIP)
  }

  /** A typed quantity also becomes that of the other tabs, unless they work theirs out from an amount. */
  private shareQuantity(quantity: string) {
    if (this.entry.plan.selAmountEQ || this.page.size.orderPriceCaption === 'Amount') return
    this.page.setQuantity(Number(quantity))
  }
}
