import { validateLTPPriceBand, type BandCheck } from '@/core/common/price-band'
import type { SideText } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { locatorOf } from '@/exchange/orders/prices'
import type { Numeric } from '@/market/numbers'

/** Returns why an order with this limit (undefined at market) and these lots cannot go out. */
export function entryObjection(limit: string | undefined, lots: Numeric) {
  if (limit !== undefined) {
    if (limit.trim() === '' || Number.isNaN(Number(limit))) return 'Price must be provided'
    // On the wire a price of 0 means "at market", so such an order would fill at any price.
    if (!Number(limit)) return 'Price cannot be Zero for Limit'
  }
  if (lots === '') return 'Lot must be provided'
  return Number(lots) > 0 ? undefined : 'Lot cannot be Zero'
}

interface PricedOrder {
  scrip: clsScripDetail
  isSpread: boolean
  side: SideText
  isLimit: boolean
  price: Numeric
  last?: Numeric
  close?: Numeric
}

/** Checks a spread or a leg against the broker's bands. Without any market price there is nothing to measure. */
export function checkBand({ scrip, isSpread, side, isLimit, ...prices }: PricedOrder): BandCheck {
  const [price, last, close] = [
    Number(prices.price) || 0,
    Number(prices.last) || 0,
    Number(prices.close) || 0,
  ]
  if (!last && !close) return { valid: true, isRestrictive: false, errorMsg: '' }
  return validateLTPPriceBand(
    scrip.scripDet.MktSegId,
    scrip.symbol,
    scrip.isIndex ? 'INDEX' : isSpread ? 'SPREAD' : 'STOCK',
    scrip.InstrumentName,
    isLimit ? 'RL' : 'RL-MKT',
    side,
    last,
    close,
    // A market order has no price of its own while the other side of the book is empty.
    price || last || close,
    last,
    locatorOf(scrip),
    '',
  )
}
