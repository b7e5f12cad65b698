import type { clsScripDetail } from '@/core/records'
import type { RecommendationRow } from '@/services'
import { isOver } from '@/services/events/recommendations'
import { keyOfRow } from '@/services/scrips'
import { recommendationSteps, type RecoStep } from '../public/recommendation-steps'

/** A recommendation as the hub shows it. The record that it was made from is left as it came. */
export interface Recommendation {
  id: string
  /** None for an order cart. */
  scrip?: clsScripDetail
  /** The scrip's symbol, or the cart's name. */
  name: string
  /** By mapped segment id, "_" and token. */
  key: string
  transactionType: string
  tag: string
  /** Its last day is past. */
  readonly isOver: boolean
  /** "27 Jun 2025" */
  date: string
  expiry: string
  /** In the gateway's order; the first is the one that the card shows. */
  steps: RecoStep[]
}

const dayText = (day = '') => day.replaceAll('-', ' ')

/** Returns undefined for a scrip that cannot be traded any more. */
export function recommendationOf(row: RecommendationRow, scrip?: clsScripDetail): Recommendation | undefined {
  const steps = recommendationSteps(row.sRecoDetails)
  const isCart = Boolean(steps[0]?.cartId)
  if (!scrip && !isCart) return undefined
  return {
    id: String(row.sRecoId),
    scrip: isCart ? undefined : scrip,
    name: isCart ? steps[0]!.words : scrip!.symbol,
    key: keyOfRow(row),
    transactionType: row.transaction_type ?? '',
    tag: row.sRecoTag ?? '',
    // The list may stand on the phone overnight.
    get isOver() {
      return isOver(row)
    },
    date: dayText(row.dRecoDate),
    expiry: dayText(row.dExpiryDate),
    steps,
  }
}
