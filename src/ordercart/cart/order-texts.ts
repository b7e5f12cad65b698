import type { clsScripDetail } from '@/core/records'
import { formatPrice } from '@/exchange/orders/prices'
import { isShare, lotSizeOf } from '@/exchange/orders/quantity'
import { clsTradingMethod } from '@/market'
import { isAtMarket, isStopLoss, ticketProductOf } from './cart-order'

const titleCase = (text: string) => text.toLowerCase().replace(/\b\w/g, (first) => first.toUpperCase())

/** "Delivery @ MKT if 640.00 is Triggered as AMO" */
export function termsOf(scrip: clsScripDetail & { cap_price?: number | string }) {
  const price = (value: unknown) => formatPrice(scrip, Number(value) || 0)
  return [
    titleCase(clsTradingMethod.getDynamicProductTypeName(ticketProductOf(scrip))),
    `@\u00a0${isAtMarket(scrip) ? 'MKT' : price(Number(scrip.Price) || scrip.cap_price)}`,
    isStopLoss(scrip) && `if ${price(scrip.TriggerPrice)} is Triggered`,
    scrip.is_amo && 'as\u00a0AMO',
  ]
    .filter(Boolean)
    .join(' ')
}

/** A cart shows quantities in lots, so a share that trades in lots needs the note too. "" for other shares. */
export const lotNoteOf = (scrip: clsScripDetail) =>
  isShare(scrip) && lotSizeOf(scrip) === 1
    ? ''
    : `(1 Lot = ${lotSizeOf(scrip)} ${scrip.sQtyUnit?.trim() || 'Qty'})`
