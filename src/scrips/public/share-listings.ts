import { isEquity } from '@/account/holdings'
import { CommonMethods } from '@/core/common'
import { SqliteService } from '@/core/database'
import type { clsScripDetail } from '@/core/records'
import { given } from '@/market/scrips/contract-parts'

/**
 * The share with the scrip's ISIN on each exchange where it trades. A share itself stands for its exchange, where it may
 * have other series; a contract, which carries the ISIN of its share, is left out. The symbol would not do: on another
 * exchange it can name another company.
 */
export async function listingsOf(scrip: clsScripDetail) {
  // Those without one may say "NA", which would join them with each other.
  const ISIN = given(scrip.ISIN)
  if (!ISIN) return []
  const rows = await SqliteService.getScrips('getScripbyISIN', { sISINCode: ISIN, reqbody: { isin: [ISIN] } })
  const found = rows.map((row) => CommonMethods.getScripObject(row).scripDetail)
  const byExchange = new Map<string, clsScripDetail>()
  for (const share of [scrip, ...found].filter(isEquity))
    if (!byExchange.has(share.ExchangeName)) byExchange.set(share.ExchangeName, share)
  return [...byExchange.values()]
}
