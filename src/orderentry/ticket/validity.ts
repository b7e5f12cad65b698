import { CommonMethods } from '@/core/common'
import { indianToday } from '@/platform/indian-time'
import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { priceTabOf, productOf, type OrderDraft } from '@/exchange/orders/draft'
import { clsTradingMethod } from '@/market'
import { hasExits } from './field-rules'
import { matchProduct } from './products'
import type { PopupOrderEntry } from './ticket.page'

const cashSegments: number[] = [c.C_V_NSE_CASH, c.C_V_BSE_CASH, c.C_V_MSX_CASH]
const carried: string[] = [c.C_S_PRODUCTTYPE_DELIVERY_TEXT, c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT]
const beyondToday: string[] = [c.C_S_VALUE_GTD, c.C_S_VALUE_GTC]

const daysUntil = (day: Date) => (day > indianToday() ? CommonMethods.CalculateDays(indianToday(), day) : 0)

/** How long the order stays, and the last day of a good-till-date order. */
export class TicketValidity extends Model {
  /** The day on which the days of a good-till-date order were last counted. They count from that day. */
  private start = indianToday()
  /** The order's validity while its product or price tab rules it out. */
  private ruledOut?: Pick<OrderDraft, 'validity' | 'days'> = undefined
  /** The order as it was when its validity was chosen, or came with it. */
  private chosenFor: OrderDraft

  constructor(private readonly page: PopupOrderEntry) {
    super()
    this.chosenFor = { ...page.draft }
    this.countPendingDays()
  }

  /** The gateway counts the days of a pending order from its entry, but those of a request from today. */
  private countPendingDays() {
    const { draft, mode, objOEDetail } = this.page
    if (!mode.modifyFlag || objOEDetail.validity !== c.C_S_VALUE_GTD) return
    const placed = clsTradingMethod.convertToDateTime(String(objOEDetail.orderTime))
    const last = placed && new Date(placed.getFullYear(), placed.getMonth(), placed.getDate() + draft.days)
    // If the order should have ended by now but is still open, this gateway has sent the days that are left.
    if (last && last >= indianToday()) draft.days = daysUntil(last)
    if (draft.original) draft.original.endsToday = !draft.days
  }

  /** What the client has chosen, also while the order is one for the day. */
  get chosen() {
    return (this.ruledOut ?? this.page.draft).validity
  }

  private get ofSegment(): string[] {
    const { ExchangeName, scripDet } = this.page.draft.scrip
    return g.ExchManager.populateValidity(ExchangeName, scripDet.MktSegId)
  }

  /** The validities on offer. A pending order can keep its own, unless a change of its order type rules that out. */
  get arrValidity() {
    const { draft, mode, objOEDetail } = this.page
    const offered = this.ofSegment.filter(this.showValidity)
    const own = mode.modifyFlag ? this.localName(objOEDetail.validity) : ''
    const mayKeep = !this.ofSegment.includes(own) || draft.priceTab === priceTabOf(objOEDetail.orderType)
    return own && mayKeep && !offered.includes(own) ? [own, ...offered] : offered
  }

  showValidity(validity: string) {
    const { scrip, product, priceTab } = this.page.draft
    if (!cashSegments.includes(Number(scrip.scripDet.MktSegId))) return true
    if (validity === c.C_S_VALUE_IOC) return priceTab !== c.C_S_ORDER_SLMARKET_TEXT
    if (validity !== c.C_S_VALUE_GTD) return true
    const isConfigured = g.User.GTDConfigDetails.length > 0
    return isConfigured && carried.includes(product) && priceTab !== c.C_S_ORDER_MARKET_TEXT
  }

  /** BSE calls a day order in shares EOTODY. */
  private localName(validity: string) {
    const names: string[] = [c.C_S_VALUE_DAY, c.C_S_VALUE_EOTODY]
    return (names.includes(validity) && names.find((name) => this.ofSegment.includes(name))) || validity
  }

  /**
   * Whether the order may stay for days. An intraday or a market order does only if that was chosen for it, and not for
   * what the order was before.
   */
  private get mayStay() {
    const { product, priceTab } = this.page.draft
    const { chosenFor } = this
    const isCarried = carried.includes(product) || matchProduct([product], chosenFor.product) !== undefined
    return isCarried && (priceTab !== c.C_S_ORDER_MARKET_TEXT || chosenFor.priceTab === priceTab)
  }

  /** Replaces a validity that the order cannot have. Cover and bracket orders are always for the day. */
  keepOffered() {
    const { draft, mode } = this.page
    const offered = this.arrValidity
    // A look at another product or price tab must not turn a good-till-date or an immediate order into one for the day.
    const { validity, days } = this.ruledOut ?? draft
    const isForTheDay = hasExits(productOf(draft)) || (beyondToday.includes(validity) && !this.mayStay)
    const wanted = this.localName(isForTheDay ? c.C_S_VALUE_DAY : validity)
    const isOffered = offered.includes(wanted)
    this.ruledOut = validity && (isForTheDay || !isOffered) ? { validity, days } : undefined
    draft.validity = isOffered ? wanted : (offered[0] ?? c.C_S_VALUE_DAY)
    draft.days = days
    const isTooLong = !mode.modifyFlag && draft.days > g.User.GTDDays
    if (draft.validity !== c.C_S_VALUE_GTD || isTooLong) draft.days = 0
  }

  setValidity(validity: string) {
    const { page } = this
    if (!page.flags.hasValidity || !this.arrValidity.includes(validity)) return
    this.ruledOut = undefined
    this.chosenFor = { ...page.draft }
    page.draft.validity = validity
    if (validity !== this.localName(c.C_S_VALUE_DAY)) page.resetComplexOrderDetails()
    page.applyRules()
    page.sheet = validity === c.C_S_VALUE_GTD ? 'date' : ''
  }

  get showGTDDateSelection() {
    return this.page.draft.validity === c.C_S_VALUE_GTD
  }

  /** The days from today to the order's last day. */
  get GTDNoOfDays() {
    return daysUntil(this.lastDay)
  }

  /** The order's last day; today while none is chosen. */
  get lastDay() {
    const { days } = this.page.draft
    const [today, { start }] = [indianToday(), this]
    const last = new Date(start.getFullYear(), start.getMonth(), start.getDate() + days)
    return days && last > today ? last : today
  }

  /** The form may have been open since yesterday. The chosen day stays, and is counted from today. */
  recount() {
    const { draft } = this.page
    // A good-till-date order that is for the day at present is counted when it is one again.
    if (this.ruledOut) return
    if (draft.days) draft.days = this.GTDNoOfDays
    this.start = indianToday()
  }

  get GTDDate() {
    return this.lastDay.toDateString()
  }

  /** The days that can be chosen. */
  get window() {
    return { min: indianToday(1), max: indianToday(g.User.GTDDays) }
  }

  onCurrentDateChanged(day: Date) {
    this.recount()
    const days = daysUntil(day)
    const isOffered = days > 0 && days <= g.User.GTDDays
    this.page.draft.days = isOffered ? days : 0
  }
}
