import type { Numeric } from '@/market/figures/numbers'

interface EDISPageScripResult {
  ISIN: string
  Status: string
  Qty: Numeric
  RefNo: Numeric
}

/** "refused": the request as a whole. A request that is "done" may still have been refused for some of its scrips. */
export type PageResult =
  { state: 'refused' | 'unreadable' } | { state: 'done'; granted: EDISPageScripResult[] }

/** Reads what the depository's page left for the authorisation screen. */
export function readPageResult(value: string): PageResult {
  try {
    const { Status, ScripDetails } = JSON.parse(value) as { Status?: string; ScripDetails: string }
    if (Status !== 'Success') return { state: 'refused' }
    const scrips = JSON.parse(ScripDetails) as EDISPageScripResult[]
    return { state: 'done', granted: scrips.filter((scrip) => scrip.Status === 'Success') }
  } catch {
    return { state: 'unreadable' }
  }
}
