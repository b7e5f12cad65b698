import { CommonMethods } from '@/core/common'
import { SqliteService } from '@/core/database'
import type { clsScripDetail } from '@/core/records'
import { isShare } from '@/account/holdings'

/** The shares with an ISIN, the first one on each exchange. Contracts carry the share's ISIN and are left out. */
export async function listingsOf(ISIN: string) {
  if (!ISIN.trim()) return []
  const rows = await SqliteService.getScrips('getScripbyISIN', { sISINCode: ISIN, reqbody: { isin: [ISIN] } })
  const byExchange = new Map<string, clsScripDetail>()
  for (const row of rows) {
    const { scripDetail } = CommonMethods.getScripObject(row)
    if (isShare(scripDetail) && !byExchange.has(scripDetail.ExchangeName))
      byExchange.set(scripDetail.ExchangeName, scripDetail)
  }
  return [...byExchange.values()]
}
