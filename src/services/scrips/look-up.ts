import { CommonMethods } from '@/core/common'
import { HttpService } from '@/core/http'
import type { clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { keyOfRow, type RowOfScrip } from './scrip-key'
import { scripStore } from './scrip-store'

/** How the scrip master is asked for the instruments that rows name. */
export const requestFor = (rows: readonly RowOfScrip[]) => ({
  scrips: rows.map(({ nMarketSegmentId, nToken }) => ({
    mkt: clsTradingMethod.getApiExchangeName(clsTradingMethod.GetMarketSegmentID(nMarketSegmentId)),
    token: nToken,
  })),
})

/** The instruments that rows name, in the order of the rows and without those that are gone. */
export async function lookUpScrips(rows: readonly RowOfScrip[]): Promise<clsScripDetail[]> {
  if (!rows.length) return []
  const { result } = await clsTradingMethod.getScripInfoElasticSearch(
    requestFor(rows),
    HttpService,
    scripStore,
  )
  const found = new Map(result.map((row) => [keyOfRow(row), row]))
  return rows.flatMap((row) => {
    const scrip = found.get(keyOfRow(row))
    return scrip ? [CommonMethods.getScripObject(scrip).scripDetail] : []
  })
}
