import { clsConstants as c, type PriceTab } from '@/core/constants'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { orderTypeOf, takesPrice, takesTrigger } from '@/exchange/orders/draft'
import { formatPrice, marketPriceOf } from '@/exchange/orders/prices'
import type { Option } from '@/ui/components'
import { priceTabs, triggerHintOf } from '../public/price-tabs'
import { hasExits } from './field-rules'
import type { PopupOrderEntry } from './ticket.page'

const limit = c.C_S_ORDER_LIMIT_TEXT

/** The price that these hand over, a holding's sale and an alert, is the scrip's last one and not the client's own. */
const bringsLastPrice: number[] = [c.C_V_STOCKVIEW_PAGENO, c.C_V_MARKETWATCH_PAGENO]

/** The price tabs, the limit price and the trigger. */
export class TicketPricing extends Model {
  /** The limit price, kept while another tab is chosen. */
  togglePrice = ''
  /** A price tapped in the depth goes into the trigger. */
  slTriggerDepthSelected = false
  /** The limit waits for the market's best price. Whatever the user does to the field ends that. */
  private awaitsPrice = false
  private prefilled = ''
  /** The tab that the client had chosen, while a cover or bracket order rules it out. */
  private ruledOut?: PriceTab = undefined
  /** The client's own limit for the other side, should they return to it. */
  private otherLimit = ''

  constructor(private readonly page: PopupOrderEntry) {
    super()
    if (bringsLastPrice.includes(page.pageSource)) this.prefilled = page.draft.price
  }

  get tabs(): Option<PriceTab>[] {
    const { draft, flags } = this.page
    return priceTabs
      .filter(({ value }) => value === draft.priceTab || this.isOffered(value))
      .map((tab) => ({
        ...tab,
        disabled: tab.value !== draft.priceTab && !(flags.hasOrderType && this.suitsProduct(tab.value)),
      }))
  }

  /** The broker's protection of a market order, where it has one. */
  get ProtPercDisclaimer() {
    const { hasProdPer, proposedProtection } = this.page.flags
    if (!hasProdPer || !Number(proposedProtection)) return ''
    return `${g.dMsgMaster.getItem('KXQT351') ?? ''}${proposedProtection} %`
  }

  get triggerHint() {
    return triggerHintOf(this.page.draft.side)
  }

  private isOffered(tab: PriceTab) {
    const { ExchangeName, scripDet } = this.page.draft.scrip
    return g.ExchManager.populateOrderTypes(ExchangeName, scripDet.MktSegId).includes(orderTypeOf(tab))
  }

  /** The main leg of a cover or bracket order has no trigger, and a pending stop-loss leg stays what it is. */
  private suitsProduct(tab: PriceTab) {
    const { draft, mode } = this.page
    if (!hasExits(draft.product)) return true
    return !takesTrigger(tab) && !(mode.modifyFlag && takesTrigger(draft.priceTab))
  }

  /** Returns to the limit tab when the scrip or the product rules out the chosen one. */
  keepOfferedTab() {
    const { draft, mode } = this.page
    if (mode.modifyFlag || (this.isOffered(draft.priceTab) && this.suitsProduct(draft.priceTab))) return
    this.showTab(limit)
  }

  /**
   * A cover order starts at the market, and neither it nor a bracket order has a trigger. After a look at them, an
   * order with a limit or a trigger must not trade at once.
   */
  followProduct() {
    const { draft } = this.page
    const chosen = this.ruledOut ?? draft.priceTab
    this.showTab(draft.product === c.C_S_PRODUCTTYPE_MP_TEXT ? c.C_S_ORDER_MARKET_TEXT : chosen)
    this.keepOfferedTab()
    this.ruledOut = draft.priceTab === chosen ? undefined : chosen
  }

  deliveryPriceTypeSegmentChanges(tab: PriceTab) {
    const { page } = this
    if (tab === page.draft.priceTab || !this.tabs.some((one) => one.value === tab && !one.disabled)) return
    this.ruledOut = undefined
    this.showTab(tab)
    if (takesTrigger(tab)) page.resetComplexOrderDetails()
    page.applyRules()
  }

  /** Changes the tab and its prices, and nothing else. */
  showTab(tab: PriceTab) {
    const { draft } = this.page
    if (tab === draft.priceTab) return
    if (draft.priceTab === limit) this.togglePrice = draft.price
    draft.priceTab = tab
    draft.trigger = ''
    draft.price = tab === limit ? this.togglePrice : ''
    this.slTriggerDepthSelected = false
    this.prefill()
  }

  /** Takes the limit from the market of the new side or exchange. With `keepsOwn` only one that came from the market. */
  followMarket(keepsOwn = false) {
    const { draft } = this.page
    if (!keepsOwn || !this.isOwn(this.togglePrice)) this.togglePrice = ''
    const isKept = keepsOwn && this.isOwn(draft.price)
    if (isKept || draft.priceTab !== limit || !this.mayPrefill) return
    draft.price = ''
    this.prefill()
  }

  followSide() {
    const { draft } = this.page
    const isShown = draft.priceTab === limit
    const [left, own] = [isShown ? draft.price : this.togglePrice, this.otherLimit]
    this.otherLimit = this.isOwn(left) ? left : ''
    this.followMarket()
    if (own && isShown) this.setPrice(own)
    else if (own) this.togglePrice = own
  }

  private get mayPrefill() {
    const { draft, mode } = this.page
    return !mode.modifyFlag && draft.product !== c.C_S_PRODUCTTYPE_MP_TEXT
  }

  /** Fills an empty limit with the price at which the order would trade, now or with the first depth. */
  prefill() {
    const { draft } = this.page
    this.awaitsPrice = this.mayPrefill && draft.priceTab === limit && draft.price === ''
    this.onPrices()
  }

  onPrices() {
    if (!this.awaitsPrice) return
    const { draft, prices } = this.page
    const opposite = draft.side === c.C_S_ORDER_BUY_TEXT ? prices.offer : prices.bid
    const price = Number(opposite) || marketPriceOf(draft.side, prices)
    if (!price) return
    this.prefilled = formatPrice(draft.scrip, String(price))
    this.setPrice(this.prefilled)
  }

  /** Whether a limit was chosen by the client or recommended, and not taken from the market. */
  private isOwn(price: string) {
    return price !== '' && price !== this.prefilled
  }

  setPrice(text: string) {
    this.awaitsPrice = false
    this.page.draft.price = text
  }

  priceOnFocus() {
    this.awaitsPrice = this.slTriggerDepthSelected = false
  }

  triggerPriceOnFocus() {
    this.slTriggerDepthSelected = true
  }

  /** Opens the depth sheet for the trigger or for the limit price. */
  clickMarketDepth(forTrigger: boolean) {
    this.slTriggerDepthSelected = forTrigger
    this.page.sheet = 'depth'
  }

  /** Takes a price that was tapped in the depth, where it may be grouped or a dash. */
  priceSelected(shown: string) {
    const { draft, flags } = this.page
    this.page.setSheet('depth', false)
    const price = Number(shown.replaceAll(',', ''))
    if (!flags.hasPrice || !price) return
    const text = formatPrice(draft.scrip, String(price))
    const tab = draft.priceTab
    if (takesTrigger(tab) && (this.slTriggerDepthSelected || !takesPrice(tab))) draft.trigger = text
    else if (takesPrice(tab)) this.setPrice(text)
  }
}
