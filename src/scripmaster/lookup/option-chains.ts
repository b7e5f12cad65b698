/*
 * Turns what an option search found into one list of chains that still have an open expiry. Local
 * rows and the gateway's aggregations are first sorted and brought to the same row shape, then
 * expired dates are dropped, and with them chains that have none left.
 */
import { SqliteService, type OptionAggregation, type OptionExpiryRow } from '@/core/database'
import { clsTradingMethod } from '@/market'
import { isPastExpiry } from '@/market/scrips/contract-parts'

type Found = OptionExpiryRow[] | { aggregations: OptionAggregation[] }

/** The option chains of a search, without what expired since the master was made. */
export const optionChains = (found: Found, text: string) =>
  sorted(found, text)
    .map((chain) => ({ ...chain, expryDates: chain.expryDates.filter(({ key }) => !isPastExpiry(key)) }))
    .filter(({ expryDates }) => expryDates.length)

/** Local results by closeness to the text, the gateway's alphabetically. */
function sorted(found: Found, text: string): OptionExpiryRow[] {
  const word = SqliteService.keyWord(text)
  const distance = ({ sSymbol }: OptionExpiryRow) => SqliteService.nearness(sSymbol, word)
  // Copied first, because sort works in place and the array belongs to the caller. Equally near
  // symbols keep their order.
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
