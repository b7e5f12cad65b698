import { ParamService } from '@/core/browser'
import { SqliteService, type OptionAggregation, type OptionExpiryRow } from '@/core/database'
import { clsTradingMethod } from '@/market'
import { go } from '@/ui/stack'

type Found = OptionExpiryRow[] | { aggregations: OptionAggregation[] }

/** The option chains that a text finds: the phone's with the text's own symbol first, the gateway's by the alphabet. */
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

/** Opens an underlying's option chain at one of its expiries. */
export function openOptionChain(
  { sSymbol, sExchange, expryDates }: OptionExpiryRow,
  index: number,
  picks: object,
) {
  ParamService.myParam = {
    selectContractForOption: { sSymbol: sSymbol.toUpperCase(), sExchange: sExchange.toUpperCase() },
    distinctOptExpiryDate: expryDates.map(({ key }) => key),
    selectedIdxOptnChain: index,
    ...picks,
  }
  go('option-chain')
}
