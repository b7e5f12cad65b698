import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { isAtMarket, isStopLoss } from '@/exchange/orders/order-types'
import { formatPrice } from '@/exchange/orders/prices'
import { isShare, lotSizeOf, lotText } from '@/exchange/orders/quantity'
import { clsTradingMethod } from '@/market'
import { noFigure } from '@/market/figures/figure-texts'
import { ticketProductOf } from './cart-order'

const titleCase = (text: string) => text.toLowerCase().replace(/\b\w/g, (first) => first.toUpperCase())

const usualValidities: string[] = [c.C_S_VALUE_DAY, c.C_S_VALUE_EOSESS, c.C_S_VALUE_EOTODY]

/** "" for an order of the day. A saved cart may be placed long after another validity was chosen for it. */
function validityText({ validity = '', validity_days }: clsScripDetail) {
  if (usualValidities.includes(validity)) return ''
  if (validity !== c.C_S_VALUE_GTD) return validity
  const days = Number(validity_days) || noFigure
  return `GTD for\u00a0${days}\u00a0${days === 1 ? 'day' : 'days'}`
}

/** "Delivery @ MKT if 640.00 is Triggered as AMO" */
export function termsOf(scrip: clsScripDetail & { cap_price?: number | string }) {
  const price = (value: unknown) => (Number(value) ? formatPrice(scrip, Number(value)) : noFigure)
  const limit = scrip.OrderType ? price(Number(scrip.Price) || scrip.cap_price) : noFigure
  // A product is called differently for shares and for contracts.
  const product = scrip.InstrumentName && ticketProductOf(scrip)
  return [
    product ? titleCase(clsTradingMethod.getDynamicProductTypeName(product)) : noFigure,
    `@\u00a0${isAtMarket(scrip.OrderType) ? 'MKT' : limit}`,
    isStopLoss(scrip.OrderType) && `if ${price(scrip.TriggerPrice)} is Triggered`,
    scrip.is_amo && 'as\u00a0AMO',
    validityText(scrip),
  ]
    .filter(Boolean)
    .join(' ')
}

/** A cart shows quantities in lots, so a share that trades in lots needs the note too. "" for other shares, and where that is not known. */
export const lotNoteOf = (scrip: clsScripDetail) =>
  !scrip.InstrumentName || !scrip.MarketLot || (isShare(scrip) && lotSizeOf(scrip) === 1)
    ? ''
    : `(${lotText(scrip)})`
