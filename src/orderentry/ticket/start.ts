import { clsConstants as c } from '@/core/constants'
import type { clsOrderEntryFormDetl, clsScripDetail } from '@/core/records'
import { disclosedBoxOf } from '@/exchange/orders/disclosed'
import {
  newDraft,
  pendingOrderOf,
  priceTabOf,
  takesPrice,
  takesTrigger,
  type Exits,
  type OrderDraft,
} from '@/exchange/orders/draft'
import { formatPrice } from '@/exchange/orders/prices'
import { startQuantity } from '@/exchange/orders/quantity'
import { orderPreferenceFor } from '../public/order-preferences'
import { hasExits } from './field-rules'
import type { TicketMode } from './mode'

type Entry = clsOrderEntryFormDetl

/** Callers write "none" as 0, "" or null. */
const priceOf = (scrip: clsScripDetail, price: number | string | null | undefined) =>
  Number(price) ? formatPrice(scrip, String(price)) : ''

/** A plain new order brings no order type or price of its own, and starts with the user's preferences. */
const preferencesFor = (record: Entry, scrip: clsScripDetail, mode: TicketMode) =>
  mode.isModifyLike || record.orderType || Number(record.orderPrice)
    ? undefined
    : orderPreferenceFor(scrip.scripDet.MktSegId)

/** The market protection that the order or the user asks for; "" leaves it to the broker's proposal. */
export function ownProtection(record: Entry, scrip: clsScripDetail, mode: TicketMode) {
  const percentage = Number(record.protPerc) || Number(preferencesFor(record, scrip, mode)?.protection)
  return percentage > 0 ? String(percentage) : ''
}

function startTab(record: Entry, scrip: clsScripDetail, mode: TicketMode) {
  const tab = priceTabOf(record.orderType || (preferencesFor(record, scrip, mode)?.orderType ?? ''))
  return tab ?? (mode.isFromNetposition ? c.C_S_ORDER_MARKET_TEXT : c.C_S_ORDER_LIMIT_TEXT)
}

/** The legs that the record brings. Those of a new order count only once they have been checked. */
export function handedExits(record: Entry, scrip: clsScripDetail, product: string): Exits | null {
  if (!hasExits(product)) return null
  return {
    kind: product === c.C_S_PRODUCTTYPE_MP_TEXT ? 'cover' : 'bracket',
    stopTrigger: priceOf(scrip, Number(record.SLTrigOrderPrice) || record.recoSLprice),
    stopPrice: priceOf(scrip, record.SLOrderPrice),
    target: priceOf(scrip, Number(record.profitOrderPrice) || record.recoSQprice),
    stopJump: priceOf(scrip, record.SLJumpPrice),
    ltpJump: priceOf(scrip, record.LTPJumpPrice),
  }
}

/**
 * Less than a lot that is held, or was ordered before, must not become a whole one: the order would be for more. A sale
 * of shares that are all pledged or blocked starts with an empty box.
 */
const hasOwnQuantity = ({ orderQty, buySell }: Entry, { modifyFlag, isHolding, reorderFlag }: TicketMode) =>
  modifyFlag || (isHolding && Number(buySell) === c.C_V_ORDER_SELL) || (reorderFlag && Number(orderQty) > 0)

/** The draft that a handed record asks for. Its product and validity have yet to be matched with what is offered. */
export function draftOf(record: Entry, scrip: clsScripDetail, mode: TicketMode): OrderDraft {
  const { modifyFlag } = mode
  const priceTab = startTab(record, scrip, mode)
  const product = (record.productType ?? '').trim().toUpperCase()
  const quantity = startQuantity(scrip, record.orderQty, hasOwnQuantity(record, mode))
  return newDraft(scrip, {
    side: Number(record.buySell) === c.C_V_ORDER_SELL ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT,
    product,
    priceTab,
    quantity,
    price: takesPrice(priceTab) ? priceOf(scrip, record.orderPrice) : '',
    trigger: takesTrigger(priceTab) ? priceOf(scrip, record.orderTrigPrice) : '',
    // Commodity orders that hide nothing carry their whole quantity here, and fills can leave less open than that.
    disclosed: Number(record.discQty) < quantity ? disclosedBoxOf(scrip, record.discQty) : '',
    validity: record.validity ?? '',
    days: Number(record.day) || 0,
    // A repeated order goes by the state of the market now, not by that of its first time.
    isAmo: (modifyFlag || mode.isOrderCart) && Boolean(record.isamo),
    hasOwnAmo: mode.isOrderCart && record.hasOwnAmo,
    exits: modifyFlag ? handedExits(record, scrip, product) : null,
    // A changed order still belongs to its cart.
    identifier: String(record.recoId || (modifyFlag && record.cliOrderNo) || ''),
    closesPosition: mode.isFromNetposition,
    original: modifyFlag ? pendingOrderOf(record) : null,
  })
}
