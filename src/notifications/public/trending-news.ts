import { CommonMethods } from '@/core/common'
import { Dictionary } from '@/core/dictionary'
import { clsScripKey } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { indianDay } from '@/platform/indian-time'
import { CDSServicesProvider, rowsOf } from '@/services'
import type { HotPursuitRow } from '@/services/records'
import { ageOf } from './articles'

/** A scrip that is in the news, with its latest headline. */
export type TrendingNewsEntry = {
  scripKey: clsScripKey
  symbol: string
  ExchangeName: string
  Heading: string
  readonly agoDate: string
  /** The quantity that the client holds; "" when none. */
  readonly holding: number | string
}

/** The scrips that are in the news, in the server's order. The news search reads the same list. */
export const trendingNews = () => g.trendingNewsLst.Values()

/** The day on which they were last loaded. */
let loadedOn = ''

export const hasTodaysNews = () => trendingNews().length > 0 && loadedOn === indianDay()

/** Nothing for a row without a headline or a symbol: one such row must not cost the others. */
function entryOf(row: HotPursuitRow): TrendingNewsEntry | undefined {
  if (!row.Heading) return undefined
  for (const listing of [row.ScripData_NSE, row.ScripData_BSE]) {
    if (!listing?.Symbol) continue
    const segment = clsTradingMethod.GetMarketSegmentID(listing.MarketSegmentId)
    if (!CommonMethods.isMktDataAllowed(segment)) continue
    const id = `${segment}_${listing.MAVOCode}`
    return {
      scripKey: new clsScripKey(segment, listing.MAVOCode),
      symbol: listing.Symbol.trim(),
      ExchangeName: clsTradingMethod.getExchangeName(segment),
      Heading: row.Heading.trim(),
      get agoDate() {
        return ageOf(row)
      },
      // The list outlasts what the client buys and sells.
      get holding() {
        return g.User.HoldingHash.get(id)?.TOTALFREEQUANTITY ?? ''
      },
    }
  }
  return undefined
}

/** Loads the scrips that are in the news. Rejects when that fails; what was known before stays. */
export async function loadTrendingNews() {
  const { User } = g
  const today = indianDay()
  const tail = `${g.LocalComId}${g.versionId}/${settings.trendingScrips}/`
  const rows = rowsOf(await CDSServicesProvider.getHotPursuit(tail))
  if (User !== g.User) return
  const entries = new Dictionary<TrendingNewsEntry>()
  for (const entry of rows.flatMap((row) => entryOf(row) ?? [])) {
    const key = String(entry.scripKey)
    if (!entries.ContainsKey(key)) entries.Add(key, entry)
  }
  g.trendingNewsLst = entries
  loadedOn = today
}
