import type { clsScripDetail } from '@/core/records'
import { settings } from '@/core/settings'
import { clsTradingMethod } from '@/market'
import { nonTransactionService, type MarketStatusRow } from '@/services'

/** The state of every segment; undefined when it could not be read. */
export async function readMarketStatus() {
  const reply = await nonTransactionService.marketStatus().catch(() => undefined)
  return String(reply?.status).toUpperCase() === 'SUCCESS' ? (reply?.data ?? []) : undefined
}

/** The state of every segment. Empty when the broker does not mark after-market orders, and on a failure. */
export async function fetchMarketStatus(): Promise<MarketStatusRow[]> {
  if (!settings.marksAfterMarketOrders) return []
  return (await readMarketStatus()) ?? []
}

/** Whether the scrip's segment takes after-market orders now; undefined when the rows don't say. */
export function takesAfterMarketOrders(rows: readonly MarketStatusRow[], scrip: clsScripDetail) {
  const exchange = clsTradingMethod.getApiExchangeName(scrip.scripDet.MktSegId)
  const row = rows.find(({ exchangeSegment }) => exchangeSegment === exchange)
  return row && String(row.marketStatus).toUpperCase() === 'AMO'
}
