import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import type { Field } from '@/exchange/field-flags'
import { productOf, type OrderDraft } from '@/exchange/orders/draft'
import { orderTypeOf, takesPrice } from '@/exchange/orders/order-types'
import { hasExits } from '@/exchange/orders/products'
import type { TicketMode } from './mode'

/** The rules keep their flags between questions, so all four are asked each time, in this order. */
function askRules(draft: OrderDraft) {
  const { ExchangeName: exchange, InstrumentName: instrument, scripDet } = draft.scrip
  const orderType = orderTypeOf(draft.priceTab)
  const rules = g.ExchManager
  rules.enableDisable(exchange, instrument)
  rules.getDetailsForOrderType(exchange, orderType, instrument)
  rules.getDetailsForValidity(exchange, draft.validity, instrument, orderType)
  // A limit order whose price is still empty is no market order.
  const price = takesPrice(draft.priceTab) ? null : ''
  const [flags, proposedProtection = ''] =
    rules.getDetailsForMktProtPerc(
      exchange,
      scripDet.MapMktSegId,
      price,
      scripDet.MktSegId,
      draft.exits?.stopPrice ?? '',
      productOf(draft),
    ) ?? []
  return { allows: (field: Field) => flags?.getItem(field) === true, proposedProtection }
}

/** Which fields the user may edit: the exchange's rules, narrowed by the ticket's mode and by the product. */
export function fieldFlagsOf(draft: OrderDraft, mode: TicketMode) {
  const { allows, proposedProtection } = askRules(draft)
  const isNew = !mode.isModifyLike && !mode.reorderFlag
  const isOpen = !mode.isMainLegLocked
  const isHoldingBuy = mode.isHolding && draft.side === c.C_S_ORDER_BUY_TEXT
  return {
    hasBuySell: isNew && allows('hasBuySell'),
    hasExchange: isNew && allows('hasExchange'),
    hasProductType: (isNew || isHoldingBuy) && allows('hasProductType'),
    hasOrderType: isOpen && allows('hasOrderType'),
    hasQty: isOpen && allows('hasQty'),
    hasPrice: isOpen && allows('hasPrice'),
    hasTriggerPrice: isOpen && allows('hasTriggerPrice'),
    // Cover and bracket requests have no validity and no disclosed quantity. With a stop-loss an intraday order becomes
    // one of them, but it can still be made an immediate order, which removes the stop-loss.
    hasValidity: isOpen && !hasExits(draft.product) && allows('hasValidity'),
    hasDiscQty: !hasExits(productOf(draft)) && allows('hasDiscQty'),
    hasProdPer: allows('hasProdPer'),
    /** The broker's market protection in per cent; "" for none. */
    proposedProtection: String(proposedProtection),
  }
}
