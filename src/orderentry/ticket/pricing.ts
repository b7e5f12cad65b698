import { clsConstants as c, type PriceTab } from '@/core/constants'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import type { OrderDraft } from '@/exchange/orders/draft'
import { takesPrice, takesTrigger } from '@/exchange/orders/order-types'
import { formatPrice, marketPriceOf } from '@/exchange/orders/prices'
import { hasExits, productWith } from '@/exchange/orders/products'
import type { Option } from '@/ui/components'
import { priceTabs, triggerHintOf } from '../public/price-tabs'
import { hasTab } from './chosen'
import { handedProposal } from './start'
import type { PopupOrderEntry } from './ticket.page'

const limit = c.C_S_ORDER_LIMIT_TEXT

/** The price tabs, the limit price and the trigger. */
export class TicketPricing extends Model {
  /** A price tapped in the depth goes into the trigger. */
  slTriggerDepthSelected = false
  /**
   * The limit of an order for which none was chosen: the market's price when it was first shown, a last price that was
   * handed over, or what a cover order had on its other side.
   */
  proposedLimit: string

  constructor(private readonly page: PopupOrderEntry) {
    super()
    this.proposedLimit = handedProposal(page.objOEDetail, page.draft, page.chosen)
  }

  get tabs(): Option<PriceTab>[] {
    const { draft, flags } = this.page
    return priceTabs
      .filter(({ value }) => value === draft.priceTab || hasTab(draft.scrip, value))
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

  /** The main leg of a cover or bracket order has no trigger, and a pending stop-loss leg stays what it is. */
  private suitsProduct(tab: PriceTab) {
    const { draft, mode } = this.page
    if (!hasExits(draft.product)) return true
    return !takesTrigger(tab) && !(mode.modifyFlag && takesTrigger(draft.priceTab))
  }

  /** Only the limit tab keeps its price. An order that waits for a trigger has neither exits nor a hidden part. */
  deliveryPriceTypeSegmentChanges(tab: PriceTab) {
    const { page } = this
    if (tab === page.draft.priceTab || !this.tabs.some((one) => one.value === tab && !one.disabled)) return
    this.showTab(tab)
    page.size.discQuantityOnLostFocus()
    if (tab !== limit) page.reset('validity')
    if (takesTrigger(tab)) {
      page.reset('stopPrice', 'trigger', 'disclosed')
      page.exits.cancelCoverBracket()
    }
  }

  /** Chooses the tab, and nothing else. */
  showTab(priceTab: PriceTab) {
    const { chosen, draft } = this.page
    Object.assign(chosen, { priceTab, startsAtMarket: false })
    this.slTriggerDepthSelected = false
    // A limit that was left empty is the market's price again.
    if (chosen.limits[draft.side] === '') this.propose()
    else this.prefill()
  }

  /** Takes prices that were not typed here: those of the book, or of a stop-loss leg. */
  take({ priceTab, price, trigger }: Pick<OrderDraft, 'priceTab' | 'price' | 'trigger'>) {
    this.page.chosen.priceTab = priceTab
    if (takesPrice(priceTab)) this.setPrice(price)
    if (takesTrigger(priceTab)) this.setTrigger(trigger)
  }

  /** An order without a limit of its own takes this one, or else the market's price. */
  propose(proposedLimit = '') {
    const { chosen, draft } = this.page
    this.proposedLimit = proposedLimit
    if (!chosen.limits[draft.side]) delete chosen.limits[draft.side]
    this.prefill()
  }

  /**
   * Takes the price at which the order would trade, now or with the first depth, for an order without a limit of its own.
   * A field that the client has emptied stays empty.
   */
  prefill() {
    const { chosen, draft, mode, prices } = this.page
    const isWanted = draft.priceTab === limit && !this.proposedLimit && chosen.limits[draft.side] !== ''
    if (!isWanted || mode.modifyFlag || draft.product === productWith.cover) return
    const opposite = draft.side === c.C_S_ORDER_BUY_TEXT ? prices.offer : prices.bid
    const price = Number(opposite) || marketPriceOf(draft.side, prices)
    if (price) this.proposedLimit = formatPrice(draft.scrip, String(price))
  }

  setPrice(text: string) {
    const { chosen, draft } = this.page
    if (draft.priceTab === limit) chosen.limits[draft.side] = text
    else chosen.stopPrice = text
  }

  setTrigger(text: string) {
    this.page.chosen.trigger = text
  }

  /** A price that comes late must not fill the field under the client's finger. */
  priceOnFocus() {
    this.slTriggerDepthSelected = false
    if (this.page.draft.price === '') this.setPrice('')
  }

  /** A field that was left empty before the market's price had come still takes that. */
  priceOnLostFocus() {
    if (!this.proposedLimit) this.propose()
    this.page.exits.validateProfitOrderPrice()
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
    if (takesTrigger(tab) && (this.slTriggerDepthSelected || !takesPrice(tab))) this.setTrigger(text)
    else if (takesPrice(tab)) this.setPrice(text)
  }
}
