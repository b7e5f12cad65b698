import { clsConstants as c, type Product } from '@/core/constants'
import type { clsOrderEntryFormDetl, clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { disclosedBoxOf } from '@/exchange/orders/disclosed'
import { newDraft, pendingOrderOf, type Exits, type OrderDraft } from '@/exchange/orders/draft'
import { priceTabOf, takesTrigger } from '@/exchange/orders/order-types'
import { formatPrice } from '@/exchange/orders/prices'
import { hasExits, productWith } from '@/exchange/orders/products'
import { startQuantity } from '@/exchange/orders/quantity'
import { clsTradingMethod } from '@/market'
import { indianToday } from '@/platform/indian-time'
import { orderPreferenceFor } from '../public/order-preferences'
import { ownerOf, type Chosen, type TicketDraft } from './chosen'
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
    kind: product === productWith.cover ? 'cover' : 'bracket',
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

/** The last day of a good-till-date order: its days count from today, those of a pending order from its entry. */
function lastDayOf({ validity, day, orderTime }: Entry, { modifyFlag }: TicketMode) {
  const days = Number(day) || 0
  const isOffered = days > 0 && days <= g.User.GTDDays
  if (validity !== c.C_S_VALUE_GTD || !(modifyFlag || isOffered)) return null
  const placed = modifyFlag && clsTradingMethod.convertToDateTime(String(orderTime))
  const last = placed && new Date(placed.getFullYear(), placed.getMonth(), placed.getDate() + days)
  // If the order should have ended by now but is still open, this gateway has sent the days that are left.
  return last && last >= indianToday() ? last : indianToday(days)
}

/** What of the order can't be ruled out by another choice. */
export function draftOf(record: Entry, scrip: clsScripDetail, mode: TicketMode): OrderDraft {
  const { modifyFlag } = mode
  return newDraft(scrip, {
    side: Number(record.buySell) === c.C_V_ORDER_SELL ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT,
    lastDay: lastDayOf(record, mode),
    // A repeated order goes by the state of the market now, not by that of its first time.
    isAmo: (modifyFlag || mode.isOrderCart) && Boolean(record.isamo),
    hasOwnAmo: mode.isOrderCart && record.hasOwnAmo,
    // A changed order still belongs to its cart.
    identifier: String(record.recoId || (modifyFlag && record.cliOrderNo) || ''),
    closesPosition: mode.isFromNetposition,
    original: modifyFlag ? pendingOrderOf(record) : null,
  })
}

/** The price that these hand over, a holding's sale and an alert, is the scrip's last one and not the client's own. */
const bringsLastPrice: number[] = [c.C_V_STOCKVIEW_PAGENO, c.C_V_MARKETWATCH_PAGENO]

/** The limit that the record proposes without choosing it. */
export const handedProposal = (record: Entry, { scrip }: TicketDraft, { priceTab }: Chosen) =>
  bringsLastPrice.includes(record.pageSource) && priceTab === c.C_S_ORDER_LIMIT_TEXT
    ? priceOf(scrip, record.orderPrice)
    : ''

/** What the record chooses for the order. */
export function chosenBy(record: Entry, mode: TicketMode, { scrip, side }: TicketDraft): Chosen {
  const priceTab = startTab(record, scrip, mode)
  const product = (record.productType ?? '').trim().toUpperCase() as Product | ''
  const exits = mode.modifyFlag ? handedExits(record, scrip, product) : null
  const price = priceOf(scrip, record.orderPrice)
  const hasOwnLimit = priceTab === c.C_S_ORDER_LIMIT_TEXT && !bringsLastPrice.includes(record.pageSource)
  const quantity = startQuantity(scrip, record.orderQty, hasOwnQuantity(record, mode))
  return {
    product,
    priceTab,
    startsAtMarket: false,
    limits: price && hasOwnLimit ? { [side]: price } : {},
    stopPrice: priceTab === c.C_S_ORDER_SLLIMIT_TEXT ? price : '',
    trigger: takesTrigger(priceTab) ? priceOf(scrip, record.orderTrigPrice) : '',
    quantity,
    bought: undefined,
    validity: record.validity ?? '',
    // Commodity orders that hide nothing carry their whole quantity here, and fills can leave less open than that.
    disclosed: Number(record.discQty) < quantity ? disclosedBoxOf(scrip, record.discQty) : '',
    exits: exits ? { [ownerOf({ side, product, scrip })]: { exits, isChecked: true } } : {},
  }
}
