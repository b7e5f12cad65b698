import type { Numeric } from '@/market/figures/numbers'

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

/** The terms of a spread or a leg for the band check. A market order has no price while its side of the book is empty. */
export const bandTermsOf = (isLimit: boolean, price: Numeric) => ({
  orderType: isLimit ? 'RL' : 'RL-MKT',
  price: Number(price) || undefined,
})
