import { markRaw } from 'vue'
import {
  isMultileg,
  Kind,
  legsOf,
  scripKeyOf,
  scripKeysOf,
  type Order,
  type OrderLeg,
} from '@/account/order-rows'
import { toastservice } from '@/core/dialogs'
import { oneAtATime } from '@/core/one-at-a-time'
import type { clsScripDetail, clsScripKey } from '@/core/records'
import { Model } from '@/core/screen'
import type { QuoteHolder } from '@/feed'
import { hasContractSize } from '@/market/positions/mark-to-market'
import { openQuote } from '@/scripinfo/public/open-quote'
import { lookUpScrips } from '@/services/scrips'
import { factorOf, profitOfFills, type Fill } from './order-profit'

/** The order that the user has tapped. It is kept by kind and id, so that it follows every reload of the list. */
export class SelectedOrder extends Model {
  private chosen?: Pick<Order, 'kind' | 'id'>
  /** The scrip master's records, by the text of their keys. */
  private readonly scrips = new Map<string, clsScripDetail>()
  private readonly once = oneAtATime((reason) => toastservice.showAtBottom(reason))

  constructor(
    private readonly list: { readonly orders: readonly Order[] },
    private readonly quotes: QuoteHolder,
  ) {
    super()
  }

  /** The order as the list has it now. Undefined when none is selected, or when it has left the list. */
  get order() {
    const { chosen } = this
    return chosen && this.list.orders.find(({ kind, id }) => kind === chosen.kind && id === chosen.id)
  }

  viewOrderDetails(order: Order) {
    this.chosen = { kind: order.kind, id: order.id }
    // Without the scrips only the profit is missing.
    this.loadScrips(scripKeysOf(order)).catch(() => {})
  }

  close() {
    this.chosen = undefined
  }

  /** The live price of an order's scrip, or of one of its legs. */
  tick(order: Order, leg?: OrderLeg) {
    return this.quotes.tick(scripKeyOf(order, leg))
  }

  /** The last quote, with bid, offer and close. There may be none yet. */
  lastQuote(order: Order, leg?: OrderLeg) {
    return this.quotes.last(scripKeyOf(order, leg))
  }

  /** The live profit of an order or one of its legs; undefined while it is unknown. A SIP's rests on its instalments. */
  profit(order: Order, leg?: OrderLeg) {
    if (order.kind === Kind.sip) return undefined
    const priced = (fill: Fill, key: clsScripKey) => {
      const { hasQuote, LTP } = this.quotes.tick(key)
      return { fill, scrip: this.scrips.get(String(key)), price: hasQuote ? LTP : undefined }
    }
    if (!isMultileg(order)) return profitOfFills([priced(order, scripKeyOf(order))])
    return profitOfFills((leg ? [leg] : legsOf(order)).map((one) => priced(one, scripKeyOf(order, one))))
  }

  /** What a quantity of 1 is worth at a price of 1: a lot has many units. Undefined while the contract is unknown. */
  valueFactor(order: Order) {
    const key = scripKeyOf(order)
    if (!hasContractSize(key.MapMktSegId)) return 1
    const scrip = this.scrips.get(String(key))
    return scrip && factorOf(scrip)
  }

  /** Opens the quote screen of the selected order's scrip, or of one of its legs. */
  openScripInfo(leg?: OrderLeg) {
    const { order } = this
    return this.once(async () => {
      if (!order) return
      const key = scripKeyOf(order, leg)
      await this.loadScrips([key]).catch(() => {})
      if (this.order?.id !== order.id) return
      const scrip = this.scrips.get(String(key))
      if (!scrip) return 'Unable to get scrip details.'
      this.close()
      openQuote(scrip)
    })
  }

  private async loadScrips(keys: clsScripKey[]) {
    const missing = keys.filter((key) => !this.scrips.has(String(key)))
    const found = await lookUpScrips(
      missing.map(({ MapMktSegId, token }) => ({ nMarketSegmentId: MapMktSegId, nToken: token })),
    )
    for (const scrip of found) this.scrips.set(String(scrip.scripDet), markRaw(scrip))
  }
}
