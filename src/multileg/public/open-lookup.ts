import type { ScripSearchHit } from '@/core/database'
import type { SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { modal } from '@/ui/overlays'

export interface MultilegLookupInput {
  /** The legs that the order has, in order. The lookup changes only copies of them. */
  legdetails: readonly SpreadLegDetail[]
  /** The underlying's symbol. */
  symbol: string
  /** "NSE" and "BSE" list the underlying's futures and options; any other exchange gets a search. */
  exchange: string
}

/** A contract from the search, to be added to the legs; or two or three legs that replace them. */
export type MultilegLookupResult = ScripSearchHit | SpreadLegDetail[]

let isOpen = false

/** Lets the user pick further legs of a multileg order. Resolves to undefined when they go back, and for a second tap. */
export async function openLookup(scrip: MultilegLookupInput): Promise<MultilegLookupResult | undefined> {
  if (isOpen) return undefined
  isOpen = true
  try {
    const { default: lookup } = await import('../lookup/multileg-lookup.page.vue')
    return await modal(lookup, { scrip }, { label: 'Add Leg' }).result
  } finally {
    isOpen = false
  }
}
