import { SqliteService, type OptionAggregation, type OptionExpiryRow } from '@/core/database'
import { clsTradingMethod } from '@/market'

type Found = OptionExpiryRow[] | { aggregations: OptionAggregation[] }

/** Sorts the option chains of a search: local results by closeness to the text, the gateway's alphabetically. */
export function optionChains(found: Found, text: string): OptionExpiryRow[] {
  const word = SqliteService.keyWord(text)
  const distance = ({ sSymbol }: OptionExpiryRow) => SqliteService.nearness(sSymbol, word)
  if (Array.isArray(found)) return [...found].sort((a, b) => distance(a) - distance(b))
  return found.aggregations
    .map(({ key: { symbol, exchange, desc }, optexp }) => ({
      sSymbol: symbol,
      sExchange: exchange,
      sDesc: desc,
      expryDates: [...optexp.buckets].sort(
        (a, b) => clsTradingMethod.getiOSDateTime(a.key) - clsTradingMethod.getiOSDateTime(b.key),
      ),
    }))
    .sort((a, b) => a.sSymbol.localeCompare(b.sSymbol))
}
