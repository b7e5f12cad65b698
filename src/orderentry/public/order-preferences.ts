import { g } from '@/core/state'

/** The user's defaults for one segment: an entry of the JSON list in `UserPreference.sExchange`. */
export interface ExchangeOrderPreference {
  /** The segment's description, which is the entry's key. */
  exchange: string
  productType?: string
  orderType?: string
  marketSegmentId: number | string
  selected?: boolean
  protection?: number | string
}

/** Parses the stored list. Anything that is no list counts as empty. */
export function orderPreferences(text = g.User.userPreference?.sExchange): ExchangeOrderPreference[] {
  try {
    const list: unknown = JSON.parse(text || '[]')
    return Array.isArray(list) ? (list as ExchangeOrderPreference[]).filter(Boolean) : []
  } catch {
    return []
  }
}

export const orderPreferenceFor = (segment: number | string) =>
  orderPreferences().findLast(({ marketSegmentId }) => Number(marketSegmentId) === Number(segment))
