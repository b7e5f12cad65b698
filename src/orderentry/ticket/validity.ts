import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { daysOf, productOf, type OrderDraft } from '@/exchange/orders/draft'
import { hasExits, productIs } from '@/exchange/orders/products'
import { shareSegments } from '@/market/segments/segments'
import { indianToday } from '@/platform/indian-time'
import type { PopupOrderEntry } from './ticket.page'

const beyondToday: string[] = [c.C_S_VALUE_GTD, c.C_S_VALUE_GTC]

const listed = ({ ExchangeName, scripDet }: clsScripDetail): string[] =>
  g.ExchManager.populateValidity(ExchangeName, scripDet.MktSegId)

/** BSE calls a day order in shares EOTODY. */
function localName(scrip: clsScripDetail, validity: string) {
  const names: string[] = [c.C_S_VALUE_DAY, c.C_S_VALUE_EOTODY]
  return (names.includes(validity) && names.find((name) => listed(scrip).includes(name))) || validity
}

type Order = Pick<OrderDraft, 'scrip' | 'product' | 'priceTab' | 'original'>

function isOffered(validity: string, { scrip, product, priceTab }: Order) {
  if (!shareSegments.includes(Number(scrip.scripDet.MktSegId))) return true
  if (validity === c.C_S_VALUE_IOC) return priceTab !== c.C_S_ORDER_SLMARKET_TEXT
  if (validity !== c.C_S_VALUE_GTD) return true
  const isConfigured = g.User.GTDConfigDetails.length > 0
  return isConfigured && productIs(product, 'carried') && priceTab !== c.C_S_ORDER_MARKET_TEXT
}

/** The validities on offer. A pending order can keep its own, unless a change of its order type rules that out. */
function offeredValidities(order: Order) {
  const { scrip, priceTab, original } = order
  const own = original ? localName(scrip, original.validity) : ''
  const isSameType = priceTab === original?.priceTab
  // What has waited for its price for days must not trade at any price tomorrow.
  const endsToday = own !== '' && !isSameType && priceTab === c.C_S_ORDER_MARKET_TEXT
  const offered = listed(scrip).filter(
    (validity) => isOffered(validity, order) && !(endsToday && beyondToday.includes(validity)),
  )
  const mayKeep = own !== '' && (isSameType || !listed(scrip).includes(own))
  return mayKeep && !offered.includes(own) ? [own, ...offered] : offered
}

/** The chosen validity, where the order can have it. Cover and bracket orders are always for the day. */
export function validityFor(order: OrderDraft, chosen: string) {
  const wanted = localName(order.scrip, hasExits(productOf(order)) ? c.C_S_VALUE_DAY : chosen)
  const offered = offeredValidities(order)
  return offered.includes(wanted) ? wanted : (offered[0] ?? c.C_S_VALUE_DAY)
}

/** How long the order stays, and the last day of a good-till-date order. */
export class TicketValidity extends Model {
  constructor(private readonly page: PopupOrderEntry) {
    super()
  }

  get arrValidity() {
    return offeredValidities(this.page.draft)
  }

  /** Any choice starts over with the disclosed quantity. An order with a stop-loss stays one for the day. */
  setValidity(validity: string) {
    const { page } = this
    if (!page.flags.hasValidity || !this.arrValidity.includes(validity)) return
    page.chosen.validity = validity
    page.reset('disclosed')
    page.size.discQuantityOnLostFocus()
    if (validity === c.C_S_VALUE_IOC) page.exits.cancelCoverBracket()
    page.sheet = this.showGTDDateSelection ? 'date' : ''
  }

  get showGTDDateSelection() {
    return this.page.draft.validity === c.C_S_VALUE_GTD
  }

  /** The days from today to the last one. */
  get GTDNoOfDays() {
    return daysOf(this.page.draft)
  }

  get GTDDate() {
    return (this.page.draft.lastDay ?? indianToday()).toDateString()
  }

  /** The days that can be chosen. */
  get window() {
    return { min: indianToday(1), max: indianToday(g.User.GTDDays) }
  }

  onCurrentDateChanged(day: Date) {
    const { min, max } = this.window
    this.page.draft.lastDay = day >= min && day <= max ? day : null
  }
}
