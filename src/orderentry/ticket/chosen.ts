import { clsConstants as c, type PriceTab, type Product, type SideText } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { newDraft, type Exits, type OrderDraft } from '@/exchange/orders/draft'
import { orderTypeOf, takesTrigger } from '@/exchange/orders/order-types'
import { hasExits } from '@/exchange/orders/products'
import { fieldFlagsOf } from './field-rules'
import type { TicketMode } from './mode'
import { firstPlain, matchProduct } from './products'
import { validityFor } from './validity'

/**
 * What has been chosen for an order, by the client or by the record with which the ticket was opened. `allowed` only
 * reads it: what the order can't have at present stays here, and counts again as soon as it can. What ends for good,
 * such as the stop-loss of an immediate order, is removed by the handler of the choice that ends it.
 */
export interface Chosen {
  product: Product | ''
  priceTab: PriceTab
  /** A cover order starts at the market, until a price tab is chosen for it. */
  startsAtMarket: boolean
  /** The limit for a purchase and for a sale. Without one it is the proposed limit. */
  limits: { [side in SideText]?: string }
  /** The prices of the stop-loss tabs. */
  stopPrice: string
  trigger: string
  /** As the segment counts orders, see `OrderDraft`. */
  quantity: number
  /** What the client's amount buys; undefined while the order goes by its quantity. */
  bought: number | undefined
  /** "" is the first on offer. */
  validity: string
  disclosed: string
  /**
   * By the side, product and listing that they were entered for. Until they have been checked they hold that order back:
   * it must never go out unprotected.
   */
  exits: { [owner: string]: { exits: Exits; isChecked: boolean } }
}

export const ownerOf = ({ side, product, scrip }: Pick<OrderDraft, 'side' | 'product' | 'scrip'>) =>
  [side, product, String(scrip.scripDet)].join()

/** What the choices are measured against. */
export interface Circumstances {
  order: Pick<OrderDraft, 'scrip' | 'side' | 'original'>
  mode: TicketMode
  /** The products on offer for the scrip. */
  products: Product[]
  /** The limit of an order for which none was chosen. */
  proposedLimit: string
  /** The market protection that the order or the client asks for. */
  protection: string
}

/** What an order can have of what was chosen for it, and which of its fields can be edited. */
export function allowed(chosen: Chosen, { order, mode, products, proposedLimit, protection }: Circumstances) {
  const { scrip, side, original } = order
  const product = matchProduct(products, chosen.product) ?? firstPlain(products)
  const priceTab = mode.modifyFlag ? chosen.priceTab : tabFor(product, scrip, chosen)
  const entered = chosen.exits[ownerOf({ side, product, scrip })]
  const exits = entered?.isChecked ? entered.exits : null
  const plain = newDraft(scrip, { side, original, product, priceTab, exits })
  const validity = validityFor(plain, chosen.validity)
  const flags = fieldFlagsOf({ ...plain, validity }, mode)
  const prices: Partial<Record<PriceTab, string>> = {
    [c.C_S_ORDER_LIMIT_TEXT]: chosen.limits[side] ?? proposedLimit,
    [c.C_S_ORDER_SLLIMIT_TEXT]: chosen.stopPrice,
  }
  const terms = {
    product,
    priceTab,
    price: prices[priceTab] ?? '',
    trigger: takesTrigger(priceTab) ? chosen.trigger : '',
    quantity: chosen.bought ?? chosen.quantity,
    exits,
    validity,
    disclosed: flags.hasDiscQty ? chosen.disclosed : '',
    protection: protection || (flags.hasProdPer ? flags.proposedProtection : ''),
  }
  return { terms, flags }
}

type Terms = keyof ReturnType<typeof allowed>['terms']

/** The ticket's order. Only `allowed` decides the terms that depend on each other. */
export type TicketDraft = Omit<OrderDraft, Terms> & Readonly<Pick<OrderDraft, Terms>>

export const hasTab = ({ ExchangeName, scripDet }: clsScripDetail, tab: PriceTab) =>
  g.ExchManager.populateOrderTypes(ExchangeName, scripDet.MktSegId).includes(orderTypeOf(tab))

function tabFor(
  product: Product | '',
  scrip: clsScripDetail,
  { priceTab, startsAtMarket }: Chosen,
): PriceTab {
  if (hasExits(product) && startsAtMarket) return c.C_S_ORDER_MARKET_TEXT
  // The main leg of a cover or bracket order has no trigger.
  const isRuledOut = !hasTab(scrip, priceTab) || (hasExits(product) && takesTrigger(priceTab))
  return isRuledOut ? c.C_S_ORDER_LIMIT_TEXT : priceTab
}
